namespace Everglow.World;

/// <summary>Describes a page of the map as soon as it is shown.</summary>
public sealed class UI_SimpleMap_DescriptionSetter : Component
{
    public string headerText = "", bodyText = "";

    protected override void OnEnabled()
    {
        if (Object.GetAbove<UISimpleMap>(true) is not { } map) return;
        (map.mapDesc.Text, map.mapHeader.Text) = (bodyText, headerText);
        map.showGoThere(false);
    }
}
