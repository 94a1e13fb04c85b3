using System.Runtime.InteropServices;
using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;

namespace Everglow.Fight;

/// <summary>What skills have left for animations that are still to come, by the name of the state. Added with an entity's first skill.</summary>
public sealed partial class CueSheet : Component
{
    public readonly Dictionary<string, RestrictionReleaseTime> queuedRestriction = [];
    public readonly Dictionary<string, RestrictTime> queuedInitRestriction = [];
    public readonly Dictionary<string, List<ParticleTime>> queuedParticles = [];
    public readonly Dictionary<string, float> queuedInterrupt = [];
    public readonly Dictionary<string, List<BaseTime>> queuedHit = [];
    public readonly Dictionary<string, BoxTime> queuedBox = [];
    public readonly Dictionary<string, List<SoundTime>> queuedSound = [];
    public readonly Dictionary<string, ImpactSound> queuedImpactSound = [];
    public readonly Dictionary<string, ImpactAura> queuedImpactAura = [];
    public readonly Dictionary<string, CDTime> queuedCooldown = [];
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
        (made.control, made.Casts, made.Rest) = (control, new(made.IsCastLive), new(control));
        control.OnAnimationPlayed.Add(made.animationStart);
        control.Changing.Add(made.ReleaseLoopLock);
        control.Dequeued.Add(made.Dequeued);
        control.Began.Add(made.Began);
        control.GaveUp.Add(made.GaveUp);
        return made;
    }

    protected override void OnUpdate()
    {
        Casts.ReleaseDone();
        // An animation that was cut before the time of its release takes its block along.
        if (activeRestrictionAnimation is { } active && activeRestrictionMode != RestrictionReleaseMode.Manual && control.currentAnimation?.animationState != active && !control.IsAnimationPlaying(active)) EndRestriction(active);
        if (queuedCooldown.Count > 0 && control is { queuedAnimations.Count: 0, character.avt.isLoading: false }) StartOwedCooldowns();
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
        queuedInitRestriction.Remove(it.animationState);
        queuedRestriction.Remove(it.animationState);
        queuedBox.Remove(it.animationState);
        ClearSkillLock(it.animationState);
    }

    public static void AddCue<T>(Dictionary<string, List<T>> cues, string state, T cue) =>
        (CollectionsMarshal.GetValueRefOrAddDefault(cues, state, out _) ??= []).Add(cue);

    /// <summary>Takes the cue of a state; each is taken once.</summary>
    public static T? GetQueued<T>(Dictionary<string, T> cues, in StateInfo state) =>
        cues.Count > 0 && cues.Remove(state.Name, out var found) ? found : default;

    public float? GetInterruptTime(in StateInfo state) =>
        queuedInterrupt.Count > 0 && queuedInterrupt.Remove(state.Name, out float at) ? at : null;

    /// <summary>A state has begun, and with it the cooldowns and blocks that waited for it.</summary>
    void animationStart(string state)
    {
        if (!Caster.isMainPlayer) return;
        if (queuedCooldown.Remove(state, out var wait)) StartCooldown(wait);
        if (!queuedInitRestriction.Remove(state, out var block)) return;
        (Caster.isDirectionBlocked, Caster.isMovementBlocked) = (block.direction, block.movement);
        (Caster.isSkillBlocked, Caster.slotException) = (block.skills, block.slotException);
        if (block.movement) Caster.StopWalking();
        (activeRestrictionMode, activeRestrictionAnimation) = (block.releaseMode, state);
    }

    /// <summary>Each animation starts one cooldown; that of another skill, which it would have started, begins now.</summary>
    public void QueueCooldown(string state, CDTime wait)
    {
        if (queuedCooldown.Remove(state, out var other) && other.slot != wait.slot) StartCooldown(other);
        queuedCooldown[state] = wait;
    }

    static void StartCooldown(CDTime wait)
    {
        if (UISkillSlots.Instance?.GetSlot(wait.slot) is not { } button) return;
        button.pendingCooldown = false;
        button.showCooldown(wait.cd);
    }

    /// <summary>The skill has ended without its animation: its cooldown begins all the same.</summary>
    void StartOwedCooldowns()
    {
        foreach (var (state, wait) in queuedCooldown)
        {
            if (Combat.Instance?.ExecutionState.GetSlotState(wait.slot) is not (null or SkillExecutionState.SlotState.Idle)) continue;
            queuedCooldown.Remove(state);
            StartCooldown(wait);
        }
    }

    /// <summary>Drops all cues of a refused skill.</summary>
    public void cancelPendingCuesOnFail(int slot)
    {
        string text = slot.ToString();
        string[] states =
        [
            .. queuedCooldown.Where(cue => cue.Value.slot == slot).Select(static cue => cue.Key),
            .. queuedBox.Where(cue => cue.Value.Slot == text).Select(static cue => cue.Key),
        ];
        foreach (string state in states)
        {
            if (queuedCooldown.Remove(state) && UISkillSlots.Instance?.GetSlot(slot) is { } button) button.pendingCooldown = false;
            queuedBox.Remove(state);
            queuedInterrupt.Remove(state);
            ForgetState(state);
            if (state != activeRestrictionAnimation) continue;
            ReleaseBlocks();
            ClearRestrictionTracking();
        }
    }

    void ForgetState(string state)
    {
        queuedHit.Remove(state);
        queuedParticles.Remove(state);
        queuedSound.Remove(state);
        queuedInitRestriction.Remove(state);
        queuedRestriction.Remove(state);
    }

    /// <summary>Drops the cues of states that were not picked.</summary>
    public void DropRejectedVariants(int instanceID)
    {
        if (!rejectedVariantsByInstance.Remove(instanceID, out var states)) return;
        foreach (string state in states)
        {
            ForgetState(state);
            queuedImpactSound.Remove(state);
        }
    }

    /// <summary>A refused or ended skill no longer waits for its held animation.</summary>
    public void DropQueuedLoop(int slot)
    {
        var waiting = control.queuedAnimations;
        if (slot < 0 || !waiting.Any(it => it is LoopingCombatAnimation loop && loop.slot == slot)) return;
        for (int left = waiting.Count; left > 0; left--)
        {
            var it = waiting.Dequeue();
            if (it is LoopingCombatAnimation loop && loop.slot == slot)
            {
                ForgetState(it.animationState);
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

    void Notify(AuraTime aura) =>
        AuraNotifyMeta.Tell(new() { [aura.name] = new(aura.hidden, aura.uniquenessType, aura.casterTS) }, aura.targetString, Caster);

    bool IsCastLive(int id)
    {
        if (Caster.hasDamageQueue(id)) return true;
        foreach (var it in control.queuedAnimations)
            if (it.instanceID == id) return true;
        return control.currentAnimation is CombatAnimationObject now && now.instanceID == id && now.hasPendingTickets()
            || queuedAuraByInstance.TryGetValue(id, out var auras) && auras.Count > 0;
    }

    /// <summary>A skill instance has ended: its cues for animations that never came are dropped.</summary>
    public void ClearInstance(int instanceID)
    {
        foreach (var it in control.queuedAnimations)
            if (it.instanceID == instanceID) return;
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
        sheet?.queuedInitRestriction.Clear();
        sheet?.queuedRestriction.Clear();
    }

    void TellAll()
    {
        Casts.ReleaseParked();
        StartCooldowns();
        foreach (var auras in queuedAuraByInstance.Values.ToArray())
            foreach (var aura in auras) Notify(aura);
    }

    void StartCooldowns()
    {
        foreach (var wait in queuedCooldown.Values) StartCooldown(wait);
        queuedCooldown.Clear();
    }

    void ForgetCues()
    {
        queuedAuraByInstance.Clear();
        queuedHit.Clear();
        queuedParticles.Clear();
        queuedInterrupt.Clear();
        queuedBox.Clear();
        queuedSound.Clear();
        queuedImpactSound.Clear();
        queuedImpactAura.Clear();
        rejectedVariantsByInstance.Clear();
    }

    /// <summary>A monster comes back to life: drops the damage of its last life.</summary>
    public static void clearDamageQueue(EntityAnimationControl control)
    {
        var sheet = Find(control);
        var waiting = sheet?.Casts.TakeParked() ?? [];
        control.queuedAnimations.Clear();
        sheet?.queuedAuraByInstance.Clear();
        control.character?.clearDamageQueues();
        ParkedCasts.RunParked(waiting);
    }

    /// <summary>The class has other skills now: ends what plays and drops what waits, without showing it.</summary>
    public static void DropQueuedNodeState(EntityAnimationControl control)
    {
        var sheet = Find(control);
        var waiting = sheet?.Casts.TakeParked() ?? [];
        control.DropAll();
        sheet?.StartCooldowns();
        sheet?.ForgetCues();
        control.character?.clearDamageQueues();
        ParkedCasts.RunParked(waiting);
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
