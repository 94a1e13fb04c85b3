using System.Numerics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;

namespace Everglow.Engine.Ui;

/// <summary>Base of groups that arrange their children.</summary>
public abstract class LayoutGroup : RectPart
{
    Vector4 padding;
    float spacing;
    Align align = Align.TopLeft;
    bool sizeWidth, sizeHeight, expandWidth, expandHeight;

    /// <summary>Left, right, top, bottom.</summary>
    public Vector4 Padding { get => padding; set => Set(ref padding, value); }
    public float Spacing { get => spacing; set => Set(ref spacing, value); }
    /// <summary>Alignment of children that do not fill the space.</summary>
    public Align Align { get => align; set => Set(ref align, value); }
    /// <summary>Whether the group sets the width of its children.</summary>
    public bool SizeWidth { get => sizeWidth; set => Set(ref sizeWidth, value); }
    public bool SizeHeight { get => sizeHeight; set => Set(ref sizeHeight, value); }
    /// <summary>Whether spare width is distributed among the children.</summary>
    public bool ExpandWidth { get => expandWidth; set => Set(ref expandWidth, value); }
    public bool ExpandHeight { get => expandHeight; set => Set(ref expandHeight, value); }

    private protected abstract int Axis { get; }

    private protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsOn) Layout.Mark(Rect);
    }

    private protected override void Known(UiRect rect, bool isOn)
    {
        rect.Arranger = isOn ? this : null;
        Layout.Mark(rect);
    }

    private protected static bool Counts(Transform child, out UiRect rect)
    {
        rect = (child as UiRect)!;
        return rect != null && child.Object.IsActive && rect.LayoutElement is not { Ignore: true };
    }

    private protected float Before(int axis) => axis == 0 ? padding.X : padding.Z;
    private protected float Around(int axis) => axis == 0 ? padding.X + padding.Y : padding.Z + padding.W;
    internal virtual bool SetsSize(int axis) => axis == 0 ? sizeWidth : sizeHeight;
    bool Expands(int axis) => axis == 0 ? expandWidth : expandHeight;

    Sizes SizesOf(UiRect child, int axis)
    {
        var sizes = SetsSize(axis) ? Sizes.Of(child, axis) : new(child.Size[axis], child.Size[axis], 0);
        return Expands(axis) ? sizes with { Flexible = MathF.Max(1, sizes.Flexible) } : sizes;
    }

    internal virtual Sizes Measure(UiRect rect, int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        int count = 0;
        foreach (var child in rect.ChildList)
        {
            if (!Counts(child, out var it)) continue;
            var sizes = SizesOf(it, axis);
            count++;
            if (axis == Axis) (min, preferred, flexible) = (min + sizes.Min, preferred + sizes.Preferred, flexible + sizes.Flexible);
            else
                (min, preferred, flexible) = (MathF.Max(min, sizes.Min), MathF.Max(preferred, sizes.Preferred),
                    MathF.Max(flexible, sizes.Flexible));
        }
        float extra = Around(axis) + (axis == Axis && count > 1 ? spacing * (count - 1) : 0);
        return new(min + extra, preferred + extra, flexible);
    }

    internal virtual void Arrange(UiRect rect, int axis)
    {
        if (axis == Axis) ArrangeAlong(rect, axis);
        else ArrangeAcross(rect, axis);
    }

    void ArrangeAlong(UiRect rect, int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        int count = 0;
        foreach (var child in rect.ChildList)
        {
            if (!Counts(child, out var it)) continue;
            var sizes = SizesOf(it, axis);
            (min, preferred, flexible, count) = (min + sizes.Min, preferred + sizes.Preferred, flexible + sizes.Flexible, count + 1);
        }
        if (count == 0) return;
        float room = rect.Size[axis] - Around(axis) - spacing * (count - 1), spare = room - preferred;
        float share = preferred > min ? Math.Clamp((room - min) / (preferred - min), 0, 1) : 1;
        float side = AlignOn(axis), at = Before(axis);
        if (spare > 0 && flexible <= 0) at += spare * side;
        foreach (var child in rect.ChildList)
        {
            if (!Counts(child, out var it)) continue;
            var sizes = SizesOf(it, axis);
            float slot = sizes.Min + (sizes.Preferred - sizes.Min) * share;
            if (spare > 0 && flexible > 0) slot += spare * sizes.Flexible / flexible;
            if (SetsSize(axis)) Layout.Put(it, axis, at, slot);
            else Layout.Put(it, axis, at + (slot - it.Size[axis]) * side, it.Size[axis]);
            at += slot + spacing;
        }
    }

    void ArrangeAcross(UiRect rect, int axis)
    {
        float room = rect.Size[axis] - Around(axis), side = AlignOn(axis);
        foreach (var child in rect.ChildList)
        {
            if (!Counts(child, out var it)) continue;
            var sizes = SizesOf(it, axis);
            float size = !SetsSize(axis) ? it.Size[axis]
                : MathF.Max(sizes.Min, sizes.Flexible > 0 ? room : MathF.Min(room, sizes.Preferred));
            Layout.Put(it, axis, Before(axis) + (room - size) * side, size);
        }
    }

    /// <summary>0 is the left or upper end, 1 the other.</summary>
    private protected float AlignOn(int axis) => axis == 0
        ? align switch { Align.Left or Align.TopLeft or Align.BottomLeft => 0,
            Align.Right or Align.TopRight or Align.BottomRight => 1, _ => 0.5f }
        : align switch { Align.TopLeft or Align.Top or Align.TopRight => 0,
            Align.BottomLeft or Align.Bottom or Align.BottomRight => 1, _ => 0.5f };
}

/// <summary>Children from left to right.</summary>
[ForArchives]
public sealed class HorizontalGroup : LayoutGroup
{
    private protected override int Axis => 0;
}

/// <summary>Children from top to bottom.</summary>
[ForArchives]
public sealed class VerticalGroup : LayoutGroup
{
    private protected override int Axis => 1;
}
