using System.Numerics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.Fight;

/// <summary>One kind of spell. Each target gets its own clone.</summary>
public abstract class SpellData(AnimationData data, Entity caster)
{
    protected readonly AnimationData data = data;
    protected readonly Entity entityCaster = caster;
    protected SceneObject? spellGraphic;
    protected Entity? eTarget;
    protected BattleTextBouncer? dt;
    protected Dictionary<string, AuraNotifyMeta>? auraNames;

    public abstract SpellData Clone();
    protected abstract void Send();

    /// <summary>Sets the target, with the damage text and the auras that come with the impact.</summary>
    public virtual void init(Entity target, BattleTextBouncer? text, Dictionary<string, AuraNotifyMeta>? auras)
    {
        eTarget = target;
        dt = text;
        auraNames = auras;
    }

    /// <summary>Launches it. One that can't be shown hits at once.</summary>
    public void Activate()
    {
        if (spellGraphic != null) Send();
        else Arrive();
    }

    public virtual void Cleanup()
    {
        spellGraphic?.Destroy();
        spellGraphic = null;
    }

    /// <summary>Sends its effect on its way, which brings the damage and the auras.</summary>
    protected T Begin<T>() where T : Flight, new()
    {
        var flight = spellGraphic!.Add<T>();
        flight.eCaster = entityCaster;
        flight.Target = eTarget;
        flight.dt = dt;
        flight.auraNames = auraNames;
        flight.animData = data;
        return flight;
    }

    /// <summary>Shows its damage and auras.</summary>
    protected void Arrive()
    {
        var text = dt;
        var auras = auraNames;
        dt = null;
        auraNames = null;
        ShowResult(entityCaster, eTarget, text, auras);
        Report();
    }

    internal virtual void Report(string? landedOn = null)
    {
        if (entityCaster.isMainPlayer) data.SendImpactRequest(landedOn);
    }

    internal static void ShowResult(Entity? caster, Entity? target, BattleTextBouncer? text, Dictionary<string, AuraNotifyMeta>? auras)
    {
        if (text.IsAlive())
        {
            Combat.Instance?.PlayResultSound(caster, text.targetEntity, text.type, text.damageAmount);
            text.Activate();
        }
        AuraNotifyMeta.Tell(auras, target?.TargetString ?? "", caster);
    }

    /// <summary>Launches a spell at each of several targets, or from one to the next.</summary>
    public static void Launch(SpellData proto, IReadOnlyList<Entity> targets, List<BattleTextBouncer>? texts,
                              Dictionary<Entity, Dictionary<string, AuraNotifyMeta>>? auras)
    {
        if (proto is ProjectileData { data.Chain: true } dart)
        {
            new ProjectileChain(dart, targets, texts, auras).Fly(null);
            return;
        }
        for (int i = 0; i < targets.Count; i++)
        {
            var spell = proto.Clone();
            spell.init(targets[i], texts?[i], auras?.GetValueOrDefault(targets[i]));
            spell.Activate();
        }
    }

    protected SceneObject? Make(string name)
    {
        if (ParticlesManager.Instance?.GetParticle(name, entityCaster) is not { } template) return null;
        var made = template.Instantiate(CombatPlayer.ProjectileContainer, false, false);
        PlayerSkillFX.Tag(made, entityCaster);
        return made;
    }

    /// <summary>The object that launches it.</summary>
    SceneObject? ResolveLaunchGO()
    {
        var origin = string.IsNullOrEmpty(data.OriginTarget) ? null : Entity.Nearby(data.OriginTarget);
        return origin?.eGO.OrNull() ?? entityCaster.eGO.OrNull();
    }

    /// <summary>The point where it starts.</summary>
    protected Vector3 LaunchPoint(Entity target)
    {
        if (ResolveLaunchGO() is not { } from) return target.eGO.OrNull()?.Transform.WorldPosition ?? default;
        var hand = from.Find("avatar/actor/" + data.InitAttach) ?? from.FindDeep(data.InitAttach) ?? from.FindDeep("CastAttach") ?? from;
        return hand.Transform.WorldPosition + TargetXOffset(entityCaster, target, data.XOffset) + FacingYOffset(entityCaster, data.YOffset);
    }

    public static Vector3 FacingXOffset(Entity? anchor, float x) =>
        anchor?.eGO.OrNull() is { } own ? new(anchor.ScaleToEntity(x, true) * (own.Transform.Scale.X < 0 ? -1 : 1), 0, 0) : default;

    /// <summary>An offset towards the target, whichever way the caster faces.</summary>
    public static Vector3 TargetXOffset(Entity? anchor, Entity? target, float x)
    {
        if (anchor?.eGO.OrNull() is not { } own || target?.eGO.OrNull() is not { } aim) return FacingXOffset(anchor, x);
        return new(anchor.ScaleToEntity(x, true) * (aim.Transform.WorldPosition.X < own.Transform.WorldPosition.X ? -1 : 1), 0, 0);
    }

    public static Vector3 FacingYOffset(Entity? anchor, float y) =>
        anchor?.eGO.IsAlive() == true ? new(0, anchor.ScaleToEntity(y, false), 0) : default;
}

/// <summary>Appears directly on the target.</summary>
public sealed class WrapperData : SpellData
{
    public WrapperData(AnimationData data, Entity caster) : base(data, caster) => spellGraphic = Make(data.SpellGraphic);

    public override SpellData Clone() => new WrapperData(data, entityCaster);
    /// <summary>The server waits only for spells that travel.</summary>
    internal override void Report(string? landedOn = null) { }

    protected override void Send()
    {
        if ((eTarget?.eGO.OrNull() ?? entityCaster.eGO.OrNull()) is not { } at)
        {
            Cleanup();
            Arrive();
            return;
        }
        var place = Combat.ResolveAttachTransform(at.Transform, data.SpellAttach);
        var offset = FacingXOffset(eTarget, data.XOffset) + FacingYOffset(eTarget, data.YOffset);
        var it = spellGraphic!;
        it.Transform.WorldPosition = place.WorldPosition + offset;
        TimedKill.Ensure(it);
        if (data.SpellFollow)
        {
            var follow = it.Add<UIFollowObject>();
            follow.followObject = place;
            follow.xPos = offset.X;
            follow.yPos = offset.Y;
        }
        Combat.ApplyZOrder(it, it.Transform.WorldPosition.Y - at.Transform.WorldPosition.Y);
        Combat.ScaleVFX(it, false);
        it.IsActive = true;
        Arrive();
    }
}

public sealed class ProjectileData : SpellData
{
    /// <summary>The leg of a chain; null outside of a chain.</summary>
    internal ProjectileHop? hop;

    public ProjectileData(AnimationData data, Entity caster) : base(data, caster) => spellGraphic = Make(data.SpellGraphic);

    public bool CanFly => spellGraphic != null;
    internal Vector3 Start(Entity target) => LaunchPoint(target);
    public override SpellData Clone() => new ProjectileData(data, entityCaster);

    protected override void Send()
    {
        var flight = Begin<Projectile>();
        flight.hop = hop;
        flight.Move(hop?.from ?? LaunchPoint(eTarget!));
    }
}

/// <summary>Launches three homing missiles.</summary>
public sealed class HomingData(AnimationData data, Entity caster) : SpellData(data, caster)
{
    const int spawnCount = 3;

    public override SpellData Clone() => new HomingData(data, entityCaster);

    public override void init(Entity target, BattleTextBouncer? text, Dictionary<string, AuraNotifyMeta>? auras)
    {
        base.init(target, text, auras);
        spellGraphic = Make(data.SpellGraphic);
    }

    protected override void Send()
    {
        List<SceneObject> missiles = [spellGraphic!];
        while (missiles.Count < spawnCount && Make(data.SpellGraphic) is { } another) missiles.Add(another);
        var from = LaunchPoint(eTarget!);
        foreach (var missile in missiles) missile.Transform.WorldPosition = from;
        new Homing(entityCaster, eTarget!, data, dt, auraNames).Spawn(missiles);
    }
}

/// <summary>Falls from the sky on the target.</summary>
public sealed class MeteorData : SpellData
{
    public MeteorData(AnimationData data, Entity caster) : base(data, caster) => spellGraphic = Make(data.SpellGraphic);

    public override SpellData Clone() => new MeteorData(data, entityCaster);

    protected override void Send() => Begin<Meteor>().Launch();
}
