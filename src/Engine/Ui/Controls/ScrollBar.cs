using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Shows which part of a list is visible, and scrolls it.</summary>
[ForArchives]
public sealed class ScrollBar : Control, IDragPrepare, IDrag
{
    float value, length = 0.2f, grabbed;
    UiRect? handle;

    public Signal<float> Changed { get; } = new();
    public SlideDirection Direction { get; set; } = SlideDirection.BottomToTop;

    public UiRect? Handle
    {
        get => handle;
        set
        {
            handle = value;
            Place();
        }
    }

    /// <summary>0 to 1.</summary>
    public float Value
    {
        get => value;
        set
        {
            float to = Num.Clamp01(value);
            if (to == this.value) return;
            this.value = to;
            Place();
            Changed.Raise(to);
        }
    }

    /// <summary>The size of the handle as a share of the bar, 0 to 1.</summary>
    public float Length
    {
        get => length;
        set
        {
            length = Num.Clamp01(value);
            Place();
        }
    }

    public void SetSilently(float to)
    {
        if (value == to) return;
        value = Num.Clamp01(to);
        Place();
    }

    int Axis => Direction is SlideDirection.LeftToRight or SlideDirection.RightToLeft ? 0 : 1;
    bool IsReversed => Direction is SlideDirection.RightToLeft or SlideDirection.TopToBottom;

    protected internal override void OnFieldsRead() => Place();

    void Place()
    {
        if (!handle.IsAlive()) return;
        float low = (IsReversed ? 1 - value : value) * (1 - length);
        var (a, b) = (handle.AnchorMin, handle.AnchorMax);
        (a[Axis], b[Axis]) = (low, low + length);
        (handle.AnchorMin, handle.AnchorMax) = (a, b);
    }

    float? At(PointerEvent e)
    {
        var track = handle.OrNull()?.Parent as UiRect ?? (UiRect)Transform;
        if (e.Button != PointerButton.Left || !IsUsable || track.Size[Axis] <= 0 || !track.ScreenToLocal(e.Position, out var local))
            return null;
        return (local[Axis] - track.Area.Min[Axis]) / track.Size[Axis];
    }

    public void OnDragPrepare(PointerEvent e)
    {
        if (At(e) is not { } at) return;
        float low = (IsReversed ? 1 - value : value) * (1 - length);
        grabbed = at >= low && at <= low + length ? at - low : length / 2;
        OnDrag(e);
    }

    public void OnDrag(PointerEvent e)
    {
        if (At(e) is not { } at || length >= 1) return;
        float share = Num.Clamp01((at - grabbed) / (1 - length));
        Value = IsReversed ? 1 - share : share;
    }
}
