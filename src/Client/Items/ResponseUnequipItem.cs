using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Items;

public sealed class ResponseUnequipItem : Response
{
    public int uid;
    public int ItemID;
    public EquipSpots ES;

    public ResponseUnequipItem() => Cmd = "unequipItem";

    /// <summary>Others take things off too, and may own the same item as this player.</summary>
    public override void Execute()
    {
        if (Entity.getPlayer(uid) is not { } it) return;
        it.unequipItem(ES);
        Player.Dressed.Raise(it);
        if (!it.isMainPlayer) return;
        var owned = Entity.myPlayerData.playerInventory;
        Inventory.PlayItemSound("SFX_Unequip", owned[ItemID]);
        owned.UnequipItem(ItemID);
    }
}
