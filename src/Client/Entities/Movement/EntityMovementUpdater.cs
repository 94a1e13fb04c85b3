using System.Numerics;
using Everglow.Engine.Physics;

namespace Everglow.Entities;

/// <summary>Moves a player's body the way its controller wants, or to a point.</summary>
public sealed class EntityMovementUpdater : Component
{
    const float MinMoveMultiplier = 0.5f, blockedStopDelay = 0.1f, stoppingDistance = 0.05f, animationMoveThreshold = 0.01f, AtWall = 0.1f, JumpTime = 0.65f, EchoTime = 5;
    static readonly float SameWay = MathF.Cos(20 * Num.Radians);

    /// <summary>The shortest way that is worth a walk to a point.</summary>
    public const float minActualMoveDistance = 2;

    /// <summary>The speed that the present cell allows, in units a second.</summary>
    [PerVisit] public static int cellSpeed = 14;

    [CodeOnly] public Player? player;
    [CodeOnly] public RigidBody? r_body;
    MovementController? controller;
    Vector3 origScale, aim;
    Vector2 previous, wall, wallPlace;
    float blockedMoveTimer, ownJumpUntil;
    bool hasTargetPosition;
    Walk.WalkingDirection facing = Walk.WalkingDirection.EAST;

    public int moveDefaultSpeed { get; private set; } = 14;
    public int moveSpeed { get; private set; } = 14;
    public bool isWalking { get; private set; }
    public bool isJumping { get; private set; }
    /// <summary>Whether it runs up to somebody whom a skill is to reach.</summary>
    public bool isCharging { get; private set; }
    /// <summary>It walks to where the server says that it stands.</summary>
    public bool isCorrecting { get; private set; }

    /// <summary>A point beside the entity to walk to.</summary>
    public Vector3 targetPosition
    {
        get => aim;
        set => (aim, hasTargetPosition) = (value, value != default);
    }

    public Signal stopWalking { get; } = new();
    /// <summary>Raised when this client's player jumps, so that the others see it.</summary>
    public static Signal Jumped { get; } = new();
    /// <summary>Raised when the run up to somebody is over, when it was broken off, and when the player gives it up; with whether the next skill is given up too.</summary>
    public static Signal<EntityMovementUpdater> ChargeDone { get; } = new();
    public static Signal<EntityMovementUpdater> ChargeBroken { get; } = new();
    public static Signal<(EntityMovementUpdater Mover, bool ClearQueue)> ChargeGivenUp { get; } = new();
    public Signal<WalkEventArgs> startWalking { get; } = new();

    public Walk.WalkingDirection Facing => facing = controller?.Direction.X switch { > 0 => Walk.WalkingDirection.EAST, < 0 => Walk.WalkingDirection.WEST, _ => facing };

    protected override void OnCreated() => origScale = Transform.Scale;

    protected override void OnEnabled()
    {
        controller = Object.Get<MovementController>();
        (isWalking, blockedMoveTimer, hasTargetPosition, wall) = (false, 0, false, default);
        controller?.Stop();
        ApplyCellSpeed();
        previous = Place;
    }

    /// <summary>Where it stands in the world.</summary>
    public Vector2 Place => new(Transform.WorldPosition.X, Transform.WorldPosition.Y);

    public void ApplyCellSpeed()
    {
        float factor = player is { isMainPlayer: true } && player.Stats.sta is { tms: > 0 } stats ? MathF.Max(stats.tms, MinMoveMultiplier) : 1;
        moveDefaultSpeed = Num.Round(factor * cellSpeed);
        if (!isCharging) moveSpeed = moveDefaultSpeed;
    }

    /// <summary>Goes at a share of the usual speed.</summary>
    public void SetPace(float share) => moveSpeed = (int)(share * moveDefaultSpeed);

    /// <summary>Shows it walking while its place is put right.</summary>
    public void Correct(bool on)
    {
        if (isCorrecting || on) isWalking = on;
        isCorrecting = on;
    }

    /// <summary>Whether a wall has stopped it here on that way. It tries again when it wants to go elsewhere, or wants to anew.</summary>
    public bool Leans(Vector2 way)
    {
        if (wall == default) return false;
        if (Vector2.Dot(Vector2.Normalize(way), wall) >= SameWay && Vector2.Distance(Place, wallPlace) < AtWall) return true;
        ForgetWall();
        return false;
    }

    public void ForgetWall() => wall = default;

    protected override void OnFixedStep()
    {
        if (r_body == null || controller == null) return;
        var at = Place;
        if (player is { IsHeld: true } or { currentState: Entity.State.Dead })
        {
            previous = at;
            if (isWalking || controller.IsMoving || hasTargetPosition) StopWalking(true);
            return;
        }
        bool wants = Next(at, out var way, out var next, out bool reached);
        if (!wants)
        {
            blockedMoveTimer = 0;
            if (!isCorrecting) EndWalk();
        }
        else if (Vector2.Distance(at, previous) > animationMoveThreshold) GoWalking();
        else
        {
            // No step came of the last wish: something stands in the way.
            if (isWalking) EndWalk();
            blockedMoveTimer += Clock.FixedDelta;
        }
        previous = at;
        if (reached || wants && blockedMoveTimer >= blockedStopDelay)
        {
            (wall, wallPlace) = (reached ? default : way, at);
            CompleteMoveToTarget();
            return;
        }
        if (!wants) return;
        controller.Direction = way;
        Turn(Facing);
        r_body.MoveTo(next);
    }

    void GoWalking()
    {
        (blockedMoveTimer, isWalking) = (0, true);
        if (startWalking.IsHeard) startWalking.Raise(new(Transform.Position, moveSpeed, facing));
    }

    bool Next(Vector2 at, out Vector2 way, out Vector2 next, out bool reached)
    {
        (way, next, reached) = (default, at, false);
        float step = moveSpeed * Clock.FixedDelta;
        if (!hasTargetPosition)
        {
            if (!controller!.IsMoving) return false;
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
        stopWalking.Raise();
    }

    /// <summary>Stands where it wanted to be, or as near as a wall lets it.</summary>
    public void CompleteMoveToTarget()
    {
        if (isCharging) ChargeDone.Raise(this);
        else StopWalking(true);
    }

    /// <summary>Runs up to somebody.</summary>
    public void ChargeTo(Vector3 place, float pace)
    {
        (isCharging, aim, hasTargetPosition, blockedMoveTimer) = (true, place, true, 0);
        moveSpeed = Num.Round(pace * moveDefaultSpeed);
    }

    /// <summary>Gives the run up.</summary>
    /// <param name="clearQueue">And the skill that was to follow.</param>
    public void CancelCharge(bool clearQueue) => ChargeGivenUp.Raise((this, clearQueue));

    /// <summary>Puts it where it was to arrive.</summary>
    public void PutAt(Vector3 place)
    {
        Transform.Position = place with { Z = Transform.Position.Z };
        previous = Place;
    }

    /// <param name="cancelCharge">Whether a skill that waits for the end of the way hears that he will not come.</param>
    public void StopWalking(bool cancelCharge)
    {
        if (cancelCharge && isCharging) ChargeBroken.Raise(this);
        isCharging = false;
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
        // Texts over the entity are never mirrored.
        if (player?.auraPopUp.OrNull() is { } texts) texts.Transform.Scale = texts.Transform.Scale with { X = to == Walk.WalkingDirection.WEST ? -1 : 1 };
    }

    public void setDirection(Entity.Direction to) => Turn(to == Entity.Direction.Right ? Walk.WalkingDirection.EAST : Walk.WalkingDirection.WEST);

    /// <summary>Turns to whom the player has chosen.</summary>
    public void TurnToTarget()
    {
        if (player?.target?.eGO.OrNull() is { } it && it.Transform.Position.X != Transform.Position.X)
            Turn(it.Transform.Position.X < Transform.Position.X ? Walk.WalkingDirection.WEST : Walk.WalkingDirection.EAST);
    }

    /// <summary>Jumps, and lets the others see it.</summary>
    public void playJumpAnimation()
    {
        if (isJumping || player is not { currentState: not Entity.State.Dead, IsHeld: false }) return;
        isJumping = true;
        Entity.Moved.Raise(player);
        if (player.isMainPlayer)
        {
            ownJumpUntil = Clock.Unscaled + EchoTime;
            Jumped.Raise();
        }
        Run(endJump());
    }

    /// <summary>The server tells the jumper of the jump too, maybe long after it.</summary>
    public bool TakeEcho()
    {
        bool isEcho = Clock.Unscaled < ownJumpUntil;
        ownJumpUntil = 0;
        return isEcho;
    }

    IEnumerator<Wait> endJump()
    {
        yield return Wait.Seconds(JumpTime);
        isJumping = false;
    }

    protected override void OnDisabled() => isJumping = false;
}

/// <summary>How somebody walks.</summary>
public readonly record struct WalkEventArgs(Vector3 pos, float speed, Walk.WalkingDirection facing);
