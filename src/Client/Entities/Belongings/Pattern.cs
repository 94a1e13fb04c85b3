using System.ComponentModel;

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
    [DefaultValue(3)] public int MaxSlots = 3;
    public int SlotsUsed;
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
