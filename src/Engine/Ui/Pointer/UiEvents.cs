/*
 * Turns the input of each frame into calls on interface components, and keeps the selected
 * control. Join resets the shared state and hooks Run into the host's input step; Run updates the
 * mouse or the touching fingers, whose UiPointer objects hit-test and call back into Send, SendUp
 * and Find. Send reaches the components of one object, while SendUp first climbs to the nearest
 * object with a fitting handler. The state is static, so joining another host replaces it.
 */
using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Sends pointer events to the interface.</summary>
public static class UiEvents
{
    /// <summary>
    /// Shared by ISelect and IDeselect; no pointer or position is filled in here for those handlers
    /// to read.
    /// </summary>
    static readonly PointerEvent Selection = new();
    static readonly List<UiPointer> Fingers = [];
    static UiPointer mouse = new(-1);
    static SceneObject? selected;

    internal static void Join(Host host)
    {
        // Static state outlives a host, so pointers, selection and running canvases left from an
        // earlier one are dropped before input starts.
        Fingers.Clear();
        (mouse, selected, IsSelecting) = (new(-1), null, false);
        Canvas.Running.Clear();
        host.At(FrameStep.Input, () => Run(host));
    }

    static void Run(Host host)
    {
        double now = host.Clock.ExactUnscaled;
        var hand = Devices.Mouse;
        // While a finger touches the screen, the system's mouse events only repeat it.
        if (Devices.Touch is not { Fingers.Count: > 0 })
            mouse.Run(hand.Position, hand.Delta, hand.Wheel, now, hand.Left, hand.Right, hand.Middle);
        if (Devices.Touch is not { } touch) return;
        for (int i = 0; i < touch.Fingers.Count; i++) PointerOf(touch.Fingers[i]).Run(touch.Fingers[i], now);
    }

    /// <summary>
    /// Returns the same pointer for the same finger id, so that a press, its drag and its release
    /// share state across frames; a new id gets a new pointer.
    /// </summary>
    static UiPointer PointerOf(Finger finger)
    {
        foreach (var known in Fingers)
            if (known.Id == finger.Id) return known;
        var pointer = new UiPointer(finger.Id);
        Fingers.Add(pointer);
        return pointer;
    }

    /// <summary>The topmost object under the mouse; null over the world.</summary>
    public static SceneObject? Hovered => mouse.Target;

    /// <summary>The control that receives keys and controller input.</summary>
    public static SceneObject? Selected
    {
        get => selected.OrNull();
        set
        {
            // Setting Selected from within an ISelect or IDeselect handler is ignored, which
            // prevents recursion.
            if (IsSelecting || value == Selected) return;
            IsSelecting = true;
            try
            {
                var old = Selected;
                // Changed before the events go out, so that both kinds of handler already read the
                // new selection.
                selected = value;
                if (old != null) Send<IDeselect>(old, Selection);
                if (value.IsAlive()) Send<ISelect>(value, Selection);
            }
            finally { IsSelecting = false; }
        }
    }

    /// <summary>Whether <see cref="Selected"/> is being changed.</summary>
    public static bool IsSelecting { get; private set; }

    /// <summary>Everything of the interface at a point of the screen, topmost first.</summary>
    public static void HitTest(Vector2 screen, List<UiHit> into) => Ui.HitTest.Run(screen, into);

    /// <summary>Calls the handlers of that type on one object.</summary>
    /// <returns>Whether there was any.</returns>
    public static bool Send<T>(SceneObject to, PointerEvent e) where T : IPointerHandler
    {
        if (!to.IsAlive()) return false;
        // Cleared for each object, since the same event is reused and an earlier handler may have
        // set it.
        bool taken = e.IsUsed = false;
        using var press = typeof(T) == typeof(IPointerClick) || typeof(T) == typeof(ISubmit) ? PlayerPress.Handle() : default;
        for (int i = 0; i < to.Components.Count && !e.IsUsed; i++)
        {
            var component = to.Components[i];
            if (component is not T handler || !component.IsOn) continue;
            taken = true;
            // A handler that throws is reported and the rest still run; the object counts as
            // having handled the event.
            try { Handlers<T>.Call(handler, e); }
            catch (Exception error) { Host.Report(component, typeof(T).Name, error); }
        }
        return taken;
    }

    /// <summary>Calls the handlers on the nearest object, upwards from the given one, that has any of that type.</summary>
    /// <returns>The object that handled it, or null.</returns>
    public static SceneObject? SendUp<T>(SceneObject from, PointerEvent e) where T : IPointerHandler
    {
        // Stops at the first object found: one with handlers hides its parents from the event,
        // even if none of them sets IsUsed.
        var to = Find<T>(from);
        if (to != null) Send<T>(to, e);
        return to;
    }

    internal static SceneObject? Find<T>(SceneObject? from) where T : IPointerHandler
    {
        for (var at = from.OrNull()?.Transform; at != null; at = at.Parent)
        {
            var components = at.Object.ComponentArray;
            // Components that are switched off are passed over, so the search goes on to the
            // parent if an object has no other handler.
            for (int i = 0; i < components.Length; i++)
                if (components[i] is T && components[i].IsOn) return at.Object;
        }
        return null;
    }

    static class Handlers<T> where T : IPointerHandler
    {
        /// <summary>
        /// Made once per event type, on first use. The cast holds because Make compares T exactly,
        /// so the branch taken returns a delegate of that very type.
        /// </summary>
        public static readonly Action<T, PointerEvent> Call = (Action<T, PointerEvent>)Make();

        static Delegate Make()
        {
            if (typeof(T) == typeof(IPointerEnter)) return new Action<IPointerEnter, PointerEvent>((it, e) => it.OnPointerEnter(e));
            if (typeof(T) == typeof(IPointerExit)) return new Action<IPointerExit, PointerEvent>((it, e) => it.OnPointerExit(e));
            if (typeof(T) == typeof(IPointerDown)) return new Action<IPointerDown, PointerEvent>((it, e) => it.OnPointerDown(e));
            if (typeof(T) == typeof(IPointerUp)) return new Action<IPointerUp, PointerEvent>((it, e) => it.OnPointerUp(e));
            if (typeof(T) == typeof(IPointerClick)) return new Action<IPointerClick, PointerEvent>((it, e) => it.OnPointerClick(e));
            if (typeof(T) == typeof(IDragPrepare)) return new Action<IDragPrepare, PointerEvent>((it, e) => it.OnDragPrepare(e));
            if (typeof(T) == typeof(IDragBegin)) return new Action<IDragBegin, PointerEvent>((it, e) => it.OnDragBegin(e));
            if (typeof(T) == typeof(IDrag)) return new Action<IDrag, PointerEvent>((it, e) => it.OnDrag(e));
            if (typeof(T) == typeof(IDragEnd)) return new Action<IDragEnd, PointerEvent>((it, e) => it.OnDragEnd(e));
            if (typeof(T) == typeof(IDrop)) return new Action<IDrop, PointerEvent>((it, e) => it.OnDrop(e));
            if (typeof(T) == typeof(IScroll)) return new Action<IScroll, PointerEvent>((it, e) => it.OnScroll(e));
            if (typeof(T) == typeof(ISelect)) return new Action<ISelect, PointerEvent>((it, e) => it.OnSelect(e));
            if (typeof(T) == typeof(IDeselect)) return new Action<IDeselect, PointerEvent>((it, e) => it.OnDeselect(e));
            if (typeof(T) == typeof(ISubmit)) return new Action<ISubmit, PointerEvent>((it, e) => it.OnSubmit(e));
            throw new ArgumentException($"{typeof(T).Name} is no kind of pointer event");
        }
    }
}
