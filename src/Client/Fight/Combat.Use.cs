using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Skills;
using Everglow.World;
using ActionType = Everglow.Skills.Skill.ActionType;

namespace Everglow.Fight;

// From the key press to the request.
public sealed partial class Combat
{
    const float LongWait = 1;

    readonly Dictionary<int, int> chainStartFrames = [];
    readonly Dictionary<int, long> pressSendTS = [];
    /// <summary>Slots that were pressed, and whose release the server has not been told yet.</summary>
    readonly HashSet<int> pressed = [];
    /// <summary>The held skill that was pressed while another request was open.</summary>
    int? tooEarly;
    long lastCombatSendTS;

    /// <summary>When the server last sent something about the player's skills.</summary>
    [CodeOnly] public long lastTS;

    /// <summary>Milliseconds since the last request was sent; -1 when there was none.</summary>
    internal long SinceLastSend => lastCombatSendTS < 1 ? -1 : Now - lastCombatSendTS;
    public void StampCombatSend() => lastCombatSendTS = Now;
    public void StampPressSend(int slot) => pressSendTS[slot] = Now;

    void onCombatKey((InputAction Action, bool Released) press)
    {
        // The release of a held skill counts, whatever window is open.
        if (!press.Released && (Game.IsTalking || InputManager.IsTextInputFocused)) return;
        if (press.Action == InputAction.Cancel) ClearTarget();
        else if (press.Action == InputAction.TabTarget) TabFindTarget();
        else if (InputManager.SlotOf(press.Action) is >= 0 and var slot && getSlot(slot) is { } button)
        {
            if (press.Released) button.UseSkill(true);
            else button.PressSkill();
        }
    }

    /// <summary>Sends the request for a skill, or queues it.</summary>
    public void getActionResult(Skill skill)
    {
        if (Entity.mainPlayer is not { } player || !MayAct(player, skill)) return;
        var control = player.animation.OrNull();
        if (skill.Action == ActionType.Hold) control?.Cues.EndLoopLock(skill.Slot);
        if (skill.Action != ActionType.Parallel) CancelActiveHold(skill.Slot, true);
        if (!IsFreeFor(skill, control))
        {
            UseLater(skill);
            return;
        }
        if (player.isSkillBlocked && !IsExcepted(player.slotException, skill.Slot + 1)) return;
        if (skill.Action != ActionType.Auto && ExecutionState.QueuedSlot == skill.Slot) ExecutionState.ClearQueuedSkill();

        var target = player.target;
        if (target != null && (target.currentState == Entity.State.Dead || target.Frame != player.Frame)) player.targetDead();
        if (!MayAim(player, target, skill)) return;
        pressed.Add(skill.Slot);
        Ask(skill, target);
    }

    /// <summary>Whether the player could use the skill, if no other were in its way.</summary>
    bool MayAct(Player player, Skill skill)
    {
        if (player.IsDefeated || getSlot(skill.Slot) is { pendingCooldown: true } || !InputManager.InputEnabled) return false;
        if (player.isClassBundleReady) return Game.Instance is { canInteractWithMap: true } && !player.isStunned;
        DisplayCombatMessage(player.classBundleFailed
            ? "Couldn't load class bundle — try re-equipping your class."
            : "Loading class particles, hold on...");
        return false;
    }

    /// <summary>Whether no other skill is in its way.</summary>
    bool IsFreeFor(Skill skill, EntityAnimationControl? control) =>
        ExecutionState.CanExecuteSkill(skill.Action, skill.Slot)
        && (Skill.IsAboveFlex(skill.Action) || control?.CanInterruptForSkill(skill.Action) != false);

    /// <summary>A skill came too early.</summary>
    void UseLater(Skill skill)
    {
        if (IsQueueable(skill)) QueueSkill(skill.Slot);
        else if (skill.Action == ActionType.Auto) startAutoTimer();
        else if (skill.Action != ActionType.Parallel) tooEarly = skill.Slot;
    }

    /// <summary>Whether a skill that comes too early is queued.</summary>
    internal static bool IsQueueable(Skill skill) => skill.Action is ActionType.Regular or ActionType.Flex or ActionType.Repeat;

    internal const string OutOfRange = "Target out of range! Move closer to your target.";

    /// <summary>Whether the player's target suits the skill. Tells what else is wrong.</summary>
    bool MayAim(Player player, Entity? target, Skill skill)
    {
        if (skill.Action == ActionType.Repeat && player.target == null)
        {
            DisplayCombatMessage("Select a target first.");
            return false;
        }
        if (target == null) return true;
        if (!Skill.IsFlexOrAbove(skill.Action) && target is Monster { isHostile: false }) return false;
        bool isLimited = skill.Action == ActionType.Auto && autoHRange > 0 && autoVRange > 0;
        if (!isLimited || isTargetInRange(player, target, autoHRange, autoVRange)) return true;
        DisplayCombatMessage(OutOfRange);
        return false;
    }

    /// <summary>Whether a skill that the server has just begun may be held: each press is released once, whatever the server answers to
    /// that.</summary>
    internal bool MayHold(int slot) => pressed.Contains(slot) || InputManager.GetKeyDownMap(slot);

    /// <summary>Tells the server that the key of a held skill was released.</summary>
    internal void Release(Skill skill)
    {
        pressed.Remove(skill.Slot);
        if (Entity.mainPlayer is not { currentState: not Entity.State.Dead } player) return;
        player.animation.OrNull()?.Cues.EndLoopLock(skill.Slot);
        Ask(skill, player.target);
    }

    void Ask(Skill skill, Entity? target)
    {
        int slot = skill.Slot;
        if (skill.Action is ActionType.Hold or ActionType.Channel) MaximumSkillHoldBar.End(MaximumSkillHoldBar.Modes.Hold);
        if (ExecutionState.IsSlotProcessing(slot)) return;
        if (getSlot(slot)?.resetRing is { IsShowing: true, stay: false }) AddIndexResetRingClear(slot);
        StampCombatSend();
        StampPressSend(slot);
        Tellum.Instance?.sendRequest(new RequestGar(slot, target));
        ExecutionState.BeginRequest(slot);
        chainStartFrames[slot] = Clock.Frame;
    }

    /// <summary>Held skills are never queued, but a key that is still down counts as soon as the player is free; or one press in ten
    /// would be lost to the automatic attack.</summary>
    void UseLate()
    {
        if (tooEarly is not { } slot) return;
        bool isHeld = InputManager.GetKeyDownMap(slot);
        if (isHeld && !ExecutionState.CanExecuteSkill()) return;
        tooEarly = null;
        if (isHeld) getSlot(slot)?.UseSkill(false);
    }

    static bool IsExcepted(string? exceptions, int number)
    {
        foreach (var word in exceptions.AsSpan().Split(','))
        {
            var digits = exceptions.AsSpan(word).Trim();
            if (int.TryParse(digits, NumberStyles.AllowLeadingSign, null, out int excepted) && excepted == number) return true;
        }
        return false;
    }

    /// <summary>Queues a skill until the player is free, unless its cooldown is still long.</summary>
    public void QueueSkill(int slot)
    {
        if (getSlot(slot) is { } button)
            ExecutionState.TryQueueSkill(slot, Entity.mainPlayer?.target?.TargetString, _ => CooldownLeft(button) >= LongWait);
    }

    /// <summary>Uses the queued skill, if it still makes sense.</summary>
    public void TryExecuteQueuedSkill()
    {
        if (ExecutionState.IsProcessingQueue) return;
        ExecutionState.IsProcessingQueue = true;
        try { UseQueuedSkill(); }
        finally { ExecutionState.IsProcessingQueue = false; }
    }

    void UseQueuedSkill()
    {
        ExecutionState.ClearExpiredQueue();
        if (ExecutionState.QueuedSlot is not { } slot || getSlot(slot) is not { sk: { } skill } button) return;
        var player = Entity.mainPlayer;
        if (player?.animation.OrNull()?.CanInterruptForSkill(skill.Action) == false || !IsQueueable(skill)) return;
        string? meant = ExecutionState.QueuedTargetString;
        ExecutionState.ClearQueuedSkill();
        if (meant == null || player?.target is { currentState: not Entity.State.Dead } target && target.TargetString == meant)
            button.UseSkill(false);
    }

    /// <summary>The player's animation may be interrupted from now on.</summary>
    public void OnAnimationInterruptible()
    {
        TryExecuteQueuedSkill();
        TryAutoFire();
    }
}
