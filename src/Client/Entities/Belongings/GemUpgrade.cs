/*
 * Decides what may be done with a gem and words its price. The Can methods and DetailLine depend
 * on Unlocked, while the transfer rules and the prices do not check it, so callers have to. Dust
 * prices pass through DiscountedDust; gold is never discounted.
 */
namespace Everglow.Entities;

/// <summary>When a gem can be upgraded, moved or rolled again, and what it costs.</summary>
public static class GemUpgrade
{
    /// <summary>The access level from which this is offered.</summary>
    public const int DevLevel = Access.Developer;
    public const string RerollLine = "Reroll result: current → new";

    [field: PerVisit] public static int DustDiscountPercent { get; set; }

    public static bool Unlocked => Entity.mainPlayer is { } player && player.hasAccess(DevLevel);

    /// <summary>
    /// Rounds down but never makes a priced gem free: 250 dust at 15 percent is 85 * 250 / 100 =
    /// 212, and 1 dust at 50 percent stays 1. The long factor keeps the product from overflowing an
    /// int.
    /// </summary>
    public static int DiscountedDust(int dust, int percent) =>
        dust < 1 || percent < 1 ? dust : Math.Max(1, (int)((100L - percent) * dust / 100));
    public static int UpgradeDust(Pattern gem) => DiscountedDust(gem.UpgradeDust, DustDiscountPercent);
    public static int RerollDust(Pattern gem) => DiscountedDust(gem.RerollDust, DustDiscountPercent);

    public static bool CanUpgrade(Pattern? gem) => Unlocked && gem is { IsDefault: false, MaxUpgrade: > 0 } && gem.Upgrade < gem.MaxUpgrade;
    /// <summary>
    /// Checks the source only. IsTransferTarget then wants a target level from the source's level
    /// up to, but not including, level plus upgrade, so TransferResult is at least 1: a level 20
    /// gem at +5 gives a level 22 target +3, if its MaxUpgrade allows.
    /// </summary>
    public static bool CanTransfer(Pattern? gem) => Unlocked && gem is { IsDefault: false, Upgrade: > 0 };
    public static bool CanReroll(Pattern? gem) => Unlocked && gem is { IsDefault: false, RerollDust: > 0 };

    /// <summary>Whether the upgrade of one gem can move to another.</summary>
    public static bool IsTransferTarget(Pattern? source, Pattern? target) =>
        source != null && target is { IsDefault: false, Upgrade: 0, MaxUpgrade: > 0 } && source != target
        && (source.Quality, source.EquipSpot) == (target.Quality, target.EquipSpot)
        && target.Level >= source.Level && target.Level < source.Level + source.Upgrade;

    /// <summary>The upgrade level that the target gets.</summary>
    public static int TransferResult(Pattern source, Pattern target) =>
        Math.Min(source.Upgrade + source.Level - target.Level, target.MaxUpgrade);

    public static string CostText(Pattern? gem)
    {
        if (gem == null) return "";
        var (dust, gold) = (UpgradeDust(gem), gem.UpgradeGold);
        // A gem that costs neither reads "0 Dust"; DetailLine avoids this by asking for a price
        // above zero first.
        return gold < 1 ? $"{dust:N0} Dust" : dust < 1 ? $"{gold:N0} Gold" : $"{dust:N0} Dust and {gold:N0} Gold";
    }

    public static string? DetailLine(Pattern? gem)
    {
        if (!Unlocked || gem is not { IsDefault: false, MaxUpgrade: > 0 }) return null;
        string line = $"Upgrade +{gem.Upgrade} / {gem.MaxUpgrade}";
        return gem.Upgrade < gem.MaxUpgrade && (gem.UpgradeDust > 0 || gem.UpgradeGold > 0) ? $"{line}, next: {CostText(gem)}" : line;
    }
}
