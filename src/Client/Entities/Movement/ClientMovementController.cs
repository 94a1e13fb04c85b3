using System.Numerics;
using Everglow.Audio;
using Everglow.Input;

namespace Everglow.Entities;

/// <summary>
/// Reads the direction from keys, sticks and the on-screen joystick, and reports this client's player's movement to the server.
/// </summary>
public sealed class ClientMovementController : MovementController
{
    const float moveSynchDelta = 0.5f, DriftSqr = 0.25f, frResyncEpsilonSq = 1e-4f, StickStep = 0.5f;
    static readonly float SameWay = MathF.Cos(5 * Num.Radians);
    static readonly (KeyboardMovementState State, InputAction Action, Vector2 Way)[] MovementKeyMap =
    [
        (KeyboardMovementState.Up, InputAction.Up, new(0, 1)), (KeyboardMovementState.Down, InputAction.Down, new(0, -1)),
        (KeyboardMovementState.Left, InputAction.Left, new(-1, 0)), (KeyboardMovementState.Right, InputAction.Right, new(1, 0)),
    ];

    [Flags] enum KeyboardMovementState : byte { None, Up = 1, Down = 2, Left = 4, Right = 8, Joystick = 16 }

    EntityMovementUpdater? emu;
    KeyboardMovementState heldAtGateStart;
    bool prevHoldGate;
    float lastMoveSynchTime, lastSyncFacing;
    Vector3 lastSynchPos, lastSyncFR;
    Vector2 lastSyncState;

    static float CurrentFacing => Entity.mainPlayer?.eGO.OrNull() is { Transform.Scale.X: < 0 } ? -1 : 1;
    static Vector3 Footprint => Entity.mainPlayer?.GetFootprintLocalPosition() ?? default;
    static bool HasGeometry => Entity.mapHasGeometry;

    /// <summary>Whether keys or a stick give the direction; an earlier press on the ground no longer counts then.</summary>
    public static bool IsSteered { get; private set; }

    protected override void OnEnabled() =>
        (Direction, lastMoveSynchTime, lastSynchPos, lastSyncFacing, lastSyncFR) = (default, Clock.Now, Transform.Position,
            CurrentFacing, Footprint);

    protected override void OnStart() => emu = Object.Get<EntityMovementUpdater>();
    protected override void OnDisabled() => IsSteered = false;

    protected override void OnUpdate()
    {
        if (emu == null) return;
        bool isFree = Entity.MapTakesInput() && InputManager.InputEnabled;
        var held = KeyboardMovementState.None;
        var way = isFree ? Wanted(out held) : default;
        bool wasSteered = IsSteered;
        IsSteered = IsMeant(held) && way != default;
        if (wasSteered && !IsSteered) emu.ChooseAnew();
        if (IsSteered)
        {
            Entity.mainPlayer?.figure.EndEmote();
            emu.CancelCharge(true);
            emu.targetPosition = default;
            way = Vector2.Normalize(way);
            // A player who cannot walk has no movement to report, but a dash still uses the wanted direction.
            if (Entity.mainPlayer is { IsHeld: true }) (PrevDirection, Direction) = (way, default);
            else Direction = emu.Leans(way) ? default : way;
        }
        // A player who releases the keys, or begins to type, stops; a walk to a clicked point goes on.
        else if (emu.targetPosition == default) Direction = default;
        if (!isFree || !InputManager.GetActionKeyDown(InputAction.Jump)) return;
        // A jump ends a walk to a clicked point where the player lands.
        emu.CancelCharge(true);
        if (!IsSteered) (emu.targetPosition, Direction) = (default, default);
        emu.playJumpAnimation();
    }

    /// <summary>Whether the player charges at a target, or casts a skill that movement interrupts.</summary>
    public static Func<bool> SkillMoves { get; set; } = static () => false;

    /// <summary>Keys held since before a charge or cast do not interrupt it; a newly pressed key does.</summary>
    bool IsMeant(KeyboardMovementState held)
    {
        bool gate = SkillMoves();
        heldAtGateStart = !gate ? default : prevHoldGate ? heldAtGateStart & held : held;
        prevHoldGate = gate;
        return (held & ~heldAtGateStart) != 0;
    }

    static Vector2 Wanted(out KeyboardMovementState held)
    {
        var (keys, move) = (Vector2.Zero, InputManager.MoveVector);
        var stick = Steps(move);
        held = default;
        foreach (var (state, action, way) in MovementKeyMap)
        {
            bool isDown = InputManager.GetActionKey(action);
            if (isDown) keys += way;
            if (isDown || Vector2.Dot(stick, way) > 0) held |= state;
        }
        var joystick = Steps(JoystickScript.Way);
        if (joystick != default) held |= KeyboardMovementState.Joystick;
        if (keys == default && stick == default) return joystick;
        return (move.LengthSquared() > 1e-4f ? move : keys) + joystick;
    }

    /// <summary>A stick pushed less than half of its way along both axes counts as released.</summary>
    static Vector2 Steps(Vector2 stick) => new(Step(stick.X), Step(stick.Y));
    static float Step(float value) => MathF.Abs(value) > StickStep ? MathF.Sign(value) : 0;

    protected override void OnFixedStep()
    {
        if (!AudioManager.IsCutsceneRunning) BroadcastMovement(false);
    }

    public override void Stop()
    {
        base.Stop();
        BroadcastMovement(false);
    }

    /// <summary>The server has set the player's position.</summary>
    public void IsPlaced() => lastSynchPos = Transform.Position;

    /// <summary>Reports the position, unless the server has just received it.</summary>
    public void ReportPlace()
    {
        if (lastSynchPos != Transform.Position) BroadcastMovement(true);
    }

    /// <summary>Reports each start, stop and turn at once, and a straight walk now and then.</summary>
    public void BroadcastMovement(bool forcesync)
    {
        if (Entity.mainPlayer is not { gotoPositionPending: false, isDashing: false } player || player.eGO != Object) return;
        var at = Transform.Position;
        bool moves = IsMoving, moved = lastSyncState != default;
        bool turned = moves && moved && Vector2.Dot(lastSyncState, Direction) < SameWay;
        bool drifted = Vector3.DistanceSquared(at, lastSynchPos) > DriftSqr && Clock.Now - lastMoveSynchTime > moveSynchDelta;
        if (!forcesync && moves == moved && !turned && !drifted && (moves || CurrentFacing == lastSyncFacing && !FeetMoved())) return;
        (lastSynchPos, lastSyncState, lastMoveSynchTime, lastSyncFacing, lastSyncFR) = (at, Direction, Clock.Now, CurrentFacing, Footprint);
        Tellum.Instance?.sendRequest(new RequestMovement(new(at.X, at.Y), new(Direction.X, Direction.Y)));
    }

    bool FeetMoved() => HasGeometry && Vector3.DistanceSquared(Footprint, lastSyncFR) > frResyncEpsilonSq;
}
