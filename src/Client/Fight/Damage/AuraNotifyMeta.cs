/*
 * Turns the auras kept with a hit into Add changes for AuraNews: the static Tell goes through the
 * dictionary, and the instance Tell builds each change and passes on the stored time of the
 * server's news, not the time of showing.
 */
using Everglow.Entities;

namespace Everglow.Fight;

/// <summary>How an aura is announced.</summary>
/// <param name="told">When the server told it.</param>
public readonly record struct AuraNotifyMeta(bool hide, byte uniquenessType, string casterTS, long told)
{
    /// <summary>Announces new auras.</summary>
    public static void Tell(Dictionary<string, AuraNotifyMeta>? auras, string target, Entity? caster)
    {
        if (auras == null) return;
        foreach (var (aura, meta) in auras) meta.Tell(aura, target, caster);
    }

    public void Tell(string aura, string target, Entity? caster)
    {
        var news = new ResponseAuraChange
        {
            auraCmd = auraAction.Add, nam = aura, Target = target, uniquenessType = uniquenessType, casterTS = casterTS,
        };
        AuraNews.Tell(news, caster, hide, told);
    }
}
