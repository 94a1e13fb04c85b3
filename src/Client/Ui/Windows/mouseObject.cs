using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Tints an image while the pointer is over it; the base of rows and dialog buttons.</summary>
public class mouseObject : Component, IPointerEnter, IPointerExit, IPointerClick
{
    public Image? img;
    public Color enterColor = Color.White, exitColor = Color.White;

    public virtual void OnPointerEnter(PointerEvent e) => Tint(enterColor);
    public virtual void OnPointerExit(PointerEvent e) => Tint(exitColor);
    public virtual void OnPointerClick(PointerEvent e) { }

    void Tint(Color color)
    {
        if (img.IsAlive()) img.Color = color;
    }
}
