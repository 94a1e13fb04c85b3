using System.Numerics;
using Everglow.Audio;

namespace Everglow.Entities;

/// <summary>Walks monsters, pets and objects in straight lines, and keeps hostile monsters turned towards the player.</summary>
[ForArchives]
public sealed class Walk : Component
{
    public enum WalkingDirection { NORTH, SOUTH, EAST, WEST }

    const float Push = 0.15f, MaxChargeDistance = 80, DefaultSpeed = 14;

    /// <summary>The walking speed in the current cell; the default for a cell without one.</summary>
    [field: PerVisit] public static float CellWalkSpeed { get; set => field = value > 0 ? value : DefaultSpeed; } = DefaultSpeed;

    public float speed = DefaultSpeed;
    /// <summary>Never walks or turns.</summary>
    public bool IsStatic;
    public bool shouldFacePlayer;
    /// <summary>How much faster than a walk it charges.</summary>
    public float chargePace = 1;
    [CodeOnly] public bool isPet;
    /// <summary>The player that it faces.</summary>
    [CodeOnly] public Entity? targetPlayer;
    [CodeOnly] public WalkingDirection Facing = WalkingDirection.EAST;
    WalkingDirection YAxisDirection = WalkingDirection.NORTH;
    Vector3 target, origScale;
    bool hasScale, serverWalk;
    Entity? myEntity;
    Routine? moveCoroutine;

    /// <summary>Its present speed, in units a second.</summary>
    public float pace { get; private set; }
    public bool isWalking { get; private set; }
    public bool isCharging { get; private set; }

    public Signal<WalkEventArgs> startWalking { get; } = new();
    public Signal stopWalking { get; } = new();

    Entity? Own => myEntity ??= Entity.Nearby(Object.Name);

    protected override void OnEnabled()
    {
        if (!hasScale) (origScale, hasScale) = (Transform.Scale, true);
        Facing = Transform.Scale.X < 0 ? WalkingDirection.WEST : WalkingDirection.EAST;
        (targetPlayer, isCharging) = (Entity.mainPlayer, false);
        if (!isPet) Run(FacePlayer());
    }

    protected override void OnDisabled()
    {
        StopRoutines();
        (moveCoroutine, isWalking, isCharging) = (null, false, false);
        (myEntity as Monster)?.SetLeashState(false);
    }

    /// <summary>Hostile monsters at rest turn towards the player, at once and then now and then. Other NPCs keep their direction.</summary>
    IEnumerator<Wait> FacePlayer()
    {
        yield return Wait.EndOfFrame;
        while (!IsStatic)
        {
            if (Own is Monster { isHostile: false }) IsStatic = true;
            else if (!isWalking && Own is Monster { currentState: Entity.State.Alive }) LookAtTarget();
            yield return Wait.Seconds(1 + Random.Shared.NextSingle());
        }
    }

    /// <summary>The size that it keeps when it turns.</summary>
    public void SetBaseScale(Vector3 scale)
    {
        (origScale, hasScale) = (scale, true);
        Transform.Scale = new(MathF.CopySign(scale.X, Transform.Scale.X), scale.Y, 1);
    }

    public void walkTo(Vector3 place) => walkTo(place, speed);

    /// <summary>Walks to a position.</summary>
    /// <param name="place">Relative to its parent.</param>
    /// <param name="walkSpeed">Units a second.</param>
    /// <param name="serverAuthored">Ordered by the server, which has checked the walls already.</param>
    /// <param name="charging">Whether it charges at an entity.</param>
    public void walkTo(Vector3 place, float walkSpeed, bool serverAuthored = false, bool charging = false)
    {
        serverWalk = serverAuthored;
        if (IsStatic || Own is { currentState: Entity.State.Dead }) return;
        if (Num.Near(place, Transform.Position))
        {
            StopWalking();
            return;
        }
        target = place;
        LookAt(place.X);
        YAxisDirection = place.Y < Transform.Position.Y ? WalkingDirection.SOUTH : WalkingDirection.NORTH;
        if (ScanForBlockers()) return;
        if (!Object.IsActiveInScene || walkSpeed <= 0)
        {
            StopWalking();
            return;
        }
        moveCoroutine?.Stop();
        (isWalking, isCharging, pace) = (true, charging, walkSpeed);
        moveCoroutine = Run(Go(walkSpeed));
        startWalking.Raise(new(target, walkSpeed, Facing));
    }

    IEnumerator<Wait> Go(float walkSpeed)
    {
        var start = Transform.Position;
        float time = Vector3.Distance(target, start) / walkSpeed;
        for (float elapsed = 0; elapsed < time; elapsed += Clock.Delta)
        {
            Transform.Position = Vector3.Lerp(start, target, elapsed / time);
            yield return Wait.NextFrame;
        }
        Transform.Position = target;
        EndTween();
    }

    public void StopWalking()
    {
        target = Transform.WorldPosition;
        EndTween();
    }

    void EndTween()
    {
        moveCoroutine?.Stop();
        (moveCoroutine, isWalking, isCharging, serverWalk, shouldFacePlayer) = (null, false, false, false, true);
        (Own as Monster)?.SetLeashState(false);
        stopWalking.Raise();
        if (!isPet && Own is Monster { isHostile: true, isStunned: false, currentState: not Entity.State.Dead }) LookAtTarget();
    }

    void LookAtTarget()
    {
        if (AudioManager.IsCutsceneRunning) return;
        if ((targetPlayer?.eGO.OrNull() ?? Entity.mainPlayer?.eGO.OrNull()) is { } it) LookAt(it.Transform.Position.X);
    }

    /// <summary>Charges at an entity until it can hit it, unless it is too far away.</summary>
    public void chargeTarget(Entity victim)
    {
        if (IsStatic || Own is not Monster { isLeashing: false, eGO: not null } own || !victim.eGO.IsAlive()) return;
        targetPlayer = victim;
        LookAtTarget();
        var (to, from) = (victim.GetFootprintLocalPosition(), own.GetFootprintLocalPosition());
        if (Vector3.Distance(to, from) > MaxChargeDistance || victim.Footprint.GapTo(own.Footprint) is { X: <= 5, Y: <= 1 }) return;
        bool isLeft = to.X >= from.X;
        float beside = victim.GetFootprintEdgeLocalPosition(isLeft).X + own.GetFootprintWidth() / (isLeft ? -2 : 2);
        walkTo(new(beside, to.Y, Transform.Position.Z), CellWalkSpeed * chargePace, false, true);
    }

    /// <summary>Turns towards a position.</summary>
    public void LookAt(float x)
    {
        if (IsStatic || Own is Monster { NoTurn: true }) return;
        // A pet's follower decides for it.
        if (!isPet) Facing = x < Transform.Position.X ? WalkingDirection.WEST : WalkingDirection.EAST;
        float size = MathF.Abs(Transform.Scale.X);
        Transform.Scale = new(Facing == WalkingDirection.WEST ? -size : size, origScale.Y, 1);
    }

    protected override void OnUpdate()
    {
        if (isWalking) ScanForBlockers();
    }

    /// <summary>Steps back from a wall that it runs into, and stops.</summary>
    bool ScanForBlockers()
    {
        if (IsStatic || isPet || serverWalk || Own is Monster { isLeashing: true }) return false;
        var at = new Vector2(Transform.WorldPosition.X, Transform.WorldPosition.Y);
        bool Hits(float x, float y) => Blockers.InWay(at, at + new Vector2(x, y));
        var back = YAxisDirection == WalkingDirection.NORTH && Hits(0, 0.25f) ? new Vector3(0, -Push, 0)
            : YAxisDirection == WalkingDirection.SOUTH && Hits(0, -0.25f) ? new Vector3(0, Push, 0)
            : Facing == WalkingDirection.WEST && Hits(-1, 0) ? new Vector3(Push, 0, 0)
            : Facing == WalkingDirection.EAST && Hits(1, 0) ? new Vector3(-Push, 0, 0) : default;
        if (back == default) return false;
        Transform.WorldPosition += back;
        StopWalking();
        return true;
    }
}
