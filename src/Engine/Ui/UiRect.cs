using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>A rectangle of the interface, placed by anchors in its parent. Its origin is its pivot.</summary>
public sealed class UiRect : Transform
{
    Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f), place, sizeDelta;

    // What stands on the same object, so that drawing and hit tests need no search.
    internal readonly List<Graphic> Graphics = new(1);
    internal CanvasGroup? Group;
    internal Canvas? Canvas;
    internal RectMask? Mask;
    internal ShapeMask? Shape;
    internal LayoutGroup? Arranger;
    internal SizeFitter? Fitter;
    internal LayoutElement? Wishes;
    internal bool IsMarked;
    /// <summary>Whether it holds the rows of a list, of which only those in sight count.</summary>
    internal bool IsScrolled;
    /// <summary>What it asked for on each axis, and the pass of layout in which it was measured.</summary>
    internal (int Pass, Sizes Sizes) Across, Upward;

    /// <summary>The lower left anchor, from 0 to 1 in the parent.</summary>
    public Vector2 AnchorMin
    {
        get => anchorMin;
        set
        {
            if (anchorMin == value) return;
            anchorMin = value;
            Update();
        }
    }

    public Vector2 AnchorMax
    {
        get => anchorMax;
        set
        {
            if (anchorMax == value) return;
            anchorMax = value;
            Update();
        }
    }

    /// <summary>The point of the rectangle that is placed and turned about, from 0 to 1.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            if (pivot == value) return;
            pivot = value;
            Update();
            MoveChildren();
        }
    }

    /// <summary>The pivot, from its anchor point.</summary>
    public Vector2 Place
    {
        get => place;
        set
        {
            if (place == value) return;
            place = value;
            Update();
        }
    }

    /// <summary>What is added to the size that the anchors span.</summary>
    public Vector2 SizeDelta
    {
        get => sizeDelta;
        set
        {
            if (sizeDelta == value) return;
            sizeDelta = value;
            Update();
        }
    }

    /// <summary>The lower left corner, from its anchor.</summary>
    public Vector2 OffsetMin
    {
        get => place - sizeDelta * pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The upper right corner, from its anchor.</summary>
    public Vector2 OffsetMax
    {
        get => place + sizeDelta * (Vector2.One - pivot);
        set => SetOffsets(OffsetMin, value);
    }

    void SetOffsets(Vector2 min, Vector2 max)
    {
        sizeDelta = max - min;
        place = min + sizeDelta * pivot;
        Update();
    }

    public Vector2 Size { get; private set; }

    /// <summary>Its own rectangle, from the pivot.</summary>
    public Rect Area => new(-Size.X * pivot.X, -Size.Y * pivot.Y, Size.X, Size.Y);

    Vector2 ParentSize => Parent is UiRect above ? above.Size : Vector2.Zero;

    Vector2 AnchorPoint
    {
        get
        {
            if (Parent is not UiRect above) return Vector2.Zero;
            return above.Area.Min + above.Size * (anchorMin + (anchorMax - anchorMin) * pivot);
        }
    }

    /// <summary>Sets the width (0) or height (1) and keeps the anchors.</summary>
    public void SetSize(int axis, float size)
    {
        var delta = sizeDelta;
        delta[axis] = size - ParentSize[axis] * (anchorMax[axis] - anchorMin[axis]);
        SizeDelta = delta;
    }

    /// <summary>Changes the pivot and keeps the place on the screen.</summary>
    public void SetPivot(Vector2 pivot)
    {
        var moved = (pivot - this.pivot) * Size;
        var turned = Vector2.TransformNormal(moved * new Vector2(Scale.X, Scale.Y), Matrix3x2.CreateRotation(Angles.Z * Num.Radians));
        var anchored = AnchorPoint;
        this.pivot = pivot;
        place += turned - (AnchorPoint - anchored);
        Update();
        MoveChildren();
    }

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public void Corners(Span<Vector3> world)
    {
        var (area, z) = (Area, WorldPosition.Z);
        world[0] = new(ToWorld(area.Min), z);
        world[1] = new(ToWorld(new(area.X, area.Y + area.Height)), z);
        world[2] = new(ToWorld(area.Max), z);
        world[3] = new(ToWorld(new(area.X + area.Width, area.Y)), z);
    }

    /// <summary>The canvas that it stands on, or null.</summary>
    public Canvas? RootCanvas
    {
        get
        {
            Canvas? found = null;
            for (Transform? at = this; at != null; at = at.Parent)
                if (at is UiRect { Canvas: { } canvas }) found = canvas;
            return found;
        }
    }

    public bool ScreenToLocal(Vector2 screen, out Vector2 local)
    {
        local = default;
        if (RootCanvas is not { } canvas) return false;
        local = ToLocal(canvas.ScreenToWorld(screen));
        return true;
    }

    public bool Contains(Vector2 screen) => ScreenToLocal(screen, out var local) && Area.Contains(local);

    /// <summary>Works out size and place from the anchors; what stands inside follows.</summary>
    internal void Update()
    {
        var size = (anchorMax - anchorMin) * ParentSize + sizeDelta;
        SetPlace(new(AnchorPoint + place, Position.Z));
        if (size == Size) return;
        Size = size;
        MoveChildren();
        if (!Object.IsActiveInScene) return;
        Layout.MarkResized(this);
        var components = Object.Components;
        for (int i = 1; i < components.Count; i++)
        {
            if (components[i] is not IRectChanged changed || !components[i].IsOn) continue;
            try { changed.OnRectChanged(); }
            catch (Exception error) { Host.Report(components[i], "a new size", error); }
        }
    }

    /// <summary>Sets place and size on one axis at once, from the parent's upper left corner.</summary>
    internal void Put(int axis, float at, float size)
    {
        float anchor = axis == 0 ? 0 : 1, to = axis == 0 ? at + size * pivot.X : -at - size * (1 - pivot.Y);
        if (place[axis] == to && sizeDelta[axis] == size && anchorMin[axis] == anchor && anchorMax[axis] == anchor) return;
        anchorMin[axis] = anchorMax[axis] = anchor;
        (sizeDelta[axis], place[axis]) = (size, to);
        Update();
    }

    void MoveChildren()
    {
        var children = ChildList;
        for (int i = 0; i < children.Count; i++)
            if (children[i] is UiRect child) child.Update();
    }

    internal override void CopyPlace(Transform from)
    {
        var rect = (UiRect)from;
        (anchorMin, anchorMax, pivot, sizeDelta, place) = (rect.anchorMin, rect.anchorMax, rect.pivot, rect.sizeDelta, rect.place);
        (Angles, Scale) = (rect.Angles, rect.Scale);
        SetPlace(from.Position);
        Update();
    }

    private protected override void PositionWritten()
    {
        place = new Vector2(Position.X, Position.Y) - AnchorPoint;
        if (Size != (anchorMax - anchorMin) * ParentSize + sizeDelta) Update();
    }

    private protected override void ParentChanged()
    {
        Update();
        Layout.MarkAbove(this);
    }

    internal override void ChildrenChanged() => Layout.MarkContent(this);
    internal override void ActivityBelowChanged() => Layout.MarkContent(this);
}
