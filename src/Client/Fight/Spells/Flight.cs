using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>A projectile on its way to a target. Its impact happens exactly once, whatever happens to the object.</summary>
public abstract class Flight : Component
{
    protected const float DefaultSpeed = 50, Rest = 0.6f;

    [CodeOnly] public Entity? eCaster, Target;
    [CodeOnly] public BattleTextBouncer? dt;
    [CodeOnly] public Dictionary<string, AuraNotifyMeta>? auraNames;
    [CodeOnly] public AnimationData? animData;
    bool landed;

    /// <summary>The angle at which a picture drawn to the right, or mirrored to the left, points along its way.</summary>
    internal static float Tilt(Transform it, Vector3 way)
    {
        float angle = MathF.Atan2(way.Y, way.X) / Num.Radians;
        return MathF.IEEERemainder(it.Scale.X < 0 ? angle + 180 : angle, 360);
    }

    protected void Fly(Vector3 from, Vector3 to, Ease ease)
    {
        Transform.WorldPosition = from;
        Combat.ApplyZOrder(Object, to.Y - (Target?.eGO.OrNull()?.Transform.WorldPosition.Y ?? to.Y));
        Object.IsActive = true;
        float speed = animData is { ProjectileSpeed: > 0 } own ? own.ProjectileSpeed : DefaultSpeed;
        var way = Tween.Move(Transform, to, Vector2.Distance(from.AsVector2(), to.AsVector2()) / speed);
        way.Ease(Easing.TryParse(animData?.ProjectileEase, out var wanted) ? wanted : ease);
        way.Completed.Add(Land);
    }

    void Land()
    {
        if (landed) return;
        landed = true;
        if (animData is { SpellImpact: not "" } data) ShowImpact(data);
        SpellData.ShowResult(eCaster, Target, dt, auraNames);
        OnLanded();
    }

    void ShowImpact(AnimationData data)
    {
        bool follows = this is Projectile && data.SpellFollow;
        if (Target?.eGO.IsAlive() == true)
            Combat.Instance?.CreateBoom(eCaster, data.SpellImpact, Target, false, data.ImpactAttach, follows);
        else Combat.Instance?.CreateBoom(eCaster, data.SpellImpact, Transform.WorldPosition, false);
    }

    protected abstract void OnLanded();

    protected void Report(string? landedOn)
    {
        if (eCaster is { isMainPlayer: true }) animData?.SendImpactRequest(landedOn);
    }

    /// <summary>A projectile that is destroyed on its way counts as a hit.</summary>
    protected override void OnDestroyed()
    {
        if (landed) return;
        landed = true;
        SpellData.ShowResult(eCaster, Target, dt, auraNames);
        OnLost();
    }

    protected virtual void OnLost() => Report(null);
}

/// <summary>Flies in a straight line.</summary>
public sealed class Projectile : Flight
{
    [CodeOnly] internal ProjectileHop? hop;

    public void Move(Vector3 from)
    {
        var aim = Target?.eGO.OrNull()?.Transform;
        var to = aim == null ? from : Combat.ResolveAttachTransform(aim, animData!.SpellAttach).WorldPosition;
        bool fliesLeft = aim == null ? eCaster?.eGO.OrNull() is { Transform.Scale.X: < 0 } : to.X < from.X;
        Combat.ScaleVFX(Object, fliesLeft);
        if (aim != null) Transform.Angles = Transform.Angles with { Z = Tilt(Transform, to - from) };
        Fly(from, to with { Z = from.Z }, Ease.InCubic);
    }

    protected override void OnLanded()
    {
        // Its own clip or trail may need a moment to end.
        TimedKill.Ensure(Object, Object.Get<TimedKill>()?.seconds ?? Rest);
        if (hop == null) Report(null);
        else if (hop.last) Report(Target?.TargetString);
        else hop.next(Transform.WorldPosition);
    }

    protected override void OnLost()
    {
        if (hop == null) Report(null);
        else hop.abort();
    }
}

/// <summary>Falls at an angle.</summary>
public sealed class Meteor : Flight
{
    const float Height = 10;

    public void Launch()
    {
        Combat.ScaleVFX(Object, false);
        var aim = Target?.eGO.OrNull()?.Transform;
        var caster = eCaster?.eGO.OrNull()?.Transform;
        var place = aim != null ? Combat.ResolveAttachTransform(aim, animData!.ImpactAttach) : caster ?? Transform;
        var to = place.WorldPosition;
        float side = animData!.XOffset, height = animData.YOffset == 0 ? Height : animData.YOffset;
        if (Target != null)
        {
            side = Target.ScaleToEntity(side, true);
            height = Target.ScaleToEntity(height, false);
        }
        // From the side of the caster.
        var from = to + new Vector3(to.X < caster?.WorldPosition.X ? side : -side, height, 0);
        Transform.Angles = Transform.Angles with { Z = MathF.Atan2(to.Y - from.Y, to.X - from.X) / Num.Radians };
        Fly(from, to, Ease.Linear);
    }

    protected override void OnLanded()
    {
        Report(null);
        Object.Destroy();
    }
}

/// <summary>One leg of a projectile chain.</summary>
/// <param name="from">Where it starts; null for the caster.</param>
/// <param name="last">Whether it is the last one.</param>
/// <param name="next">Starts the next leg from this impact.</param>
/// <param name="abort">Shows the damage of the remaining legs.</param>
sealed record ProjectileHop(Vector3? from, bool last, Action<Vector3> next, Action abort);

/// <summary>Flies from target to target, the nearest first.</summary>
sealed class ProjectileChain
{
    readonly ProjectileData proto;
    readonly List<Entity> targets;
    readonly List<BattleTextBouncer>? texts;
    readonly Dictionary<Entity, Dictionary<string, AuraNotifyMeta>>? auras;
    int leg;

    public ProjectileChain(ProjectileData proto, IReadOnlyList<Entity> targets, IReadOnlyList<BattleTextBouncer>? texts,
                           Dictionary<Entity, Dictionary<string, AuraNotifyMeta>>? auras)
    {
        this.proto = proto;
        this.auras = auras;
        var order = NearestNext(targets.Count > 0 ? proto.Start(targets[0]) : default, targets);
        this.targets = [.. order.Select(at => targets[at])];
        this.texts = texts == null ? null : [.. order.Select(at => texts[at])];
    }

    public static List<int> NearestNext(Vector3 at, IReadOnlyList<Entity> targets)
    {
        var left = Enumerable.Range(0, targets.Count).ToList();
        var order = new List<int>();
        while (left.Count > 0)
        {
            int next = left.MinBy(i => targets[i].eGO.OrNull() is { } it ? Away(at, it.Transform.WorldPosition) : float.MaxValue);
            left.Remove(next);
            order.Add(next);
            at = targets[next].eGO.OrNull()?.Transform.WorldPosition ?? at;
        }
        return order;
    }

    static float Away(Vector3 a, Vector3 b) => (a.X - b.X) * (a.X - b.X) + (a.Y - b.Y) * (a.Y - b.Y);

    public void Fly(Vector3? from)
    {
        if (leg >= targets.Count) return;
        var spell = (ProjectileData)proto.Clone();
        if (!spell.CanFly)
        {
            Settle();
            return;
        }
        var target = targets[leg];
        spell.init(target, texts?[leg], auras?.GetValueOrDefault(target));
        leg++;
        spell.hop = new(from, leg == targets.Count, at => Fly(at), Settle);
        spell.Activate();
    }

    /// <summary>The chain is interrupted: shows all remaining damage at once.</summary>
    void Settle()
    {
        for (; leg < targets.Count; leg++)
            if (texts?[leg] is { } text && text.IsAlive()) text.Activate();
        proto.Report(targets[^1].TargetString);
    }
}

/// <summary>Missiles that fly in a curve to a moving target. The last one shows the number.</summary>
sealed class Homing(Entity caster, Entity target, AnimationData data, BattleTextBouncer? text, Dictionary<string, AuraNotifyMeta>? auras)
{
    const float Near = 11, TurnPace = 10;
    /// <summary>Flights in a second, which are twice as many to near targets.</summary>
    const float minDur = 3, maxDur = 4;
    /// <summary>How far a flight bends up or down; less on the way to near targets.</summary>
    const float minCurveHeight = 0.1f, maxCurveHeight = 5, maxPBCurveHeight = 2;

    int left;

    public void Spawn(List<SceneObject> missiles)
    {
        left = missiles.Count;
        foreach (var missile in missiles) Combat.Instance?.Run(MoveAlongCurve(missile, NextFloat(minDur, maxDur)));
    }

    static float NextFloat(float low, float high) => low + (high - low) * (float)Game.seed.NextDouble();

    Vector3? Goal => target.eGO.OrNull()?.Transform is { } at ? Combat.ResolveAttachTransform(at, "Cast").WorldPosition : null;

    IEnumerator<Wait> MoveAlongCurve(SceneObject missile, float rate)
    {
        var start = missile.Transform.WorldPosition;
        var end = Goal ?? start;
        Combat.ApplyZOrder(missile, end.Y - (target.eGO.OrNull()?.Transform.WorldPosition.Y ?? end.Y));
        Combat.ScaleVFX(missile, end.X < start.X);
        missile.IsActive = true;
        bool isNear = Vector3.Distance(start, end) <= Near;
        if (isNear) rate *= 2;
        float height = isNear ? NextFloat(0, maxPBCurveHeight) : NextFloat(minCurveHeight, maxCurveHeight);
        if (NextFloat(0, 1) > 0.5f) height = -height;
        for (float time = 0; time < 1 && missile.IsAlive();)
        {
            yield return Wait.NextFrame;
            if (!missile.IsAlive()) break;
            end = Goal ?? end;
            time += Host.Current.Clock.Delta * rate;
            float share = Math.Clamp(time * time * (3 - 2 * time), 0, 1);
            if (time >= 1) share = 1;
            var bend = (start + end) / 2 + new Vector3(0, height, 0);
            var before = missile.Transform.WorldPosition;
            missile.Transform.WorldPosition = Vector3.Lerp(Vector3.Lerp(start, bend, share), Vector3.Lerp(bend, end, share), share);
            Head(missile.Transform, missile.Transform.WorldPosition - before);
        }
        missile.OrNull()?.Destroy();
        Land(end);
    }

    static void Head(Transform missile, Vector3 way)
    {
        if (way.X * way.X + way.Y * way.Y < 1e-10f) return;
        float turn = MathF.IEEERemainder(Flight.Tilt(missile, way) - missile.Angles.Z, 360);
        missile.Angles = missile.Angles with { Z = missile.Angles.Z + turn * Math.Clamp(TurnPace * Host.Current.Clock.Delta, 0, 1) };
    }

    void Land(Vector3 at)
    {
        if (Combat.Instance is not { } driver) return;
        if (target.eGO.IsAlive()) driver.CreateBoom(caster, data.SpellImpact, target, true, "Cast", false);
        else driver.CreateBoom(caster, data.SpellImpact, at, true);
        if (--left > 0) return;
        driver.PlayImpactSound(caster, data.SpellImpact);
        SpellData.ShowResult(caster, target, text, auras);
        if (caster.isMainPlayer) data.SendImpactRequest();
    }
}
