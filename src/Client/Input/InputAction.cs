/*
 * Identifies actions for InputManager, which looks up their keys and raises their events.
 */
namespace Everglow.Input;

/// <summary>The game's actions, by the numbers that the key bindings use.</summary>
public enum InputAction
{
    Up, Down, Left, Right, Jump,
    /// <summary>
    /// Jump is 4, so 5 and 6 name no action.
    /// </summary>
    Spell_1 = 7, Spell_2, Spell_3, Spell_4, Spell_5, Cross_Skill, CustomAction_1, CustomAction_2, CustomAction_3, CustomAction_4,
    Target_Next, ZoomIn, ZoomOut, Cancel, UI_Toggle_Inventory, UI_Toggle_UseInventory, UI_Toggle_Character, UI_Toggle_Quests,
    UI_Toggle_Travel, UI_Toggle_Pick_Up, UI_Toggle_Crafting, UI_Toggle_Social, UI_Toggle_Guild, UI_Toggle_Potions, UI_Toggle_Classes,
    UI_Toggle_DailyTasks, UI_Toggle, OpenLoot, MouseLeft, MouseRight, MouseMiddle, Autorun, LootAll, TargetParty_1, TargetParty_2,
    /// <summary>
    /// Spell_6 is 46 while Spell_5 is 11, so slots come from a search in InputManager's spells, not
    /// from subtraction.
    /// </summary>
    TargetParty_3, TargetParty_4, TargetClosest, UI_Toggle_Pvp, Spell_6, TabTarget, UI_Toggle_HideAll, Rest, UI_Toggle_Map,
}
