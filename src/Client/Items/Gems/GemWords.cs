using Everglow.Entities;

namespace Everglow.Items;

/// <summary>What the window of a gem says about it, and asks.</summary>
public static class GemWords
{
    static string Of(FormattableString text) => text.ToString();

    public static string Details(Pattern gem)
    {
        string line = Of($"LVL {gem.Level}, POWER {gem.Power}, {gem.GetQualityName()}");
        return gem.GetTraitsLine() is { } traits ? $"{line}\n{traits}" : line;
    }

    public static string Details(ShopItem trait) =>
        Of($"Slot Cost {trait.Cost}") + (trait.TokQty < 1 ? "" : Of($", {trait.TokQty}x {trait.TokName} per apply"));

    /// <summary>A stat with its difference to an older one.</summary>
    public static string FormatStatWithDiff(int newValue, int oldValue)
    {
        int by = newValue - oldValue;
        return by == 0 ? Of($"{newValue}") : Of($"{oldValue} → {newValue} (<color={(by > 0 ? "#00FF00" : "#FF0000")}>{by:+0;-0}</color>)");
    }

    public static string Buy(ShopItem offer, Item target)
    {
        string price = offer.Cost < 1 ? "" : Of($" for {offer.Cost:N0} Gold");
        string replaced = target.ItemPattern is { IsKept: true } ? " Its current gem goes to your gem bag." : "";
        return $"Buy {offer.ItemPattern?.DisplayName}{price} and apply it to {target.Name}? Its stats are rolled when you buy.{replaced}";
    }

    public static string ApplyTrait(ShopItem trait, Item target)
    {
        string token = trait.TokQty < 1 ? "" : Of($" for {trait.TokQty}x {trait.TokName}");
        return Of($"Apply {trait.Name} to {target.Name}{token}? It will use {trait.Cost} of the gem's slots.");
    }

    public static string RemoveTrait(TraitData trait) =>
        Of($"Remove {trait.Name} from this gem? It frees {trait.Cost} slot{(trait.Cost == 1 ? "" : "s")}.");

    /// <summary>Why a gem cannot take a trait; null if it can.</summary>
    public static string? TraitRefusal(ShopItem trait, Pattern gem) =>
        gem.HasTrait(trait.ID) ? "This gem already has this trait."
        : gem.MaxSlots - gem.SlotsUsed < trait.Cost ? Of($"This gem needs {trait.Cost} open slots ({gem.SlotsUsed}/{gem.MaxSlots} used).")
        : null;
}
