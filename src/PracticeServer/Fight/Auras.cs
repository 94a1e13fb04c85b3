namespace Everglow.PracticeServer;

/// <summary>Auras: effects that last on players for a while.</summary>
static class Auras
{
    public static JObject Icon(Aura aura) => new()
    {
        ["nam"] = aura.Name, ["casterTS"] = aura.Caster, ["by"] = aura.Caster, ["icon"] = aura.Icon, ["stacks"] = 1,
        ["totalMs"] = aura.TotalMs, ["remMs"] = (int)Math.Max(0, aura.Ends - WorldClock.Now)
    };

    public static void Put(Hero hero, AuraRules rules, string caster)
    {
        hero.Auras.RemoveAll(a => a.Name == rules.nam);
        var aura = new Aura(rules.nam, rules.icon, caster, rules.totalMs, WorldClock.Now + rules.totalMs, rules);
        hero.Auras.Add(aura);
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "AuraIcon", ["Target"] = hero.Target, ["clear"] = false,
            ["entries"] = new JArray(Icon(aura)) });
        if (rules.speed is not null) TellSpeed(hero);
    }

    public static void Take(Hero hero, string name)
    {
        if (hero.Auras.RemoveAll(a => a.Name == name) == 0) return;
        hero.Opacity.Remove(name);
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "AuraChange", ["auraCmd"] = 1, ["nam"] = name, ["Target"] = hero.Target,
            ["casterTS"] = hero.Target });
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "AuraIcon", ["Target"] = hero.Target, ["clear"] = true,
            ["entries"] = new JArray(hero.Auras.Select(Icon)) });
        TellSpeed(hero);
    }

    /// <summary>Removes all auras without a message: clients do so by themselves when the hero dies or changes class.</summary>
    public static void Clear(Hero hero)
    {
        hero.Auras.Clear();
        hero.Opacity.Clear();
    }

    /// <summary>The hero's own client gets the new speed with the stats, all others with the movement.</summary>
    public static void TellSpeed(Hero hero)
    {
        hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
        if ((hero.DirectionX, hero.DirectionY) != (0, 0)) hero.Area?.TellCell(hero.Frame, Walking.Movement(hero), hero);
    }

    /// <summary>Removes expired auras; called every second.</summary>
    public static void Tick(Hero hero)
    {
        foreach (var aura in hero.Auras.ToList())
        {
            if (aura.Ends <= WorldClock.Now) Take(hero, aura.Name);
            else if (aura.Rules.healPerSecond is { } share) hero.HP = Math.Min(hero.Stats.MaxHP, hero.HP + (int)(hero.Stats.MaxHP * share));
        }
    }
}
