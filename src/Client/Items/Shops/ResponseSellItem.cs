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

    [PerVisit] static ResponseSellItem? last;

    public ResponseSellItem() => Cmd = "sellItem";

    /// <summary>Brings the money. The item itself leaves with "turnIn".</summary>
    public override void Execute()
    {
        if (Success)
        {
            if (IsRepeated) return;
            last = this;
            AudioManager.Play("SFX_Shop_Sell");
            Entity.myPlayerData.Info?.Pay(-Amount, Coins);
        }
        else if (!string.IsNullOrEmpty(Message)) UINotify.ShowError(Message, 3);
    }

    /// <summary>Whether the server tells the last sale again; it pays once.</summary>
    bool IsRepeated => last?.CharItemID == CharItemID && last.Amount == Amount && !PendingRequests.WasAskedFor(this);
}
