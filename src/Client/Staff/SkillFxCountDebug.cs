using Everglow.Engine.Text;
using Everglow.Fight;

namespace Everglow.Staff;

/// <summary>Shows how many effects of skills are drawn, and how many are not.</summary>
public sealed class SkillFxCountDebug : Component
{
    [Required] public TextLabel? label;

    protected override void OnUpdate()
    {
        bool isOn = Main.Instance is { DebugSkillCount: true };
        label!.Object.IsActive = isOn;
        if (!isOn) return;
        int live = PlayerSkillFX.OtherPlayersLiveCount, all = PlayerSkillFX.OtherPlayersAllCount, own = PlayerSkillFX.LocalLiveCount,
            ownAll = PlayerSkillFX.LocalAllCount;
        label.Text = $"Skill count: {live}\n"
            + $"All: {all}  Hidden: {Math.Max(all - live, 0)}\n"
            + $"Player+NPC: {own}/{PlayerSkillFX.LocalBudgetCap}  (all {ownAll}, hidden {Math.Max(ownAll - own, 0)})";
    }
}
