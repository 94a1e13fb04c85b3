/*
 * Moves the agent away from a target while keeping it within a leash circle and a confiner box.
 * UpdateFlee picks one case per call, in order: too far off, escaped, resting, held to a fixed
 * direction, or running. When running, the direction is first bent away from near bounds by
 * GetBoundaryAvoidDirection, and the step then passes through ApplyLeashConstraints, the hard
 * limit. Both stages share the box that Confiner resolves once a frame.
 */
using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.World;

namespace Everglow.Scripts;

// Away from somebody, and the bounds that it keeps to.
public sealed partial class AS_MoveBrain
{
    const float BoundaryAvoidFraction = 0.35f;

    BoxCollider? frameConfiner;
    int frameConfinerStamp = -1;
    bool confinerResultLogged;
    MapCell? cachedMapCell;

    /// <summary>
    /// A live leashOrigin takes the leash along with it; otherwise the circle lies around
    /// spawnPosition.
    /// </summary>
    Vector2 LeashCenter => leashOrigin.OrNull() is { } origin ? Flat(origin.WorldPosition) : spawnPosition;

    void UpdateFlee(Transform whom)
    {
        var away = Here - Flat(whom.WorldPosition);
        float distance = away.Length(), travel = EffectiveSpeed * Clock.Delta;
        if (followThroughCells && distance > maxFollowDistance)
        {
            // Keeps the side it fled to; when both stand on the same point there is no direction,
            // so the X axis serves.
            var side = distance > 1e-4f ? away / distance : Vector2.UnitX;
            Appear(Flat(whom.WorldPosition) + side * MathF.Max(safeDistance, 0.01f), side.X);
            return;
        }
        if (safeDistance > 0 && distance >= safeDistance)
        {
            ForgetTrouble();
            SyncPlace();
            // EndAction runs once per escape; this method clears the flag again when the target
            // comes nearer than safeDistance minus CatchHysteresis.
            if (!hasEscapedTarget)
            {
                hasEscapedTarget = true;
                ApplyCellScale();
                EndAction();
            }
            HandleIdle();
            return;
        }
        if (safeDistance > 0 && hasEscapedTarget && distance >= safeDistance - CatchHysteresis)
        {
            HandleIdle();
            return;
        }
        hasEscapedTarget = false;
        StopWandering();
        if (escapeTimer > 0)
        {
            escapeTimer -= Clock.Delta;
            Go(ApplyLeashConstraints(Here + escapeDir * travel), escapeDir);
            return;
        }
        var direction = BlendWithBoundaryAvoidance(BlendWithSeparation(distance > 1e-4f ? away / distance : Unit(Chance.InCircle())));
        // Ends the step at safeDistance: at 4.9 of 5 it moves 0.1 at most. With safeDistance 0 or
        // less there is no escape and no cap.
        if (safeDistance > 0) travel = MathF.Min(travel, safeDistance - distance);
        var next = ApplyLeashConstraints(Here + direction * travel);
        // When the bounds swallow the step, it is turned 90 degrees, first to one side, then to
        // the other: (1, 0) tries (0, 1) and then (0, -1).
        if (Vector2.Distance(next, Here) > Unmoved) Go(next, direction);
        else if (!TrySideways(new(-direction.Y, direction.X), travel) && !TrySideways(new(direction.Y, -direction.X), travel))
        {
            ForgetTrouble();
            FaceDirection(direction.X);
            SetMoving(false);
        }
    }

    /// <summary>Runs along its bounds when it cannot run away.</summary>
    bool TrySideways(Vector2 side, float travel)
    {
        var next = ApplyLeashConstraints(Here + side * travel);
        if (Vector2.Distance(next, Here) <= Unmoved) return false;
        Go(next, side);
        return true;
    }

    Vector2 ApplyLeashConstraints(Vector2 next)
    {
        var fromCenter = next - LeashCenter;
        if (leashRadius > 0 && fromCenter.Length() > leashRadius) next = LeashCenter + Vector2.Normalize(fromCenter) * leashRadius;
        // The box comes after the circle, so it wins where the two disagree.
        next = ClampToConfiner(next);
        var way = next - Here;
        float travel = EffectiveSpeed * Clock.Delta;
        // Outside its bounds the agent is led back at its own speed, not moved there in one jump.
        return way.Length() > travel ? Here + Vector2.Normalize(way) * travel : next;
    }

    Vector2 ClampToConfiner(Vector2 next)
    {
        if (Confiner is not { } box) return next;
        var (low, high) = Inside(box);
        var middle = box.Bounds.Center;
        // Math.Clamp throws when its minimum exceeds its maximum, as happens when the margins eat
        // up the box: from 0 to 2 with margin 1.5, low is 1.5 and high 0.5, so the middle, 1, is
        // used.
        return new(low.X > high.X ? middle.X : Math.Clamp(next.X, low.X, high.X),
            low.Y > high.Y ? middle.Y : Math.Clamp(next.Y, low.Y, high.Y));
    }

    (Vector2 Low, Vector2 High) Inside(BoxCollider box)
    {
        var bounds = box.Bounds;
        var margin = new Vector2(confinerMargin);
        return (new Vector2(bounds.X, bounds.Y) + margin, new Vector2(bounds.X + bounds.Width, bounds.Y + bounds.Height) - margin);
    }

    BoxCollider? Confiner
    {
        get
        {
            if (frameConfinerStamp == Clock.Frame) return frameConfiner;
            frameConfinerStamp = Clock.Frame;
            cachedMapCell ??= Self.Object.GetAbove<MapCell>(true) ?? Object.GetAbove<MapCell>(true);
            frameConfiner = confinerCollider.OrNull() ?? cachedMapCell.OrNull()?.ConfinerCollider.OrNull();
            LogConfiner();
            return frameConfiner;
        }
    }

    void LogConfiner()
    {
        // Without a box it stays silent, and may still log later, if a leash is set or no cell is
        // alive.
        if (confinerResultLogged || frameConfiner == null && (leashRadius > 0 || !cachedMapCell.IsAlive())) return;
        confinerResultLogged = true;
        if (frameConfiner is { } box)
            Log.Info($"[AS_MoveBrain] {Self.Object.Name} confiner resolved to '{box.Object.Name}' on "
                + $"'{box.Transform.Parent?.Object.Name}', bounds center={box.Bounds.Center}, size={box.Size}, margin={confinerMargin}.");
        else
            Log.Warning($"[AS_MoveBrain] {Self.Object.Name} found MapCell '{cachedMapCell!.Object.Name}' but it has no Confiner Collider, "
                + $"and Leash Radius is {leashRadius}"
                + " - this agent has NO leash/confiner constraint at all.");
    }

    Vector2 BlendWithBoundaryAvoidance(Vector2 direction) => Blend(direction, GetBoundaryAvoidDirection());

    /// <summary>Turns it back in time before its bounds.</summary>
    Vector2 GetBoundaryAvoidDirection()
    {
        var push = Vector2.Zero;
        if (leashRadius > 0)
        {
            var inward = LeashCenter - Here;
            // With a radius of 10 the band is 3.5: the push starts at 6.5, is half at 8.25 and
            // full at 10 and beyond.
            float distance = inward.Length(), band = BoundaryAvoidFraction * leashRadius;
            if (distance > leashRadius - band && distance > 1e-4f)
                push += inward / distance * Num.Clamp01((distance - (leashRadius - band)) / band);
        }
        if (Confiner is { } box)
        {
            var (low, high) = Inside(box);
            push += new Vector2(Inward(Here.X, low.X, high.X), Inward(Here.Y, low.Y, high.Y));
        }
        return push;
    }

    /// <summary>
    /// Signed push along one axis. From 0 to 10 it gives 0.5 at 1.75, 0 from 3.5 to 6.5 and -0.5 at
    /// 8.25; a range without width gives 0.
    /// </summary>
    static float Inward(float at, float low, float high)
    {
        float band = BoundaryAvoidFraction * MathF.Max(high - low, 0);
        if (band <= 0) return 0;
        return at > high - band ? -Num.Clamp01((at - (high - band)) / band) : at < low + band ? Num.Clamp01((low + band - at) / band) : 0;
    }
}
