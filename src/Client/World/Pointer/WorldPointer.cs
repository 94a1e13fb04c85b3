using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.Input;

namespace Everglow.World;

/// <summary>Passes presses in the world to the object under the pointer.</summary>
public sealed class WorldPointer : Component
{
    static readonly uint Buttons = Layers.Mask("UI"), Things = Layers.Mask("FakeUI"), People = Layers.Mask("Entities");

    const float HoldTime = 0.2f;
    /// <summary>Less than half as wide as a person.</summary>
    const float Step = 1;
    [PerVisit] static Targetable? pressed;
    static float pressedAt;

    readonly WorldDrag drag = new();
    /// <summary>The finger that drags; null for the mouse.</summary>
    Finger? dragging;

    protected override void OnUpdate()
    {
        if (pressed.IsAlive() && InputManager.leftHeldDown && Clock.Unscaled - pressedAt >= HoldTime)
        {
            pressed.Held();
            pressed = null;
        }
        if (drag.IsRunning) drag.Move(dragging?.Position ?? Devices.Mouse.Position, dragging?.IsDown ?? Devices.Mouse.Left.IsDown);
        if (Devices.Mouse.Left.WentDown && Press(Devices.Mouse.Position, null)) Devices.Mouse.Left.Take();
        if (Devices.Touch is not { } touch) return;
        foreach (var finger in touch.Fingers)
            if (finger.WentDown && Press(finger.Position, finger)) finger.Take();
    }

    /// <returns>Whether somebody or something was there.</returns>
    bool Press(Vector2 screen, Finger? finger)
    {
        if (InputManager.IsPointerOverUI(screen.X, screen.Y)) return false;
        if (!drag.IsRunning && drag.Begin(screen))
        {
            dragging = finger;
            return true;
        }
        if (!InputManager.InputEnabled || !TryWorld(screen, out var world)) return false;
        if (PressThing(world)) return true;
        if (FindBody(world) is not { } body) return false;
        body.OnMouseDown();
        InputManager.HoldDown(finger);
        (pressed, pressedAt) = (body, Host.Current.Clock.Unscaled);
        return true;
    }

    /// <summary>The position in the world under a point of the screen.</summary>
    public static bool TryWorld(Vector2 screen, out Vector2 world)
    {
        var at = Camera.Main?.ScreenToWorld(new(screen, 0));
        world = at is { } found ? new(found.X, found.Y) : default;
        return at != null;
    }

    /// <summary>Presses the button or object that <see cref="FindThing"/> finds.</summary>
    /// <returns>Whether there was one.</returns>
    public static bool PressThing(Vector2 world)
    {
        if (FindThing(world) is not { } thing) return false;
        using (PlayerPress.Handle()) thing.Object.Get<IWorldPress>()?.OnWorldPress(world);
        return true;
    }

    /// <summary>The button or object of the map at a position, if no other player stands before the object.</summary>
    /// <remarks>Where players cover all of something low, such as an exit, it can be pressed all the same, and they above it.</remarks>
    public static Collider? FindThing(Vector2 world)
    {
        if (Colliders.At(world, Buttons) is { } button) return button;
        if (Colliders.At(world, Things) is not { } thing) return null;
        if (FindBefore(thing, world) is not { } body) return thing;
        var area = thing.Bounds;
        if (body.Bounds.Center.Y < area.Max.Y) return null;
        for (float x = area.Min.X + Step / 2; x < area.Max.X; x += Step)
            if (FindBefore(thing, new(x, area.Center.Y)) == null) return null;
        return thing;
    }

    /// <summary>Another player at a position who stands nearer than the thing.</summary>
    /// <remarks>Monsters hide nothing: what lies under their feet is pressed as long as they walk there.</remarks>
    static Collider? FindBefore(Collider thing, Vector2 world)
    {
        var body = Colliders.At(world, People);
        var somebody = Targetable.Of(body)?.target is Player { isMainPlayer: false } it ? it.eGO.OrNull() : null;
        return somebody?.Transform.WorldPosition.Y < thing.Bounds.Min.Y ? body : null;
    }

    /// <summary>The person or monster at a position.</summary>
    public static Targetable? FindBody(Vector2 world) => Targetable.Of(Colliders.At(world, People));
}
