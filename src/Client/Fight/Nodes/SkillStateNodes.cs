/*
 * Nodes that change the skill bar, the cooldowns and the limits on what the player may do. Each
 * class has an Execute for one kind of node, and nearly all of them ignore casters other than this
 * client's player, often through OwnSkill.Button, which then returns null. Some effects are
 * applied at once; others are queued in the animation's Cues or the damage queue, to come with
 * what is shown. Only NodeResource also changes other entities.
 */
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

// These change the player's skill bar and what the player may do.

static class OwnSkill
{
    /// <summary>The button of a node's slot, if the caster is this client's player.</summary>
    public static SkillSlotButton? Button(Entity caster, JObject node) =>
        caster.isMainPlayer ? UISkillSlots.Instance?.GetSlot(node.Need<int>("Slot")) : null;

    /// <summary>
    /// An empty slot counts as a regular skill, so callers need no check for null.
    /// </summary>
    public static Skill.ActionType ActionOf(int slot) => Entity.myPlayerData.ClassData.getSkill(slot)?.Action ?? Skill.ActionType.Regular;
}

/// <summary>Starts the cooldown of a skill, at once or with the animation that is to come.</summary>
static class NodeCooldown
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (OwnSkill.Button(caster, node) is not { } button) return;
        float wait = Combat.Instance!.CompensateCd(node.Need<int>("CD"));
        string state = node.Read("Animation", "");
        // A cooldown can wait only for an animation that the caster really has. Otherwise it
        // starts now, since nothing would ever set it off.
        if (state == "" || caster.animation.OrNull() is not { } control || !control.hasAnimation(state))
        {
            button.pendingCooldown = false;
            button.showCooldown(wait);
            return;
        }
        // Marks the button while the cooldown waits in the queue. The branch above clears the mark
        // when the cooldown starts directly.
        button.pendingCooldown = true;
        control.Cues.QueueCooldown(state, new(button.SlotNum, wait));
    }
}

static class NodeCharges
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (OwnSkill.Button(caster, node) is not { } button || Combat.Instance is not { } driver) return;
        // The charges bring their own times, so a cooldown that was still waiting is no longer
        // marked as pending.
        button.pendingCooldown = false;
        float nextIn = driver.CompensateCd(node.Read("NextIn", 0)), useCooldown = driver.CompensateCd(node.Read("UseCD", 0));
        button.SetCharges(node.Read("Charges", 0), node.Read("Max", 0), nextIn, node.Read("Recharge", 0), useCooldown);
    }
}

/// <summary>Starts the cooldowns of all skills, from a list by slot.</summary>
static class NodeGlobalCooldown
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer || UISkillSlots.Instance?.GetSlots() is not { } buttons || node["CD"] is not JArray waits) return;
        // The shorter of the two lists sets the limit. A negative entry leaves its slot alone: [0,
        // -1, 500] changes the first and third slots only.
        for (int i = 0; i < Math.Min(buttons.Count, waits.Count); i++)
            if (waits[i].Value<int>() is >= 0 and var ms) buttons[i].showCooldown(ms);
    }
}

static class NodeMaxSkillHold
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer) return;
        MaximumSkillHoldBar.Get()?.Show(node.Need<int>("Slot"), node.Need<int>("Time"), MaximumSkillHoldBar.Modes.Hold);
    }
}

/// <summary>From this time on an animation may be interrupted.</summary>
static class NodeInterruptable
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer || caster.animation.OrNull() is not { } control) return;
        // Queued under the animation's name, so it may arrive before that animation plays.
        control.Cues.For(node.Need<string>("Animation")).queuedInterrupt = node.Need<float>("Time");
    }
}

/// <summary>Gives the player some time for the next step of a skill.</summary>
static class NodeIndexReset
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (OwnSkill.Button(caster, node) is not { resetRing: { } ring } button) return;
        // TS has to be in milliseconds counted from the start of the .NET calendar, as here, and
        // not from 1970.
        long began = node.Read("TS", 0L), now = DateTime.UtcNow.Ticks / TimeSpan.TicksPerMillisecond;
        // The time already gone is passed along: a step that began 200 ms ago gives 200. Without
        // TS, or with one ahead of this clock, it is 0.
        ring.Show(button, node.Need<int>("Time"), node.Read("CD", 0), node.Read("Icon", ""),
            node.Read("Shared", false), node.Read("Stay", false), began == 0 ? 0 : MathF.Max(0, now - began));
    }
}

static class NodeSetSkillIndex
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        // An empty icon changes nothing, not even the ring.
        if (node.Read("Icon", "") is not "" and var icon && OwnSkill.Button(caster, node) is { } button)
        {
            button.resetRing?.Disable();
            button.SetIcon(icon);
        }
    }
}

static class NodeUpdateIcon
{
    public static void Execute(Entity caster, int instanceID, JObject node) =>
        OwnSkill.Button(caster, node)?.SetIcon(node.Need<string>("Icons"));
}

/// <summary>Puts another skill into a slot; a text instead of a skill empties it.</summary>
static class NodeSwapSkill
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer) return;
        int slot = node.Need<int>("Slot");
        // Anything that is not an object becomes null here, and that empties the slot.
        Entity.myPlayerData.ClassData.setSkill(slot, (node["Skill"] as JObject)?.ToObject<ResponseActions.SkillData>(Wire.Serializer));
        UISkillSlots.Instance?.GetSlot(slot)?.showCooldown(1000);
    }
}

static class NodeDisableSkill
{
    public static void Execute(Entity caster, int instanceID, JObject node) =>
        OwnSkill.Button(caster, node)?.disableSkill(node.Need<bool>("Disabled"));
}

static class NodeSkillGlow
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        // A node that does not say otherwise turns the glow on.
        if (OwnSkill.Button(caster, node)?.glow is { } glow) glow.IsActive = node.Read("Active", true);
    }
}

/// <summary>Blocks the player's movement or skills while an animation plays.</summary>
static class NodeRestrict
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer || caster.animation.OrNull() is not { } control) return;
        string state = node.Need<string>("Animation");
        // An unknown or missing mode ends the block at a set time, which makes "Time" required
        // below.
        var mode = node.Read("ReleaseMode", "") switch
        {
            "OnExit" => RestrictionReleaseMode.OnExit,
            "Manual" => RestrictionReleaseMode.Manual,
            _ => RestrictionReleaseMode.AtTime,
        };
        // Without the animation nothing would ever end the block.
        if (!control.hasAnimation(state)) return;
        // The other two modes do not end by time, so the end is put beyond any the animation can
        // reach.
        float end = mode == RestrictionReleaseMode.AtTime ? node.Need<float>("Time") : float.MaxValue;
        bool direction = node.Read("Direction", false), movement = node.Need<bool>("Movement"), skills = node.Need<bool>("Skills");
        var cues = control.Cues.For(state);
        // Two entries are queued under the same animation: what is blocked, and when the block
        // ends. Both carry the same mode and have to stay in step.
        cues.queuedInitRestriction = new(direction, movement, skills, (string?)node["Slot"], mode);
        cues.queuedRestriction = new(state, end, mode);
    }
}

static class NodeRestrictRelease
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer || caster.animation.OrNull() is not { } control) return;
        string state = node.Read("Animation", "");
        // A named animation releases only its own block, so a late node cannot lift that of a
        // newer animation. Without a name whatever is active is released.
        if (state != "" && state != control.Cues.activeRestrictionAnimation) return;
        control.Cues.ReleaseRestrictions();
    }
}

/// <summary>A skill that keeps hitting entities that come near.</summary>
static class NodeChannel
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (caster.isMainPlayer) Combat.Instance?.startSkillStream();
    }
}

static class NodeStopChannel
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (caster.isMainPlayer) Combat.Instance?.stopSkillStream();
    }
}

/// <summary>The energy that is left, applied when the hit is shown.</summary>
static class NodeResource
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame()) return;
        int amount = node.Need<int>("Amount");
        // If damage of this instance is still waiting to be shown, the amount joins it, so that
        // the bar does not run ahead of the hit. Otherwise it applies at once.
        if (caster.hasDamageQueue(instanceID))
        {
            caster.updateDamageQueueResource(instanceID, amount);
            return;
        }
        caster.RP = amount;
        // Whether a skill can be paid for depends on the new amount, so the slots are checked
        // after it is set.
        if (caster.isMainPlayer) UISkillSlots.Instance?.checkSkillMana();
    }
}
