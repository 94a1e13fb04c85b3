using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseBuyPattern : Response
{
    /// <summary>Missing for a gem that is in its item already.</summary>
    public PatternItem? patternItem;
    public bool Success;
    public int Cost;

    public ResponseBuyPattern() => Cmd = "buyPattern";

    public override void Execute()
    {
        if (!Success || IsRepeated) return;
        AudioManager.Play("SFX_Shop_Buy");
        UINotify.Show("Purchase successful!", 3);
        Entity.myPlayerData.Info?.Pay(Cost, false);
        if (patternItem != null) Entity.myPlayerData.playerInventory.addPattern(patternItem);
    }

    /// <summary>Whether the server tells the last purchase again; the player pays once.</summary>
    bool IsRepeated =>
        !PendingRequests.WasAskedFor(this)
            && (patternItem == null || Entity.myPlayerData.playerInventory.getPattern(patternItem.CharPatternID) != null);
}
