using Everglow.Entities;

namespace Everglow.Fight;

/// <summary>What a blow has done to somebody, until it is seen.</summary>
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

/// <summary>How an aura arrives.</summary>
public readonly record struct AuraNotifyMeta(bool hide, byte uniquenessType, string casterTS)
{
    /// <summary>Tells that auras have arrived.</summary>
    public static void Tell(Dictionary<string, AuraNotifyMeta>? auras, string target, Entity? caster)
    {
        if (auras == null) return;
        foreach (var (name, meta) in auras)
            AuraNews.Tell(new() { auraCmd = auraAction.Add, nam = name, Target = target, uniquenessType = meta.uniquenessType, casterTS = meta.casterTS }, caster, meta.hide);
    }
}
