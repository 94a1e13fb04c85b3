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

    /// <summary>Shows on a page where the player is.</summary>
    static void MarkPlayer(SceneObject page)
    {
        List<UISimpleMap_Node> places = [];
        page.GetAllBelow(places, true);
        places.RemoveAll(static one => one.goTherePath == "");
        // A page of several maps shows at least the right map.
        bool areSeveral = places.Exists(static one => !one.IsInThisMap);
        var here = places.Find(static one => one.IsHere) ?? (areSeveral ? places.Find(static one => one.IsInThisMap) : null);
        if (here?.playerMark is { } mark) mark.IsActive = true;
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
        if (node.Get<UISimpleMap_Node>() is { IsHere: true }) path = "";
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
        if (goThere == "") return;
        if (goThere.Split(',') is not [var area, var cell, var pad, ..])
        {
            Log.Error($"Invalid map link: {goThere}");
            return;
        }
        if (!area.Equals(Area.currentArea?.mapName, StringComparison.OrdinalIgnoreCase)) Area.SendTransfer(area, "", cell, pad);
        else if (Entity.mainPlayer?.Frame != cell) Area.currentArea.GoToCell(cell, pad);
        else return;
        GameWindows.CloseAll();
    }
}

/// <summary>A place on a page of the map.</summary>
public sealed class UISimpleMap_Node : Component
{
    public string headerText = "", bodyText = "", goTherePath = "";
    /// <summary>Shown where the player is.</summary>
    public SceneObject? playerMark;

    internal bool IsInThisMap => goTherePath.Split(',')[0].Equals(Area.currentArea?.mapName, StringComparison.OrdinalIgnoreCase);
    internal bool IsHere => IsInThisMap && goTherePath.Split(',') is [_, var cell, ..] && cell == Entity.mainPlayer?.Frame;

    [Bindable] public void NodeClicked() => Object.GetAbove<UISimpleMap>()?.nodeClicked(headerText, bodyText, goTherePath, Object);
}
