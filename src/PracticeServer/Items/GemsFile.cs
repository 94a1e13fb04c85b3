namespace Everglow.PracticeServer;

/// <summary>All of "gems.json".</summary>
sealed record GemsFile(string about, GemKind[] gems) : Entry;
sealed record GemKind(int PatternID, GemPattern pattern);

/// <summary>The stats of a gem; upgrades, traits and rerolls create a changed copy.</summary>
sealed record GemPattern(string Name, int Level, int Quality, EquipSpot EquipSpot, int STR, int END, int DEX, int INT, int WIS, int LUK,
    float? Wild, int? Base, int Power, int Dust, bool IsDefault, int Upgrade, int MaxUpgrade, int UpgradeDust, int UpgradeGold,
    int RerollDust, int MaxSlots, int SlotsUsed, Trait[] Traits, GemStats? NextStats, GemStats? MaxStats)
{
    public GemStats Stats => new(STR, END, DEX, INT, WIS, LUK);

    public GemPattern With(GemStats stats) => this with
    {
        STR = stats.STR, END = stats.END, DEX = stats.DEX, INT = stats.INT, WIS = stats.WIS, LUK = stats.LUK
    };

    public JObject Record()
    {
        var record = new JObject
        {
            ["Name"] = Name, ["Level"] = Level, ["Quality"] = Quality, ["EquipSpot"] = (int)EquipSpot, ["STR"] = STR, ["END"] = END,
            ["DEX"] = DEX, ["INT"] = INT, ["WIS"] = WIS, ["LUK"] = LUK, ["Power"] = Power, ["Dust"] = Dust, ["IsDefault"] = IsDefault,
            ["Upgrade"] = Upgrade, ["MaxUpgrade"] = MaxUpgrade, ["UpgradeDust"] = UpgradeDust, ["UpgradeGold"] = UpgradeGold,
            ["RerollDust"] = RerollDust, ["MaxSlots"] = MaxSlots, ["SlotsUsed"] = SlotsUsed,
            ["Traits"] = new JArray(Traits.Select(trait => trait.Record()))
        };
        if (Wild is { } wild) record["Wild"] = wild;
        if (Base is { } strength) record["Base"] = strength;
        if (NextStats is { } next) record["NextStats"] = next.Record();
        if (MaxStats is { } most) record["MaxStats"] = most.Record();
        return record;
    }
}

sealed record Trait(int ID, string Name, int Cost, string Desc, int Lvl)
{
    public JObject Record() => new() { ["ID"] = ID, ["Name"] = Name, ["Cost"] = Cost, ["Desc"] = Desc, ["Lvl"] = Lvl };
}

enum Stat { STR, END, DEX, INT, WIS, LUK }

sealed record GemStats(int STR, int END, int DEX, int INT, int WIS, int LUK)
{
    /// <summary>The six stats, in the order of <see cref="Stat"/>.</summary>
    public int[] All() => [STR, END, DEX, INT, WIS, LUK];

    public static GemStats Of(int[] all) => new(all[0], all[1], all[2], all[3], all[4], all[5]);

    public JObject Record() => new() { ["STR"] = STR, ["END"] = END, ["DEX"] = DEX, ["INT"] = INT, ["WIS"] = WIS, ["LUK"] = LUK };
}
