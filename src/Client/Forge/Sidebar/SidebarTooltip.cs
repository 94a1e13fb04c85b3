using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Explains something in the palette while the pointer is over it.</summary>
public sealed class SidebarTooltip : Component, IPointerEnter, IPointerExit
{
    [CodeOnly] public string Title { get; set; } = "";
    [CodeOnly] public string Text { get; set; } = "";

    NodePalette? Palette => Object.GetAbove<NodePalette>();

    public void OnPointerEnter(PointerEvent e) => Palette?.ShowTooltip(Title, Text);
    public void OnPointerExit(PointerEvent e) => Palette?.HideTooltip();
}
