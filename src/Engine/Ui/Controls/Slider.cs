/*
 * Keeps a number between two limits and shows it by moving the anchors of two optional rectangles.
 * Changes to the value, the limits or the rounding go through Set, which rounds, clamps, stores,
 * calls Place and raises Changed if asked to. Pointer events get there through Follow, which turns
 * a position on the track into a share. Until the control is created or its fields are read, the
 * stored value may lie outside the limits, so Value clamps it again on reading.
 */
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

public enum SlideDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>Sets a value between a minimum and a maximum.</summary>
[ForArchives]
public class Slider : Control, IDragPrepare, IDrag
{
    float min, max = 1, value;
    bool whole, isRead;
    UiRect? fill, handle;
    SlideDirection direction;

    public Signal<float> Changed { get; } = new();

    public float Min
    {
        get => min;
        set
        {
            min = value;
            Set(this.value, false);
        }
    }

    public float Max
    {
        get => max;
        set
        {
            max = value;
            Set(this.value, false);
        }
    }

    public float Value
    {
        get => Cut(value);
        set => Set(value, true);
    }

    /// <summary>Whether only whole numbers can be set.</summary>
    public bool Whole
    {
        get => whole;
        set
        {
            whole = value;
            Set(this.value, false);
        }
    }

    /// <summary>The value as a share of the range, 0 to 1.</summary>
    [Resources.CodeOnly]
    public float Share
    {
        get => Num.Share(min, max, value);
        // Goes through Value, so it is rounded if whole and can raise Changed. From 10 to 20, a
        // share of 0.25 sets 12.5.
        set => Value = min + (max - min) * Num.Clamp01(value);
    }

    public SlideDirection Direction
    {
        get => direction;
        set
        {
            direction = value;
            Place();
        }
    }

    /// <summary>A rectangle that is stretched from the start to the value.</summary>
    public UiRect? Fill
    {
        get => fill;
        set
        {
            fill = value;
            Place();
        }
    }

    public UiRect? Handle
    {
        get => handle;
        set
        {
            handle = value;
            Place();
        }
    }

    public void SetSilently(float to) => Set(to, false);

    // A template may set the limits after the value, so the value is only clamped where it is used.
    void Set(float to, bool tells)
    {
        if (whole) to = Num.Round(to);
        if (IsCreated || isRead) to = Cut(to);
        bool isNew = to != value;
        value = to;
        Place();
        if (isNew && tells) Changed.Raise(value);
    }

    /// <summary>
    /// Math.Clamp throws if the minimum exceeds the maximum, so limits that are the wrong way round
    /// give min.
    /// </summary>
    float Cut(float to) => max >= min ? Math.Clamp(to, min, max) : min;

    protected internal override void OnFieldsRead()
    {
        (isRead, value) = (true, Cut(value));
        Place();
    }

    int Axis => direction is SlideDirection.LeftToRight or SlideDirection.RightToLeft ? 0 : 1;
    bool IsReversed => direction is SlideDirection.RightToLeft or SlideDirection.TopToBottom;

    void Place()
    {
        // Anchors count from the low end of the axis. At a share of 0.25, RightToLeft stretches
        // the fill from 0.75 to 1 and puts the handle at 0.75.
        float share = IsReversed ? 1 - Share : Share;
        if (fill.IsAlive()) SetAnchors(fill, IsReversed ? share : 0, IsReversed ? 1 : share);
        if (handle.IsAlive()) SetAnchors(handle, share, share);
    }

    void SetAnchors(UiRect rect, float low, float high)
    {
        var (a, b) = (rect.AnchorMin, rect.AnchorMax);
        (a[Axis], b[Axis]) = (low, high);
        (rect.AnchorMin, rect.AnchorMax) = (a, b);
    }

    void Follow(PointerEvent e)
    {
        if (e.Button != PointerButton.Left || !IsUsable) return;
        var track = (handle.OrNull() ?? fill.OrNull())?.Parent as UiRect ?? (UiRect)Transform;
        // A track without length is left out, as the next step divides by it.
        if (!track.ScreenToLocal(e.Position, out var local) || track.Size[Axis] <= 0) return;
        // With a track from -100 and 200 long, a local position of 50 gives 0.75, or a share of
        // 0.25 if reversed.
        float share = Num.Clamp01((local[Axis] - track.Area.Min[Axis]) / track.Size[Axis]);
        Share = IsReversed ? 1 - share : share;
    }

    public void OnDragPrepare(PointerEvent e) => Follow(e);
    public void OnDrag(PointerEvent e) => Follow(e);
}
