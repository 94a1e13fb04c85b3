/*
 * Shows one of three catalog lists as cards, chosen by the source field. Where the page has
 * category tabs, Bind also filters by the selected one. A press on a tab goes through SetCategory,
 * which binds again with the stored catalog and settings.
 */
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Offers in rows, by category if there are tabs for them.</summary>
public sealed class IAPShopPageList : IAPShopPage
{
    public enum Source { Guilds, Misc, Packages }

    public Source source;
    [Required] public ScrollView scroll = null!;
    [Required] public UiRect itemsRoot = null!;
    /// <summary>In the order of <see cref="IAPMiscCategory"/>.</summary>
    public IAPShopTabButton[] categoryTabs = [];

    IAPShopCatalog? boundCatalog;
    IAPShopSettings? boundSettings;
    int category;

    public override IAPShopTabButton[] CategoryTabs => categoryTabs;
    public override int SelectedCategoryTab => category;

    protected override void OnCreated()
    {
        for (int i = 0; i < categoryTabs.Length; i++)
        {
            // Copied so that each handler keeps its own index and not the loop's final one.
            int kind = i;
            categoryTabs[i].button.Clicked.Add(() => SetCategory(kind));
        }
    }

    public override void Bind(IAPShopCatalog catalog, IAPShopSettings settings)
    {
        (boundCatalog, boundSettings) = (catalog, settings);
        var offers = source switch { Source.Misc => catalog.miscShop, Source.Packages => catalog.packages, _ => catalog.guildShop };
        // The tab's index is compared with the category's number, so the tabs must keep the order
        // of that enum. Without tabs the whole list is shown.
        if (categoryTabs.Length > 0) offers = offers.FindAll(offer => (int)offer.miscCategory == category);
        var cards = IAPShopUI.Pool<IAPOfferCard>(itemsRoot, offers.Count);
        // Packages open the bundle popup first; the other sources go straight to the purchase.
        Action<IAPOffer> buy = source == Source.Packages ? OpenPackage : IAPShopService.Purchase;
        for (int i = 0; i < cards.Count; i++) cards[i].Bind(offers[i], settings, buy);
        for (int i = 0; i < categoryTabs.Length; i++) categoryTabs[i].SetSelected(i == category);
    }

    static void OpenPackage(IAPOffer offer) => IAPBundlePopup.Show(offer);

    public override void OnShown() => scroll.Position = new(0, 1);

    void SetCategory(int kind)
    {
        // Before the first Bind there is nothing to filter, so a press is ignored.
        if (kind == category || boundCatalog == null) return;
        category = kind;
        categoryTabs[kind].Bounce();
        // The cards must hold the new category before they pop in and the scroll is reset.
        Bind(boundCatalog, boundSettings!);
        PopIn();
        OnShown();
    }
}
