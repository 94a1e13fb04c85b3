using System.Numerics;
using Everglow.Engine.Physics;

namespace Everglow.Entities.Movement;

/// <summary>Moves a player's body the way its controller wants, or to a point.</summary>
public sealed class EntityMovementUpdater : Component
{
    const float MinMoveMultiplier = 0.5f, blockedStopDelay = 0.1f, stoppingDistance = 0.05f, animationMoveThreshold = 0.01f;

    /// <summary>The shortest way that is worth a walk to a point.</summary>
    public const float minActualMoveDistance = 2;

    /// <summary>The speed that the present cell allows, in units a second.</summary>
    public static int cellSpeed = 14;

    [CodeOnly] public Player? player;
    [CodeOnly] public RigidBody? r_body;
    MovementController? controller;
    Vector3 origScale, aim;
    Vector2 previous;
    float blockedMoveTimer;
    bool hasTargetPosition;
    Walk.WalkingDirection facing = Walk.WalkingDirection.EAST;

    public int moveDefaultSpeed { get; private set; } = 14;
    public int moveSpeed { get; private set; } = 14;
    public bool isWalking { get; private set; }
    public bool isJumping { get; private set; }

    /// <summary>A point beside the entity to walk to.</summary>
    public Vector3 targetPosition
    {
        get => aim;
        set => (aim, hasTargetPosition) = (value, value != default);
    }

    public event Action? stopWalking;

    public Walk.WalkingDirection Facing => facing = controller?.Direction.X switch { > 0 => Walk.WalkingDirection.EAST, < 0 => Walk.WalkingDirection.WEST, _ => facing };

    protected override void OnCreated() => origScale = Transform.Scale;

    protected override void OnEnabled()
    {
        controller = Object.Get<MovementController>();
        (isWalking, blockedMoveTimer, hasTargetPosition) = (false, 0, false);
        controller?.Stop();
        ApplyCellSpeed();
        previous = Place;
    }

    Vector2 Place => new(Transform.WorldPosition.X, Transform.WorldPosition.Y);

    public void ApplyCellSpeed()
    {
        float factor = player is { isMainPlayer: true } && player.Stats.sta is { tms: > 0 } stats ? MathF.Max(stats.tms, MinMoveMultiplier) : 1;
        moveSpeed = moveDefaultSpeed = Num.Round(factor * cellSpeed);
    }

    protected override void OnFixedStep()
    {
        if (r_body == null || controller == null) return;
        var at = Place;
        if (player is { currentState: Entity.State.Dead } or { isMovementBlocked: true })
        {
            StopWalking(true);
            return;
        }
        bool wants = Next(at, out var way, out var next, out bool reached);
        if (!wants)
        {
            blockedMoveTimer = 0;
            EndWalk();
        }
        else if (Vector2.Distance(at, previous) > animationMoveThreshold) (blockedMoveTimer, isWalking) = (0, true);
        else
        {
            // No step came of the last wish: something stands in the way.
            if (isWalking) EndWalk();
            blockedMoveTimer += Clock.FixedDelta;
        }
        previous = at;
        if (reached || wants && blockedMoveTimer >= blockedStopDelay)
        {
            StopWalking(true);
            return;
        }
        if (!wants) return;
        controller.Direction = way;
        Turn(Facing);
        r_body.MoveTo(next);
    }

    bool Next(Vector2 at, out Vector2 way, out Vector2 next, out bool reached)
    {
        (way, next, reached) = (default, at, false);
        float step = moveSpeed * Clock.FixedDelta;
        if (!hasTargetPosition)
        {
            if (controller!.Direction == default) return false;
            way = Vector2.Normalize(controller.Direction);
        }
        else
        {
            var goal = Transform.Parent?.ToWorld(new(aim.X, aim.Y)) ?? new(aim.X, aim.Y);
            float distance = Vector2.Distance(goal, at);
            step = MathF.Min(step, distance - stoppingDistance);
            if (reached = step <= 0) return false;
            way = (goal - at) / distance;
        }
        next = at + way * step;
        return true;
    }

    void EndWalk()
    {
        if (!isWalking) return;
        isWalking = false;
        stopWalking?.Invoke();
    }

    public void StopWalking(bool cancelCharge)
    {
        (hasTargetPosition, aim, blockedMoveTimer) = (false, default, 0);
        controller?.Stop();
        EndWalk();
        ApplyCellSpeed();
        previous = Place;
    }

    public void Turn(Walk.WalkingDirection to)
    {
        if (player is { isDirectionBlocked: true }) return;
        if (to == Walk.WalkingDirection.WEST == Transform.Scale.X < 0) return;
        facing = to;
        Transform.Scale = new(to == Walk.WalkingDirection.WEST ? -MathF.Abs(origScale.X) : MathF.Abs(origScale.X), origScale.Y, 1);
    }

    public void setDirection(Entity.Direction to) => Turn(to == Entity.Direction.Right ? Walk.WalkingDirection.EAST : Walk.WalkingDirection.WEST);
}
