using Everglow.Entities;

namespace Everglow.Fight;

/// <summary>How an aura is announced.</summary>
public readonly record struct AuraNotifyMeta(bool hide, byte uniquenessType, string casterTS)
{
    /// <summary>Announces new auras.</summary>
    public static void Tell(Dictionary<string, AuraNotifyMeta>? auras, string target, Entity? caster)
    {
        if (auras == null) return;
        foreach (var (name, meta) in auras)
            AuraNews.Tell(new() { auraCmd = auraAction.Add, nam = name, Target = target, uniquenessType = meta.uniquenessType, casterTS = meta.casterTS }, caster, meta.hide);
    }
}
