using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>The window of the map: pages with places, the description of the selected one, and the way there.</summary>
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

    [Bindable] public void NodeClicked() => Object.GetAbove<UISimpleMap>()?.nodeClicked(headerText, bodyText, goTherePath, Object);
}
