using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>Moves entities for skills: dashes, and pushes of several targets at once. Walls stop them.</summary>
public static class CombatMovement
{
    const float MIN_MOVE_DISTANCE = 1, MIN_TARGET_MOVE_DISTANCE = 0.05f, MIN_SPEED = 14, MIN_DURATION = 0.001f;
    const float BLOCKER_OFFSET = 0.5f, Spread = 2, LongestWait = 3;
    const float Beside = 1;                    // how far above or below his target a dashing player may end

    static readonly Hit[] HitBuffer = new Hit[8];
    [PerVisit] static readonly Dictionary<Entity, Action<string>> waiting = [];

    /// <summary>Dashes as soon as a state of the animation begins; at once when there is none to wait for.</summary>
    public static void SetDashHandler(Entity caster, string state, Action dash)
    {
        Forget(caster);
        var control = caster.animation.OrNull();
        if (state is "" or "None" || control == null || !control.hasAnimation(state) || control.currentAnimation?.animationState == state)
        {
            dash();
            return;
        }
        float since = Host.Current.Clock.Now;
        void Listen(string played)
        {
            if (played != state) return;
            Forget(caster);
            // Much later the animation belongs to another skill.
            if (Host.Current.Clock.Now - since < LongestWait) dash();
        }
        waiting[caster] = Listen;
        control.OnAnimationPlayed.Add(Listen);
    }

    /// <summary>Drops a dash that still waits for its animation: the cast has failed, or the caster has died or left the cell.</summary>
    public static void Forget(Entity caster)
    {
        if (waiting.Remove(caster, out var listener)) caster.animation.OrNull()?.OnAnimationPlayed.Remove(listener);
    }

    public static void BeginDash(Entity caster, string slot, string contextId, float xoffset, int duration, bool sendGai) =>
        Combat.Instance?.Run(GoDash(caster, slot, contextId, caster.ScaleToEntity(xoffset, true), duration, sendGai));

    static IEnumerator<Wait> GoDash(Entity caster, string slot, string contextId, float way, int duration, bool sendGai)
    {
        caster.isDashing = true;
        try
        {
            if (!caster.isRooted && caster.eGO.OrNull() is { } own)
            {
                // After a dash backwards the caster still faces where it came from.
                var direction = GetDashDirection(caster, own) * (way < 0 ? -1 : 1);
                var at = own.Transform.WorldPosition.AsVector2();
                yield return Wait.For(MoveEntity(caster, own, at + direction * MathF.Abs(way), duration, MIN_MOVE_DISTANCE));
            }
        }
        finally
        {
            EndDash(caster);
        }
        if (sendGai) SendNodeInput(slot, contextId, "Dash");
    }

    static void EndDash(Entity caster)
    {
        caster.isDashing = false;
        // Other clients are told where the dash ends, not each step of it.
        if (caster.isMainPlayer) caster.eGO.OrNull()?.Get<ClientMovementController>()?.BroadcastMovement(true);
    }

    static Vector2 GetDashDirection(Entity caster, SceneObject own)
    {
        var control = own.Get<MovementController>();
        var before = control?.PrevDirection ?? default;
        bool isSteered = control is { IsMoving: true } || caster.isMainPlayer && ClientMovementController.IsSteered;
        // Standing fighters turn to their enemy a moment after their last step, which is not the same moment on every client.
        if (!isSteered && caster.Foe != null) own.Get<EntityMovementUpdater>()?.TurnToTarget();
        var facing = new Vector2(own.Transform.Scale.X < 0 ? -1 : 1, 0);
        bool hasTurned = !isSteered && (caster.Foe != null || before.X * facing.X < 0);
        return hasTurned || before == default ? facing : Vector2.Normalize(before);
    }

    /// <param name="xoffset">How far from the target it ends.</param>
    /// <param name="face">Whether the caster turns to the target.</param>
    /// <param name="exact">Whether it ends at exactly that distance, instead of at most there.</param>
    /// <param name="sendGai">Whether the server waits for its end.</param>
    public static void BeginDashToTarget(Entity caster, string slot, string contextId, Entity target, float xoffset, int duration,
                                         bool face, bool exact, bool sendGai) =>
        Combat.Instance?.Run(GoDashToTarget(caster, slot, contextId, target, xoffset, duration, face, exact, sendGai));

    static IEnumerator<Wait> GoDashToTarget(Entity caster, string slot, string contextId, Entity target, float xoffset, int duration,
                                            bool face, bool exact, bool sendGai)
    {
        caster.isDashing = true;
        try
        {
            if (!caster.isRooted && caster.eGO.OrNull() is { } own && target.eGO.IsAlive())
            {
                bool isLeft = caster.GetFootprintLocalPosition().X <= target.GetFootprintLocalPosition().X;
                if (face) caster.direction = isLeft ? Entity.Direction.Right : Entity.Direction.Left;
                var end = DashToTargetEndPos(caster, own, target, xoffset, exact);
                yield return Wait.For(MoveEntity(caster, own, end, duration, MIN_TARGET_MOVE_DISTANCE));
            }
        }
        finally
        {
            EndDash(caster);
        }
        if (caster is Player { isMainPlayer: true, moveUpdater: not null } player) player.ChargeRun.Arrive(xoffset, Beside);
        if (sendGai) SendNodeInput(slot, contextId, "DashToTarget");
    }

    static Vector2 DashToTargetEndPos(Entity caster, SceneObject own, Entity target, float xoffset, bool exact)
    {
        bool isThere = exact ? Combat.getRangeDistance(caster, target) >= xoffset : Combat.isTargetInRange(caster, target, xoffset, 0);
        if (isThere) return own.Transform.WorldPosition.AsVector2();
        var place = ChargeRun.ComputeChargeDestination(caster, target, xoffset, 0, exact);
        if (caster.isPlayer) place = ChargeRun.BesideFriends(caster, target, place, xoffset, Beside);
        return Game.getEntityContainer().Transform.ToWorld(place.AsVector2());
    }

    /// <summary>Moves an entity in a straight line, until it is there or meets a wall.</summary>
    /// <param name="least">A shorter way is not worth a move.</param>
    static IEnumerator<Wait> MoveEntity(Entity mover, SceneObject it, Vector2 end, int duration, float least)
    {
        var start = it.Transform.WorldPosition.AsVector2();
        float total = Vector2.Distance(start, end);
        if (total < least) yield break;
        var way = (end - start) / total;
        float time = MathF.Max(duration / 1000f, MIN_DURATION), speed = MathF.Max(total / time, MIN_SPEED), travelled = 0;
        for (float elapsed = 0; elapsed < time && it.IsAlive() && !mover.isRooted && travelled < total; elapsed += Host.Current.Clock.Delta)
        {
            float step = MathF.Min(speed * Host.Current.Clock.Delta, total - travelled);
            var at = it.Transform.WorldPosition.AsVector2();
            if (Blocked(at, at + way * (step + BLOCKER_OFFSET), null) is { } wall)
            {
                float room = Vector2.Distance(at, wall) - BLOCKER_OFFSET;
                if (room > 0) Apply(it, at + way * MathF.Min(room, step));
                if (room < step) yield break;
            }
            else Apply(it, at + way * step);
            travelled += step;
            yield return Wait.NextFrame;
        }
    }

    /// <summary>Pulls several targets together in front of the caster, or pushes them away.</summary>
    public static void GroupMove(Entity caster, IReadOnlyList<Entity> targets, float xoffset, float yoffset, int duration)
    {
        if (!caster.eGO.IsAlive() || targets.Count == 0) return;
        Combat.Instance?.Run(GoGroupMove(caster, targets, NodeHitbox.Scaled(caster, xoffset, yoffset), duration));
    }

    static IEnumerator<Wait> GoGroupMove(Entity caster, IReadOnlyList<Entity> targets, Vector2 offset, int duration)
    {
        float side = caster.eGO!.Transform.Scale.X < 0 ? -1 : 1;
        var anchor = caster.eGO.Transform.WorldPosition.AsVector2() + offset with { X = side * offset.X };
        var moved = new List<(SceneObject It, Vector2 Start, Vector2 End)>();
        foreach (var target in targets)
        {
            if (target.eGO.OrNull() is not { } it) continue;
            var at = it.Transform.WorldPosition.AsVector2();
            if (AtLanding(at, anchor)) continue;
            target.walk?.StopWalking();
            moved.Add((it, at, anchor with { X = anchor.X - side * Spread * (float)Game.seed.NextDouble() }));
        }
        yield return Wait.For(MoveEntitiesLerp(moved, duration));
        ReportMoveTargets(caster, targets);
    }

    static IEnumerator<Wait> MoveEntitiesLerp(List<(SceneObject It, Vector2 Start, Vector2 End)> moved, int duration)
    {
        float time = MathF.Max(duration / 1000f, MIN_DURATION);
        for (float elapsed = 0; elapsed < time; elapsed += Host.Current.Clock.Delta)
        {
            foreach (var (it, start, end) in moved) MoveWithBlockerCheck(it, start, end, elapsed / time);
            yield return Wait.NextFrame;
        }
        foreach (var (it, start, end) in moved) MoveWithBlockerCheck(it, start, end, 1);
    }

    static bool AtLanding(Vector2 position, Vector2 destination) =>
        MathF.Abs(position.X - destination.X) <= 1 && MathF.Abs(position.Y - destination.Y) <= 1;

    static void MoveWithBlockerCheck(SceneObject it, Vector2 start, Vector2 end, float share)
    {
        if (!it.IsAlive()) return;
        Vector2 at = it.Transform.WorldPosition.AsVector2(), wanted = Vector2.Lerp(start, end, share);
        if (at == wanted) return;
        // Stops at the same distance from a wall as a dash does, at any frame rate.
        var way = Vector2.Normalize(wanted - at);
        if (Blocked(at, wanted + way * BLOCKER_OFFSET, it.Get<Collider>()) is { } wall)
        {
            float room = Vector2.Distance(at, wall) - BLOCKER_OFFSET;
            wanted = at + way * Math.Clamp(room, 0, Vector2.Distance(at, wanted));
        }
        Apply(it, wanted);
    }

    /// <summary>Where a wall blocks the way.</summary>
    static Vector2? Blocked(Vector2 from, Vector2 to, Collider? except)
    {
        int count = Colliders.Ray(from, to, HitBuffer, new(Layers.Mask("Blocker")));
        for (int i = 0; i < count; i++)
            if (HitBuffer[i].Collider != except) return HitBuffer[i].Point;
        return null;
    }

    static void Apply(SceneObject it, Vector2 at) => it.Transform.WorldPosition = new(at, it.Transform.WorldPosition.Z);

    static void ReportMoveTargets(Entity caster, IReadOnlyList<Entity> targets)
    {
        if (!caster.isMainPlayer || !Entity.mapHasGeometry) return;
        var moved = targets.Where(static target => target.eGO.IsAlive()).ToList();
        if (moved.Count > 0) Tellum.Instance?.sendRequest(new RequestMoveTargets(moved));
    }

    /// <summary>Tells the server that the caster has arrived.</summary>
    public static void SendNodeInput(string slot, string contextId, string nodeType) =>
        CombatPlayer.Instance?.SendNodeInput(new([slot, contextId, nodeType, "true"]));
}
