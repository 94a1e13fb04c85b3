/*
 * Puts an item on the player whom the server names. A class also changes the player's class name,
 * auras and particles before the item goes on. For the main player the inventory follows, and
 * Dressed is raised once all is in place. The other types here hold equipment data only.
 */
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;

namespace Everglow.Items;

public sealed class ResponseEquipItem : Response
{
    public EquipItem? equippedItem;
    /// <summary>The target string of the player who equips it.</summary>
    public string? player;
    public EquipSpots equipSpot;
    public string? sClass;

    public ResponseEquipItem() => Cmd = "equipItem";

    public override void Execute()
    {
        // Without an item or a player of that name nothing changes and Dressed stays silent.
        if (equippedItem == null || Entity.getPlayerByTargetString(player) is not { } it) return;
        // A blank spot keeps the item's own. This comes before the test for a class, which reads
        // the result.
        if (equipSpot != EquipSpots.blank) equippedItem.EquipSpot = equipSpot;
        if (equippedItem.EquipSpot == EquipSpots.Class)
        {
            it.className = sClass;
            it.ClearAuraOpacity();
            it.ClearAuras();
            it.ChangeClassBundle(equippedItem.ClassParticleBundle);
            // Reads classBundle, so it has to follow ChangeClassBundle.
            if (it.isMainPlayer) ParticlesManager.Instance?.DrainPendingClassParticles(it.classBundle);
        }
        it.EquipItem(equippedItem);
        if (it.isMainPlayer) Entity.myPlayerData.playerInventory.EquipItem(equippedItem);
        Player.Dressed.Raise(it);
    }
}

public sealed class equipData
{
    public int userID;
    public int ItemID;
    public string? File;
    public string? Link;
    public string? Name;
    public int Quantity;
    public EquipSpots equipSpot;
    public string? Meta;
    public bool setType;
    public iType Type;
}

public sealed class equipMultiple
{
    public equipData? Weapon;
    public equipData? Class;
    public equipData? Pet;
    public equipData? Armor;
    public equipData? Head;
    public equipData? Back;
    public ResponseActions? Actions;
    public PlayerGuildInfo? Guild;
    public int? guildRank;
}
