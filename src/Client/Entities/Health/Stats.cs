namespace Everglow.Entities;

/// <summary>The six primary stats.</summary>
public class Stats
{
    public int STR { get; set; }
    public int END { get; set; }
    public int DEX { get; set; }
    public int INT { get; set; }
    public int WIS { get; set; }
    public int LCK { get; set; }

    /// <summary>Each stat with the most that a level allows: strength, endurance, dexterity, intellect, wisdom and luck.</summary>
    public (int Value, int Max)[] Primary(int level) =>
    [
        (STR, PlayerStats.GetMaxStr(level)), (END, PlayerStats.GetMaxEnd(level)), (DEX, PlayerStats.GetMaxDex(level)),
        (INT, PlayerStats.GetMaxInt(level)), (WIS, PlayerStats.GetMaxWis(level)), (LCK, PlayerStats.GetMaxLck(level)),
    ];
}
