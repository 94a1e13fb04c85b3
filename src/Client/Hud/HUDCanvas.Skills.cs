using Everglow.Fight;

namespace Everglow.Hud;

// The bar of skills.
public sealed partial class HUDCanvas
{
    /// <summary>Takes the skills of the class anew.</summary>
    /// <param name="cdClear">And lets none of them wait.</param>
    public static void SetSkillSlots(bool cdClear) => UISkillSlots.RenewSkills(cdClear);
    public static void ShowSkillSlots(bool show) => UISkillSlots.Show(show);
    /// <summary>Lifts the bar, or lets it rest lower.</summary>
    public static void SlideSkillSlots(bool open) => UISkillSlots.Slide(open);
}
