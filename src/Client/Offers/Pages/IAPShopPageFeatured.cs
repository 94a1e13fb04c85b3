/*
 * Lists the offers of one location, shop by shop, and lets the player switch to a picker of
 * locations. Three values decide what is seen: the shown location, the category and the picking
 * flag. The handlers change these and end in Refresh, which sets the header and then fills either
 * the items or the picker. Bind must come first, as Refresh does nothing without settings.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>The shops of the place where the player is, or of another one that he picks.</summary>
public sealed class IAPShopPageFeatured : IAPShopPage
{
    [Required] public Button locationButton = null!;
    [Required] public TextLabel locationLabel = null!;
    public string locationFormat = "{0}", locationPickingFormat = "{0}";
    public UiRect? locationArrow;
    /// <summary>Everything, then the kinds in the order of <see cref="IAPItemCategory"/>.</summary>
    public IAPShopTabButton[] categoryTabs = [];
    public SceneObject? categoriesRoot, pickerTitle, headerDivider, emptyLabel;
    [Required] public SceneObject itemsView = null!, pickerView = null!;
    [Required] public ScrollView scroll = null!, pickerScroll = null!;
    [Required] public UiRect sectionsRoot = null!, locationsRoot = null!;

    readonly List<IAPShopLocation> locations = [];
    IAPShopSettings? boundSettings;
    IAPShopLocation? shown;
    string currentMap = "";
    /// <summary>-1 for everything.</summary>
    int category = -1;
    bool picking;

    public override IAPShopTabButton[] CategoryTabs => categoryTabs;
    /// <summary>
    /// The first tab stands for everything, so category -1 is tab 0 and category 2 is tab 3.
    /// </summary>
    public override int SelectedCategoryTab => category + 1;

    protected override void OnCreated()
    {
        locationButton.Clicked.Add(() => SetPicking(!picking));
        for (int i = 0; i < categoryTabs.Length; i++)
        {
            // A copy for each turn of the loop: the handler would otherwise see the final value of
            // i.
            int kind = i - 1;
            categoryTabs[i].button.Clicked.Add(() => SetCategory(kind));
        }
    }

    public override void Bind(IAPShopCatalog catalog, IAPShopSettings settings)
    {
        boundSettings = settings;
        var (map, name) = IAPShopService.CurrentMap;
        currentMap = map;
        locations.Clear();
        locations.AddRange(catalog.gmLocations);
        // A map that the catalog does not list gets a location of its own at the front, selling
        // the general shop's items.
        if (map != "" && At(map) == null)
            locations.Insert(0, new() { mapName = map, displayName = name, shops = [new() { items = catalog.gmShop }] });
        // Looks the shown location up again by map name, so the player's choice outlives a new
        // catalog. If it is gone, the current map is taken, then the first location, and with none
        // at all shown stays null.
        shown = At(shown?.mapName ?? "") ?? At(map) ?? locations.FirstOrDefault();
        Refresh();
    }

    /// <summary>Each copy of a map has a number after its name.</summary>
    static string Key(string map) => (map.IndexOf('-') is > 0 and var end ? map[..end] : map).Trim().ToLowerInvariant();

    /// <summary>
    /// Compares the part before a hyphen, trimmed and in lower case: "Harbor-2" and "harbor" both
    /// become "harbor". A hyphen at the very start is not cut off.
    /// </summary>
    IAPShopLocation? At(string map) => map == "" ? null : locations.Find(one => Key(one.mapName) == Key(map));

    public override void OnShown()
    {
        // The page comes back with its items, even if it was left with the picker open.
        picking = false;
        Refresh();
    }

    void SetPicking(bool on)
    {
        picking = on;
        Refresh();
        PopIn();
    }

    void ChooseLocation(IAPShopLocation location)
    {
        shown = location;
        SetPicking(false);
    }

    void SetCategory(int kind)
    {
        // Pressing the selected category again does nothing, unless the picker is open: then it
        // leads back to the items.
        if (kind == category && !picking) return;
        category = kind;
        categoryTabs[kind + 1].Bounce();
        SetPicking(false);
    }

    void Refresh()
    {
        if (boundSettings == null) return;
        locationLabel.Text = string.Format(picking ? locationPickingFormat : locationFormat, shown?.displayName);
        if (locationArrow != null) locationArrow.Angles = new(0, 0, picking ? 90 : -90);
        IAPShopUI.SetActive(categoriesRoot, !picking);
        IAPShopUI.SetActive(headerDivider, !picking);
        IAPShopUI.SetActive(pickerTitle, picking);
        (itemsView.IsActive, pickerView.IsActive) = (!picking, picking);
        // Runs in both modes, so the category stays marked while its tabs are hidden.
        for (int i = 0; i < categoryTabs.Length; i++) categoryTabs[i].SetSelected(i == category + 1);
        if (picking) BindPicker();
        else BindItems(boundSettings);
    }

    void BindItems(IAPShopSettings settings)
    {
        // Filters each shop's offers first, so that a shop with nothing in this category gets no
        // section. A missing location counts as no shops and shows the empty label.
        var shops = (shown?.shops ?? []).ConvertAll(shop => (Keeper: shop, Offers: Chosen(shop.items)));
        shops.RemoveAll(static shop => shop.Offers.Count == 0);
        var sections = IAPShopUI.Pool<IAPShopKeeperSection>(sectionsRoot, shops.Count);
        for (int i = 0; i < sections.Count; i++) sections[i].Bind(shops[i].Keeper, shops[i].Offers, settings);
        IAPShopUI.SetActive(emptyLabel, shops.Count == 0);
        scroll.Position = new(0, 1);
    }

    List<IAPOffer> Chosen(IAPShopSection items) =>
        [.. items.featured.Concat(items.packs).Where(offer => category < 0 || (int)offer.category == category)];

    void BindPicker()
    {
        var buttons = IAPShopUI.Pool<IAPShopLocationButton>(locationsRoot, locations.Count);
        // This is null when the map is unknown or has no location, and then no button is marked as
        // the player's place.
        var here = At(currentMap);
        for (int i = 0; i < buttons.Count; i++) buttons[i].Bind(locations[i], locations[i] == here, locations[i] == shown, ChooseLocation);
        pickerScroll.Position = new(0, 1);
    }

    public override void GetPopTargets(List<SceneObject> into)
    {
        // While picking, the location buttons pop in instead of the usual targets; inactive ones
        // under the same root are left out.
        if (picking) into.AddRange(locationsRoot.Children.Select(static child => child.Object).Where(static it => it.IsActive));
        else base.GetPopTargets(into);
    }
}
