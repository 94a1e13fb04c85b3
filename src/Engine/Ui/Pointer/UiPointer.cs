using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Tracks a mouse, a finger or a pointer that the game controls, and raises the events of the interface.</summary>
public sealed class UiPointer(int id)
{
    /// <summary>The id of a pointer that the game controls.</summary>
    public const int Led = -4;

    const float DragFrom = 10;                     // pixels
    const double DoubleClick = 0.3;
    /// <summary>How far from a control a finger still presses it, as a share of the screen's height.</summary>
    const float FingerReach = 0.045f;
    const int Directions = 8;

    readonly List<UiHit> hits = [];
    readonly List<SceneObject> entered = [], next = [];
    readonly PointerEvent hover = new() { Id = id };
    readonly Press[] presses = id is >= 0 or Led ? [new(id, PointerButton.Left)]
        : [new(-1, PointerButton.Left), new(-2, PointerButton.Right), new(-3, PointerButton.Middle)];

    /// <summary>From the finger to the control that it has pressed.</summary>
    Vector2 aim;

    /// <summary>Raised for each press of any pointer, before what lies under it gets the press.</summary>
    public static Signal<PointerEvent> Pressed { get; } = new();

    /// <summary>Whether a press is being handled.</summary>
    internal static bool IsPressing { get; private set; }

    public int Id => id;

    /// <summary>The topmost object under it; null over the world.</summary>
    public SceneObject? Target => hits.Count > 0 ? hits[0].Object.OrNull() : null;

    /// <summary>Updates its position and its left button.</summary>
    public void Run(Vector2 at, bool isDown, double now)
    {
        var (press, moved) = (presses[0], at - hover.Position);
        Begin(at, moved);
        Run(press, at, moved, isDown && !press.IsDown, !isDown && press.IsDown, isDown, now);
    }

    /// <summary>Releases everything without a click and leaves the screen.</summary>
    public void Cancel()
    {
        foreach (var press in presses)
            if (press.IsDown) press.Up(null);
        Enter(null);
    }

    internal void Run(Vector2 at, Vector2 moved, Vector2 wheel, double now, params ReadOnlySpan<ButtonControl> buttons)
    {
        Begin(at, moved);
        for (int i = 0; i < presses.Length; i++) Run(presses[i], at, moved, buttons[i].WentDown, buttons[i].CameUp, buttons[i].IsDown, now);
        if (wheel == Vector2.Zero || Target is not { } target) return;
        hover.Scroll = wheel;
        UiEvents.SendUp<IScroll>(target, hover);
        hover.Scroll = default;
    }

    internal void Run(Finger finger, double now)
    {
        var moved = finger.WentDown ? default : finger.Position - hover.Position;
        if (finger.WentDown) Aim(finger.Position);
        Begin(finger.Position, moved);
        Run(presses[0], finger.Position, moved, finger.WentDown, finger.CameUp, finger.IsDown, now);
        if (finger.IsDown) return;
        Enter(null);
    }

    /// <summary>Fingers are broad: one that touches the interface beside a control presses it.</summary>
    void Aim(Vector2 at)
    {
        aim = default;
        HitTest.Run(at, hits);
        if (Target is not { } touched || UiEvents.Find<IPointerDown>(touched) != null || UiEvents.Find<IPointerClick>(touched) != null)
            return;
        for (int step = 1; step <= 2; step++)
            for (int i = 0; i < Directions; i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau * i / Directions);
                var way = new Vector2(cos, sin) * (FingerReach * Platform.Screen.Height * step / 2);
                HitTest.Run(at + way, hits);
                if (Target?.GetAbove<Control>() is not { IsUsable: true }) continue;
                aim = way;
                return;
            }
    }

    void Begin(Vector2 at, Vector2 moved)
    {
        HitTest.Run(at + aim, hits);
        (hover.Position, hover.Delta) = (at, moved);
        hover.Hits.Clear();
        hover.Hits.AddRange(hits);
        Enter(Target);
    }

    /// <summary>Exit is called from the innermost object outwards, Enter from the outermost inwards.</summary>
    void Enter(SceneObject? target)
    {
        next.Clear();
        for (var at = target?.Transform; at != null; at = at.Parent) next.Add(at.Object);
        hover.Entered = target;
        for (int i = 0; i < entered.Count; i++)
            if (!next.Contains(entered[i])) UiEvents.Send<IPointerExit>(entered[i], hover);
        for (int i = next.Count - 1; i >= 0; i--)
            if (!entered.Contains(next[i])) UiEvents.Send<IPointerEnter>(next[i], hover);
        entered.Clear();
        entered.AddRange(next);
    }

    void Run(Press press, Vector2 at, Vector2 moved, bool wentDown, bool cameUp, bool isDown, double now)
    {
        var e = press.Event;
        (e.Position, e.Delta, e.Entered) = (at, moved, hover.Entered);
        e.Hits.Clear();
        e.Hits.AddRange(hits);
        // A press shorter than a frame went down first; one held since earlier was released first.
        if (cameUp && press.IsDown) press.Up(Target);
        if (wentDown)
        {
            IsPressing = true;
            try { press.Down(Target, now); }
            finally { IsPressing = false; }
        }
        if (press.IsDown) press.Move(now);
        if (press.IsDown && !isDown) press.Up(Target);
    }

    /// <summary>One button of a pointer, from press to release.</summary>
    sealed class Press(int id, PointerButton button)
    {
        double lastTime = -1;
        SceneObject? lastPressed;
        int clicks;

        public PointerEvent Event { get; } = new() { Id = id, Button = button };
        public bool IsDown { get; private set; }

        public void Down(SceneObject? target, double now)
        {
            IsDown = true;
            var e = Event;
            (e.PressPosition, e.CanClick, e.IsDragging, e.RawPressed) = (e.Position, true, false, target);
            (e.Pressed, e.Dragged) = (null, null);
            UiPointer.Pressed.Raise(e);
            if (target == null)
            {
                UiEvents.Selected = null;
                return;
            }
            var clicked = UiEvents.Find<IPointerClick>(target);
            var pressed = UiEvents.Find<IPointerDown>(target) ?? clicked;
            clicks = pressed == lastPressed && now - lastTime < DoubleClick ? clicks + 1 : 1;
            (lastPressed, lastTime, e.Clicks) = (pressed, now, clicks);
            e.Pressed = pressed;
            var selected = UiEvents.Selected;
            UiEvents.SendUp<IPointerDown>(target, e);
            // If a handler has selected another control, such as the field of a window it has opened, that selection stays.
            if (UiEvents.Selected == selected) Select(target.OrNull());
            e.Dragged = UiEvents.Find<IDrag>(target);
            if (e.Dragged != null) UiEvents.Send<IDragPrepare>(e.Dragged, e);
        }

        static void Select(SceneObject? target)
        {
            for (var at = target?.Transform; at != null; at = at.Parent)
                if (at.Object.Get<Control>() is { } found)
                {
                    // One that cannot be used would only keep the keys from the game.
                    if (!found.KeepsSelection) UiEvents.Selected = found.IsUsable ? at.Object : null;
                    return;
                }
            UiEvents.Selected = null;
        }

        public void Move(double now)
        {
            var e = Event;
            e.Held = now - lastTime;
            if (e.Pressed is { } pressed && !(pressed.IsAlive() && pressed.IsActiveInScene)) (e.Pressed, e.CanClick) = (null, false);
            if (e.Dragged is { } dragged && !(dragged.IsAlive() && dragged.IsActiveInScene)) (e.Dragged, e.IsDragging) = (null, false);
            if (e.Dragged == null || e.Delta == Vector2.Zero) return;
            if (!e.IsDragging)
            {
                if (Vector2.Distance(e.Position, e.PressPosition) < DragFrom) return;
                (e.IsDragging, e.CanClick) = (true, false);
                UiEvents.Send<IDragBegin>(e.Dragged, e);
            }
            // Dragging a parent of the pressed control releases it, so that dragging a button in a list scrolls the list.
            if (e.Pressed != null && e.Pressed != e.Dragged)
            {
                UiEvents.Send<IPointerUp>(e.Pressed, e);
                e.Pressed = null;
            }
            if (e.Dragged != null) UiEvents.Send<IDrag>(e.Dragged, e);
        }

        public void Up(SceneObject? target)
        {
            IsDown = false;
            var e = Event;
            var (pressed, dragged) = (e.Pressed.OrNull(), e.Dragged.OrNull());
            if (pressed != null) UiEvents.Send<IPointerUp>(pressed, e);
            var clicked = UiEvents.Find<IPointerClick>(target);
            if (clicked != null && clicked == pressed && e.CanClick) UiEvents.Send<IPointerClick>(clicked, e);
            else if (dragged != null && e.IsDragging && target != null) UiEvents.SendUp<IDrop>(target, e);
            (e.Pressed, e.RawPressed, e.CanClick) = (null, null, false);
            if (dragged != null && e.IsDragging) UiEvents.Send<IDragEnd>(dragged, e);
            (e.Dragged, e.IsDragging) = (null, false);
        }
    }
}
