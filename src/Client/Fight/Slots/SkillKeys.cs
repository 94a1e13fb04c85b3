using Everglow.Entities;
using Everglow.Input;
using Everglow.Skills;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>Skills for controllers: opens the bar before a skill is chosen, and targets the nearest enemy.</summary>
static class SkillKeys
{
    const float IdleMenu = 5, TargetStep = 0.1f;

    static float combatMenuCloseTimerStart, nextGamepadTargetScan;

    /// <summary>Runs before the listeners of actions are called.</summary>
    public static void Update()
    {
        HandleGamepadSkills();
        HandleGamepadEnemyTarget();
        if (InputManager.LetsGoThisFrame) ReleaseWorld();
    }

    static void HandleGamepadSkills()
    {
        if (UISkillSlots.Instance is not { } bar || GameInput.Instance is not { } input) return;
        if (InputManager.InputEnabled)
        {
            if (input.SkillSelectPrevPressedThisFrame())
            {
                combatMenuCloseTimerStart = Host.Current.Clock.Unscaled;
                if (UISkillSlots.SelectionModeActive) bar.CloseSelectionMode();
                else bar.OpenSelectionMode();
            }
            if (!UISkillSlots.SelectionModeActive && input.ActivateSkillPressedThisFrame()) bar.OpenAndCastFirstSkill();
        }
        float now = Host.Current.Clock.Unscaled;
        bool isFighting = Entity.mainPlayer is { currentState: Entity.State.Combat } || Combat.Instance?.inCombatProcess() == true;
        if (!UISkillSlots.SelectionModeActive || isFighting) combatMenuCloseTimerStart = now;
        else if (now - combatMenuCloseTimerStart >= IdleMenu) bar.CloseSelectionMode();
    }

    static void HandleGamepadEnemyTarget()
    {
        float now = Host.Current.Clock.Unscaled;
        bool isTooEarly = now < nextGamepadTargetScan && now > nextGamepadTargetScan - 1;
        if (!LastUsedInputDevice.IsGamepad || !InputManager.InputEnabled || isTooEarly) return;
        nextGamepadTargetScan = now + TargetStep;
        var enemy = GamepadVirtualMouse.Instance?.GetHostileEnemyUnderCursor();
        if (enemy == null && !HasChosenFriend()) enemy = Combat.Instance?.GetNearestTargetableMonster();
        if (enemy != null) Entity.mainPlayer!.setTarget(enemy);
    }

    /// <summary>Whoever was pressed and is no enemy stays the target until a skill finds one.</summary>
    static bool HasChosenFriend() => GamepadVirtualMouse.Chosen is { isHostile: false, currentState: not Entity.State.Dead } friend
        && friend == Entity.mainPlayer?.target && Combat.Instance?.isTargetInCamera(friend) == true;

    /// <summary>The target was pressed and is released now: also releases the skill that this held.</summary>
    static void ReleaseWorld()
    {
        if (Entity.myPlayerData.ClassData.getSkill(0) is { Action: Skill.ActionType.Flex } skill)
            InputManager.SetKeyDownMap(skill.Slot, false);
    }
}
