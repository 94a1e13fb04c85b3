using Everglow.Fight;

namespace Everglow.Hud;

// The skill bar.
public sealed partial class HUDCanvas
{
    /// <summary>Reloads the skills of the class.</summary>
    /// <param name="cdClear">Whether all cooldowns are reset.</param>
    public static void SetSkillSlots(bool cdClear) => UISkillSlots.RenewSkills(cdClear);
    public static void ShowSkillSlots(bool show) => UISkillSlots.Show(show);
    /// <summary>Moves the bar up, or back down.</summary>
    public static void SlideSkillSlots(bool open) => UISkillSlots.Slide(open);
}
