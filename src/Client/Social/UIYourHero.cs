using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>Shows one of several pages, and marks its tab.</summary>
[Window("UI/YourHero")]
public sealed class UIYourHero : Component
{
    public SceneObject[] Tabs = [];
    /// <summary>The tab of each page.</summary>
    public StateMachine[] tabMarks = [];
    /// <summary>Shows the page's name.</summary>
    public TextLabel? windowHeader;
    /// <summary>Leads a controller over the pages, also over their lists.</summary>
    public UIGamepadNav? nav;

    int currentTab;
    FriendListUI? friendListPage;

    protected override void OnEnabled()
    {
        if (nav != null) UIGamepadNav.SetFocus(nav);
    }

    [Bindable]
    public void ShowTab(int index)
    {
        currentTab = index;
        if (nav != null) nav.OpenTab = index;
        for (int i = 0; i < Tabs.Length; i++) Tabs[i].IsActive = i == index;
        for (int i = 0; i < tabMarks.Length; i++) tabMarks[i].Change(i == index ? "Selected" : "Deselected");
        OpenListPage(index < Tabs.Length ? Tabs[index].Name : "");
        if (windowHeader != null && index < Tabs.Length) windowHeader.Text = Tabs[index].Name;
        if (nav != null && GameInput.LeadsWindows) Run(LeadIn(nav));
    }

    /// <summary>Lets keys and controllers go on in the page, or at its tab while nothing there can be pressed.</summary>
    IEnumerator<Wait> LeadIn(UIGamepadNav nav)
    {
        yield return Wait.NextFrame;               // the rows of its list are there by then
        var page = friendListPage.OrNull() is { Object.IsActive: true } list ? list.Object : Tabs[currentTab];
        nav.SelectButtonOf(page.GetBelow<Button>() is { IsUsable: true } ? page : nav.tabButtons[currentTab]?.Object);
    }

    /// <summary>Lays the list of friends or of the guild over the page with that name.</summary>
    void OpenListPage(string page)
    {
        FriendListUI.Mode? mode = page switch { "Friends" => FriendListUI.Mode.Friends, "Guild" => FriendListUI.Mode.Guild, _ => null };
        if (mode == null)
        {
            if (friendListPage.IsAlive()) friendListPage.Object.IsActive = false;
            return;
        }
        friendListPage = friendListPage.OrNull() ?? Templates.Make("UI/Parts/PeopleBook", Transform)?.Get<FriendListUI>();
        if (friendListPage?.Transform is not UiRect rect) return;
        (rect.AnchorMin, rect.AnchorMax, rect.OffsetMin, rect.OffsetMax) = (new(0.1f, 0.05f), new(1, 0.97f), default, default);
        friendListPage.Object.IsActive = true;
        friendListPage.Setup(mode.Value, () => ShowTab(0));
    }

    /// <summary>Refreshes the page.</summary>
    public void RefreshTab() => ShowTab(currentTab);
}
