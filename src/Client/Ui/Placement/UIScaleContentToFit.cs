using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Lays its content out in at least a given size, and shrinks it to the available space.</summary>
[LooksOnly, ForArchives]
public sealed class UIScaleContentToFit : Component, IRectChanged
{
    public UiRect? content;
    public Vector2 minSize = new(0, 200);

    protected override void OnEnabled() => OnRectChanged();

    public void OnRectChanged()
    {
        if (!content.IsAlive() || Transform is not UiRect { Size: { X: > 0, Y: > 0 } size }) return;
        float scale = minSize.X == 0 ? 1 : MathF.Min(1, size.X / minSize.X);
        if (minSize.Y > 0) scale = MathF.Min(scale, size.Y / minSize.Y);
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new(0.5f), new(0.5f), new(0.5f));
        (content.Place, content.SizeDelta, content.Scale) = (default, size / scale, new(scale, scale, 1));
    }
}
