/*
 * Decides in each frame what a walking piece does about its target. CustomStart measures place,
 * width, speed and scale; from then on OnUpdate resolves the target, checks whether it went to a
 * cell or map that may not be followed, and hands over to the update of the mode. Wander mode is
 * the exception: its routine moves the piece and OnUpdate returns at once. Approach goes through
 * StepToward to Go, which does the collision and the animation. SyncPlace stores the target's cell
 * and map, and IsTargetOutOfBounds compares against them, so it has to run whenever the piece has
 * caught up.
 */
using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Scripts;

public enum MoveBrainMode { Approach, Flee, Wander, Escort }

/// <summary>
/// Lets a piece of the map walk by itself, on this client only: to somebody, away from him,
/// around its home, or behind him to a destination.
/// </summary>
public sealed partial class AS_MoveBrain : ActionScriptWithEndActions
{
    /// <summary>
    /// CatchHysteresis keeps a caught target caught until it is 0.2 beyond stopDistance, so that
    /// small movements at the edge don't end the action again and again. Unmoved is a length per
    /// frame, the two thresholds for being stuck and escaping are seconds.
    /// </summary>
    const float Skin = 0.12f, CatchHysteresis = 0.2f, StuckThreshold = 1, EscapeDuration = 0.4f, Unmoved = 1e-3f;
    const float TargetResolveRetryInterval = 0.25f, LongestStuckWalk = 3;

    public MoveBrainMode mode = MoveBrainMode.Wander;
    /// <summary>Whom it is about, unless that is the player.</summary>
    public Transform? target;
    /// <summary>
    /// With this on, target serves as a fallback while there is no player. Without it TargetFrame
    /// and TargetArea are null, so no change of cell or map is noticed.
    /// </summary>
    public bool useMainPlayerAsTarget = true;
    /// <summary>Whether it goes with its target to other cells, and to other maps.</summary>
    public bool followThroughCells = true, followThroughMaps;
    /// <summary>From farther away it appears beside its target.</summary>
    public float maxFollowDistance = 20;
    /// <summary>At which distance it has reached its target.</summary>
    public float stopDistance = 3;

    // An escort.
    public float escortWaitDistance = 15;
    public Transform? escortDestination;
    public float escortArriveRadius = 3;
    public ActionState? onArriveActionState;

    // A flight.
    /// <summary>At which distance it has escaped; 0 for never.</summary>
    public float safeDistance = 12;
    public Transform? leashOrigin;
    public float leashRadius = 15;
    /// <summary>The box that it stays in; without one it is what the camera may see of its cell.</summary>
    public BoxCollider? confinerCollider;
    public float confinerMargin = 1;

    // Wandering.
    public bool wanderWhileIdle;
    public Transform? originOverride;
    public float radius = 8, minPause = 1, maxPause = 4, moveChance = 0.7f;

    // How it moves.
    public float speed = 5, speedVariation = 0.15f;
    /// <summary>
    /// Replaces collisionRadius in CustomStart by half the width of the sprite or collider; if
    /// there is neither, the value below stays.
    /// </summary>
    public bool autoCollisionRadius = true;
    public float collisionRadius = 0.3f, separationRadius = 1.5f, separationStrength = 1;
    public Animator? animator;
    public string movingAnimationState = "Walk", idleAnimationState = "Idle";
    public bool flipToFace = true, invertFacing, matchCellScale = true;
    public bool debugLogging;

    /// <summary>
    /// Shared by all instances: OnEnabled adds and OnDisabled removes. GetSeparationDirection goes
    /// through it for each step, so the work grows with the square of the number of walking pieces.
    /// </summary>
    static readonly List<AS_MoveBrain> ActiveBrains = [];

    /// <summary>
    /// hasStarted keeps OnEnabled from starting a walk before CustomStart has measured the piece.
    /// hasCaughtTarget lets EndAction run once for each catch.
    /// </summary>
    bool isActive = true, isMoving, hasStarted, warnedNoTarget, hasCaughtTarget, hasEscapedTarget;
    float speedVariationMultiplier = 1, authoredScale = 1, homeEntityScale = 1;
    float stuckTimer, escapeTimer, slideSideHint, nextTargetResolveTime;
    Vector2 escapeDir, spawnPosition;
    Vector2? homePosition;
    Transform? cachedSelf, cachedTargetTf;
    Routine? wanderRoutine;
    /// <summary>
    /// Where the target was when the piece last caught up with it.
    /// </summary>
    string? lastKnownTargetFrame;
    Area? lastKnownTargetArea;

    /// <summary>What moves.</summary>
    Transform Self => cachedSelf ??= (myGameObject.OrNull() ?? Object).Transform;
    Vector2 Here => Flat(Self.WorldPosition);
    static Vector2 Flat(Vector3 it) => new(it.X, it.Y);
    /// <summary>
    /// A vector of almost no length gives zero, where Normalize would give NaN.
    /// </summary>
    static Vector2 Unit(Vector2 it) => it.LengthSquared() > 1e-10f ? Vector2.Normalize(it) : Vector2.Zero;
    static MapCell? CurrentCell => Area.currentArea?.CurrentCell;

    string? TargetFrame => useMainPlayerAsTarget ? Entity.mainPlayer?.Frame : null;
    Area? TargetArea => useMainPlayerAsTarget && Entity.mainPlayer != null ? Area.currentArea : null;

    protected override void OnEnabled()
    {
        ActiveBrains.Add(this);
        escortAwaitingCell = escortMapChanging = false;
        if (mode == MoveBrainMode.Escort)
        {
            // A change of map raises both flags, a change of cell just the first. The end of a
            // cell change lowers that one and leaves escortMapChanging alone.
            Hear(Area.OnChangeAreaStart, () => escortAwaitingCell = escortMapChanging = true);
            Hear(MapCell.OnChangeCellStart, () => escortAwaitingCell = true);
            Hear(MapCell.OnChangeCellEnd, () => escortAwaitingCell = false);
        }
        isActive = !disableAction;
        // Enabled again, it goes on wandering around its old home, since false keeps homePosition.
        if (isActive && hasStarted && mode == MoveBrainMode.Wander) EnsureWandering(false);
    }

    public override void CustomStart()
    {
        spawnPosition = Here;
        // With 0.15 each piece gets its own factor between 0.85 and 1.15, so that a group doesn't
        // walk in step.
        if (speedVariation > 0) speedVariationMultiplier = 1 + Chance.Between(-speedVariation, speedVariation);
        SyncPlace();
        if (autoCollisionRadius) collisionRadius = HalfWidth() ?? collisionRadius;
        animator = animator.OrNull() ?? Self.Object.GetBelow<Animator>(true);
        // The pattern is tested first: (Approach or Flee) and followThroughCells. MeasureScale
        // comes after Ride, so that it reads the scale under the parent where the piece will walk.
        if (mode is MoveBrainMode.Approach or MoveBrainMode.Flee && followThroughCells) Ride();
        MeasureScale();
        if (debugLogging)
            Log.Info($"[AS_MoveBrain] {Self.Object.Name} CustomStart: "
                + $"mode={mode}, self={Self.Object.Name} (gameObject={Object.Name}), spawnPosition={spawnPosition}, "
                + $"collisionRadius={collisionRadius}, animator={animator?.Object.Name ?? "null"}");
        hasStarted = true;
        if (isActive && mode == MoveBrainMode.Wander) EnsureWandering(false);
    }

    float? HalfWidth() => (Self.Object.GetBelow<SpriteRenderer>(true)?.Bounds ?? Self.Object.Get<Collider>()?.Bounds)?.Width / 2;

    /// <summary>
    /// For the other modes the flag is enough, as OnUpdate picks the work up in its next run.
    /// </summary>
    public override void StartAction()
    {
        if (disableAction) return;
        isActive = true;
        if (mode == MoveBrainMode.Wander) EnsureWandering(false);
    }

    /// <summary>Lets it stand still until its state is entered or run again.</summary>
    [Bindable]
    public void Stop()
    {
        isActive = false;
        StopWandering();
        SetMoving(false);
        if (escortFollowing) StopEscortFollowing();
    }

    protected override void OnDisabled()
    {
        // The list is static; a piece left in it would go on pushing others away.
        ActiveBrains.Remove(this);
        StopWandering();
        SetMoving(false);
    }

    protected override void OnUpdate()
    {
        if (!isActive || mode == MoveBrainMode.Wander) return;
        if (ResolveTarget() is not { } whom)
        {
            if (!warnedNoTarget) Log.Warning($"{Self.Object.Name}'s AS_MoveBrain has no Target assigned and found no main player.");
            warnedNoTarget = true;
            HandleIdle();
            return;
        }
        TargetOfAction = whom.Object;
        if (mode == MoveBrainMode.Escort) UpdateEscort(whom);
        else if (IsTargetOutOfBounds(out bool isForbiddenMap))
        {
            // A forbidden map ends the piece for good, while a forbidden cell just lets it idle
            // until the target is back.
            if (isForbiddenMap) DestroyLeftBehindByMapChange();
            else
            {
                if (debugLogging)
                    Log.Info($"[AS_MoveBrain] {Self.Object.Name}: target moved to cell '{TargetFrame}' (last known: "
                        + $"'{lastKnownTargetFrame}') and Follow Through Cells/Maps doesn't allow following there - "
                        + (mode == MoveBrainMode.Flee ? "staying put instead of fleeing toward/away from it."
                            : "staying put instead of walking or teleporting toward it."));
                HandleIdle();
            }
        }
        else if (mode == MoveBrainMode.Flee) UpdateFlee(whom);
        else UpdateApproach(whom);
    }

    /// <summary>
    /// Gives the player while his transform lives. Once it is gone, he is looked up at most every
    /// 0.25 seconds, and target stands in meanwhile, if there is one.
    /// </summary>
    Transform? ResolveTarget()
    {
        if (!useMainPlayerAsTarget) return target.OrNull();
        if (cachedTargetTf.IsAlive()) return cachedTargetTf;
        if (Clock.Now >= nextTargetResolveTime)
        {
            nextTargetResolveTime = Clock.Now + TargetResolveRetryInterval;
            cachedTargetTf = Entity.mainPlayer?.getGameObject().OrNull()?.Transform;
        }
        return cachedTargetTf.OrNull() ?? target.OrNull();
    }

    /// <summary>
    /// With the default distances: beyond 20 it appears at the target, if it may follow through
    /// cells; up to 3 it has caught it; between 3 and 3.2 it idles if it had caught it before;
    /// otherwise it walks.
    /// </summary>
    void UpdateApproach(Transform whom)
    {
        var way = Flat(whom.WorldPosition) - Here;
        float distance = way.Length();
        if (followThroughCells && distance > maxFollowDistance)
        {
            if (debugLogging)
                Log.Info($"[AS_MoveBrain] {Self.Object.Name} was {distance:F1} units from target (> "
                    + $"maxFollowDistance {maxFollowDistance}) - teleported to {whom.WorldPosition}.");
            Appear(Flat(whom.WorldPosition), way.X);
        }
        else if (distance <= stopDistance)
        {
            FaceDirection(way.X);
            ForgetTrouble();
            SyncPlace();
            // The action ends on the first frame of a catch. The flag falls again when the target
            // gets beyond the hysteresis, and the next catch ends the action anew.
            if (!hasCaughtTarget)
            {
                hasCaughtTarget = true;
                ApplyCellScale();
                EndAction();
            }
            HandleIdle();
        }
        else if (hasCaughtTarget && distance <= stopDistance + CatchHysteresis)
        {
            FaceDirection(way.X);
            HandleIdle();
        }
        else
        {
            hasCaughtTarget = false;
            StepToward(way, distance);
        }
    }

    void StepToward(Vector2 way, float distance)
    {
        // The idle routine moves the same piece, so it has to stop before the chase takes over.
        StopWandering();
        float travel = EffectiveSpeed * Clock.Delta;
        if (escapeTimer > 0)
        {
            escapeTimer -= Clock.Delta;
            // An escape goes straight against the direction in which it got stuck, without
            // separation and without regard to the target.
            Go(Here + escapeDir * travel, escapeDir);
            return;
        }
        var direction = BlendWithSeparation(Unit(way));
        // The step is cut at stopDistance: at distance 3.05 with stopDistance 3, a travel of 0.08
        // becomes 0.05.
        Go(Here + direction * MathF.Min(travel, distance - stopDistance), direction);
    }

    /// <summary>Puts it somewhere else, as when its target is in another cell.</summary>
    void Appear(Vector2 at, float facing)
    {
        Self.WorldPosition = new(at, Self.WorldPosition.Z);
        FaceDirection(facing);
        ForgetTrouble();
        // The side of the last slide belongs to a wall at the old place.
        slideSideHint = 0;
        // Without this the target would still count as having left, and the next frame could treat
        // the new map as forbidden.
        SyncPlace();
        ApplyCellScale();
    }

    void SyncPlace() => (lastKnownTargetFrame, lastKnownTargetArea) = (TargetFrame, TargetArea);

    /// <summary>The maps of before are destroyed by now, but still tell apart where the target was.</summary>
    bool HasMapChanged => TargetArea is { } now && lastKnownTargetArea is { } before && !ReferenceEquals(now, before);

    bool IsTargetOutOfBounds(out bool isForbiddenMap)
    {
        isForbiddenMap = false;
        // As long as one of the cells is unknown, nothing counts as left. The map is compared too,
        // since two maps can have cells of the same name.
        if (TargetFrame is not { } cell || lastKnownTargetFrame == null || cell == lastKnownTargetFrame && !HasMapChanged) return false;
        // If it may not follow through cells, this stays false even for a new map, so the piece
        // idles and is not destroyed.
        isForbiddenMap = followThroughCells && !followThroughMaps && HasMapChanged;
        return !followThroughCells || isForbiddenMap;
    }

    /// <summary>It walks among the entities, who all go to the next map; so it has to end here.</summary>
    void DestroyLeftBehindByMapChange()
    {
        if (debugLogging)
            Log.Info($"[AS_MoveBrain] {Self.Object.Name}: target crossed into map '{TargetFrame}' that Follow Through Maps doesn't allow "
                + "following into. "
                + "This agent was already riding along in the shared entity container (Follow Through Cells), "
                + "so it has to be destroyed here rather than just left idle, "
                + "or it would passively tag along into the new map anyway.");
        Remove(Self.Object);
    }

    /// <summary>Lets it walk among the entities, who stay when the cell changes.</summary>
    void Ride()
    {
        // Without a running game there is no container, and the parent stays as it is.
        if (Game.Instance != null) Self.SetParent(Game.getEntityContainer().Transform);
    }
}
