using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>What the next upgrade of a gem brings and costs.</summary>
public sealed class GemUpgradeScreen : Component
{
    [Required] public Image upIcon = null!, upRarity = null!;
    [Required] public TextLabel upName = null!, upAvailable = null!, upStep = null!, upDust = null!, upGold = null!;
    [Required] public GemStats upStats = null!;
    [Required] public SceneObject upDustChip = null!, upGoldChip = null!, upCostRow = null!;
    [Required] public Button btnUpgradeConfirm = null!;

    public void Fill(Pattern gem)
    {
        bool canUpgrade = GemUpgrade.CanUpgrade(gem);
        int dust = GemUpgrade.UpgradeDust(gem);
        (upIcon.Sprite, upRarity.Color) = (ListTab.LoadIcon(Pattern.TabOf(gem.EquipSpot)), gem.GetColorCode());
        upName.Text = $"{gem.Name} Gem, Level {gem.Level}";
        upAvailable.Text = $"Upgrades Available: {Math.Max(0, gem.MaxUpgrade - gem.Upgrade)}";
        upStep.Text = canUpgrade ? $"+{gem.Upgrade} → +{gem.Upgrade + 1}" : $"+{gem.Upgrade} (Max)";
        upStats.Show(canUpgrade && gem.NextStats is { } next ? next.Stats : gem.Stats, gem.Stats);
        (upDust.Text, upGold.Text) = (dust.ToString("N0"), gem.UpgradeGold.ToString("N0"));
        (upDustChip.IsActive, upGoldChip.IsActive) = (dust > 0, gem.UpgradeGold > 0);
        (upCostRow.IsActive, btnUpgradeConfirm.Object.IsActive) = (canUpgrade, canUpgrade);
    }
}
