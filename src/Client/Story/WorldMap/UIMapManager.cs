/*
 * Shows the world map described by the JSON in testjson: either a screen of clickable places or a
 * list of story cards, with a description panel for both. SpawnMapScreen and SpawnStoryGuide clear
 * their list and the marks, call SpawnMapPanel and fill the list again, while clicks on places and
 * buttons end in Act. Each mark redraws the progress of one place or card, so FollowProgress can
 * rerun them when quests refresh, without making the places anew. currentMapScreen survives a
 * visit to the stories and tells which screen to come back to.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Story;

/// <summary>The world map: screens with places, and the long stories as cards.</summary>
[Window("UI/Map 2023")]
public sealed class UIMapManager : UIWindow
{
    static readonly Color Gray = Color.Parse("#828282");
    const string ToStories = "The long stories", ToMap = "Back to the map";

    /// <summary>The <see cref="MapData"/> as JSON.</summary>
    public string testjson = "{}";
    [Required] public UIApopImageGetter BGGetter = null!;
    [Required] public Transform nodeParent = null!, storyParent = null!, detailParent = null!, anchorParent = null!;
    [Required] public SceneObject mapScroller = null!, storyScroller = null!;
    [Required] public Button storiesButton = null!;
    /// <summary>Whether it stays empty until a button asks for a screen or for the long stories.</summary>
    public bool disableDynamicMap;

    MapData md = new();
    /// <summary>Write the player's progress on what is shown.</summary>
    readonly List<Action> marks = [];
    /// <summary>
    /// Index of the panel that is shown, or -1 before the first one.
    /// </summary>
    int currentPanel = -1;
    /// <summary>The screen that is shown, or was shown before the long stories.</summary>
    public int currentMapScreen { get; private set; }

    protected override void init()
    {
        // The JSON text "null" gives no object, so empty map data stand in for it.
        md = JsonConvert.DeserializeObject<MapData>(testjson) ?? new();
        if (!disableDynamicMap) SpawnMapScreen(currentMapScreen);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (Game.Instance is { } game) Hear(game.RefreshQuests, FollowProgress);
    }

    void FollowProgress()
    {
        // No panel has been shown yet, so there is nothing to bring up to date.
        if (currentPanel == -1) return;
        foreach (var mark in marks) mark();
        (int panel, currentPanel) = (currentPanel, -1);
        // SpawnMapPanel ignores the panel that is already shown; only because currentPanel was
        // just set to -1 does it build the same one again.
        SpawnMapPanel(panel);
    }

    void Mark(Action mark)
    {
        // Runs once now to draw the present state, then at each FollowProgress until marks is
        // cleared.
        mark();
        marks.Add(mark);
    }

    /// <summary>An entry that the map's data name but do not have is logged, and nothing changes.</summary>
    static T? Entry<T>(List<T> all, int index) where T : class
    {
        if (index >= 0 && index < all.Count) return all[index];
        Log.Warning($"the world map has no {typeof(T).Name} {index}");
        return null;
    }

    [Bindable]
    public void SpawnMapScreen(int index)
    {
        // Tested before anything is cleared, so a wrong index leaves the present view standing.
        if (Entry(md.MapScreens, index) is not { } screen) return;
        currentMapScreen = index;
        ShowStories(false);
        nodeParent.ClearChildren();
        // The old marks write to places that have just been cleared away, so they must go before
        // new ones are added.
        marks.Clear();
        SpawnMapPanel(screen.MapDescription);
        BGGetter.GetImage(Link(screen.backgroundImage), screen.backgroundScale);
        // WayTo gives one text per button, empty where there is no way, so positions match and the
        // result can be used as an index into mapButtons. Below 0, no place is marked.
        int here = UISimpleMap.FindPlayer(screen.mapButtons.ConvertAll(WayTo));
        foreach (var node in screen.mapButtons)
        {
            if (Templates.Make("UI/UIMapButton", nodeParent) is not { } place) continue;
            place.FindDeep("You")!.IsActive = here >= 0 && node == screen.mapButtons[here];
            ((UiRect)place.Transform).Place = new(node.xpos, -node.ypos);
            Mark(() => Show(place, node));
            place.Get<Button>()!.Clicked.Add(() => Act(node));
        }
        Object.Get<UIGamepadNav>()?.LeadTo(nodeParent.Object);
    }

    static void Show(SceneObject place, MapNode node)
    {
        // With no name for the present state, the text of the template stays.
        if (node.Tell(node.lockedName, node.activeName, node.completeName) is { Length: > 0 } name) Write(place, "Name", name);
        place.FindDeep("Pin")!.Get<Image>()!.Color = node.IsLocked ? Gray : Color.White;
        ShowProgress(place, node, node.ShowsProgress, node.ShowsProgress && node.showProgressBarNumbers);
    }

    static void ShowProgress(SceneObject it, MapNode node, bool bar, bool numbers)
    {
        // Each deed counts alike: 2 of 5 met fill 0.4 of the bar and read "2 / 5". Without deeds
        // the fill is set to 0, which avoids dividing by zero.
        int all = node.Deeds.Count, done = node.Deeds.Count(static deed => deed.hasRequirement(Entity.mainPlayer));
        var progress = it.FindDeep("Progress")!;
        progress.IsActive = bar;
        progress.FindDeep("Fill")!.Get<Image>()!.FillAmount = all == 0 ? 0 : (float)done / all;
        it.FindDeep("Numbers")!.IsActive = numbers;
        Write(it, "Numbers", $"{done} / {all}");
    }

    /// <summary>
    /// A picture with "://" is already a full address and stays as it is, as does an empty one;
    /// others are put behind Main.BaseURL.
    /// </summary>
    static string? Link(string? picture) => string.IsNullOrEmpty(picture) || picture.Contains("://") ? picture : Main.BaseURL + picture;

    static void Write(SceneObject it, string part, string text) => it.FindDeep(part)!.Get<TextLabel>()!.Text = text;

    void ShowStories(bool on)
    {
        (mapScroller.IsActive, storyScroller.IsActive) = (!on, on);
        storiesButton.Text = on ? ToMap : ToStories;
    }

    public void SpawnMapPanel(int index)
    {
        if (index == currentPanel || Entry(md.MapPanels, index) is not { } panel) return;
        currentPanel = index;
        detailParent.ClearChildren();
        anchorParent.ClearChildren();
        // Reads the places of the current screen, which is why SpawnMapScreen sets
        // currentMapScreen before it calls this.
        IReadOnlyList<MapNode> targets = panel.reqTargetIsNode && Entry(md.MapScreens, currentMapScreen) is { } screen ? screen.mapButtons
            : panel.mapListButtons;
        // Falls back to the first target, then to a blank node. That one requires nothing, so it
        // counts as complete and the panel shows its complete texts.
        var target = targets.FirstOrDefault(it => it.ID == panel.reqTarget) ?? targets.FirstOrDefault() ?? new();
        if (Templates.Make("UI/MapDetail_Header", detailParent) is { } header)
            Write(header, "Text", target.Tell(panel.lockedName, panel.activeName, panel.completeName));
        if (panel.progressBar && Templates.Make("UI/UIMapDetail_ProgressBar", detailParent) is { } progress)
            ShowProgress(progress, target, true, true);
        if (Templates.Make("UI/MapDetail_Description", detailParent)?.Get<TextLabel>() is { } words)
            words.Text = target.Tell(panel.lockedDescription, panel.activeDescription, panel.completeDescription);
        foreach (var offer in panel.mapListButtons) SpawnMapDetailButton(offer);
    }

    /// <summary>Where a button beside the description of a place leads, as "map,cell,pad"; empty if there is none.</summary>
    string WayTo(MapNode place)
    {
        // Looks the panel up without Entry, so a missing one is passed over without a warning.
        var panel = place.Action == ApopButtonActions.MapPanel ? md.MapPanels.ElementAtOrDefault(place.MapPanelIndex) : null;
        return panel?.mapListButtons.Select(WayOf).FirstOrDefault(static way => way != null) ?? "";
    }

    void SpawnMapDetailButton(MapListButton offer)
    {
        // No button is made for a way to where the player already is.
        if (WayOf(offer) is { } way && UISimpleMap.IsHere(way)) return;
        var made = offer.bottomAnchor ? Templates.Make("UI/MapDetail_MainButton", anchorParent)
            : Templates.Make("UI/MapDetail_Button", detailParent);
        if (made == null) return;
        var button = made.Get<Button>()!;
        button.Text = offer.Tell(offer.lockedName, offer.activeName, offer.completeName);
        // Gray, but it can still be clicked; Act then tells what is missing.
        if (offer.IsLocked) made.Get<Image>()!.Color = Gray;
        button.Clicked.Add(() => Act(offer));
    }

    /// <summary>Where it brings the player, if it names a place and not just a map.</summary>
    static string? WayOf(MapNode it) =>
        it.Action == ApopButtonActions.Join && it.commandString?.Contains(',') == true ? it.commandString : null;

    [Bindable]
    public void SpawnStoryGuide(int index)
    {
        if (Entry(md.StoryGuides, index) is not { } guide) return;
        ShowStories(true);
        storyParent.ClearChildren();
        marks.Clear();
        SpawnMapPanel(guide.GuideDescription);
        foreach (var story in guide.mapCards)
        {
            if (Templates.Make("UI/UIMapCard", storyParent) is not { } card) continue;
            card.FindDeep("Image")!.Get<UIApopImageGetter>()?.GetImage(Link(story.storyImage), story.storyImageScale);
            Write(card, "Name", story.activeName ?? "");
            // The deeds are counted inside the mark; a card without any shows neither bar nor
            // numbers.
            Mark(() => ShowProgress(card, story, story.Deeds.Count > 0, story.Deeds.Count > 0));
            Write(card, "Level", story.levelDetails ?? "");
            card.FindDeep("Look")!.Get<Button>()!.Clicked.Add(() =>
            {
                // The map has to come back first: Act may open a panel, which SpawnMapScreen would
                // replace with that of the screen.
                SpawnMapScreen(currentMapScreen);
                Act(story);
            });
        }
        Object.Get<UIGamepadNav>()?.LeadTo(storyParent.Object);
    }

    [Bindable]
    public void ToggleStories()
    {
        // Which scroller is active decides the direction; the stories opened here are those of
        // guide 0.
        if (storyScroller.IsActive) SpawnMapScreen(currentMapScreen);
        else SpawnStoryGuide(0);
    }

    /// <summary>Makes room for a film, and comes back behind it.</summary>
    void ShowFilm(int film)
    {
        // Copied to a local, so the callback gives the newly opened window the screen that was
        // shown when the film began.
        int shown = currentMapScreen;
        Cutscenes.Play(film, true, () =>
        {
            if (GameWindows.Open<UIMapManager>() is { } map) (map.currentMapScreen, map.disableDynamicMap) = (shown, false);
        });
    }

    /// <summary>Does what a place is for.</summary>
    void Act(MapNode node)
    {
        // A locked place still shows its description; its other actions are refused with a reason.
        if (node is { IsLocked: true, Action: not ApopButtonActions.MapPanel })
        {
            // A locked node has at least one unmet requirement, so FirstUnmet finds one here. Its
            // message can be empty, as for requirements that could not be read, and then the
            // general text is used.
            string why = node.Wants.FirstUnmet(Entity.mainPlayer)!.failMessage();
            UIMessageBox.Show("Whoops!", why != "" ? why : "That is still closed to you.", "SFX_Error");
            return;
        }
        switch (node.Action)
        {
            case ApopButtonActions.MapPanel:
                SpawnMapPanel(node.MapPanelIndex);
                // Moves gamepad focus to the button at the lower edge, if the panel has one.
                if (anchorParent.Object.GetBelow<Button>() is { } main) Object.Get<UIGamepadNav>()?.LeadTo(main.Object);
                break;
            case ApopButtonActions.MapScreen: SpawnMapScreen(node.MapPanelIndex); break;
            case ApopButtonActions.OpenApop:
                GameWindows.Close(Object);
                Apop.Open(node.MapPanelIndex);
                break;
            case ApopButtonActions.OpenCutscene: ShowFilm(node.cutsceneID); break;
            // Only a commandString with a comma counts as a way: "town,Enter,Left" goes there
            // directly, while a Join to plain "town" falls through to the default case.
            case ApopButtonActions.Join when WayOf(node) is { } way: UISimpleMap.GoTo(way); break;
            default:
                GameWindows.Close(Object);
                ApopButton.Do(new() { action = node.Action, intMin = node.cutsceneID, link = node.commandString });
                break;
        }
    }
}
