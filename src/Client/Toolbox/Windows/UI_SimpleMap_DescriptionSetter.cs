using Everglow.World;

namespace Everglow.Toolbox;

/// <summary>A place of the world map with its description.</summary>
[LooksOnly]
public sealed class UI_SimpleMap_DescriptionSetter : Component
{
    public UISimpleMap? usm;
    public string headerText = "", bodyText = "";
    /// <summary>The map to travel to; empty for none.</summary>
    public string goThere = "";

    protected override void OnEnabled()
    {
        usm = usm.OrNull() ?? Scenes.First<UISimpleMap>();
        if (usm == null) return;
        (usm.mapDesc.Text, usm.mapHeader.Text) = (bodyText, headerText);
        usm.showGoThere(goThere != "");
    }
}
