using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.World;

/// <summary>What gear, class and level are worth.</summary>
static class Balance
{
    static readonly int[] classRanks = [50, 100, 200, 400, 600, 900, 1300, 1700, 2300];

    public static int Rank(int classPoints) => 1 + classRanks.Count(r => classPoints >= r);

    public static Thing Class(Hero hero, WorldData data) => hero.Wears(6, data) ?? hero.Things.Values.First(t => data.Class.ContainsKey(t.ID));

    public static Stats Of(Hero hero, WorldData data)
    {
        var sums = new Dictionary<string, int> { ["STR"] = 0, ["END"] = 0, ["DEX"] = 0, ["INT"] = 0, ["WIS"] = 0, ["LUK"] = 0 };
        var level = data.Level(hero.Level);
        float blow = (int)level["blow"]!, wild = 0.1f;
        foreach (var thing in hero.Things.Values.Where(t => t.Equipped))
        {
            var gem = thing.Gem?.Record ?? (data.Item[thing.ID]["PatternID"] is { } id ? data.Gem((int)id) : null);
            if (gem is null) continue;
            foreach (var stat in sums.Keys) sums[stat] += (int?)gem[stat] ?? 0;
            if ((int?)gem["Base"] is { } strength && (int)data.Item[thing.ID]["EquipSpot"]! == 2) (blow, wild) = (strength, (float)gem["Wild"]!);
        }

        var worn = Class(hero, data);
        var job = data.Class[worn.ID];
        var rank = Rank(worn.Quantity);
        var health = (int)level["HP"]! + 5 * sums["END"];
        var resource = job["resource"]!;
        return new Stats
        {
            STR = sums["STR"], END = sums["END"], DEX = sums["DEX"], INT = sums["INT"], WIS = sums["WIS"], LUK = sums["LUK"],
            Blow = blow, Wild = wild, Bonus = sums[(string)job["main"]!] / 200f,
            MaxHP = (string?)job["Name"] == "Hearthguard" && rank >= 2 ? health * 11 / 10 : health,
            MaxRP = (int)resource["MaxRP"]!, RPPerSecond = (float)resource["perSecond"]! * ((string?)job["Name"] == "Lampwright" && rank >= 2 ? 1.1f : 1)
        };
    }

    /// <summary>Adds everything up anew and keeps health within its new bounds.</summary>
    public static void Refresh(Hero hero, WorldData data)
    {
        hero.Stats = Of(hero, data);
        hero.HP = Math.Min(hero.HP, hero.Stats.MaxHP);
        hero.RP = Math.Min(hero.RP, hero.Stats.MaxRP);
    }

    public static float Speed(Hero hero) => hero.Auras.Aggregate(1f, (speed, aura) => speed * ((float?)aura.Rules["speed"] ?? 1));

    public static JObject Record(Hero hero) => new()
    {
        ["STR"] = hero.Stats.STR, ["END"] = hero.Stats.END, ["DEX"] = hero.Stats.DEX, ["INT"] = hero.Stats.INT, ["WIS"] = hero.Stats.WIS,
        ["LCK"] = hero.Stats.LUK, ["ap"] = (int)hero.Stats.Blow, ["sp"] = (int)hero.Stats.Blow, ["tcr"] = hero.Stats.Luck, ["scm"] = 1.5f, ["thi"] = 1f,
        ["tha"] = 1f, ["tms"] = Speed(hero), ["cpo"] = 1 + hero.Stats.Bonus, ["cpi"] = 1f, ["cao"] = 1f, ["cai"] = 1f, ["cmo"] = 1 + hero.Stats.Bonus, ["cmi"] = 1f,
        ["cdo"] = 1f, ["cdi"] = 1f, ["cho"] = hero.Stats.Healing, ["chi"] = 1f, ["cmc"] = 1f
    };

    public static JObject Update(Hero hero) => new()
    {
        ["Cmd"] = "statUpdate", ["player"] = hero.Target, ["DmgMin"] = (int)(hero.Stats.Blow * (1 - hero.Stats.Wild)),
        ["DmgMax"] = (int)(hero.Stats.Blow * (1 + hero.Stats.Wild)), ["HP"] = hero.HP, ["MaxHP"] = hero.Stats.MaxHP, ["sta"] = Record(hero)
    };

    public static JObject Health(Hero hero) => new()
    {
        ["Cmd"] = "hpmp", ["unm"] = hero.Name, ["HP"] = hero.HP, ["RP"] = (int)hero.RP, ["State"] = (int)hero.Condition, ["Resting"] = false
    };
}
