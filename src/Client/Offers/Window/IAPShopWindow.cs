/*
 * Runs the shop window: tabs, pages, web links, the missing coins notice and control by gamepad.
 * OnCreated wires the buttons, and init marks the window as ready, selects the first tab and
 * starts the music; requests made before that are stored and honoured there. Pages are bound when
 * first selected and again after the service reports a change. Each frame OnUpdate blends the
 * cloth and, when a controller leads, Lead keeps a button highlighted.
 */
using System.Numerics;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Offers;

/// <summary>The premium shop: a page for each tab, on cloth of its colour.</summary>
[Window("UI/IAPShop/IAP Shop Window")]
public sealed partial class IAPShopWindow : UIWindow
{
    public IAPShopTab startTab;
    [Required] public UiRect content = null!;
    public Button? closeButton;
    /// <summary>In the order of <see cref="IAPShopTab"/>, like their pages.</summary>
    [Required] public IAPShopTabButton[] tabs = [];
    [Required] public IAPShopPage[] pages = [];
    public Button? buyGlintmarksButton, goldPillButton;
    /// <summary>Tabs that open a page of the web, and their addresses; short ones are pages of the account service.</summary>
    public IAPShopTabButton[] linkTabs = [];
    public string[] linkUrls = [];
    public string linkConfirmTitle = "{0}", linkConfirmMessage = "Visit the {0} website?\nIt will open in your web browser.";
    public string linkConfirmYes = "Visit", linkConfirmNo = "Not Now";
    public IAPNeedCoinsNotice? needCoinsNotice;
    [Required] public UIGamepadNav gamepadNav = null!;
    public float scrollWheelSensitivity = 120;
    /// <summary>Shows the server's pictures in place of the game's own.</summary>
    public Button? debugImagesButton;
    public TextLabel? debugImagesLabel;
    public string debugCurrentImagesText = "Images: current", debugServerImagesText = "Images: server";

    /// <summary>
    /// The pages that hold the present catalog. Rebind empties it, so each page is filled again
    /// when it is next selected.
    /// </summary>
    readonly HashSet<IAPShopPage> bound = [];
    /// <summary>
    /// A tab asked for before init ran; null leaves the choice to startTab.
    /// </summary>
    IAPShopTab? requestedTab;
    string pendingNeedCoins = "";
    bool initialised;
    /// <summary>
    /// Where the highlight last was, in world space, so that a successor can be found after its
    /// button has gone.
    /// </summary>
    Vector2? lastHighlight;

    public static IAPShopWindow? Instance => GameWindows.Find<IAPShopWindow>();

    [CodeOnly] public IAPShopTab CurrentTab { get; private set; }

    public override bool CentreOnScreen => true;

    /// <summary>Opens the shop, or another tab of the open one.</summary>
    public static IAPShopWindow? Open(IAPShopTab? tab = null)
    {
        // Null means that there is no window area or that the window could not be opened, so
        // callers must check.
        if (Landmarks.WindowArea == null || GameWindows.Open<IAPShopWindow>() is not { } window) return null;
        // Before init the request is only stored, and a call without a tab keeps an earlier one.
        // Afterwards a call without a tab leaves the open page as it is.
        if (!window.initialised) window.requestedTab = tab ?? window.requestedTab;
        else if (tab is { } wanted) window.SelectTab(wanted, true);
        return window;
    }

    protected override void OnCreated()
    {
        Object.Name = nameof(IAPShopWindow);
        closeButton?.Clicked.Add(closeClick);
        for (int i = 0; i < tabs.Length; i++)
        {
            // Declared inside the loop so that each handler keeps its own tab.
            var tab = (IAPShopTab)i;
            tabs[i].button.Clicked.Add(() => SelectTab(tab, true));
        }
        for (int i = 0; i < linkTabs.Length; i++)
        {
            int link = i;
            linkTabs[i].button.Clicked.Add(() => FollowLink(link));
        }
        buyGlintmarksButton?.Clicked.Add(() => SelectTab(IAPShopTab.BuyGlintmarks, true));
        goldPillButton?.Clicked.Add(() => SelectTab(IAPShopTab.BuyGlintmarks, true));
        debugImagesButton?.Clicked.Add(ToggleDebugImages);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        IAPShopUI.HoldGameplay(this);
        Hear(IAPShopService.Changed, Rebind);
        Hear(IAPShopService.AttentionChanged, UpdateAttention);
    }

    protected override void init()
    {
        var views = new List<ScrollView>();
        Object.GetAllBelow(views, true);
        foreach (var view in views) view.Sensitivity = scrollWheelSensitivity;
        // A tab missing from the settings gives an empty text, which SetContent ignores, so the
        // label keeps what it had.
        for (int i = 0; i < tabs.Length; i++) tabs[i].SetContent(IAPShopSettings.Instance.tabs.ElementAtOrDefault(i)?.label ?? "");
        // Must be set before Rebind, which returns at once without it.
        initialised = true;
        Rebind();
        // Opens without the hop, the slow blend or the cards popping in.
        SelectTab(requestedTab ?? startTab, false);
        PlayShopSong();
        // Comes after SelectTab, which hides the notice for any tab but the Glintmarks one.
        if (pendingNeedCoins != "") needCoinsNotice?.Show(pendingNeedCoins);
    }

    /// <summary>Says how many Glintmarks are missing, where there are some.</summary>
    public void ShowNeedCoins(string message)
    {
        // Too early to show anything: the message and its tab wait for init.
        if (!initialised)
        {
            (pendingNeedCoins, requestedTab) = (message, IAPShopTab.BuyGlintmarks);
            return;
        }
        // Switches only if needed, so a player already on the page does not see it start over.
        if (CurrentTab != IAPShopTab.BuyGlintmarks) SelectTab(IAPShopTab.BuyGlintmarks, true);
        needCoinsNotice?.Show(message);
    }

    void Rebind()
    {
        // The service may report a change while the window is enabled but not yet set up.
        if (!initialised) return;
        bound.Clear();
        // Only the running page is filled now; the others wait for SelectTab.
        if (pages.ElementAtOrDefault((int)CurrentTab) is { IsRunning: true } page) Bind(page);
        IAPShopUI.SetText(debugImagesLabel, IAPShopService.ServerImages ? debugServerImagesText : debugCurrentImagesText, false);
        UpdateAttention();
    }

    /// <summary>Fills a page when the player comes to it: all of them at once would take too long for one frame.</summary>
    void Bind(IAPShopPage page)
    {
        // Add returns false for a page already in the set, so coming back to a tab does not bind
        // it again.
        if (bound.Add(page)) page.Bind(IAPShopService.Catalog, IAPShopSettings.Instance);
    }

    void UpdateAttention()
    {
        for (int i = 0; i < tabs.Length; i++) tabs[i].SetAttention(i == (int)IAPShopTab.DailyRewards && IAPShopService.DailyClaimable());
    }

    /// <param name="tab">The tab to open.</param>
    /// <param name="bounce">Whether its label hops, the cloth changes its colour slowly, and the cards pop in.</param>
    public void SelectTab(IAPShopTab tab, bool bounce)
    {
        // The notice belongs to the Glintmarks page and must not stay above another one.
        if (tab != IAPShopTab.BuyGlintmarks) needCoinsNotice?.Hide();
        CurrentTab = tab;
        int at = (int)tab;
        if (bounce) tabs.ElementAtOrDefault(at)?.Bounce();
        for (int i = 0; i < tabs.Length; i++) tabs[i].SetSelected(i == at);
        for (int i = 0; i < pages.Length; i++) pages[i].Object.IsActive = i == at;
        if (pages.ElementAtOrDefault(at) is { } page)
        {
            // The order matters: OnShown works on bound content, and PopIn on the cards that are
            // there after both.
            Bind(page);
            page.OnShown();
            if (bounce) page.PopIn();
        }
        ChangeCloth(at, bounce);
    }

    void FollowLink(int index)
    {
        linkTabs[index].Bounce();
        // A link without an address hops but asks nothing.
        if (linkUrls.ElementAtOrDefault(index) is { Length: > 0 } url) ConfirmOpenLink(linkTabs[index].label?.Text ?? "", url);
    }

    void ConfirmOpenLink(string name, string url)
    {
        // A relative address is joined to that of the account service, while a full one stands as
        // it is. One that cannot be parsed is dropped without a word.
        if (!Uri.TryCreate(new(Main.AccountService), url, out var address)) return;
        // The browser opens only from the answer yes.
        UIConfirmation.Ask(string.Format(linkConfirmTitle, name), string.Format(linkConfirmMessage, name),
            linkConfirmYes, () => Desktop.Open(address.AbsoluteUri), linkConfirmNo);
    }

    static void ToggleDebugImages() => IAPShopService.ServerImages = !IAPShopService.ServerImages;

    protected override void OnUpdate()
    {
        if (colorBlend < 1) BlendCloth();
        if (GameInput.Instance is { Ready: true } input && !UIManager.IsDialogOpen && GameInput.LeadsWindows) Lead(input);
    }

    void Lead(GameInput input)
    {
        // The first frame only switches the UI controls on; reading them starts with the next.
        if (!input.IsUIMapActive)
        {
            input.EnableUIMap();
            return;
        }
        // Another window's navigation has the focus, so this one leaves both the tabs and the
        // highlight alone.
        if (UIGamepadNav.FocusedWindowNav is { } other && other != gamepadNav) return;
        if (input.UITabPrevPressedThisFrame()) StepCategory(-1);
        else if (input.UITabNextPressedThisFrame()) StepCategory(1);
        // What was highlighted may have gone with its page.
        if (gamepadNav.SpatialSelectionValid) lastHighlight = gamepadNav.SpatialSelection!.Transform.ToWorld(default);
        else if (lastHighlight is not { } at || !HighlightNearest(at))
            gamepadNav.SelectButtonOf(tabs.ElementAtOrDefault((int)CurrentTab)?.Object);
    }

    void StepCategory(int direction)
    {
        // Pages without category tabs ignore the step.
        if (pages.ElementAtOrDefault((int)CurrentTab) is not { CategoryTabs: { Length: > 0 } categories } page) return;
        int next = IAPShopTabButton.Next(categories, page.SelectedCategoryTab, direction);
        // Next gives back the same index when no other tab can be pressed.
        if (next == page.SelectedCategoryTab) return;
        // Goes through the button's own click, so the page does just what it does for a press; the
        // highlight then follows.
        categories[next].button.Click();
        gamepadNav.SelectButtonOf(categories[next].Object);
    }

    bool HighlightNearest(Vector2 at)
    {
        var buttons = new List<Button>();
        gamepadNav.Object.GetAllBelow(buttons);
        buttons.RemoveAll(static button => !button.IsUsable);
        // With no usable button MinBy gives null, and the false returned sends Lead on to the tab
        // button.
        var nearest = buttons.MinBy(button => Vector2.DistanceSquared(button.Transform.ToWorld(default), at));
        gamepadNav.SelectButtonOf(nearest?.Object);
        return nearest != null;
    }

    protected override void Destroy() => StopShopSong();
}
