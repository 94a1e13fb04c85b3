using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Scales a window to the screen, and makes it taller where there is room.</summary>
[LooksOnly]
public sealed class IAPFitToScreen : Component
{
    /// <summary>The share of the screen that it takes at most.</summary>
    public float screenFill = 0.98f;
    /// <summary>What hangs over its edges, on each side.</summary>
    public float sideRoom, verticalRoom;
    public bool allowUpscale = true, growTaller;
    [CodeOnly] public float scaleMultiplier { get; set; } = 1;

    Vector2 lastRoom, authoredSize;
    float fittedScale = 1;

    protected override void OnEnabled()
    {
        lastRoom = default;
        Fit();
    }

    protected override void OnLateUpdate() => Fit();

    void Fit()
    {
        if (Transform is not UiRect { Parent: UiRect above } rect) return;
        if (authoredSize == default) authoredSize = rect.Size;
        if (!Num.Near(above.Size, lastRoom)) FitInto(rect, lastRoom = above.Size);
        float scale = fittedScale * scaleMultiplier;
        if (!Num.Near(rect.Scale.X, scale)) rect.Scale = new(scale, scale, 1);
    }

    void FitInto(UiRect rect, Vector2 room)
    {
        var whole = authoredSize + 2 * new Vector2(sideRoom, verticalRoom);
        if (MathF.Min(whole.X, whole.Y) <= 0 || MathF.Min(room.X, room.Y) <= 0) return;
        var fits = room * screenFill / whole;
        fittedScale = MathF.Min(MathF.Min(fits.X, fits.Y), allowUpscale ? float.MaxValue : 1);
        if (growTaller) rect.SetSize(1, MathF.Max(authoredSize.Y, room.Y * screenFill / fittedScale - 2 * verticalRoom));
    }
}
