using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

public enum ScrollMovement { Elastic, Clamped }

/// <summary>Shows a part of larger content, and scrolls by dragging, the wheel and scroll bars.</summary>
[ForArchives]
public class ScrollView : Component, IDragPrepare, IDragBegin, IDrag, IDragEnd, IScroll
{
    const float SlowDown = 0.135f, ElasticTime = 0.1f;

    Vector2 speed, grabbedAt, grabbedPlace, lastPlace;
    bool isDragging;
    ScrollBar? horizontalBar, verticalBar;
    UiRect? content;

    public UiRect? Content
    {
        get => content;
        set
        {
            if (content != null) content.IsScrolled = false;
            content = value;
            if (value != null) value.IsScrolled = true;
        }
    }

    /// <summary>The rectangle that shows the content; by default this one.</summary>
    public UiRect? Viewport { get; set; }
    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;
    public ScrollMovement Movement { get; set; }
    public bool Inertia { get; set; } = true;
    /// <summary>Units for each notch of the wheel.</summary>
    public float Sensitivity { get; set; } = 60;
    public Signal Scrolled { get; } = new();

    public ScrollBar? HorizontalBar
    {
        get => horizontalBar;
        set
        {
            horizontalBar?.Changed.Remove(SlideAcross);
            horizontalBar = value;
            value?.Changed.Add(SlideAcross);
        }
    }

    public ScrollBar? VerticalBar
    {
        get => verticalBar;
        set
        {
            verticalBar?.Changed.Remove(SlideUp);
            verticalBar = value;
            value?.Changed.Add(SlideUp);
        }
    }

    void SlideAcross(float to) => Put(0, to);
    void SlideUp(float to) => Put(1, to);

    // Hidden since it was made, it may have no rectangle yet.
    internal UiRect View => Viewport.OrNull() ?? Transform as UiRect ?? (UiRect)Object.Add(typeof(UiRect));

    /// <summary>The scroll position, 0 to 1 on each axis; y 1 is the top. Setting it updates the content's layout first.</summary>
    [Resources.CodeOnly]
    public Vector2 Position
    {
        get => new(Share(0), Share(1));
        set
        {
            if (!Content.IsAlive()) return;
            Layout.Now(Content);
            speed = default;
            Put(0, value.X);
            Put(1, value.Y);
        }
    }

    public void Stop() => speed = default;

    /// <summary>The rectangle of the content, relative to the view.</summary>
    Rect Bounds
    {
        get
        {
            var (content, scale) = (Content!, new Vector2(Content!.Scale.X, Content.Scale.Y));
            var min = new Vector2(content.Position.X, content.Position.Y) + content.Area.Min * scale;
            return Rect.FromCorners(min, min + content.Size * scale);
        }
    }

    float Share(int axis)
    {
        if (!Content.IsAlive()) return axis;
        var (bounds, view) = (Bounds, View.Area);
        float hidden = bounds.Size[axis] - view.Size[axis];
        return hidden <= 0.01f ? axis : Num.Clamp01((view.Min[axis] - bounds.Min[axis]) / hidden);
    }

    void Put(int axis, float share)
    {
        if (!Content.IsAlive()) return;
        var (bounds, view) = (Bounds, View.Area);
        float hidden = bounds.Size[axis] - view.Size[axis];
        float wanted = hidden <= 0 ? axis == 0 ? view.Min.X : view.Max.Y - bounds.Size.Y : view.Min[axis] - hidden * Num.Clamp01(share);
        Move(axis, wanted - bounds.Min[axis]);
    }

    void Move(int axis, float by)
    {
        if (MathF.Abs(by) < 1e-4f) return;
        var place = Content!.Place;
        place[axis] += by;
        Content.Place = place;
    }

    /// <summary>How far the content has been moved beyond its limit; adding this brings it back.</summary>
    float Beyond(int axis)
    {
        var (bounds, view) = (Bounds, View.Area);
        if (bounds.Size[axis] <= view.Size[axis] + 0.01f) return axis == 0 ? view.Min.X - bounds.Min.X : view.Max.Y - bounds.Max.Y;
        if (bounds.Min[axis] > view.Min[axis]) return view.Min[axis] - bounds.Min[axis];
        return bounds.Max[axis] < view.Max[axis] ? view.Max[axis] - bounds.Max[axis] : 0;
    }

    bool Scrolls(int axis) => axis == 0 ? Horizontal : Vertical;

    public virtual void OnDragPrepare(PointerEvent e) => speed = default;

    public virtual void OnDragBegin(PointerEvent e)
    {
        if (e.Button != PointerButton.Left || !Content.IsAlive() || !View.ScreenToLocal(e.Position, out grabbedAt)) return;
        (isDragging, grabbedPlace) = (true, Content.Place);
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (!isDragging || !Content.IsAlive() || !View.ScreenToLocal(e.Position, out var local)) return;
        for (int axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis)) continue;
            Move(axis, grabbedPlace[axis] + local[axis] - grabbedAt[axis] - Content.Place[axis]);
            float beyond = Beyond(axis);
            Move(axis, Movement == ScrollMovement.Elastic ? beyond / 2 : beyond);
        }
    }

    public virtual void OnDragEnd(PointerEvent e) => isDragging = false;

    public virtual void OnScroll(PointerEvent e)
    {
        if (!Content.IsAlive()) return;
        speed = default;
        if (Vertical) Move(1, -e.Scroll.Y * Sensitivity);
        if (Horizontal) Move(0, (Vertical ? -e.Scroll.X : e.Scroll.Y - e.Scroll.X) * Sensitivity);
        for (int axis = 0; axis < 2; axis++)
            if (Scrolls(axis)) Move(axis, Beyond(axis));
    }

    protected override void OnDisabled() => (isDragging, speed) = (false, default);

    protected override void OnLateUpdate()
    {
        if (!Content.IsAlive()) return;
        float delta = Clock.UnscaledDelta;
        for (int axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis)) continue;
            if (!isDragging) Coast(axis, delta);
            else speed[axis] = Num.Lerp(speed[axis], (Content.Place[axis] - lastPlace[axis]) / delta, delta * 10);
        }
        bool moved = Content.Place != lastPlace;
        lastPlace = Content.Place;
        ShowBar(horizontalBar, 0);
        ShowBar(verticalBar, 1);
        if (moved) Scrolled.Raise();
    }

    void Coast(int axis, float delta)
    {
        float beyond = Beyond(axis);
        if (beyond != 0)
        {
            speed[axis] = 0;
            Move(axis, Movement == ScrollMovement.Clamped || MathF.Abs(beyond) < 0.5f ? beyond
                : beyond * MathF.Min(1, delta / ElasticTime * 3));
            return;
        }
        if (speed[axis] == 0 || !Inertia) return;
        speed[axis] *= MathF.Pow(SlowDown, delta);
        if (MathF.Abs(speed[axis]) < 1) speed[axis] = 0;
        Move(axis, speed[axis] * delta);
    }

    void ShowBar(ScrollBar? bar, int axis)
    {
        if (!bar.IsAlive()) return;
        float whole = Bounds.Size[axis], seen = View.Size[axis];
        bool isNeeded = Scrolls(axis) && whole > seen + 0.01f;
        if (bar.Object.IsActive != isNeeded) bar.Object.IsActive = isNeeded;
        if (!isNeeded) return;
        float length = MathF.Max(0.05f, seen / whole);
        if (bar.Length != length) bar.Length = length;
        bar.SetSilently(Share(axis));
    }

    /// <summary>Scrolls just far enough to show all of a part of the content.</summary>
    public void Reveal(UiRect? part)
    {
        if (!part.IsAlive() || !Content.IsAlive()) return;
        Layout.Now(Content);
        Vector2 min = View.ToLocal(part.ToWorld(part.Area.Min)), max = View.ToLocal(part.ToWorld(part.Area.Max));
        var by = new Vector2(
            Horizontal ? Missing(min.X, max.X, View.Area.Min.X, View.Area.Max.X) : 0,
            Vertical ? Missing(min.Y, max.Y, View.Area.Min.Y, View.Area.Max.Y) : 0);
        if (by == Vector2.Zero) return;
        Stop();
        Content.Place += by;
    }

    static float Missing(float min, float max, float from, float to) => max > to ? to - max : min < from ? from - min : 0;
}
