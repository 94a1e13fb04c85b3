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
}
