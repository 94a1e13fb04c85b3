using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Plays an animation of the caster. If the skill instance has damage, the animation shows it.</summary>
static class NodePlayerAnimation
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame() || caster.animation.OrNull() is not { } control) return;
        string state = Pick(control, instanceID, node.Need<string>("Animation"));
        if (state == "") return;
        var (speed, priority, hasDamage) = (node.Read("Speed", 1f), node.Read("Priority", ""), caster.hasDamageQueue(instanceID));
        var action = Skill.ActionType.Auto;
        if (caster.isMainPlayer) action = Entity.myPlayerData.ClassData.getSkill(Math.Max(CombatPlayer.CurrentNodeSlot, 0))?.Action ?? Skill.ActionType.Regular;
        if (hasDamage || caster is Monster)
        {
            var attack = new CombatAnimationObject(caster, instanceID, state, null, action, speed);
            if (caster.hasDied || caster.currentState == Entity.State.Dead) attack.ShowAtOnce();
            else control.queuedAnimations.Enqueue(attack);
        }
        else if (!caster.isMainPlayer) control.Play(priority == "Interrupt All" ? new InterruptAllPriorityAnimation(state, speed) : new AttackAnimation(state, speed));
        else
        {
            if (action != Skill.ActionType.Auto && priority != "Low") control.CutAutoSwing();
            switch (priority)
            {
                case "" or "Medium": control.Play(new MediumPriorityAnimation(state, speed)); break;
                case "Low": control.Play(new LowPriorityAnimation(state, false, speed)); break;
                case "Attack": control.Play(new AttackAnimation(state, speed)); break;
                case "High": control.Play(new HighPriorityAnimation(state, speed)); break;
                case "Interrupt All": control.queuedAnimations.Enqueue(new InterruptAllPriorityAnimation(state, speed) { instanceID = instanceID }); break;
                case "Looping": control.queuedAnimations.Enqueue(new LoopingCombatAnimation(state, speed) { instanceID = instanceID, slot = CombatPlayer.CurrentNodeSlot }); break;
            }
        }
    }

    /// <summary>Picks one of several states that the figure has.</summary>
    static string Pick(EntityAnimationControl control, int instanceID, string states)
    {
        if (!states.Contains(',')) return states;
        string[] all = states.Split(',', StringSplitOptions.TrimEntries), known = [.. all.Where(control.hasAnimation)];
        if (known.Length == 0) return "";
        string picked = known[Random.Shared.Next(known.Length)];
        control.Cues.rejectedVariantsByInstance[instanceID] = [.. all.Where(state => state != picked)];
        return picked;
    }

    /// <summary>Plays a stage of a monster's attack.</summary>
    public static void PlayStage(Entity? entity, string state)
    {
        if (entity is { currentState: not Entity.State.Dead } && state != "" && entity.inSameFrame()) entity.animation.OrNull()?.Play(new InterruptAllPriorityAnimation(state));
    }

    /// <summary>Turns an entity to the left or the right, if the node says so.</summary>
    public static void FaceStage(Entity? entity, JObject node)
    {
        if (node.Read("Face", 0) is not 0 and var face && entity?.eGO.OrNull() is { } it && entity.inSameFrame()) entity.walk?.LookAt(it.Transform.Position.X + face);
    }
}

/// <summary>A spell: its projectile and its impact.</summary>
static class NodeSpellAnimation
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame()) return;
        bool hasDamage = caster.isMainPlayer && caster.hasDamageQueue(instanceID);
        var targets = ReadTargets(node);
        if (caster.isMainPlayer && !hasDamage && targets.Count == 0) return;
        var data = new AnimationData
        {
            SpellGraphic = node.Need<string>("SpellGraphic"), SpellImpact = node.Read("SpellImpact", ""), AnimationState = node.Read("Animation", ""), InitAttach = node.Read("AttachInit", "CastAttach"),
            SpellAttach = node.Read("Attach", "Cast"), ImpactAttach = node.Read("AttachImpact", "Origin"), SpellFollow = node.Read("Follow", false), ImpactId = node.Read("impactId", -1),
            OriginTarget = (string?)node["origin"], XOffset = node.Read("X", 0f), YOffset = node.Read("Y", 0f), ProjectileEase = (string?)node["Ease"], ProjectileSpeed = node.Read("ProjSpeed", 0f), Chain = node.Read("Chain", false),
        };
        var archive = (caster as Player)?.classBundle;
        ParticlesManager.Instance?.QueueClassParticle(data.SpellGraphic, archive);
        ParticlesManager.Instance?.QueueClassParticle(data.SpellImpact, archive);
        SpellData? spell = node.Need<string>("FX").ToUpperInvariant() switch
        {
            "ORIGIN" or "WRAPPER" => new WrapperData(data, caster),
            "PROJECTILE" => new ProjectileData(data, caster),
            "HOMING" => new HomingData(data, caster),
            "METEOR" => new MeteorData(data, caster),
            _ => null,
        };
        string state = data.AnimationState;
        var control = caster.animation.OrNull();
        if (spell == null || control == null) return;
        if (state != "" && !control.hasAnimation(state)) state = "";
        if (hasDamage)
        {
            var action = Entity.myPlayerData.ClassData.getSkill(CombatPlayer.CurrentNodeSlot)?.Action ?? Skill.ActionType.Regular;
            var attack = new CombatAnimationObject(caster, instanceID, state, spell, action);
            if (state == "") attack.ShowAtOnce();
            else control.queuedAnimations.Enqueue(attack);
        }
        else if (caster is Monster) CombatPlayer.DeferMonsterSpell(caster, instanceID, state, spell, node.Read("target", ""));
        else if (targets.Count > 0)
        {
            var cast = new SpellAnimationObject(targets, state, spell);
            if (state == "") cast.showSpell();
            else control.Play(cast);
        }
        else spell.Cleanup();
    }

    static List<Entity> ReadTargets(JObject node) => node["targets"] is JArray ? node.Who("targets") : NodeKeys.Find(node.Read("target", "")) is { } one ? [one] : [];
}

/// <summary>Changes how the caster stands or walks from now on.</summary>
static class NodeUpdateAnimation
{
    public static void Execute(Entity caster, int instanceID, JObject node) => caster.animation.OrNull()?.SetBase(node.Need<string>("Tag"), node.Need<string>("Value"));
}

static class NodeAnimationCancel
{
    public static void Execute(Entity caster, int instanceID, JObject node) => caster.animation.OrNull()?.ForceCancelCurrentAnimation();
}

/// <summary>A sound at a given time of an animation.</summary>
static class NodeSoundFX
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (caster.animation.OrNull() is not { } control || !caster.inSameFrame()) return;
        string states = node.Need<string>("Animation");
        var cue = new SoundTime(states, node.Need<float>("Time"), EmoteManager.PickRandomIfCommas(node.Need<string>("Sound")), node.Read("MinPitch", -1f), node.Read("MaxPitch", -1f));
        foreach (string state in states.Split(',', StringSplitOptions.TrimEntries))
        {
            var sounds = control.Cues.For(state).Sounds;
            if (!sounds.Exists(known => known.sound == cue.sound && known.time == cue.time)) sounds.Add(cue);
        }
    }
}

/// <summary>Sets the impact sound of an effect.</summary>
static class NodeImpactSoundFX
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (caster.animation.OrNull() is not { } control || !caster.inSameFrame()) return;
        string effects = node.Need<string>("Animation");
        var sound = new ImpactSound(effects, EmoteManager.PickRandomIfCommas(node.Need<string>("Sound")), node.Read("MinPitch", -1f), node.Read("MaxPitch", -1f));
        foreach (string effect in effects.Split(',', StringSplitOptions.TrimEntries)) control.Cues.queuedImpactSound[effect] = sound;
    }
}
