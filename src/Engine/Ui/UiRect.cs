using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>A rectangle of the interface, placed by anchors in its parent. Its origin is its pivot.</summary>
[ForArchives]
public sealed class UiRect : Transform
{
    Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f), place, sizeDelta;

    // The components on the same object, so that drawing and hit tests need not search for them.
    internal readonly List<Graphic> Graphics = new(1);
    internal CanvasGroup? Group;
    internal Canvas? Canvas;
    internal RectMask? Mask;
    internal ShapeMask? Shape;
    internal LayoutGroup? Arranger;
    internal SizeFitter? Fitter;
    internal LayoutElement? LayoutElement;
    internal bool IsMarked;
    /// <summary>Whether it contains the rows of a list, of which only the visible ones are drawn.</summary>
    internal bool IsScrolled;
    /// <summary>The measured sizes on each axis, and the layout pass in which they were measured.</summary>
    internal (int Pass, Sizes Sizes) Across, Upward;
    /// <summary>How it and everything below it were drawn, for as long as nothing of that changes.</summary>
    internal KeptDrawing? Kept;
    /// <summary>The last frame in which something looked different, here or below.</summary>
    internal int ChangedAt { get; private set; }

    public UiRect() => TellsMoves = true;

    /// <summary>The lower left anchor, from 0 to 1 of the parent.</summary>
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

    /// <summary>The point of the rectangle that is positioned and rotated about, from 0 to 1.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            if (pivot == value) return;
            pivot = value;
            LookChanged();
            Update();
            MoveChildren();
        }
    }

    /// <summary>The position of the pivot, relative to the anchors.</summary>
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

    /// <summary>Added to the size between the anchors.</summary>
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

    /// <summary>The lower left corner, relative to its anchor.</summary>
    public Vector2 OffsetMin
    {
        get => place - sizeDelta * pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The upper right corner, relative to its anchor.</summary>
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

    /// <summary>Its rectangle, relative to the pivot.</summary>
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

    /// <summary>Sets the width (0) or height (1) without changing the anchors.</summary>
    public void SetSize(int axis, float size)
    {
        var delta = sizeDelta;
        delta[axis] = size - ParentSize[axis] * (anchorMax[axis] - anchorMin[axis]);
        SizeDelta = delta;
    }

    /// <summary>Writes the corners: lower left, upper left, upper right, lower right.</summary>
    public void Corners(Span<Vector3> world)
    {
        var (area, z) = (Area, WorldPosition.Z);
        world[0] = new(ToWorld(area.Min), z);
        world[1] = new(ToWorld(new(area.X, area.Y + area.Height)), z);
        world[2] = new(ToWorld(area.Max), z);
        world[3] = new(ToWorld(new(area.X + area.Width, area.Y)), z);
    }

    /// <summary>The outermost canvas above it, or null.</summary>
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

    /// <summary>What it covers of the screen, in pixels; nothing outside a canvas.</summary>
    public Rect AreaOnScreen()
    {
        if (RootCanvas is not { } canvas) return default;
        var (a, b) = (canvas.WorldToScreen(ToWorld(Area.Min)), canvas.WorldToScreen(ToWorld(Area.Max)));
        return Rect.FromCorners(Vector2.Min(a, b), Vector2.Max(a, b));
    }

    public bool Contains(Vector2 screen) => ScreenToLocal(screen, out var local) && Area.Contains(local);

    /// <summary>Computes size and position from the anchors; children follow.</summary>
    internal void Update()
    {
        var size = (anchorMax - anchorMin) * ParentSize + sizeDelta;
        SetPlace(new(AnchorPoint + place, Position.Z));
        if (size == Size) return;
        Size = size;
        LookChanged();
        MoveChildren();
        if (!Object.IsActiveInScene) return;
        Layout.MarkResized(this);
        var components = Object.ComponentArray;
        for (int i = 1; i < components.Length; i++)
        {
            if (components[i] is not IRectChanged changed || !components[i].IsOn) continue;
            try { changed.OnRectChanged(); }
            catch (Exception error) { Host.Report(components[i], "a new size", error); }
        }
    }

    /// <summary>Sets position and size on one axis, relative to the parent's upper left corner.</summary>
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
        (anchorMin, anchorMax, sizeDelta, place) = (rect.anchorMin, rect.anchorMax, rect.sizeDelta, rect.place);
        (Angles, Scale) = (rect.Angles, rect.Scale);
        SetPlace(from.Position);
        Pivot = rect.pivot;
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

    internal override void ChildrenChanged()
    {
        LookChanged();
        Layout.MarkContent(this);
    }

    internal override void ActivityBelowChanged()
    {
        LookChanged();
        Layout.MarkContent(this);
    }

    internal override void LookChanged()
    {
        int now = Host.Current.Clock.Frame;
        for (Transform? at = this; at != null; at = at.Parent)
        {
            if (at is not UiRect rect) continue;
            if (rect.ChangedAt == now) return;          // then everything above it knows, too
            rect.ChangedAt = now;
            KeptDrawing.Forget(ref rect.Kept);
        }
    }
}
