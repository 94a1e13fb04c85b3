using System.Numerics;
using Everglow.Ui.Input;
using Everglow.Ui.Pointer;

namespace Everglow.Entities.Movement;

/// <summary>Takes the way to go from keys, sticks and the on-screen joystick, and tells the server how this client's player moves.</summary>
public sealed class ClientMovementController : MovementController
{
    const float moveSynchDelta = 0.5f, DriftSqr = 0.25f, frResyncEpsilonSq = 1e-4f, StickStep = 0.5f;
    static readonly float SameWay = MathF.Cos(5 * Num.Radians);
    static readonly (InputAction Action, Vector2 Way)[] MovementKeyMap =
        [(InputAction.Up, new(0, 1)), (InputAction.Down, new(0, -1)), (InputAction.Left, new(-1, 0)), (InputAction.Right, new(1, 0))];

    EntityMovementUpdater? emu;
    float lastMoveSynchTime, lastSyncFacing;
    Vector3 lastSynchPos, lastSyncFR;
    Vector2 lastSyncState;

    static float CurrentFacing => Entity.mainPlayer?.eGO.OrNull() is { Transform.Scale.X: < 0 } ? -1 : 1;
    static Vector3 Footprint => Entity.mainPlayer?.GetFootprintLocalPosition() ?? default;
    static bool HasGeometry => Combat.Combat.Instance is { mapHasGeometry: true };

    /// <summary>Whether keys or a stick say where to go; a press on the ground before that no longer counts.</summary>
    public static bool IsSteered { get; private set; }

    protected override void OnEnabled() =>
        (Direction, lastMoveSynchTime, lastSynchPos, lastSyncFacing, lastSyncFR) = (default, Clock.Now, Transform.Position, CurrentFacing, Footprint);

    protected override void OnStart() => emu = Object.Get<EntityMovementUpdater>();
    protected override void OnDisabled() => IsSteered = false;

    protected override void OnUpdate()
    {
        if (emu == null) return;
        // Who is asked to stand still for a cast walks on as soon as it has begun.
        var way = Game.Instance is { canInteractWithMap: true } && InputManager.InputEnabled && Combat.Combat.Instance is not { PendingCastHold: true } ? Wanted() : default;
        IsSteered = way != default;
        if (IsSteered)
        {
            Entity.mainPlayer?.animation.OrNull()?.CancelEmote();
            emu.CancelCharge(true);
            (emu.targetPosition, Direction) = (default, emu.Leans(way) ? default : Vector2.Normalize(way));
        }
        // Who lets go, or begins to type, stands; a walk to a point goes on.
        else if (emu.targetPosition == default) Direction = default;
        if (InputManager.GetActionKeyDown(InputAction.Jump)) emu.playJumpAnimation();
    }

    static Vector2 Wanted()
    {
        var (keys, move) = (Vector2.Zero, InputManager.MoveVector);
        foreach (var (action, way) in MovementKeyMap)
            if (InputManager.GetActionKey(action)) keys += way;
        var joystick = Steps(JoystickScript.Way);
        if (keys == default && Steps(move) == default) return joystick;
        return (move.LengthSquared() > 1e-4f ? move : keys) + joystick;
    }

    /// <summary>A stick pushed less than half of its way along both axes means nothing.</summary>
    static Vector2 Steps(Vector2 stick) => new(Step(stick.X), Step(stick.Y));
    static float Step(float value) => MathF.Abs(value) > StickStep ? MathF.Sign(value) : 0;

    protected override void OnFixedStep() => BroadcastMovement(false);

    public override void Stop()
    {
        base.Stop();
        BroadcastMovement(false);
    }

    /// <summary>Reports each start, stop and turn at once, and a straight way now and then.</summary>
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
