namespace Everglow.Entities;

/// <summary>A player's hit points and stats.</summary>
public sealed class PlayerStats
{
    public int HP;
    public int MaxHP;
    public TotalStats? sta;
}
