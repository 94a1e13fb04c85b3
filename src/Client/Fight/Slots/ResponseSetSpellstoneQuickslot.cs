/*
 * Applies the answer to a quickslot choice: success passes the item's ID to the inventory, failure
 * only shows the message.
 */
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Fight;

public sealed class ResponseSetSpellstoneQuickslot : Response
{
    public bool Success;
    public int itemID;
    public string? Message;

    public ResponseSetSpellstoneQuickslot() => Cmd = "setSpellstoneQuickslot";

    public override void Execute()
    {
        // A failure with a null or empty message passes silently.
        if (Success) Entity.myPlayerData.playerInventory.SetQuickslotSpellstone(itemID);
        else if (!string.IsNullOrEmpty(Message)) UIMessageBox.Show("Whoops!", Message, "SFX_Error");
    }
}
