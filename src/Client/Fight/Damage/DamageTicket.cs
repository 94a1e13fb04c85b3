namespace Everglow.Fight;

/// <summary>What a hit has done to somebody, until it is seen.</summary>
public sealed class DamageTicket
{
    public string targetString = "";
    /// <summary>The health that it leaves.</summary>
    public int targetHP;
    /// <summary>Below zero it heals.</summary>
    public int damage;
    public BattleTextBouncer.DamageType dType;
    /// <summary>The life of the target that it belongs to; in the next one it no longer hurts.</summary>
    public int life;
    /// <summary>The auras that it brings.</summary>
    public Dictionary<string, AuraNotifyMeta>? auraName;
    /// <summary>The energy that it leaves to the caster; -1 for no change.</summary>
    public int casterRP = -1;
}
