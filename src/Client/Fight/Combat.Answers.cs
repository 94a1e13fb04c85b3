using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

// The server's answers to skills, and the cooldowns.
public sealed partial class Combat
{
    const float RttCompensationCapMs = 100;
    const long MaxPlausibleTripMs = 1000;

    readonly Dictionary<CooldownOverlay, Routine> skillCDs = [];
    Routine? earlyAutoRefire;
    /// <summary>The automatic attack was sent when its cooldown ended here, before the server could confirm it.</summary>
    bool autoCdPredicted;

    /// <summary>The time from a request to its answer, in milliseconds.</summary>
    public float LastRttMs { get; private set; }

    /// <summary>The skill has ended, or was refused.</summary>
    public void OnServerResponse(int slot, bool success)
    {
        ExecutionState.OnServerResponse(slot);
        ClearPendingCastHold(slot);
        if (!success)
        {
            if (slot == 0 && earlyAutoRefire == null) PauseAutoAttack();
            pressed.Remove(slot);
            CombatPlayer.Instance?.EndHold(slot);
            TakeBack(slot);
        }
        if (slot == lastCompletedCastSlot) lastCompletedCastSlot = -1;
        for (int i = casts.Count - 1; i >= 0; i--)
            if (i < casts.Count && casts[i].Number == slot) FinishCast(casts[i], success);
        TryExecuteQueuedSkill();
        TryAutoFire();
    }

    /// <summary>The automatic attack was refused.</summary>
    void PauseAutoAttack()
    {
        if (TakeAutoCdPrediction()) ButtonOf(0)?.cooldown?.ClearCooldown();
        autoAttackController?.Pause();
    }

    /// <summary>Undoes what the client did before the server's answer.</summary>
    void TakeBack(int slot)
    {
        if (Entity.mainPlayer?.animation.OrNull() is not { } control) return;
        CombatMovement.Forget(Entity.mainPlayer);
        control.Cues.cancelPendingCuesOnFail(slot);
        var skill = Entity.myPlayerData.ClassData.getSkill(slot);
        if (skill is { Action: Skill.ActionType.Repeat }) ButtonOf(slot)?.BlockRepeat();
        if (skill is { Action: Skill.ActionType.Hold })
            EndLoop(control, slot, control.currentAnimation is LoopingCombatAnimation loop && loop.slot == slot);
        else if (skill is not { Action: Skill.ActionType.Parallel } && slot == lastCompletedCastSlot)
            EndLoop(control, slot, LoopOwnedBy(control, slot, lastCompletedCastFrame));
    }

    /// <summary>Ends a held animation, or drops it from the queue.</summary>
    /// <param name="isOwn">Whether the present animation is the one of that skill.</param>
    static void EndLoop(EntityAnimationControl control, int slot, bool isOwn)
    {
        if (isOwn) control.Cues.CancelLoop();
        else control.Cues.DropQueuedLoop(slot);
    }

    static bool LoopOwnedBy(EntityAnimationControl control, int slot, int sinceFrame) =>
        control.currentAnimation is LoopingCombatAnimation loop && (loop.slot < 0 || loop.slot == slot)
        && control.CurrentAnimationStartFrame >= sinceFrame;

    public void RecordRtt(int slot)
    {
        if (!pressSendTS.Remove(slot, out long sent) || Now - sent is not (>= 0 and <= MaxPlausibleTripMs and var trip)) return;
        LastRttMs = LastRttMs <= 0 ? trip : (LastRttMs + trip) / 2;
    }

    float OwnWay => MathF.Min(LastRttMs / 2, RttCompensationCapMs);

    /// <summary>What is left of a cooldown when its message arrives.</summary>
    public float CompensateCd(float ms) => MathF.Max(0, ms - OwnWay);

    /// <summary>Counts down the cooldown of a button.</summary>
    public void startSkillCD(CooldownOverlay overlay)
    {
        stopSkillCD(overlay);
        skillCDs[overlay] = Run(GoCooldown(overlay));
    }

    public void stopSkillCD(CooldownOverlay overlay)
    {
        if (skillCDs.Remove(overlay, out var running)) running.Stop();
    }

    internal bool IsCoolingDown(Skill skill) => ButtonOf(skill.Slot)?.cooldown is { } overlay && skillCDs.ContainsKey(overlay);

    /// <summary>What is left of a button's cooldown, in seconds.</summary>
    static float CooldownLeft(SkillSlotButton button) => button.cooldown is { } overlay && overlay.cooldownActive() ? overlay.cdRemain : 0;

    IEnumerator<Wait> GoCooldown(CooldownOverlay overlay)
    {
        yield return Wait.Seconds(overlay.cdRemain);
        skillCDs.Remove(overlay);
        if (!overlay.IsAlive()) yield break;
        var skill = overlay.sk;
        bool isAuto = skill is { Action: Skill.ActionType.Auto };
        if (!isAuto && skill != null && slotsAwaitingPing.Remove(skill.Slot)) ButtonOf(skill.Slot)?.pingIcon();
        overlay.Object.IsActive = false;
        if (Entity.mainPlayer is not { currentState: not Entity.State.Dead }) yield break;
        if (isAuto && earlyAutoRefire == null && TryAutoFire())
        {
            autoCdPredicted = true;
            overlay.ExecuteHeldCooldown(overlay.period * 1000);
        }
        if (skill != null && ExecutionState.QueuedSlot == skill.Slot) TryExecuteQueuedSkill();
    }

    /// <summary>Gives all other skills a short cooldown.</summary>
    public void GlobalCooldown(int slot)
    {
        if (ButtonOf(slot) == null || slot == 0 && isSkillAuto(0)) return;
        foreach (var button in UISkillSlots.Instance!.GetSlots())
        {
            if (button.SlotNum == slot || button.sk is not { } skill) continue;
            float left = CooldownLeft(button);
            if (skill.Action is Skill.ActionType.Regular or Skill.ActionType.Repeat && left < 0.75f) button.showCooldown(750);
            else if (skill.Action == Skill.ActionType.Auto && left < 0.1f) button.showCooldown(100);
        }
    }

    public bool TakeAutoCdPrediction()
    {
        bool was = autoCdPredicted;
        autoCdPredicted = false;
        return was;
    }

    /// <summary>The automatic attack was sent too early: it is sent again as soon as the server allows it.</summary>
    public void TakeEarlyAutoCooldown(int slot, JArray? nodes)
    {
        if (slot != 0 || !autoCdPredicted || earlyAutoRefire != null) return;
        if (nodes?.FirstOrDefault(static node => node is JObject && (string?)node["Name"] == "Cooldown") is not JObject wait) return;
        wait.Remove();
        earlyAutoRefire = Run(RefireEarlyAuto(CompensateCd(wait.Read("CD", 0f))));
    }

    IEnumerator<Wait> RefireEarlyAuto(float ms)
    {
        yield return Wait.Seconds(ms / 1000);
        earlyAutoRefire = null;
        bool isAlive = Entity.mainPlayer is { currentState: not Entity.State.Dead };
        if (isAlive && autoAttackController?.TryFire(true) == true) yield break;
        autoCdPredicted = false;
        ButtonOf(0)?.cooldown?.ClearCooldown();
        if (isAlive) TryAutoFire();
    }

    /// <summary>The target that the player wants to attack and has not reached yet.</summary>
    internal Entity? AutoAttackTarget;

    /// <summary>The target has walked on. The attack is sent by itself as soon as the two are near again; for the first hit the player
    /// follows the target.</summary>
    public void FollowTarget(Entity target)
    {
        startAutoTimer();
        if (AutoAttackTarget == target) Run(RunAfter(target));
    }

    IEnumerator<Wait> RunAfter(Entity target)
    {
        // A charge that has begun meanwhile may end with the server's answer to the first attempt.
        while (ExecutionState.HasSlotsProcessing || ExecutionState.HasSlotsAwaitingInput || Entity.mainPlayer is { isCharging: true })
            yield return Wait.NextFrame;
        if (AutoAttackTarget == target && Entity.mainPlayer?.target == target) ButtonOf(0)?.PressSkill();
    }

    public bool TryAutoFire() => autoAttackController?.TryFire(false) == true;
    public void startAutoTimer() => autoAttackController?.Start();
    public void stopAutoTimer() => autoAttackController?.Stop();

    IEnumerator<Wait> PollServerHitboxes()
    {
        while (true)
        {
            yield return Wait.Seconds(0.5f);
            if (showHitboxes && Entity.mainPlayer != null && Tellum.Instance is { HasSocket: true } line)
                line.sendRequest(new RequestHitboxes());
        }
    }
}
