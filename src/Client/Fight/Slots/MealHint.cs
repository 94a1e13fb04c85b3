using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Fight;

/// <summary>Tells a player who is badly hurt for the first time how to eat what lies in the skill bar.</summary>
static class MealHint
{
    const int Share = 3, Time = 4;
    static readonly string binding = $"skill{SkillSlotButton.ItemSlotNum + 1}";

    [PerVisit] static bool isTold;

    /// <summary>Under this name it is kept that this hero has been told.</summary>
    static string ToldKey => $"MealHint_{Entity.myPlayerData.Info?.CharID}";

    public static void Watch(InventoryItem meal)
    {
        if (isTold || Entity.mainPlayer is not { IsDefeated: false, HP: > 0 } player || player.HP * Share >= player.MaxHP) return;
        isTold = ServerStore.GetText(ToldKey) != "" || Tell($"{meal.Name} helps: {How()}.");
    }

    static bool Tell(string hint)
    {
        if (!UINotify.Show(hint, Time)) return false;
        ChatLines.Add(hint);
        ServerStore.SetText(ToldKey, "1");
        return true;
    }

    static string How()
    {
        if (LastUsedInputDevice.IsTouch) return "tap it beside your skills";
        var entry = KeyBindings.FindById(binding);
        if (!LastUsedInputDevice.IsGamepad) return $"press {KeyBindings.DisplayName(entry!.CurrentKey)}";
        string button = KeyBindings.GamepadDisplayName(KeyBindings.GamepadControlOf(entry));
        return UISkillSlots.SelectionModeActive ? $"press {button}"
            : $"press {KeyBindings.GamepadDisplayName(KeyBindings.SkillBarButton)}, then {button}";
    }
}
