using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>The window of the map: pages with places, the description of the selected one, and the way there.</summary>
[Window("UI/Map")]
public sealed class UISimpleMap : Component
{
    /// <summary>The pages, of which one is shown.</summary>
    public List<SceneObject> mapTabs = [];
    [Required] public TextLabel mapDesc = null!;
    [Required] public TextLabel mapHeader = null!;
    [Required] public SceneObject goThereButton = null!;

    /// <summary>Where the selected place is: "map,cell,pad"; empty for a place that is only described.</summary>
    string goThere = "";
    SceneObject? lastNodeClicked;

    protected override void OnStart()
    {
        foreach (var page in mapTabs) MarkPlayer(page);
    }

    /// <summary>Shows on a page where the player is. A controller begins there, so that nobody leaves without having chosen a place.</summary>
    void MarkPlayer(SceneObject page)
    {
        List<UISimpleMap_Node> places = [];
        page.GetAllBelow(places, true);
        int here = FindPlayer(places.ConvertAll(static one => one.goTherePath));
        if (here < 0) return;
        if (places[here].playerMark is { } mark) mark.IsActive = true;
        if (page.IsActive && Object.Get<UIGamepadNav>() is { } nav) nav.defaultSelection = places[here].Object;
    }

    /// <summary>Which of these places the player is at, or -1. Of places in several maps it is at least one in the right map.</summary>
    public static int FindPlayer(List<string> paths)
    {
        int here = paths.FindIndex(IsHere);
        bool areSeveral = paths.Exists(static path => path != "" && !IsInThisMap(path));
        return here >= 0 || !areSeveral ? here : paths.FindIndex(IsInThisMap);
    }

    public void showGoThere(bool show) => goThereButton.IsActive = show;

    [Bindable]
    public void ShowMapTab(int number)
    {
        for (int i = 0; i < mapTabs.Count; i++) mapTabs[i].IsActive = i == number;
        (goThere, lastNodeClicked) = ("", null);
    }

    /// <summary>Describes a place; clicking it again travels there.</summary>
    public void nodeClicked(string header, string body, string path, SceneObject node)
    {
        if (IsHere(path)) path = "";
        if (header != "") mapHeader.Text = header;
        if (body != "") mapDesc.Text = body;
        goThere = path;
        showGoThere(path != "");
        if (path != "") Object.GetBelow<UIGamepadNav>()?.SelectButtonOf(goThereButton);
        bool isSecond = node == lastNodeClicked;
        lastNodeClicked = node;
        if (isSecond) goToClicked();
    }

    [Bindable]
    public void goToClicked()
    {
        if (goThere != "") GoTo(goThere);
    }

    /// <summary>Brings the player to a place, given as "map,cell,pad", unless he is there or fights.</summary>
    public static void GoTo(string path)
    {
        if (path.Split(',') is not [var area, var cell, var pad, ..])
        {
            Log.Error($"Invalid map link: {path}");
            return;
        }
        if (IsHere(path) || Entity.mainPlayer?.canChangeMaps() != true) return;
        if (IsInThisMap(path)) Area.currentArea?.GoToCell(cell, pad);
        else Area.SendTransfer(area, "", cell, pad);
        GameWindows.CloseAll();
    }

    internal static bool IsInThisMap(string path) =>
        path.Split(',')[0].Equals(Area.currentArea?.mapName, StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether the player is in that cell.</summary>
    public static bool IsHere(string path) =>
        IsInThisMap(path) && path.Split(',') is [_, var cell, ..] && cell == Entity.mainPlayer?.Frame;
}

/// <summary>A place on a page of the map.</summary>
public sealed class UISimpleMap_Node : Component
{
    public string headerText = "", bodyText = "", goTherePath = "";
    /// <summary>Shown where the player is.</summary>
    public SceneObject? playerMark;

    /// <summary>Offers no way into that map, for example until a quest is done.</summary>
    [Bindable]
    public void Close()
    {
        if (!UISimpleMap.IsInThisMap(goTherePath)) goTherePath = "";
    }

    [Bindable] public void NodeClicked() => Object.GetAbove<UISimpleMap>()?.nodeClicked(headerText, bodyText, goTherePath, Object);
}
