/*
 * Stores the discount on gem upgrades, then has the gem preview, if one is open, refresh its
 * costs.
 */
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseGemDustDiscount : Response
{
    public int Percent;

    public ResponseGemDustDiscount() => Cmd = "gemDustDiscount";

    public override void Execute()
    {
        GemUpgrade.DustDiscountPercent = Percent;
        PatternPreview.Instance?.RefreshGemCosts();
    }
}
