using System.Runtime.InteropServices;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;

namespace Everglow.Fight;

/// <summary>What skills have left for animations that are still to come. Added with an entity's first skill.</summary>
public sealed partial class CueSheet : Component
{
    readonly Dictionary<string, StateCues> states = [];

    /// <summary>By the name of the effect.</summary>
    public readonly Dictionary<string, ImpactSound> queuedImpactSound = [];
    /// <summary>By the name of the aura.</summary>
    public readonly Dictionary<string, ImpactAura> queuedImpactAura = [];
    /// <summary>By skill instance.</summary>
    public readonly Dictionary<int, Queue<AuraTime>> queuedAuraByInstance = [];
    /// <summary>States that were not picked from a list of variants, by skill instance.</summary>
    public readonly Dictionary<int, HashSet<string>> rejectedVariantsByInstance = [];

    EntityAnimationControl control = null!;

    /// <summary>Actions that wait until a cast has been shown.</summary>
    public ParkedCasts Casts { get; private set; } = null!;
    /// <summary>Effects that are shown while the entity is idle.</summary>
    public RestEffects Rest { get; private set; } = null!;

    Entity Caster => control.character!;

    /// <summary>The cue sheet of an entity that has used a skill.</summary>
    public static CueSheet? Find(EntityAnimationControl? control) => control?.Object.Get<CueSheet>();

    public static CueSheet Make(EntityAnimationControl control)
    {
        var made = control.Object.Add<CueSheet>();
        made.control = control;
        made.Casts = new(made.IsCastLive);
        made.Rest = new(control);
        control.OnAnimationPlayed.Add(made.animationStart);
        control.Changing.Add(made.ReleaseLoopLock);
        control.Dequeued.Add(made.Dequeued);
        control.Began.Add(made.Began);
        control.GaveUp.Add(made.GaveUp);
        return made;
    }

    /// <summary>The cues of a state, to add to them.</summary>
    public StateCues For(string state) => CollectionsMarshal.GetValueRefOrAddDefault(states, state, out _) ??= new();

    /// <summary>Takes the cues of a state that the figure has just entered.</summary>
    public StateCues? Take(string state)
    {
        if (!states.Remove(state, out var cues)) return null;
        // What should have begun when the state was played came too late for that, and belongs to the next time.
        if (cues.queuedCooldown != null || cues.queuedInitRestriction != null)
            states[state] = new() { queuedCooldown = cues.queuedCooldown, queuedInitRestriction = cues.queuedInitRestriction };
        return cues;
    }

    protected override void OnDestroyed() => Rest.ClearPersistentIdleParticles();

    protected override void OnUpdate()
    {
        Casts.ReleaseDone();
        EndCutBlock();
        if (control is { queuedAnimations.Count: 0, character.avt.isLoading: false }) StartOwedCooldowns();
    }

    /// <summary>A state is played, and with it begin the cooldown and the block that waited for it.</summary>
    void animationStart(string state)
    {
        if (!Caster.isMainPlayer || !states.TryGetValue(state, out var cues)) return;
        if (cues.queuedCooldown is { } wait)
        {
            cues.queuedCooldown = null;
            StartCooldown(wait);
        }
        if (cues.queuedInitRestriction is { } block)
        {
            cues.queuedInitRestriction = null;
            BeginBlock(state, block);
        }
    }

    void Dequeued(AnimationObject next)
    {
        if (Caster.isMainPlayer) ClearSkillLock(next.animationState);
    }

    void Began(AnimationObject it)
    {
        if (it is CombatAnimationObject hit) hit.FaceTarget();
        else if (it.instanceID >= 0) FireQueuedAuras(it.instanceID);
    }

    /// <summary>The server waits for a hitbox that will not be tested any more.</summary>
    void GaveUp(HitboxRegisterAnimation it)
    {
        if (Caster.isMainPlayer && int.TryParse(it.Slot, NumberStyles.AllowLeadingSign, null, out int slot))
            CombatPlayer.Instance?.SendInputCancel(slot, it.ContextId);
        if (states.TryGetValue(it.animationState, out var cues))
        {
            cues.DropBlock();
            cues.queuedBox = null;
        }
        ClearSkillLock(it.animationState);
    }

    /// <summary>Each animation starts one cooldown; that of another skill, which it would have started, begins now.</summary>
    public void QueueCooldown(string state, CDTime wait)
    {
        var cues = For(state);
        var other = cues.queuedCooldown;
        cues.queuedCooldown = wait;
        if (other != null && other.slot != wait.slot) StartCooldown(other);
    }

    static void StartCooldown(CDTime wait)
    {
        if (UISkillSlots.Instance?.GetSlot(wait.slot) is not { } button) return;
        button.pendingCooldown = false;
        button.showCooldown(wait.cd);
    }

    /// <summary>Starts the cooldowns of skills that have ended without their animation.</summary>
    void StartOwedCooldowns()
    {
        foreach (var cues in states.Values)
        {
            if (cues.queuedCooldown is not { } wait) continue;
            if (Combat.Instance?.ExecutionState.GetSlotState(wait.slot) is not (null or SkillExecutionState.SlotState.Idle)) continue;
            cues.queuedCooldown = null;
            StartCooldown(wait);
        }
    }

    void StartAllCooldowns()
    {
        foreach (var cues in states.Values)
        {
            if (cues.queuedCooldown is { } wait) StartCooldown(wait);
            cues.queuedCooldown = null;
        }
    }

    /// <summary>Drops all cues of a refused skill.</summary>
    public void cancelPendingCuesOnFail(int slot)
    {
        string slotText = slot.ToString();
        foreach (var (state, cues) in states)
        {
            if (cues.queuedCooldown?.slot != slot && cues.queuedBox?.Slot != slotText) continue;
            states.Remove(state);
            if (cues.queuedCooldown != null && UISkillSlots.Instance?.GetSlot(slot) is { } button) button.pendingCooldown = false;
            if (state == activeRestrictionAnimation) ReleaseRestrictions();
        }
    }

    /// <summary>Drops the cues of states that were not picked.</summary>
    public void DropRejectedVariants(int instanceID)
    {
        if (!rejectedVariantsByInstance.Remove(instanceID, out var rejected)) return;
        foreach (string state in rejected) states.GetValueOrDefault(state)?.DropEffects();
    }

    /// <summary>A refused or ended skill no longer waits for its held animation.</summary>
    public void DropQueuedLoop(int slot)
    {
        if (slot < 0) return;
        var waiting = control.queuedAnimations;
        for (int left = waiting.Count; left > 0; left--)
        {
            var it = waiting.Dequeue();
            if (it is LoopingCombatAnimation loop && loop.slot == slot)
            {
                states.GetValueOrDefault(it.animationState)?.DropEffects();
                it.Dispose();
            }
            else waiting.Enqueue(it);
        }
    }

    public Queue<AuraTime> GetOrCreateAuraQueue(int instanceID) =>
        CollectionsMarshal.GetValueRefOrAddDefault(queuedAuraByInstance, instanceID, out _) ??= new();

    /// <summary>Announces the first aura that waits for this skill instance.</summary>
    public void FireQueuedAura(int instanceID)
    {
        if (queuedAuraByInstance.TryGetValue(instanceID, out var auras) && auras.TryDequeue(out var aura)) Notify(aura);
        Casts.ReleaseDone();
    }

    void FireQueuedAuras(int instanceID)
    {
        if (!queuedAuraByInstance.Remove(instanceID, out var auras)) return;
        foreach (var aura in auras) Notify(aura);
    }

    void Notify(AuraTime aura) => aura.meta.Tell(aura.name, aura.targetString, Caster);

    bool IsCastLive(int id)
    {
        if (Caster.hasDamageQueue(id) || IsQueued(id)) return true;
        if (control.currentAnimation is CombatAnimationObject now && now.instanceID == id && now.hasPendingTickets()) return true;
        return queuedAuraByInstance.TryGetValue(id, out var auras) && auras.Count > 0;
    }

    bool IsQueued(int instanceID)
    {
        foreach (var it in control.queuedAnimations)
            if (it.instanceID == instanceID) return true;
        return false;
    }

    /// <summary>A skill instance has ended: its cues for animations that never came are dropped.</summary>
    public void ClearInstance(int instanceID)
    {
        if (IsQueued(instanceID)) return;
        queuedAuraByInstance.Remove(instanceID);
        Casts.ReleaseDone();
    }

    /// <summary>No animation will follow: shows all damage at once, and drops every cue.</summary>
    public static void Flush(EntityAnimationControl control)
    {
        var sheet = Find(control);
        sheet?.TellAll();
        if (control.character is { } caster)
        {
            foreach (int run in caster.GetDamageQueueInstanceIDs()) NodeDamage.ForceDispense(caster, run);
            caster.clearDamageQueues();
        }
        sheet?.ForgetCues();
    }

    void TellAll()
    {
        Casts.ReleaseParked();
        StartAllCooldowns();
        foreach (var auras in queuedAuraByInstance.Values.ToArray())
            foreach (var aura in auras) Notify(aura);
    }

    void ForgetCues()
    {
        states.Clear();
        queuedImpactSound.Clear();
        queuedImpactAura.Clear();
        queuedAuraByInstance.Clear();
        rejectedVariantsByInstance.Clear();
    }

    /// <summary>A monster comes back to life: drops the damage of its last life.</summary>
    public static void clearDamageQueue(EntityAnimationControl control)
    {
        var sheet = Find(control);
        var parked = sheet?.Casts.TakeParked() ?? [];
        control.queuedAnimations.Clear();
        sheet?.queuedAuraByInstance.Clear();
        control.character?.clearDamageQueues();
        ParkedCasts.RunParked(parked);
    }

    /// <summary>The class has other skills now: ends what plays and drops what waits, without showing it.</summary>
    public static void DropQueuedNodeState(EntityAnimationControl control)
    {
        var sheet = Find(control);
        var parked = sheet?.Casts.TakeParked() ?? [];
        control.DropAll();
        sheet?.StartAllCooldowns();
        sheet?.ForgetCues();
        control.character?.clearDamageQueues();
        ParkedCasts.RunParked(parked);
    }
}

static class CuesOfFigure
{
    extension(EntityAnimationControl it)
    {
        public CueSheet Cues => CueSheet.Find(it) ?? CueSheet.Make(it);

        /// <summary>Whether damage is still to be shown.</summary>
        public bool hasQueuedDamage() =>
            it.queuedAnimations.Count > 0
            || it.currentAnimation is CombatAnimationObject now && it.character?.hasDamageQueue(now.instanceID) == true;
    }
}
