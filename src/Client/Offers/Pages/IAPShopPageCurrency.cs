/*
 * Fills one pooled card for each Glintmark pack, in catalog order. Each card gets
 * IAPShopService.Purchase as its action, and its savings are worked out against the whole list of
 * packs.
 */
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Packs of Glintmarks, with what is saved by taking a larger one.</summary>
public sealed class IAPShopPageCurrency : IAPShopPage
{
    [Required] public UiRect packsRoot = null!;

    public override void Bind(IAPShopCatalog catalog, IAPShopSettings settings)
    {
        var packs = catalog.glintmarkPacks;
        var cards = IAPShopUI.Pool<IAPOfferCard>(packsRoot, packs.Count);
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].Bind(packs[i], settings, IAPShopService.Purchase);
            cards[i].ShowSavings(IAPShopService.SavingsPercent(packs[i], packs));
        }
    }
}
