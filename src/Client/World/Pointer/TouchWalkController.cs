using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Input;

namespace Everglow.World;

/// <summary>Walks the player towards a finger or the mouse while it is pressed on open ground.</summary>
public sealed class TouchWalkController : Component
{
    enum PointerKind { None, Touch, Mouse }

    static readonly uint entityBlockMask = Layers.Mask("Entities", "UI", "FakeUI");

    PointerKind activeKind;
    int walkTouchId;

    /// <summary>Keys and sticks override the pointer until it is pressed again.</summary>
    static bool CanWalk => !ClientMovementController.IsSteered && InputManager.InputEnabled && Entity.MapTakesInput();

    protected override void OnUpdate()
    {
        switch (activeKind)
        {
            case PointerKind.None when CanWalk: TryAdoptPointer(); break;
            case PointerKind.Touch: UpdateTouchWalk(); break;
            case PointerKind.Mouse: UpdateMouseWalk(); break;
        }
    }

    void TryAdoptPointer()
    {
        bool isTouched = false;
        if (Devices.Touch is { } touch)
            for (int i = 0; i < touch.Fingers.Count; i++)
            {
                var finger = touch.Fingers[i];
                isTouched |= finger.IsDown;
                if (!finger.WentDown || !BeginWalkAt(finger.Position)) continue;
                finger.Take();
                (activeKind, walkTouchId) = (PointerKind.Touch, finger.Id);
                return;
            }
        if (!isTouched && Devices.Mouse.Left.WentDown && BeginWalkAt(Devices.Mouse.Position) && Devices.Mouse.Left.Take())
            activeKind = PointerKind.Mouse;
    }

    void UpdateTouchWalk()
    {
        if (CanWalk && Devices.Touch is { } touch)
            for (int i = 0; i < touch.Fingers.Count; i++)
                if (touch.Fingers[i] is { IsDown: true } finger && finger.Id == walkTouchId)
                {
                    Follow(finger.Position);
                    return;
                }
        activeKind = PointerKind.None;
        if (Entity.mainPlayer is { currentState: not Entity.State.Dead } player) player.StopWalking();
    }

    /// <summary>Unlike a finger, a released mouse button lets the player walk on to the clicked point.</summary>
    void UpdateMouseWalk()
    {
        if (CanWalk && Devices.Mouse.Left.IsDown) Follow(Devices.Mouse.Position);
        else activeKind = PointerKind.None;
    }

    /// <summary>Whether the player charges at the target of a skill.</summary>
    public static Func<bool> IsCharging { get; set; } = static () => false;

    /// <summary>A button that is still held does not interrupt a charge.</summary>
    static bool HeldWalkSuppressed => DragClickWalk.IsDraggingScroll || IsCharging();

    static void Follow(Vector2 screen)
    {
        if (HeldWalkSuppressed || !TryScreenToWalkableWorld(screen, out var world) || Entity.mainPlayer is not { moveUpdater: { } mover })
            return;
        if (!mover.Leans(world - mover.Place)) WalkToward(world);
    }

    static bool BeginWalkAt(Vector2 screen) =>
        !InputManager.IsPointerOverUI(screen.X, screen.Y) && WorldPointer.TryWorld(screen, out var pressed)
            && Colliders.At(pressed, entityBlockMask) == null && BeginWalkTo(screen);

    /// <summary>Walks to what lies under a point of the screen, or as near as possible.</summary>
    /// <returns>Whether the player is on his way.</returns>
    public static bool BeginWalkTo(Vector2 screen)
    {
        if (!CanWalk || !TryScreenToWalkableWorld(screen, out var world)) return false;
        Entity.mainPlayer?.moveUpdater?.ChooseAnew();
        WalkToward(world);
        return true;
    }

    /// <summary>
    /// The position in the world under a point of the screen; on a wall, a door or an object the nearest one where the player can stand.
    /// </summary>
    static bool TryScreenToWalkableWorld(Vector2 screen, out Vector2 world)
    {
        if (!WorldPointer.TryWorld(screen, out world)) return false;
        var here = Entity.mainPlayer?.eGO.OrNull()?.Transform.WorldPosition ?? default;
        return FreeGround.TryFind(world, new(here.X, here.Y), out world);
    }

    static void WalkToward(Vector2 world)
    {
        if (Entity.mainPlayer is not { } player || player.eGO.OrNull()?.Transform.Parent is not { } ground) return;
        var at = ground.ToLocal(world);
        player.WalkVector(at.X, at.Y);
    }
}
