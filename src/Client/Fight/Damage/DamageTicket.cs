using Everglow.Entities;

namespace Everglow.Fight;

/// <summary>The damage of a hit on one target, until it is shown.</summary>
public sealed class DamageTicket
{
    public string targetString = "";
    /// <summary>The health that the target has left.</summary>
    public int targetHP;
    /// <summary>Below zero it heals.</summary>
    public int damage;
    public BattleTextBouncer.DamageType dType;
    /// <summary>When the server told it.</summary>
    public long told = News.Next();
    /// <summary>The auras that come with the hit.</summary>
    public Dictionary<string, AuraNotifyMeta>? auraName;
    /// <summary>The energy that the caster has left; -1 for no change.</summary>
    public int casterRP = -1;
}
