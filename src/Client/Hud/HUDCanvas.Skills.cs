using Everglow.Engine.Ui;
using Everglow.Fight;
using Everglow.Ui;

namespace Everglow.Hud;

// The bar of skills.
public sealed partial class HUDCanvas
{
    public static void SetSkillSlotsVisible(bool show)
    {
        if (UISkillSlots.Instance?.Object.Get<CanvasGroup>() is { } group) (group.Alpha, group.Interactable, group.BlocksPointer) = (show ? 1 : 0, show, show);
    }

    /// <summary>Takes the skills of the class anew.</summary>
    /// <param name="cdClear">And lets none of them wait.</param>
    public static void SetSkillSlots(bool cdClear)
    {
        foreach (var button in UISkillSlots.Instance?.GetSlots() ?? [])
        {
            button.SpawnIcons();
            if (cdClear) button.Reset();
        }
    }

    public static void ShowSkillSlots(bool show)
    {
        SetSkillSlotsVisible(show);
        LiftSkillSlots(true);
    }

    /// <summary>Lifts the bar, or lets it rest lower.</summary>
    public static void SlideSkillSlots(bool open)
    {
        if (open) SetSkillSlotsVisible(true);
        LiftSkillSlots(open);
    }

    internal static void LiftSkillSlots(bool up)
    {
        if (UISkillSlots.Instance?.Object.Get<UIMovementTransform>() is { } slide) slide.MakeMoveIndex(up ? 1 : 0);
    }
}
