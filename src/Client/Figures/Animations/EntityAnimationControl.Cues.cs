using System.Runtime.InteropServices;
using Everglow.Engine.Animation;
using Everglow.Fight;
using Everglow.Skills;

namespace Everglow.Figures;

// What skills have left for animations that are still to come, by the name of the state.
public abstract partial class EntityAnimationControl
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
    /// <summary>By the run of a skill.</summary>
    public readonly Dictionary<int, Queue<AuraTime>> queuedAuraByInstance = [];
    /// <summary>States of which another one was picked, by the run of a skill.</summary>
    public readonly Dictionary<int, HashSet<string>> rejectedVariantsByInstance = [];

    RestrictionReleaseMode? activeRestrictionMode;
    public string? activeRestrictionAnimation { get; private set; }

    /// <summary>Puts one more cue to a state.</summary>
    public static void AddCue<T>(Dictionary<string, List<T>> cues, string state, T cue) => (CollectionsMarshal.GetValueRefOrAddDefault(cues, state, out _) ??= []).Add(cue);

    /// <summary>Takes what waits for a state; each cue is taken once.</summary>
    public static T? GetQueued<T>(Dictionary<string, T> cues, in StateInfo state) => cues.Count > 0 && cues.Remove(state.Name, out var found) ? found : default;

    public float? GetInterruptTime(in StateInfo state) => queuedInterrupt.Count > 0 && queuedInterrupt.Remove(state.Name, out float at) ? at : null;

    /// <summary>A state has begun: waits and blocks that were tied to it begin too.</summary>
    void animationStart(string state)
    {
        if (!IsMain) return;
        if (queuedCooldown.Remove(state, out var wait)) StartCooldown(wait);
        if (!queuedInitRestriction.Remove(state, out var block)) return;
        (character!.isDirectionBlocked, character.isMovementBlocked, character.isSkillBlocked, character.slotException) = (block.direction, block.movement, block.skills, block.slotException);
        if (block.movement) character.StopWalking();
        (activeRestrictionMode, activeRestrictionAnimation) = (block.releaseMode, state);
    }

    static void StartCooldown(CDTime wait)
    {
        if (UISkillSlots.Instance?.GetSlot(wait.slot) is not { } button) return;
        button.pendingCooldown = false;
        button.showCooldown(wait.cd);
    }

    /// <summary>The skill is over and its animation has not come: the wait begins all the same.</summary>
    void StartOwedCooldowns()
    {
        foreach (var (state, wait) in queuedCooldown)
        {
            if (Combat.Instance?.ExecutionState.GetSlotState(wait.slot) is not (null or SkillExecutionState.SlotState.Idle)) continue;
            queuedCooldown.Remove(state);
            StartCooldown(wait);
        }
    }

    /// <summary>Nothing more will be played: all waits begin now.</summary>
    void StartCooldowns()
    {
        foreach (var wait in queuedCooldown.Values) StartCooldown(wait);
        queuedCooldown.Clear();
    }

    /// <summary>Frees the legs, the eyes and the hands of whoever this is.</summary>
    public void ReleaseBlocks()
    {
        if (character is { } it) (it.isDirectionBlocked, it.isMovementBlocked, it.isSkillBlocked, it.slotException) = (false, false, false, null);
    }

    /// <summary>Ends a block that belonged to another animation than the one that begins. Without a name it only forgets all that wait.</summary>
    public void ClearSkillLock(string? anim)
    {
        if (string.IsNullOrEmpty(anim))
        {
            queuedInitRestriction.Clear();
            queuedRestriction.Clear();
            ClearRestrictionTracking();
            return;
        }
        if (queuedInitRestriction.ContainsKey(anim) || activeRestrictionAnimation is not { } active || !animator.IsAlive()) return;
        if (anim != active && IsAnimationPlaying(active)) return;
        EndRestriction(active);
    }

    void EndRestriction(string active)
    {
        ReleaseBlocks();
        queuedInitRestriction.Remove(active);
        queuedRestriction.Remove(active);
        ClearRestrictionTracking();
    }

    public void ClearRestrictionTracking() => (activeRestrictionMode, activeRestrictionAnimation) = (null, null);

    /// <summary>The block of a held skill ends with it, unless the skill ends it by itself.</summary>
    public void ReleaseLoopLock()
    {
        if (_currentAnimation is not LoopingCombatAnimation loop || activeRestrictionMode is null or RestrictionReleaseMode.Manual || activeRestrictionAnimation != loop.animationState) return;
        ReleaseBlocks();
        ClearRestrictionTracking();
    }

    /// <summary>Whether a held skill keeps its block although its time is over.</summary>
    public bool LoopHoldsLock(string key) => _currentAnimation is LoopingCombatAnimation loop && loop.animationState == key && activeRestrictionMode != RestrictionReleaseMode.Manual
        && CombatPlayer.Instance?.IsTriggered(loop.slot) == true;

    public void EndLoopLock(int slot)
    {
        if (_currentAnimation is LoopingCombatAnimation loop && loop.slot == slot) ReleaseLoopLock();
    }

    /// <summary>Ends a held skill of which nothing comes, and the block that it would have ended by itself.</summary>
    public void CancelLoop()
    {
        if (activeRestrictionAnimation is { } active && active == _currentAnimation?.animationState) EndRestriction(active);
        CancelAction();
    }

    /// <summary>Forgets all that a refused skill has left.</summary>
    public void cancelPendingCuesOnFail(int slot)
    {
        string text = slot.ToString(CultureInfo.InvariantCulture);
        string[] states = [.. queuedCooldown.Where(cue => cue.Value.slot == slot).Select(static cue => cue.Key), .. queuedBox.Where(cue => cue.Value.Slot == text).Select(static cue => cue.Key)];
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

    /// <summary>Forgets the cues of states of which another one was picked.</summary>
    public void DropRejectedVariants(int instanceID)
    {
        if (!rejectedVariantsByInstance.Remove(instanceID, out var states)) return;
        foreach (string state in states)
        {
            ForgetState(state);
            queuedImpactSound.Remove(state);
        }
    }

    /// <summary>A refused or ended skill no longer waits to be held.</summary>
    public void DropQueuedLoop(int slot)
    {
        if (slot < 0 || !queuedAnimations.Any(it => it is LoopingCombatAnimation loop && loop.slot == slot)) return;
        for (int left = queuedAnimations.Count; left > 0; left--)
        {
            var it = queuedAnimations.Dequeue();
            if (it is LoopingCombatAnimation loop && loop.slot == slot)
            {
                ForgetState(it.animationState);
                it.Dispose();
            }
            else queuedAnimations.Enqueue(it);
        }
    }

    public Queue<AuraTime> GetOrCreateAuraQueue(int instanceID) => CollectionsMarshal.GetValueRefOrAddDefault(queuedAuraByInstance, instanceID, out _) ??= new();

    /// <summary>Tells the first aura that waits for this run.</summary>
    public void FireQueuedAura(int instanceID)
    {
        if (queuedAuraByInstance.TryGetValue(instanceID, out var auras) && auras.TryDequeue(out var aura)) Notify(aura);
        ReleaseDone();
    }

    void FireQueuedAuras(int instanceID)
    {
        if (!queuedAuraByInstance.Remove(instanceID, out var auras)) return;
        foreach (var aura in auras) Notify(aura);
    }

    void Notify(AuraTime aura) => AuraNews.Tell(
        new() { auraCmd = auraAction.Add, nam = aura.name, Target = aura.targetString, uniquenessType = aura.uniquenessType, casterTS = aura.casterTS }, character, aura.hidden);

    /// <summary>A run is over; what it had for animations that never came goes.</summary>
    public void ClearInstance(int instanceID)
    {
        foreach (var it in queuedAnimations)
            if (it.instanceID == instanceID) return;
        queuedAuraByInstance.Remove(instanceID);
        ReleaseDone();
    }

    public bool hasQueuedInstance(int id)
    {
        foreach (var it in queuedAnimations)
            if (it is CombatAnimationObject && it.instanceID == id) return true;
        return false;
    }

    public bool isInstanceActive(int id) => hasQueuedInstance(id) || _currentAnimation is CombatAnimationObject now && now.instanceID == id;

    /// <summary>Whether a blow is still to be seen.</summary>
    public bool hasQueuedDamage() => queuedAnimations.Count > 0 || _currentAnimation is CombatAnimationObject now && character?.hasDamageQueue(now.instanceID) == true;

    /// <summary>Shows all damage that is owed at once, and forgets every cue.</summary>
    public void flushPendingState()
    {
        while (queuedAnimations.TryDequeue(out var it))
        {
            if (it is CombatAnimationObject blow) blow.ShowAtOnce();
            else it.Dispose();
        }
        (_currentAnimation as CombatAnimationObject)?.showAll();
        Clear();
        ReleaseParked();
        StartCooldowns();
        foreach (var auras in queuedAuraByInstance.Values.ToArray())
            foreach (var aura in auras) Notify(aura);
        if (character != null)
        {
            foreach (int run in character.GetDamageQueueInstanceIDs()) NodeDamage.ForceDispense(character, run);
            character.clearDamageQueues();
        }
        ForgetCues();
        queuedInitRestriction.Clear();
        queuedRestriction.Clear();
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

    /// <summary>A monster stands up again: nothing of its last life is shown any more.</summary>
    public void clearDamageQueue()
    {
        var waiting = TakeParked();
        queuedAnimations.Clear();
        queuedAuraByInstance.Clear();
        character?.clearDamageQueues();
        RunParked(waiting);
    }

    /// <summary>The skills are others now: what plays and what waits ends unseen.</summary>
    public void DropQueuedNodeState()
    {
        var waiting = TakeParked();
        while (queuedAnimations.TryDequeue(out var it)) it.Dispose();
        Clear();
        queuedCooldown.Clear();
        ForgetCues();
        character?.clearDamageQueues();
        RunParked(waiting);
    }
}
