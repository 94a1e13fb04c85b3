using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>What lasts on players for a while.</summary>
static class Auras
{
    public static JObject Icon(Aura aura) => new()
    {
        ["nam"] = aura.Name, ["casterTS"] = aura.Caster, ["by"] = aura.Caster, ["icon"] = aura.Icon, ["stacks"] = 1, ["totalMs"] = aura.TotalMs,
        ["remMs"] = (int)Math.Max(0, aura.Ends - WorldClock.Now)
    };

    public static void Put(Hero hero, JObject rules, string caster)
    {
        var name = (string)rules["nam"]!;
        var length = (int)rules["totalMs"]!;
        hero.Auras.RemoveAll(a => a.Name == name);
        var aura = new Aura(name, (string)rules["icon"]!, caster, length, WorldClock.Now + length, rules);
        hero.Auras.Add(aura);
        Show(hero, aura);
        if (rules["speed"] is not null) hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
    }

    public static void Take(Hero hero, string name)
    {
        if (hero.Auras.RemoveAll(a => a.Name == name) == 0) return;
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "AuraChange", ["auraCmd"] = 1, ["nam"] = name, ["Target"] = hero.Target,
            ["casterTS"] = hero.Target });
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "AuraIcon", ["Target"] = hero.Target, ["clear"] = true,
            ["entries"] = new JArray(hero.Auras.Select(Icon)) });
        hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
    }

    static void Show(Hero hero, Aura aura) =>
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "AuraIcon", ["Target"] = hero.Target, ["clear"] = false,
            ["entries"] = new JArray(Icon(aura)) });

    /// <summary>Ends what has run out; called every second.</summary>
    public static void Tick(Hero hero)
    {
        foreach (var aura in hero.Auras.ToList())
        {
            if (aura.Ends <= WorldClock.Now) Take(hero, aura.Name);
            else if ((float?)aura.Rules["healPerSecond"] is { } share) hero.HP = Math.Min(hero.Stats.MaxHP, hero.HP + (int)(hero.Stats.MaxHP * share));
        }
    }
}
