/*
 * Books the money for a sale, once for each answer that is not a repetition, or shows why the sale
 * failed. Answers count as repeated by CharItemID and Amount.
 */
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseSellItem : Response
{
    public int CharItemID;
    public bool Coins;
    public int Amount;
    public bool Success;
    public string? Message;

    public ResponseSellItem() => Cmd = "sellItem";

    /// <summary>Brings the money. The item itself leaves with "turnIn".</summary>
    public override void Execute()
    {
        if (Success)
        {
            if (PendingRequests.IsRepeated(this,
                static (before, now) => (before.CharItemID, before.Amount) == (now.CharItemID, now.Amount)))
                return;
            AudioManager.Play("SFX_Shop_Sell");
            // Pay takes money away, so the sign is turned: an Amount of 50 becomes Pay(-50) and
            // adds 50.
            Entity.myPlayerData.Info?.Pay(-Amount, Coins);
        }
        else if (!string.IsNullOrEmpty(Message)) UINotify.ShowError(Message, 3);
    }
}
