using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseBuyPattern : Response
{
    public PatternItem? patternItem;
    public bool Success;
    public int Cost;

    public ResponseBuyPattern() => Cmd = "buyPattern";

    public override void Execute()
    {
        if (!Success) return;
        AudioManager.Play("SFX_Shop_Buy");
        UINotify.Show("Purchase successful!", 3);
        Entity.myPlayerData.Info?.Pay(Cost, false);
        if (patternItem != null) Entity.myPlayerData.playerInventory.addPattern(patternItem);
    }
}
