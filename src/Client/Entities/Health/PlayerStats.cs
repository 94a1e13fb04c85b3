/*
 * Holds health within its maximum and derives the ceiling of each primary stat from the level
 * alone; Stats.Primary pairs those ceilings with the actual values.
 */
namespace Everglow.Entities;

/// <summary>A player's health and stats, and the highest stats of a level.</summary>
public sealed class PlayerStats
{
    const int PointsPerLevel = 6;
    int hp;

    public TotalStats? sta;
    public int MaxHP;
    public int HP
    {
        get => hp;
        // Clamps to MaxHP as it stands at this moment, so a new maximum must be set first.
        set => hp = Math.Max(0, Math.Min(value, MaxHP));
    }

    public static int GetMaxStr(int level) => Cap(level, 0.5, 0.2, 0.2, 0.3);
    public static int GetMaxInt(int level) => GetMaxStr(level);
    public static int GetMaxWis(int level) => Cap(level, 0.3, 0.5, 0.3, 0.2);
    public static int GetMaxDex(int level) => GetMaxWis(level);
    public static int GetMaxLck(int level) => Cap(level, 0.2, 0.3, 0.5, 0.5);
    public static int GetMaxEnd(int level) => GetMaxLck(level);

    static int Cap(int level, double armour, double weapon, double helm, double cape)
    {
        // At level 10 there are 60 points; strength then gets 30 + 12 + 12 + 18 = 72.
        double points = level * PointsPerLevel;
        return (int)Math.Round(points * armour + points * weapon + points * helm + points * cape);
    }
}
