using Everglow.World;

namespace Everglow.Toolbox;

/// <summary>A place of the world map that describes itself when it is chosen.</summary>
[LooksOnly]
public sealed class UI_SimpleMap_DescriptionSetter : Component
{
    public UISimpleMap? usm;
    public string headerText = "", bodyText = "";
    /// <summary>Where the journey may go; empty for none.</summary>
    public string goThere = "";

    protected override void OnEnabled()
    {
        usm = usm.OrNull() ?? Scenes.First<UISimpleMap>();
        if (usm == null) return;
        (usm.mapDesc.Text, usm.mapHeader.Text) = (bodyText, headerText);
        usm.showGoThere(goThere != "");
    }
}
