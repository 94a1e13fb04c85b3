/*
 * The image itself holds the colour, and a click passes it to myColorList; until that is set, a
 * click does nothing.
 */
using Everglow.Engine.Ui;

namespace Everglow.Looks;

/// <summary>One colour to choose.</summary>
public sealed class UIColorButton : Component
{
    [Required] public Image colorGameObject = null!;
    [CodeOnly] public UICharColorList? myColorList;

    public void SetColor(Color color) => colorGameObject.Color = color;
    [Bindable] public void ClickedColor() => myColorList?.ClickedColor(colorGameObject.Color);
}
