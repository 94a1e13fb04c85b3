/*
 * Makes the received ItemID the only equipped house, in the item list as well as in the player's
 * info, before it tells the inventory to refresh, plays the sound and shows the message.
 */
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>The player lives in another house now.</summary>
public sealed class ResponseEquipHouse : Response
{
    public int ItemID;
    public string? Msg;

    public ResponseEquipHouse() => Cmd = "equipHouse";

    public override void Execute()
    {
        var mine = Entity.myPlayerData;
        var houses = mine.houseItems.FindAll(static item => item.ItemType == iType.House);
        // If no house has this ID, all end up unequipped and the sound below gets null for its
        // item.
        foreach (var house in houses) house.Equipped = house.ID == ItemID;
        if (mine.Info is { } info) info.EquippedHouseItemID = ItemID;
        mine.playerInventory.RefreshEquips.Raise();
        Inventory.PlayItemSound("SFX_Equip", houses.Find(static house => house.Equipped));
        UIMessageBox.Show("House", Msg ?? "");
    }
}
