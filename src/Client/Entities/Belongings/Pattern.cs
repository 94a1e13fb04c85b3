/*
 * Holds a gem's numbers and traits as plain public fields and derives from them what a list or
 * tooltip shows: name, quality, trait line and weapon damage range. The derived members compute
 * afresh on each call, so a changed field shows at once. Pattern and PatternMaxStats return their
 * six stats in the same order, so an index means the same stat in both arrays.
 */
using System.ComponentModel;
using Newtonsoft.Json;

namespace Everglow.Entities;

/// <summary>The stats of a gem.</summary>
public sealed class Pattern
{
    public int Level;
    public byte Quality;
    public EquipSpots EquipSpot;
    public int STR;
    public int END;
    public int DEX;
    public int INT;
    public int WIS;
    public int LUK;
    public float Wild;
    public int Base;
    public int Power;
    public int Dust;
    public bool IsDefault;
    public int Upgrade;
    public int MaxUpgrade;
    public int UpgradeDust;
    public int UpgradeGold;
    public int RerollDust;
    public PatternMaxStats? MaxStats;
    public PatternMaxStats? NextStats;
    public string? Name;
    public List<TraitData>? Traits;
    /// <summary>
    /// The attribute only tells a serializer which value counts as the default; the initializer
    /// sets it. Change both together, or a 3 left out on writing would come back as another number.
    /// </summary>
    [DefaultValue(3)] public int MaxSlots = 3;
    public int SlotsUsed;

    /// <summary>Strength, endurance, dexterity, intelligence, wisdom and luck.</summary>
    [JsonIgnore] public int[] Stats => [STR, END, DEX, INT, WIS, LUK];

    static readonly (string Name, Color Color)[] qualities =
    [
        ("Common", Color.White), ("Uncommon", new(0, 1, 0)), ("Rare", new(0, 0, 1)), ("Epic", new(0.5f, 0, 0.5f)),
        ("Legendary", new(1, 0.65f, 0)), ("Mythic", new(1, 0, 0)),
    ];

    /// <summary>
    /// Qualities start at 5, so 7 reads index 2, "Rare". The bounds 5 and 10 match the six entries
    /// of the table and must move with it; 4 or 11 gives "No" in white.
    /// </summary>
    static (string Name, Color Color) Of(int quality) => quality is >= 5 and <= 10 ? qualities[quality - 5] : ("No", Color.White);

    /// <summary>Whether it goes into the gem bag when another one takes its place.</summary>
    [JsonIgnore] public bool IsKept => !IsDefault || Traits is { Count: > 0 };

    /// <summary>
    /// The plus sign appears only above 0: a gem named "Ruby" with Upgrade 2 reads "Ruby +2".
    /// </summary>
    public string DisplayName => Upgrade > 0 ? $"{Name} +{Upgrade}" : Name ?? "";
    /// <summary>
    /// Reading this replaces a null Traits with an empty list that stays in the field, so callers
    /// need no null check.
    /// </summary>
    public List<TraitData> TraitList => Traits ??= [];
    public bool HasTrait(int traitItemID) => TraitList.Exists(trait => trait.ID == traitItemID);
    public string? GetTraitsLine() =>
        TraitList.Count == 0 ? null : $"Traits ({SlotsUsed}/{MaxSlots}): {string.Join(", ", TraitList.Select(static trait => trait.Name))}";

    public static Color QualityColor(int quality) => Of(quality).Color;
    public Color GetColorCode() => QualityColor(Quality);
    public string GetQualityName() => Of(Quality).Name;

    /// <summary>
    /// The cast cuts off the fraction: Base 50 and Wild 0.25 give 37.5 and 62.5, hence a range of
    /// 37 to 62.
    /// </summary>
    public int GetMinWeaponRange() => (int)((1 - Wild) * Base);
    public int GetMaxWeaponRange() => (int)((1 + Wild) * Base);

    /// <summary>The tab of the equipment that a gem fits.</summary>
    public static TabType TabOf(EquipSpots? spot) => spot switch
    {
        EquipSpots.Weapon => TabType.Weapon, EquipSpots.Head => TabType.Helm, EquipSpots.Back => TabType.Cape,
        EquipSpots.Armor => TabType.Armor, _ => TabType.Misc,
    };
}

/// <summary>Stats that a gem can reach.</summary>
public sealed class PatternMaxStats
{
    public int STR;
    public int END;
    public int DEX;
    public int INT;
    public int WIS;
    public int LUK;

    /// <inheritdoc cref="Pattern.Stats"/>
    [JsonIgnore] public int[] Stats => [STR, END, DEX, INT, WIS, LUK];
}

/// <summary>A trait on a gem.</summary>
public sealed class TraitData
{
    public int ID;
    public string? Name;
    public int Cost;
    public string? Desc;
    public int Lvl;
}
