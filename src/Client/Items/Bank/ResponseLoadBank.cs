/*
 * Stores the received items before it calls ShowBank, because an opening UIBank reads them from
 * the inventory.
 */
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseLoadBank : Response
{
    public List<InventoryItem>? items;

    public ResponseLoadBank() => Cmd = "LoadBank";

    public override void Execute()
    {
        Entity.myPlayerData.playerInventory.setupBank(items);
        UIBank.ShowBank(this);
    }
}
