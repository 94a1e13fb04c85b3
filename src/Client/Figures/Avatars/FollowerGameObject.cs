/*
 * Runs two routines that share the destination stored in spot. Scan calls Step at a fixed
 * interval, which locks a spot beside target, sends Walk there and sets speed, facing and
 * animation. Monitor checks whether the pet is too far off or makes no progress, and then runs
 * FadeOver, which moves it while it is faded out. While isTeleporting is set, both skip their
 * work. target and FollowEmu have to be set from outside, and Monitor needs a fader, so SetFader
 * restarts it.
 */
using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Entities;
using static Everglow.Entities.Walk.WalkingDirection;

namespace Everglow.Figures;

/// <summary>Lets a pet follow its owner, and fades it to the owner's side when it is left behind.</summary>
public sealed class FollowerGameObject : Component
{
    const float ScanInterval = 0.33f;

    /// <summary>
    /// followDistanceThreshold is used in several tests: the pet sets out when the spot is farther
    /// away than this, a new spot is locked when the owner has strayed this far from
    /// lockedPlayerPos, and Clamp and IsStuck compare with it too.
    /// </summary>
    public float followDistanceThreshold = 2, flipThreshold = 0.25f, targetMovedEpsilon = 0.05f, facingMismatchEpsilon = 0.05f;
    public float maxDistance = 20, teleportFadeDuration = 0.5f, teleportMonitorInterval = 0.33f;
    public int stuckTicksBeforeReposition = 5;
    public float stuckMoveEpsilon = 0.1f, stuckProgressFraction = 0.2f;
    public bool ScanEnabled = true;
    /// <summary>Its position beside its owner, relative to where the owner faces.</summary>
    public Vector2 offset;

    [CodeOnly] public SceneObject? target;
    /// <summary>The owner's movement.</summary>
    [CodeOnly] public EntityMovementUpdater? FollowEmu;

    Walk? walk;
    Animator? animator;
    PetMaterialFader? fader;
    ParticleDisablerOnMapSwitch? particles;
    Routine? scan, monitor;
    Vector3 spot, lockedPlayerPos, stuckAnchor;
    Walk.WalkingDirection facing = EAST;
    /// <summary>
    /// pendingFacingSync means that the pet set out for a relocked spot and has yet to take over
    /// the owner's facing once it is near.
    /// </summary>
    bool isWalking, targetLocked, pendingFacingSync, isTeleporting, hasStuckAnchor;
    int stuckTicks;

    /// <summary>The direction that it faces.</summary>
    public Walk.WalkingDirection Facing
    {
        get => facing;
        set
        {
            facing = value;
            if (walk != null) walk.Facing = value;
        }
    }

    protected override void OnEnabled()
    {
        if (Object.Get<ZOffset>() == null) Object.Add<ZOffset>();
        fader = Object.Get<PetMaterialFader>();
        (targetLocked, pendingFacingSync) = (false, false);
        if (target.IsAlive()) Transform.WorldPosition = target.Transform.WorldPosition + AwayFromFacing();
        scan = Run(Scan());
        RestartMonitor();
    }

    protected override void OnStart()
    {
        walk = Object.Get<Walk>() ?? Object.Add<Walk>();
        walk.isPet = true;
        animator = Object.GetBelow<Animator>();
        if (animator != null) animator.KeepState = true;
    }

    protected override void OnDisabled()
    {
        scan?.Stop();
        monitor?.Stop();
        // A fade that is cut off does not reach its last line, so isTeleporting is cleared here;
        // left set, it would keep both routines idle after the next enabling.
        isTeleporting = hasStuckAnchor = false;
    }

    public void SetFader(PetMaterialFader? it)
    {
        fader = it;
        RestartMonitor();
    }

    void RestartMonitor()
    {
        monitor?.Stop();
        if (fader == null || !IsRunning) return;
        fader.ResetMaterials();
        monitor = Run(Monitor());
    }

    Vector3 Here => Transform.WorldPosition;
    Vector3 Owner => FollowEmu.IsAlive() ? FollowEmu.Transform.WorldPosition : target!.Transform.WorldPosition;

    Vector3 AwayFromFacing()
    {
        if (offset.LengthSquared() < 1e-10f) return default;
        var size = FollowEmu.IsAlive() ? FollowEmu.Transform.WorldScale : Vector3.One;
        // A positive offset.X lies behind the owner. With offset (1.5, 0.5) and scale 2, an owner
        // facing EAST gives (-3, 1), one facing WEST (3, 1); NORTH and SOUTH count like EAST.
        float side = FollowEmu.IsAlive() && FollowEmu.Facing == WEST ? 1 : -1;
        return new(side * MathF.Abs(size.X) * offset.X, MathF.Abs(size.Y) * offset.Y, 0);
    }

    /// <summary>The nearest position that no wall blocks.</summary>
    Vector3 Clamp(Vector3 wanted)
    {
        if (wanted == Here) return wanted;
        if (!Blockers.InWay(new(Here.X, Here.Y), new(wanted.X, wanted.Y), out var wall, out _)) return wanted;
        // A wall crosses the straight line from the pet. A pet farther than
        // followDistanceThreshold from its owner gets the owner's position; a nearer one gets the
        // point from the wall test, shifted against the side offset.
        var place = Vector3.Distance(Here, Owner) > followDistanceThreshold ? Owner : new Vector3(wall, 0) - AwayFromFacing();
        return place with { Z = wanted.Z };
    }

    bool LockTarget()
    {
        var next = Clamp(target!.Transform.WorldPosition + AwayFromFacing());
        // The first lock reports no move, since there is no earlier spot to compare with. Shifts
        // up to targetMovedEpsilon are stored but not reported.
        bool moved = targetLocked && Vector3.Distance(next, spot) > targetMovedEpsilon;
        (spot, lockedPlayerPos, targetLocked) = (next, Owner, true);
        return moved;
    }

    void Go()
    {
        var parent = Transform.Parent;
        var place = parent?.ToLocal(new(spot.X, spot.Y)) ?? new(spot.X, spot.Y);
        walk!.walkTo(new(place, Transform.Position.Z));
    }

    IEnumerator<Wait> Scan()
    {
        while (true)
        {
            if (target.IsAlive() && FollowEmu.IsAlive() && walk != null && !isTeleporting) Step(FollowEmu, walk);
            yield return Wait.Seconds(ScanInterval);
        }
    }

    void Step(EntityMovementUpdater owner, Walk own)
    {
        own.speed = owner.moveSpeed * (Transform.Parent == null ? 1 : 1 / MathF.Max(0.01f, MathF.Abs(Transform.Parent.WorldScale.X)));
        bool allowsFlip = owner.isWalking && MathF.Abs(Owner.X - Here.X) > flipThreshold;
        // A new spot is locked in three cases: the owner walks and is off to the side, he has left
        // the place where he stood at the last lock, or the pet is walking with its back to the
        // spot.
        bool relock = allowsFlip || targetLocked
            && (Vector3.Distance(Owner, lockedPlayerPos) > followDistanceThreshold || own.isWalking && IsTargetBehindFacing());
        bool moved = (relock || !targetLocked) && LockTarget();
        if (ScanEnabled && Vector3.Distance(Here, spot) > followDistanceThreshold)
        {
            if (relock && MathF.Abs(spot.X - Here.X) > 0.05f)
            {
                var wanted = spot.X > Here.X ? EAST : WEST;
                if (wanted != Facing)
                {
                    Facing = wanted;
                    LockTarget();
                }
            }
            pendingFacingSync |= relock;
            Go();
        }
        else if (!relock && !pendingFacingSync)
        {
            if (moved && own.isWalking) Go();
        }
        else
        {
            if (owner.Facing != Facing)
            {
                Facing = owner.Facing;
                moved |= LockTarget();
            }
            pendingFacingSync = false;
            // This near, a walk under way is redirected, but a standing pet stays put instead of
            // shuffling after small changes.
            if (moved && own.isWalking) Go();
        }
        if (own.isWalking != isWalking)
        {
            isWalking = own.isWalking;
            animator?.Play(isWalking ? "Walk" : "Idle");
        }
        if (Facing is NORTH or SOUTH) return;
        float width = MathF.Abs(Transform.Scale.X);
        Transform.Scale = Transform.Scale with { X = Facing == WEST ? -width : width };
    }

    bool IsTargetBehindFacing()
    {
        float way = spot.X - Here.X;
        return MathF.Abs(way) > facingMismatchEpsilon && (way > 0 ? Facing == WEST : Facing == EAST);
    }

    IEnumerator<Wait> Monitor()
    {
        while (true)
        {
            // The wait has to come first: each continue below leads back here, and without it the
            // loop would spin within one frame.
            yield return Wait.Seconds(teleportMonitorInterval);
            if (fader == null || !target.IsAlive() || !FollowEmu.IsAlive() || walk == null || isTeleporting) continue;
            if (Vector3.Distance(Here, Owner) > maxDistance)
            {
                (hasStuckAnchor, stuckTicks) = (false, 0);
                yield return Wait.For(FadeOver(Behind));
                continue;
            }
            if (!fader.IsFullyVisible) fader.ResetMaterials();
            if (!IsStuck(walk)) continue;
            var goal = spot;
            // Clamp runs after the fade-out, from where the pet then stands. If a wall still
            // blocks the way to the goal, a pet far from its owner lands on him.
            yield return Wait.For(FadeOver(() => Clamp(goal)));
        }
    }

    bool IsStuck(Walk own)
    {
        if (!ScanEnabled || !targetLocked || Vector3.Distance(Here, spot) <= followDistanceThreshold)
        {
            (hasStuckAnchor, stuckTicks) = (false, 0);
            return false;
        }
        // At speed 4 the pet must cover 4 * 0.33 * 0.2 = 0.264; at speed 1 the product is 0.066,
        // so stuckMoveEpsilon, 0.1, applies.
        float needed = MathF.Max(stuckMoveEpsilon, own.speed * teleportMonitorInterval * stuckProgressFraction);
        if (!hasStuckAnchor || Vector3.Distance(Here, stuckAnchor) >= needed)
        {
            (stuckAnchor, hasStuckAnchor, stuckTicks) = (Here, true, 0);
            return false;
        }
        // The check that sets the anchor does not count. With the defaults, five more without
        // enough progress, about 1.65 s, make the pet stuck.
        if (++stuckTicks < stuckTicksBeforeReposition) return false;
        (hasStuckAnchor, stuckTicks) = (false, 0);
        return true;
    }

    Vector3 Behind() => target.IsAlive() ? target.Transform.WorldPosition + AwayFromFacing() : Here;

    /// <summary>Puts the pet beside its owner at once.</summary>
    public void ResetPosition()
    {
        if (!target.IsAlive()) return;
        walk?.StopWalking();
        Transform.WorldPosition = target.Transform.WorldPosition;
        targetLocked = false;
    }

    /// <summary>Fades the pet out and in again beside its owner.</summary>
    public void ForceTeleportFade()
    {
        if (fader != null && IsRunning && !isTeleporting) Run(FadeOver(Behind));
    }

    IEnumerator<Wait> FadeOver(Func<Vector3> to)
    {
        isTeleporting = true;
        walk?.StopWalking();
        particles ??= Object.Get<ParticleDisablerOnMapSwitch>();
        bool resumes = particles is { IsStoppedForTransition: false };
        if (resumes) particles!.StopForTransition();
        fader!.FadeOut(teleportFadeDuration);
        if (teleportFadeDuration > 0) yield return Wait.Seconds(teleportFadeDuration);
        // The place is asked for now, not when the fade began, because the owner may have moved on
        // meanwhile.
        Transform.WorldPosition = to();
        (targetLocked, pendingFacingSync) = (false, false);
        fader.FadeIn(teleportFadeDuration);
        // The wait for full visibility is limited, 1.5 s for a fade of 0.5 s and at least 1 s, so
        // that isTeleporting is cleared even if the fader does not finish.
        float until = Clock.Now + MathF.Max(3 * teleportFadeDuration, 1);
        while (!fader.IsFullyVisible && Clock.Now < until) yield return Wait.NextFrame;
        if (resumes) particles!.ResumeAfterTransition();
        isTeleporting = false;
    }
}
