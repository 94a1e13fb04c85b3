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
        float speed = node.Read("Speed", 1f);
        string priority = node.Read("Priority", "");
        var action = caster.isMainPlayer ? OwnSkill.ActionOf(Math.Max(CombatPlayer.CurrentNodeSlot, 0)) : Skill.ActionType.Auto;
        if (caster is Monster || caster.hasDamageQueue(instanceID))
        {
            var attack = new CombatAnimationObject(caster, instanceID, state, null, action, speed);
            if (caster.hasDied || caster.currentState == Entity.State.Dead) attack.ShowAtOnce();
            else control.queuedAnimations.Enqueue(attack);
        }
        else if (caster.isMainPlayer)
        {
            if (action != Skill.ActionType.Auto && priority != "Low") control.CutAutoSwing();
            PlayOwn(control, instanceID, state, speed, priority);
        }
        else if (priority == "Interrupt All") control.PlayOnArrival(new InterruptAllPriorityAnimation(state, speed));
        else control.PlayOnArrival(new AttackAnimation(state, speed));
    }

    static void PlayOwn(EntityAnimationControl control, int instanceID, string state, float speed, string priority)
    {
        switch (priority)
        {
            case "" or "Medium": control.Play(new MediumPriorityAnimation(state, speed)); break;
            case "Low": control.Play(new LowPriorityAnimation(state, false, speed)); break;
            case "Attack": control.Play(new AttackAnimation(state, speed)); break;
            case "High": control.Play(new HighPriorityAnimation(state, speed)); break;
            case "Interrupt All":
                control.queuedAnimations.Enqueue(new InterruptAllPriorityAnimation(state, speed) { instanceID = instanceID });
                break;
            case "Looping":
                int slot = CombatPlayer.CurrentNodeSlot;
                control.queuedAnimations.Enqueue(new LoopingCombatAnimation(state, speed) { instanceID = instanceID, slot = slot });
                break;
        }
    }

    /// <summary>Picks one of several states that the figure has.</summary>
    static string Pick(EntityAnimationControl control, int instanceID, string states)
    {
        if (!states.Contains(',')) return states;
        string[] all = states.Split(',', StringSplitOptions.TrimEntries);
        string[] known = [.. all.Where(control.hasAnimation)];
        if (known.Length == 0) return "";
        string picked = known[Random.Shared.Next(known.Length)];
        control.Cues.rejectedVariantsByInstance[instanceID] = [.. all.Where(state => state != picked)];
        return picked;
    }

    /// <summary>Plays a stage of a monster's attack.</summary>
    public static void PlayStage(Entity? entity, string state)
    {
        if (state == "" || entity is not { currentState: not Entity.State.Dead } || !entity.inSameFrame()) return;
        entity.animation.OrNull()?.Play(new InterruptAllPriorityAnimation(state));
    }

    /// <summary>Turns an entity to the left or the right, if the node says so.</summary>
    public static void FaceStage(Entity? entity, JObject node)
    {
        int side = node.Read("Face", 0);
        if (side != 0 && entity?.eGO.OrNull() is { } body && entity.inSameFrame()) entity.walk?.LookAt(body.Transform.Position.X + side);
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
        var data = ReadData(node);
        var archive = (caster as Player)?.classBundle;
        ParticlesManager.Instance?.QueueClassParticle(data.SpellGraphic, archive);
        ParticlesManager.Instance?.QueueClassParticle(data.SpellImpact, archive);
        if (caster.animation.OrNull() is not { } control) return;
        SpellData? spell = node.Need<string>("FX").ToUpperInvariant() switch
        {
            "ORIGIN" or "WRAPPER" => new WrapperData(data, caster),
            "PROJECTILE" => new ProjectileData(data, caster),
            "HOMING" => new HomingData(data, caster),
            "METEOR" => new MeteorData(data, caster),
            _ => null,
        };
        if (spell == null) return;
        string state = control.hasAnimation(data.AnimationState) ? data.AnimationState : "";
        if (hasDamage)
        {
            var attack = new CombatAnimationObject(caster, instanceID, state, spell, OwnSkill.ActionOf(CombatPlayer.CurrentNodeSlot));
            if (state == "") attack.ShowAtOnce();
            else control.queuedAnimations.Enqueue(attack);
        }
        else if (caster is Monster) CombatPlayer.DeferMonsterSpell(caster, instanceID, state, spell, node.Read("target", ""));
        else if (targets.Count > 0)
        {
            var cast = new SpellAnimationObject(targets, state, spell);
            if (state == "") cast.showSpell();
            else control.PlayOnArrival(cast);
        }
        else spell.Cleanup();
    }

    static AnimationData ReadData(JObject node) => new()
    {
        AnimationState = node.Read("Animation", ""),
        SpellGraphic = node.Need<string>("SpellGraphic"),
        SpellImpact = node.Read("SpellImpact", ""),
        InitAttach = node.Read("AttachInit", "CastAttach"),
        SpellAttach = node.Read("Attach", "Cast"),
        ImpactAttach = node.Read("AttachImpact", "Origin"),
        SpellFollow = node.Read("Follow", false),
        ImpactId = node.Read("impactId", -1),
        OriginTarget = (string?)node["origin"],
        XOffset = node.Read("X", 0f),
        YOffset = node.Read("Y", 0f),
        ProjectileEase = (string?)node["Ease"],
        ProjectileSpeed = node.Read("ProjSpeed", 0f),
        Chain = node.Read("Chain", false),
    };

    static List<Entity> ReadTargets(JObject node)
    {
        if (node["targets"] is JArray) return node.Who("targets");
        return NodeKeys.Find(node.Read("target", "")) is { } target ? [target] : [];
    }
}

/// <summary>Changes how the caster stands or walks from now on.</summary>
static class NodeUpdateAnimation
{
    public static void Execute(Entity caster, int instanceID, JObject node) =>
        caster.animation.OrNull()?.SetBase(node.Need<string>("Tag"), node.Need<string>("Value"));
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
        string states = node.Need<string>("Animation"), sound = EmoteManager.PickRandomIfCommas(node.Need<string>("Sound"));
        var cue = new SoundTime(states, node.Need<float>("Time"), sound, node.Read("MinPitch", -1f), node.Read("MaxPitch", -1f));
        foreach (string state in states.Split(',', StringSplitOptions.TrimEntries))
        {
            if (NodeAnimationHitbox.HasStruck(control, state, node))
            {
                OnAnimationExit.Play(cue, caster);
                continue;
            }
            var sounds = control.Cues.For(state).queuedSound;
            if (!sounds.Exists(known => known.sound == sound && known.time == cue.time)) sounds.Add(cue);
        }
    }
}

/// <summary>Sets the impact sound of an effect.</summary>
static class NodeImpactSoundFX
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (caster.animation.OrNull() is not { } control || !caster.inSameFrame()) return;
        string effects = node.Need<string>("Animation"), sound = EmoteManager.PickRandomIfCommas(node.Need<string>("Sound"));
        var impact = new ImpactSound(effects, sound, node.Read("MinPitch", -1f), node.Read("MaxPitch", -1f));
        foreach (string effect in effects.Split(',', StringSplitOptions.TrimEntries)) control.Cues.queuedImpactSound[effect] = impact;
    }
}
