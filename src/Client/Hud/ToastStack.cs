using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Ui.Windows;
using Screen = Everglow.Engine.Platform.Screen;

namespace Everglow.Hud;

/// <summary>Holds the notices of the <see cref="Toaster"/>, below what <see cref="UINotify"/> says at the same time.</summary>
public sealed class ToastStack : Component
{
    static readonly Vector2 Margin = new(120, 40);
    /// <summary>A notice hangs that much lower than its place, to leave the target's panel free.</summary>
    const float Drop = 124, Gap = 10;

    protected override void OnEnabled() => OnLateUpdate();

    protected override void OnLateUpdate()
    {
        var rect = (UiRect)Transform;
        float top = Margin.Y;
        if (UINotify.Instance.OrNull()?.VisibleGameObject is { IsActiveInScene: true, Transform: UiRect { RootCanvas: { } ground } strip } && rect.RootCanvas is { } canvas)
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            strip.Corners(corners);
            float edge = ground.WorldToScreen(new(corners[0].X, corners[0].Y)).Y;
            // Under a window it speaks from the lower edge.
            if (edge > Screen.Height / 2f) top = MathF.Max(top, (Screen.Height - edge) / canvas.Scale + Gap - Drop);
        }
        (rect.OffsetMin, rect.OffsetMax) = (Margin, new(-Margin.X, -top));
    }
}
