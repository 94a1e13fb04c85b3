/*
 * Fills one row with a mission's icon, text, count and bar.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>A task of the season, and how far the player has come.</summary>
public sealed class IAPMissionRow : Component
{
    public Image? icon;
    public TextLabel? label, progressLabel;
    public string progressFormat = "{0} / {1}";
    public UiRect? fill;

    public void Bind(IAPPassMission mission)
    {
        // A goal below 1 counts as 1, which keeps the division for the bar valid, and progress
        // stays within the goal: 12 of 10 shows as 10 / 10.
        int goal = Math.Max(mission.goal, 1), progress = Math.Clamp(mission.progress, 0, goal);
        IAPShopUI.SetIcon(icon, mission.icon);
        IAPShopUI.SetText(label, mission.label);
        IAPShopUI.SetText(progressLabel, string.Format(progressFormat, progress, goal), false);
        if (fill != null) fill.AnchorMax = fill.AnchorMax with { X = (float)progress / goal };
    }
}
