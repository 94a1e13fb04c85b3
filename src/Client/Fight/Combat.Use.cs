using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Skills;
using Everglow.World;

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
        else if (InputManager.SlotOf(press.Action) is >= 0 and var slot && ButtonOf(slot) is { } button)
        {
            if (press.Released) button.UseSkill(true);
            else button.PressSkill();
        }
    }

    /// <summary>Sends the request for a skill, or queues it.</summary>
    public void getActionResult(Skill skill)
    {
        var (slot, action, player) = (skill.Slot, skill.Action, Entity.mainPlayer);
        if (player == null || ButtonOf(slot) is { pendingCooldown: true } || !InputManager.InputEnabled) return;
        if (!player.isClassBundleReady)
        {
            DisplayCombatMessage(player.classBundleFailed ? "Couldn't load class bundle — try re-equipping your class." : "Loading class particles, hold on...");
            return;
        }
        if (Game.Instance is not { canInteractWithMap: true } || player.isStunned) return;
        var control = player.animation.OrNull();
        if (action == Skill.ActionType.Hold) control?.Cues.EndLoopLock(slot);
        if (action != Skill.ActionType.Parallel) CancelActiveHold(slot, true);

        bool waits = action is Skill.ActionType.Regular or Skill.ActionType.Flex or Skill.ActionType.Repeat;
        bool isFree = (ExecutionState.ChargingSlot == null || action == Skill.ActionType.Parallel) && ExecutionState.CanExecuteSkill(action, slot)
            && (action is Skill.ActionType.Hold or Skill.ActionType.Channel or Skill.ActionType.Parallel || control?.CanInterruptForSkill(action) != false);
        if (!isFree)
        {
            if (waits) QueueSkill(slot);
            else if (action == Skill.ActionType.Auto) startAutoTimer();
            else if (action != Skill.ActionType.Parallel) tooEarly = slot;
            return;
        }
        if (player.isSkillBlocked && !IsExcepted(player.slotException, slot + 1)) return;
        if (action != Skill.ActionType.Auto && ExecutionState.QueuedSlot == slot) ExecutionState.ClearQueuedSkill();

        var target = player.target;
        if (target != null && (target.currentState == Entity.State.Dead || target.Frame != player.Frame)) player.targetDead();
        if (action == Skill.ActionType.Repeat && player.target == null)
        {
            DisplayCombatMessage("Select a target first.");
            return;
        }
        if (target != null)
        {
            if (!Skill.IsFlexOrAbove(action) && target is Monster { isHostile: false }) return;
            if (action == Skill.ActionType.Auto && autoHRange > 0 && autoVRange > 0 && !isTargetInRange(player, target, autoHRange, autoVRange))
            {
                DisplayCombatMessage("Target out of range! Move closer to your target.");
                return;
            }
        }
        pressed.Add(slot);
        Ask(skill, target);
    }

    /// <summary>Whether a skill that the server has just begun may be held: each press is released once, whatever the server answers to that.</summary>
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
        var (slot, action) = (skill.Slot, skill.Action);
        if (action is Skill.ActionType.Hold or Skill.ActionType.Channel && MaximumSkillHoldBar.Get() is { } bar && bar.IsShowingMode(MaximumSkillHoldBar.Modes.Hold)) bar.Disable();
        if (ExecutionState.IsSlotProcessing(slot)) return;
        if (ButtonOf(slot)?.resetRing is { IsShowing: true, stay: false }) AddIndexResetRingClear(slot);
        StampCombatSend();
        StampPressSend(slot);
        Tellum.Instance?.sendRequest(new RequestGar(slot, target));
        ExecutionState.BeginRequest(slot);
        chainStartFrames[slot] = Clock.Frame;
    }

    /// <summary>Held skills are never queued, but a key that is still down counts as soon as the player is free; or one press in ten would be lost to the automatic attack.</summary>
    void UseLate()
    {
        if (tooEarly is not { } slot || InputManager.GetKeyDownMap(slot) && !ExecutionState.CanExecuteSkill()) return;
        tooEarly = null;
        if (InputManager.GetKeyDownMap(slot)) ButtonOf(slot)?.UseSkill(false);
    }

    static bool IsExcepted(string? exceptions, int number)
    {
        foreach (var word in (exceptions ?? "").AsSpan().Split(','))
            if (int.TryParse(exceptions.AsSpan(word).Trim(), NumberStyles.AllowLeadingSign, null, out int slot) && slot == number) return true;
        return false;
    }

    /// <summary>Queues a skill until the player is free, unless its cooldown is still long.</summary>
    public void QueueSkill(int slot)
    {
        if (ButtonOf(slot) is not { } button) return;
        ExecutionState.TryQueueSkill(slot, Entity.mainPlayer?.target?.TargetString, _ => button.cooldown is { } wait && wait.cooldownActive() && wait.cdRemain >= LongWait);
    }

    /// <summary>Uses the queued skill, if it still makes sense.</summary>
    public void TryExecuteQueuedSkill()
    {
        var skills = ExecutionState;
        if (skills.IsProcessingQueue) return;
        skills.IsProcessingQueue = true;
        try
        {
            skills.ClearExpiredQueue();
            if (skills.QueuedSlot is not { } slot || ButtonOf(slot) is not { sk: { } skill } button) return;
            if (Entity.mainPlayer?.animation.OrNull()?.CanInterruptForSkill(skill.Action) == false || skill.Action is not (Skill.ActionType.Regular or Skill.ActionType.Flex or Skill.ActionType.Repeat)) return;
            string? meant = skills.QueuedTargetString;
            skills.ClearQueuedSkill();
            if (meant == null || Entity.mainPlayer?.target is { currentState: not Entity.State.Dead } target && target.TargetString == meant) button.UseSkill(false);
        }
        finally
        {
            skills.IsProcessingQueue = false;
        }
    }

    /// <summary>The player's animation may be interrupted from now on.</summary>
    public void OnAnimationInterruptible()
    {
        TryExecuteQueuedSkill();
        TryAutoFire();
    }
}
