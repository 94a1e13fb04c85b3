/*
 * Spreads the bundles and flash deals over two roots of cards. Bundles open a popup, while deals
 * go straight to IAPShopService.Purchase.
 */
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Two large bundles, and smaller deals below. Each is wrapped until the player touches it.</summary>
public sealed class IAPShopPageFlashDeals : IAPShopPage
{
    [Required] public UiRect megaDealsRoot = null!, dealsRoot = null!;
    [Required] public ScrollView scroll = null!;

    public override void Bind(IAPShopCatalog catalog, IAPShopSettings settings)
    {
        var (bundles, deals) = (catalog.bundles, catalog.flashDeals);
        // The cards already under the root set how many bundles are large. With 2 cards and 5
        // bundles, 2 are large and 3 go below.
        int large = Math.Min(bundles.Count, megaDealsRoot.Children.Count(static child => child.Object.Get<IAPOfferCard>() != null));
        var megas = IAPShopUI.Pool<IAPOfferCard>(megaDealsRoot, large);
        for (int i = 0; i < megas.Count; i++) megas[i].Bind(bundles[i], settings, OpenBundle);

        int others = bundles.Count - large;
        var cards = IAPShopUI.Pool<IAPOfferCard>(dealsRoot, others + deals.Count);
        for (int i = 0; i < cards.Count; i++)
        {
            // With 3 such bundles and 4 deals, cards 0 to 2 take bundles 2 to 4, and cards 3 to 6
            // take deals 0 to 3.
            if (i < others) cards[i].Bind(bundles[large + i], settings, OpenBundle);
            else cards[i].Bind(deals[i - others], settings, IAPShopService.Purchase);
        }
        // The covers are synced last, once their cards hold the new offers.
        var covers = new List<IAPRevealCover>();
        Object.GetAllBelow(covers, true);
        covers.ForEach(static cover => cover.Sync());
    }

    static void OpenBundle(IAPOffer offer) => IAPBundlePopup.Show(offer);

    public override void OnShown() => scroll.Position = new(0, 1);
}
