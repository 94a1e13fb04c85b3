using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;
using Newtonsoft.Json;

namespace Everglow.Story;

/// <summary>The world map: screens with places, and the long stories as cards.</summary>
[Window("UI/Map 2023")]
public sealed class UIMapManager : UIWindow
{
    const string ToStories = "The long stories", ToMap = "Back to the map";

    /// <summary>The <see cref="MapData"/> as JSON.</summary>
    public string testjson = "{}";
    [Required] public UIApopImageGetter BGGetter = null!;
    [Required] public Transform nodeParent = null!, storyParent = null!, detailParent = null!;
    [Required] public SceneObject mapScroller = null!, storyScroller = null!;
    [Required] public Button storiesButton = null!;

    MapData md = new();
    int currentPanel = -1, currentMapScreen;

    protected override void init()
    {
        md = JsonConvert.DeserializeObject<MapData>(testjson) ?? new();
        SpawnMapScreen(0);
    }

    /// <summary>An entry that the map's data name but do not have is logged, and nothing changes.</summary>
    static T? Entry<T>(List<T> all, int index) where T : class
    {
        if (index >= 0 && index < all.Count) return all[index];
        Log.Warning($"the world map has no {typeof(T).Name} {index}");
        return null;
    }

    public void SpawnMapScreen(int index)
    {
        if (Entry(md.MapScreens, index) is not { } screen) return;
        currentMapScreen = index;
        ShowStories(false);
        nodeParent.ClearChildren();
        SpawnMapPanel(screen.MapDescription);
        BGGetter.GetImage(Link(screen.backgroundImage), screen.backgroundScale);
        foreach (var node in screen.mapButtons)
        {
            if (Templates.Make("UI/UIMapButton", nodeParent) is not { } place) continue;
            ((UiRect)place.Transform).Place = new(node.xpos, -node.ypos);
            if (node.completeName != null) Write(place, "Name", node.completeName);
            place.Get<Button>()!.Clicked.Add(() => Act(node));
        }
    }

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
        if (Templates.Make("UI/MapDetail_Header", detailParent) is { } header) Write(header, "Text", panel.completeName ?? "");
        if (Templates.Make("UI/MapDetail_Description", detailParent)?.Get<TextLabel>() is { } words) words.Text = panel.completeDescription ?? "";
    }

    public void SpawnStoryGuide(int index)
    {
        if (Entry(md.StoryGuides, index) is not { } guide) return;
        ShowStories(true);
        storyParent.ClearChildren();
        SpawnMapPanel(guide.GuideDescription);
        foreach (var story in guide.mapCards)
        {
            if (Templates.Make("UI/UIMapCard", storyParent) is not { } card) continue;
            card.FindDeep("Image")!.Get<UIApopImageGetter>()?.GetImage(Link(story.storyImage), story.storyImageScale);
            Write(card, "Name", story.activeName ?? "");
            Write(card, "Level", story.levelDetails ?? "");
            card.FindDeep("Look")!.Get<Button>()!.Clicked.Add(() =>
            {
                SpawnMapScreen(currentMapScreen);
                Act(story);
            });
        }
    }

    [Bindable]
    public void ToggleStories()
    {
        if (storyScroller.IsActive) SpawnMapScreen(currentMapScreen);
        else SpawnStoryGuide(0);
    }

    /// <summary>Does what a place is for.</summary>
    void Act(MapNode node)
    {
        switch (node.Action)
        {
            case ApopButtonActions.MapPanel: SpawnMapPanel(node.MapPanelIndex); break;
            case ApopButtonActions.MapScreen: SpawnMapScreen(node.MapPanelIndex); break;
            case ApopButtonActions.OpenApop:
                GameWindows.Close(Object);
                Apop.Open(node.MapPanelIndex);
                break;
            default:
                GameWindows.Close(Object);
                ApopButton.Do(new() { action = node.Action, intMin = node.cutsceneID, link = node.commandString });
                break;
        }
    }
}
