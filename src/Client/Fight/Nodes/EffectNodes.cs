using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>An effect on an entity, at once or at a given time of an animation.</summary>
static class NodeParticle
{
    const int OffhandOrder = 4;

    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        string state = node.Read("Animation", "");
        var cue = new ParticleTime(state, node.Read("Time", 0f))
        {
            targetStrings = node.Texts("Targets"),
            particleFX = node.Read("Particle", ""),
            x = node.Need<float>("X"),
            y = node.Need<float>("Y"),
            follow = ReadFollowMode(node),
            animSpeed = node.Read("AnimSpeed", 1f),
            lifeSeconds = node["Lifetime"] is { Type: not JTokenType.Null } life ? life.Value<float>() / 1000 : null,
        };
        ParticlesManager.Instance?.QueueClassParticle(cue.particleFX, (caster as Player)?.classBundle);
        if (state == "" || node["Time"] == null)
        {
            SpawnParticles(cue, caster);
            return;
        }
        if (caster.animation.OrNull() is not { } control) return;
        if (NodeAnimationHitbox.HasStruck(control, state, node) || !control.hasAnimation(state)) SpawnParticles(cue, caster);
        else if (control.IsRestState(state)) control.Cues.Rest.AddIdleParticleCue(cue);
        else control.Cues.For(state).queuedParticles.Add(cue);
    }

    /// <summary>The name of a mode, or just whether the effect follows its target.</summary>
    static string ReadFollowMode(JObject node)
    {
        if (node["Follow"] is not { Type: JTokenType.Boolean } follows) return node.Read("Follow", "");
        return (bool)follows ? "Follow" : "";
    }

    public static void SpawnParticles(ParticleTime cue, Entity? caster)
    {
        foreach (string who in cue.targetStrings)
            if (Entity.Nearby(who) is { } it && it.inSameFrame()) SpawnParticle(it, cue, false, caster);
    }

    /// <param name="persistent">Whether it stays until a node removes it.</param>
    public static SceneObject? SpawnParticle(Entity? target, ParticleTime cue, bool persistent, Entity? caster)
    {
        if (target?.eGO.OrNull() is not { } on) return null;
        if (ParticlesManager.Instance?.GetParticle(cue.particleFX, caster) is not { } template) return null;
        bool isOffhand = cue.follow == "Follow Offhand";
        var hand = isOffhand ? on.Find("avatar/actor/Bones/BackHandBone") : null;
        var made = template.Instantiate(isOffhand ? on.Transform : CombatPlayer.ProjectileContainer, false, false);
        PlayerSkillFX.Tag(made, caster);
        SetPace(made, cue.animSpeed);
        if (!persistent) TimedKill.Ensure(made, cue.lifeSeconds);
        if (isOffhand)
        {
            made.Transform.Position = new(cue.x, cue.y, 0);
            Combat.ScaleVFXUnderParent(made);
        }
        else
        {
            Combat.ScaleVFX(made, on.Transform.Scale.X < 0);
            made.Transform.WorldPosition = new(on.Transform.ToWorld(new(cue.x, cue.y)), on.Transform.WorldPosition.Z);
        }
        if (cue.follow is "Follow" or "Follow Until Move")
        {
            var follow = made.Add<FollowEntity>();
            follow.entity = target;
            follow.offsetLocal = new(cue.x, cue.y, 0);
            follow.untilMove = cue.follow == "Follow Until Move";
        }
        if (hand != null)
        {
            var group = made.Get<SortingGroup>() ?? made.Add<SortingGroup>();
            group.Order = hand.GetBelow<SortingGroup>(true)?.Order ?? OffhandOrder;
        }
        else Combat.ApplyZOrder(made, made.Transform.WorldPosition.Y - on.Transform.WorldPosition.Y);
        made.IsActive = true;
        return made;
    }

    static void SetPace(SceneObject effect, float speed)
    {
        if (MathF.Abs(speed - 1) < 1e-6f) return;
        var clips = new List<Animator>();
        effect.GetAllBelow(clips, true);
        foreach (var clip in clips) clip.Speed = speed;
        var systems = new List<ParticleSystem>();
        effect.GetAllBelow(systems, true);
        foreach (var system in systems) system.TimeScale = speed;
    }

    /// <summary>An effect of a monster, at a position in the cell.</summary>
    public static SceneObject? SpawnMonsterParticleAt(Entity? entity, string vfx, Vector3 position, float seconds)
    {
        if (ParticlesManager.Instance?.GetParticle(vfx, entity) is not { } template) return null;
        var made = template.Instantiate(Game.getEntityContainer().Transform, false, false);
        made.Transform.Position = position;
        made.Add<LeftBehind>();
        TimedKill.Ensure(made, seconds);
        Combat.ApplyZOrder(made, 0);
        made.IsActive = true;
        return made;
    }
}

/// <summary>Announces an aura: now, with the hit, or with the animation.</summary>
static class NodeAura
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame()) return;
        string aura = node.Need<string>("AuraName");
        var meta = new AuraNotifyMeta(node.Need<bool>("Hide"), (byte)node.Read("uniquenessType", 0), node.Read("casterTS", ""),
            News.Next());
        var cues = node.Read("Animation", "") != "" ? caster.animation.OrNull()?.Cues : null;
        foreach (string target in node.Texts("Targets"))
        {
            if (caster.updateDamageQueueAura(instanceID, target, aura, meta)) continue;
            if (cues == null) meta.Tell(aura, target, caster);
            else cues.GetOrCreateAuraQueue(instanceID).Enqueue(new(aura, target, meta));
        }
    }
}

/// <summary>An aura that makes the entity transparent.</summary>
static class NodeAuraOpacity
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        foreach (var it in node.Who("Targets"))
            if (it.inSameFrame()) it.SetAuraOpacity(node.Need<string>("AuraName"), Math.Clamp(node.Need<float>("Opacity"), 0, 1));
    }
}

/// <summary>The impact effect of an aura.</summary>
static class NodeImpactAura
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame() || caster.animation.OrNull() is not { } control) return;
        string effect = node.Need<string>("SpellImpact"), aura = node.Need<string>("AuraName");
        ParticlesManager.Instance?.QueueClassParticle(effect, (caster as Player)?.classBundle);
        control.Cues.queuedImpactAura[aura] = new(aura, effect);
    }
}

/// <summary>The lasting effect of an aura, until the aura ends.</summary>
static class NodeAuraVFX
{
    const float ExitTime = 7;
    [PerVisit] static readonly Dictionary<(Entity, string), SceneObject> activeVFX = [];

    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        string aura = node.Need<string>("AuraName"), vfx = node.Need<string>("VFX");
        var archive = (caster as Player)?.classBundle;
        ParticlesManager.Instance?.QueueClassParticle(vfx + "_Appear", archive);
        ParticlesManager.Instance?.QueueClassParticle(vfx + "_Exit", archive);
        foreach (var it in node.Who("Targets", caster))
        {
            if (!it.inSameFrame()) continue;
            it.AddAuraVFX(aura, vfx, (string?)node["Attach"]);
            if (it.HasAura(aura)) HandleVFX(it, aura, false);
        }
    }

    /// <summary>Shows or removes the effect of an aura.</summary>
    public static void HandleVFX(Entity entity, string aura, bool delete)
    {
        if (entity.eGO.OrNull() is not { } on || delete && !on.IsActiveInScene)
        {
            if (!delete) return;
            // Nobody sees its end.
            entity.GetAuraVFX(aura, true);
            if (activeVFX.Remove((entity, aura), out var hidden)) hidden.OrNull()?.Destroy();
            return;
        }
        string? attach = entity.GetAuraVFXAttach(aura);
        if (entity.GetAuraVFX(aura, delete) is not { } vfx) return;
        activeVFX.TryGetValue((entity, aura), out var shown);
        if (!delete && shown.IsAlive()) return;
        if (delete && activeVFX.Remove((entity, aura))) shown.OrNull()?.Destroy();
        if (ParticlesManager.Instance?.GetParticle(vfx + (delete ? "_Exit" : "_Appear"), entity) is not { } template) return;
        var anchor = on.FindDeep("VFX")?.Transform ?? on.Transform;
        var parent = string.IsNullOrEmpty(attach) ? anchor : Combat.ResolveAttachTransform(on.Transform, attach);
        var made = template.Instantiate(parent, false, false);
        PlayerSkillFX.Tag(made, entity);
        made.Transform.Position = default;
        if (parent != anchor) MatchAnchorScale(made.Transform, anchor, parent);
        Combat.ApplyZOrder(made, made.Transform.WorldPosition.Y - on.Transform.WorldPosition.Y);
        made.IsActive = true;
        if (delete) TimedKill.Ensure(made, TimedKill.Seen(made, ExitTime));
        else activeVFX[(entity, aura)] = made;
    }

    static void MatchAnchorScale(Transform effect, Transform anchor, Transform parent)
    {
        static float SignedSafe(float scale) => MathF.Abs(scale) < 1e-4f ? 1 : scale;
        Vector3 wanted = anchor.WorldScale * effect.Scale, above = parent.WorldScale;
        effect.Scale = new(wanted.X / SignedSafe(above.X), wanted.Y / SignedSafe(above.Y), effect.Scale.Z);
    }

    public static void ClearForEntity(Entity entity)
    {
        foreach (var ((owner, aura), shown) in activeVFX)
        {
            if (owner != entity) continue;
            shown.OrNull()?.Destroy();
            activeVFX.Remove((owner, aura));
        }
    }
}
