/*
 * Lists the entries of EventsService as cards and carries out what their buttons promise. Rebuild,
 * run by init and on Changed, replaces all cards and gives gamepadNav one button per card in the
 * same order, so its index also points into cards. A click passes through RunAction to a map, a
 * web page or a shop. OnUpdate lets a controller scroll the text of the selected card.
 */
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Items;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Events;

/// <summary>The events that are on, a card for each, side by side.</summary>
[Window("UI/EventsWindow")]
public sealed class UIEventsWindow : UIWindow
{
    /// <summary>The dialog that lists all shops.</summary>
    const int ShopsMenuApopId = 161;
    const int MaxCards = 50;

    [Required] public ScrollView scrollRect = null!;
    [Required] public Template cardTemplate = null!;
    [Required] public SceneObject emptyLabel = null!;
    [Required] public UIGamepadNav gamepadNav = null!;

    readonly List<UIEventsRow> cards = [];

    public override bool CentreOnScreen => true;

    public static void Open()
    {
        // Toggle opens through here too, so both ways mark the events as seen.
        EventsService.MarkAllSeen();
        GameWindows.Open<UIEventsWindow>();
    }

    public static void Toggle()
    {
        if (GameWindows.Find<UIEventsWindow>() != null) GameWindows.Close<UIEventsWindow>();
        else Open();
    }

    protected override void init()
    {
        Object.Name = "EventsWindow";
        Rebuild();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(EventsService.Changed, Rebuild);
        Hear(gamepadNav.SelectionChanged, at => scrollRect.Reveal(cards[at].Transform as UiRect));
    }

    void Rebuild()
    {
        // The old cards must be gone before new ones enter the same content, or both would stand
        // there together.
        foreach (var card in cards) card.Object.DestroyNow();
        cards.Clear();
        // One time for all cards, so that they agree on what is over.
        var now = DateTime.UtcNow;
        foreach (var entry in EventsService.Entries.Take(MaxCards))
        {
            var card = cardTemplate.Instantiate(scrollRect.Content).Get<UIEventsRow>()!;
            cards.Add(card);
            card.Show(entry, now);
            card.actionButton.Clicked.Add(() => RunAction(entry));
        }
        emptyLabel.IsActive = cards.Count == 0;
        scrollRect.Position = default;
        // NavButton depends on whether Show left the action button active, so the buttons are
        // gathered only after the loop.
        gamepadNav.SetButtons([.. cards.Select(static card => card.NavButton)], cards.Count > 0);
        // With a mouse, the first card would look as if the pointer were over it.
        if (cards.Count > 0 && !GameInput.LeadsWindows) UIGamepadNav.Highlight(cards[0].NavButton, false);
    }

    void RunAction(EventEntry entry)
    {
        // Recorded before the action, so a click counts even if the action is then refused.
        EventsAnalytics.RecordButtonClicked(entry);
        switch (entry.Action)
        {
            case EventAction.JoinMap: JoinMap(entry.ActionValue); break;
            case EventAction.Link: WebPages.Offer(entry.ActionValue); break;
            case EventAction.Shop: OpenShop(entry.ActionValue); break;
        }
    }

    static void JoinMap(string target)
    {
        // If there is no player or he may not change maps, nothing happens and the window stays
        // open.
        if (IsCurrentMap(target)) ChatLines.Warn($"You are already in {target}.");
        else if (Entity.mainPlayer?.canChangeMaps() == true)
        {
            GameWindows.Close<UIEventsWindow>();
            Area.moveToArea(target);
        }
    }

    /// <summary>Maps have numbered copies, such as town-2. A target without a number means any of them.</summary>
    static bool IsCurrentMap(string target)
    {
        string here = Area.currentArea?.Name ?? "";
        // In town-2, the target "town" is compared with "town" and matches, while "town-1" is
        // compared with the full "town-2" and does not. Without a current area, the name is empty
        // and the split still yields one part.
        return target.Equals(target.Contains('-') ? here : here.Split('-')[0], StringComparison.OrdinalIgnoreCase);
    }

    /// <param name="shopId">Empty for the list of all shops.</param>
    static void OpenShop(string shopId)
    {
        bool isOne = EventEntry.IsShopId(shopId);
        // Only the list of all shops is an Apop and would collide with a running one; a single
        // shop is requested even during a conversation.
        if (!isOne && Apop.IsActive)
        {
            ChatLines.Warn("Finish your conversation first, then open the shop.");
            return;
        }
        GameWindows.Close<UIEventsWindow>();
        // The parse relies on IsShopId having accepted the text.
        if (isOne) PendingRequests.Send(new RequestLoadShop(int.Parse(shopId)));
        else Apop.Open(ShopsMenuApopId);
    }

    protected override void OnUpdate()
    {
        // The test for no cards also guards the index below. Input counts only while this window's
        // navigation has the focus and no dialog is open.
        if (cards.Count == 0 || UIGamepadNav.FocusedWindowNav != gamepadNav || UIManager.IsDialogOpen) return;
        if (GameInput.Instance is not { Ready: true, IsUIMapActive: true } input) return;
        // Down is -1 and up is 1, passed on as the vertical part of a wheel movement; if both come
        // in one frame, down wins.
        if (input.UIListDownRepeatThisFrame()) cards[gamepadNav.CurrentIndex].ScrollBody(-1);
        else if (input.UIListUpRepeatThisFrame()) cards[gamepadNav.CurrentIndex].ScrollBody(1);
    }

    [Bindable] public void RefreshNow() => EventsService.Refresh(true);
    [Bindable] public void LoadSampleEvents() => EventsService.LoadSampleData();
    [Bindable] public void ResetSeenMarker() => EventsService.ResetSeen();
}
