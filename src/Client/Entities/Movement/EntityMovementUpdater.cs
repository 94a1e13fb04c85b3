using System.Numerics;
using Everglow.Engine.Physics;

namespace Everglow.Entities;

/// <summary>Moves a player in the direction of its controller, or to a point.</summary>
public sealed class EntityMovementUpdater : Component
{
    const float MinMoveMultiplier = 0.5f, blockedStopDelay = 0.1f, stoppingDistance = 0.05f, animationMoveThreshold = 0.01f, AtWall = 0.1f,
        Rounding = 0.001f, JumpTime = 0.65f, EchoTime = 5;
    static readonly float SameWay = MathF.Cos(20 * Num.Radians);

    /// <summary>The shortest way that is worth a walk to a point.</summary>
    public const float minActualMoveDistance = 2;

    /// <summary>The speed that the present cell allows, in units a second.</summary>
    [PerVisit] public static int cellSpeed = 14;

    [CodeOnly] public Player? player;
    [CodeOnly] public RigidBody? r_body;
    MovementController? movementController;
    Vector3 origScale, aim, beyond;
    Vector2 previousRigidbodyPosition, wall, wallPlace;
    float blockedMoveTimer, ownJumpUntil;
    bool hasTargetPosition, isNewWay = true;
    Walk.WalkingDirection facing = Walk.WalkingDirection.EAST;

    public int moveDefaultSpeed { get; private set; } = 14;
    public int moveSpeed { get; private set; } = 14;
    public bool isWalking { get; private set; }
    public bool isJumping { get; private set; }
    /// <summary>Whether it charges at the target of a skill.</summary>
    public bool isCharging { get; private set; }
    /// <summary>Whether it walks to the position that the server has for it.</summary>
    public bool isCorrecting { get; private set; }

    /// <summary>
    /// Whether it is on its way by itself: not in the last step to where the server has it, nor in the one after which it stops.
    /// </summary>
    public bool IsUnderway => isWalking && !isCorrecting && (hasTargetPosition || movementController is { IsMoving: true });

    /// <summary>Whether another player still runs to where the server has him.</summary>
    public bool IsArriving => movementController is { IsArriving: true };

    /// <summary>A point to walk to, relative to the entity's parent.</summary>
    public Vector3 targetPosition
    {
        get => aim;
        set => (aim, hasTargetPosition, beyond) = (value, value != default, default);
    }

    /// <summary>Walks to a point by way of a corner; both are relative to the entity's parent.</summary>
    public void GoRound(Vector3 corner, Vector3 place) => (targetPosition, beyond) = (corner, place);

    public Signal stopWalking { get; } = new();
    /// <summary>Raised when this client's player jumps, to tell the server.</summary>
    public static Signal Jumped { get; } = new();
    public Signal<WalkEventArgs> startWalking { get; } = new();

    /// <summary>Makes what the fight does about a player's charges.</summary>
    public static Func<Entity, ICharge> MakeCharge { get; set; } = null!;
    ICharge? charge => player?.Part(MakeCharge);

    public Walk.WalkingDirection Facing =>
        facing = movementController?.Direction.X switch
        {
            > 0 => Walk.WalkingDirection.EAST,
            < 0 => Walk.WalkingDirection.WEST,
            _ => facing,
        };

    protected override void OnCreated() => origScale = Transform.Scale;

    protected override void OnEnabled()
    {
        movementController = Object.Get<MovementController>();
        (isWalking, blockedMoveTimer, hasTargetPosition, wall) = (false, 0, false, default);
        movementController?.Stop();
        ApplyCellSpeed();
        previousRigidbodyPosition = Place;
    }

    /// <summary>Its position in the world.</summary>
    public Vector2 Place => new(Transform.WorldPosition.X, Transform.WorldPosition.Y);

    float MoveSpeedMultiplier =>
        player is { isMainPlayer: true, Stats.sta: { tms: > 0 } stats } ? MathF.Max(stats.tms, MinMoveMultiplier) : 1;

    public void ApplyCellSpeed()
    {
        moveDefaultSpeed = Num.Round(MoveSpeedMultiplier * cellSpeed);
        if (!isCharging) moveSpeed = moveDefaultSpeed;
    }

    /// <summary>Moves at a share of the usual speed.</summary>
    public void SetPace(float share) => moveSpeed = (int)(share * moveDefaultSpeed);

    /// <summary>Shows it walking while its position is corrected.</summary>
    public void Correct(bool on)
    {
        if (isCorrecting || on) isWalking = on;
        isCorrecting = on;
    }

    /// <summary>
    /// Whether a wall stops it here in that direction. It tries again when the direction changes or is given anew, or the wall is gone.
    /// </summary>
    public bool Leans(Vector2 way)
    {
        if (wall == default) return false;
        way = Vector2.Normalize(way);
        if (Vector2.Dot(way, wall) >= SameWay && Vector2.Distance(Place, wallPlace) < AtWall && !IsFree(way)) return true;
        wall = default;
        return false;
    }

    /// <summary>Whether it can make at least half of its next step in that direction.</summary>
    bool IsFree(Vector2 way)
    {
        float step = moveSpeed * Clock.FixedDelta;
        return r_body != null && Vector2.Dot(r_body.PastWalls(way * step), way) > step / 2;
    }

    /// <summary>What the player wants next is a new way, even if it leads against the same wall.</summary>
    public void ChooseAnew() => (wall, isNewWay) = (default, true);

    protected override void OnFixedStep()
    {
        if (r_body == null || movementController == null) return;
        var at = Place;
        if (player is { IsHeld: true } or { currentState: Entity.State.Dead })
        {
            previousRigidbodyPosition = at;
            // Whoever is held still gets to where the server has him.
            if (isWalking && !isCorrecting || movementController.IsMoving || hasTargetPosition) StopWalking(true);
            return;
        }
        bool wants = Next(at, out var way, out var next, out bool reached);
        if (reached && beyond != default)
        {
            targetPosition = beyond;
            wants = Next(at, out way, out next, out reached);
        }
        if (!wants)
        {
            blockedMoveTimer = 0;
            if (!isCorrecting) StopWalkingVisuals();
        }
        else if (Vector2.Distance(at, previousRigidbodyPosition) > animationMoveThreshold) GoWalking();
        else
        {
            // The last step did not move it: something blocks the way.
            if (isWalking) StopWalkingVisuals();
            blockedMoveTimer += Clock.FixedDelta;
        }
        previousRigidbodyPosition = at;
        if (reached || wants && blockedMoveTimer >= blockedStopDelay)
        {
            (wall, wallPlace) = (reached ? default : way, at);
            CompleteMoveToTarget();
            return;
        }
        if (!wants) return;
        movementController.Direction = way;
        Turn(Facing);
        r_body.MoveTo(next);
    }

    void GoWalking()
    {
        // Who only walks on after a blow still wants the skill that he has pressed meanwhile.
        if (isNewWay && !isWalking && !isCharging && player is { isMainPlayer: true }) player.fighter.ClearQueuedSkill();
        isNewWay = false;
        (blockedMoveTimer, isWalking) = (0, true);
        if (startWalking.IsHeard) startWalking.Raise(new(Transform.Position, moveSpeed, facing));
    }

    bool Next(Vector2 at, out Vector2 way, out Vector2 next, out bool reached)
    {
        (way, next, reached) = (default, at, false);
        float step = moveSpeed * Clock.FixedDelta;
        if (!hasTargetPosition)
        {
            if (!movementController!.IsMoving) return false;
            way = Vector2.Normalize(movementController.Direction);
        }
        else
        {
            var goal = Transform.Parent?.ToWorld(new(aim.X, aim.Y)) ?? new(aim.X, aim.Y);
            float distance = Vector2.Distance(goal, at);
            step = MathF.Min(step, distance - stoppingDistance);
            // A shorter step may not move it at all, as if it had met a wall.
            if (reached = step <= Rounding) return false;
            way = (goal - at) / distance;
        }
        next = at + way * step;
        return true;
    }

    void StopWalkingVisuals()
    {
        if (!isWalking) return;
        isWalking = false;
        stopWalking.Raise();
    }

    /// <summary>Stops at its target position, or as near as a wall lets it.</summary>
    public void CompleteMoveToTarget()
    {
        if (isCharging) charge?.Complete();
        else StopWalking(true);
    }

    public void ChargeTo(Vector3 place, float pace)
    {
        (isCharging, targetPosition, blockedMoveTimer) = (true, place, 0);
        moveSpeed = Num.Round(pace * moveDefaultSpeed);
    }

    /// <summary>Gives up the charge.</summary>
    /// <param name="clearQueue">Whether the queued skill is dropped too.</param>
    public void CancelCharge(bool clearQueue) => charge?.Cancel(clearQueue);

    /// <summary>Moves it to its destination at once.</summary>
    public void PutAt(Vector3 place)
    {
        Transform.Position = place with { Z = Transform.Position.Z };
        previousRigidbodyPosition = Place;
    }

    /// <param name="cancelCharge">Whether a skill that waits for the end of the charge is cancelled.</param>
    public void StopWalking(bool cancelCharge)
    {
        if (cancelCharge && isCharging) charge?.Break();
        isCharging = false;
        (targetPosition, blockedMoveTimer) = (default, 0);
        movementController?.Halt();
        StopWalkingVisuals();
        ApplyCellSpeed();
        previousRigidbodyPosition = Place;
    }

    public void Turn(Walk.WalkingDirection to)
    {
        if (player is { isDirectionBlocked: true }) return;
        if (to == Walk.WalkingDirection.WEST == Transform.Scale.X < 0) return;
        facing = to;
        Transform.Scale = new(to == Walk.WalkingDirection.WEST ? -MathF.Abs(origScale.X) : MathF.Abs(origScale.X), origScale.Y, 1);
        // Texts over the entity are never mirrored.
        if (player?.auraPopUp.OrNull() is { } texts)
            texts.Transform.Scale = texts.Transform.Scale with { X = to == Walk.WalkingDirection.WEST ? -1 : 1 };
    }

    public void setDirection(Entity.Direction to) =>
        Turn(to == Entity.Direction.Right ? Walk.WalkingDirection.EAST : Walk.WalkingDirection.WEST);

    public void TurnToTarget()
    {
        if (player?.target?.eGO.OrNull() is { } it && it.Transform.Position.X != Transform.Position.X)
            Turn(it.Transform.Position.X < Transform.Position.X ? Walk.WalkingDirection.WEST : Walk.WalkingDirection.EAST);
    }

    /// <summary>Plays the jump, and tells the server about it.</summary>
    public void playJumpAnimation()
    {
        if (isJumping || player is not { currentState: not Entity.State.Dead, IsHeld: false }) return;
        isJumping = true;
        player.figure.EndEmote();
        if (player.isMainPlayer)
        {
            ownJumpUntil = Clock.Unscaled + EchoTime;
            Jumped.Raise();
        }
        Run(endJump());
    }

    /// <summary>The server sends a jump to the player who jumped too, maybe long after it.</summary>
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

/// <summary>An entity's walk.</summary>
public readonly record struct WalkEventArgs(Vector3 pos, float speed, Walk.WalkingDirection facing);
