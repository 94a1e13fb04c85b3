namespace Everglow.PracticeServer;

/// <summary>Computes stats from equipment, class and level.</summary>
static class Balance
{
    static readonly int[] classRanks = [50, 100, 200, 400, 600, 900, 1300, 1700, 2300];

    public static int Rank(int classPoints) => 1 + classRanks.Count(r => classPoints >= r);

    /// <summary>The fewest class points of a rank.</summary>
    public static int PointsOf(int rank) => rank < 2 ? 0 : classRanks[Math.Min(rank - 2, classRanks.Length - 1)];

    /// <summary>The item that represents the hero's class; its quantity is the class points.</summary>
    public static Thing ClassItem(Hero hero, WorldData data) =>
        hero.Wears(EquipSpot.Class, data) ?? hero.Things.Values.First(t => data.Classes.ContainsKey(t.ID));

    public static HeroClass Class(Hero hero, WorldData data) => data.Classes[ClassItem(hero, data).ID];

    /// <summary>What his class gives to a hero of his rank.</summary>
    public static IEnumerable<Passive> Passives(Hero hero, WorldData data)
    {
        int rank = Rank(ClassItem(hero, data).Quantity);
        return Class(hero, data).passives.Where(passive => passive.rank <= rank);
    }

    public static Stats Of(Hero hero, WorldData data)
    {
        var (level, sums) = (data.Level(hero.Level), new int[6]);
        var (damage, wild) = ((float)level.damage, 0.1f);
        foreach (var thing in hero.Things.Values.Where(t => t.Equipped))
        {
            if (thing.Pattern(data) is not { } gem) continue;
            int[] stats = gem.Stats.All();
            for (int stat = 0; stat < sums.Length; stat++) sums[stat] += stats[stat];
            if (gem.Base is { } strength && data.Items[thing.ID].EquipSpot == EquipSpot.Weapon)
                (damage, wild) = (Math.Max(damage, strength), gem.Wild ?? wild);
        }

        var job = Class(hero, data);
        var gifts = Passives(hero, data).Select(passive => passive.gives).OfType<Gift>().ToList();
        var all = GemStats.Of(sums);
        return new Stats
        {
            STR = all.STR, END = all.END, DEX = all.DEX, INT = all.INT, WIS = all.WIS, LUK = all.LUK,
            Damage = damage, Wild = wild, Bonus = sums[(int)job.main] / 200f,
            MaxHP = (int)MathF.Round((level.HP + 5 * all.END) * (1 + gifts.Sum(gift => gift.health))),
            MaxRP = job.resource.MaxRP, RPPerSecond = job.resource.perSecond * (1 + gifts.Sum(gift => gift.energy)),
            Pace = 1 + gifts.Sum(gift => gift.pace), Healing = (1 + all.WIS / 100f) * (1 + gifts.Sum(gift => gift.healing)),
            Luck = Math.Min(0.05f + all.LUK / 1000f + gifts.Sum(gift => gift.luck), 0.9f)
        };
    }

    /// <summary>Recomputes the stats, and limits health to the new maximum.</summary>
    public static void Refresh(Hero hero, WorldData data)
    {
        hero.Stats = Of(hero, data);
        hero.HP = Math.Min(hero.HP, hero.Stats.MaxHP);
        hero.RP = Math.Min(hero.RP, hero.Stats.MaxRP);
    }

    public static float Speed(Hero hero) => hero.Auras.Aggregate(hero.Stats.Pace, (speed, aura) => speed * (aura.Rules.Speed ?? 1));

    public static JObject Record(Hero hero) => new()
    {
        ["STR"] = hero.Stats.STR, ["END"] = hero.Stats.END, ["DEX"] = hero.Stats.DEX, ["INT"] = hero.Stats.INT, ["WIS"] = hero.Stats.WIS,
        ["LCK"] = hero.Stats.LUK, ["ap"] = (int)hero.Stats.Damage, ["sp"] = (int)hero.Stats.Damage, ["tcr"] = hero.Stats.Luck,
        ["scm"] = 1.5f, ["thi"] = hero.Stats.Hit, ["tdo"] = hero.Stats.Evasion,
        ["tha"] = 1f, ["tms"] = Speed(hero), ["cpo"] = 1 + hero.Stats.Bonus, ["cpi"] = 1f, ["cao"] = 1f, ["cai"] = 1f,
        ["cmo"] = 1 + hero.Stats.Bonus, ["cmi"] = 1f, ["cdo"] = 1f, ["cdi"] = 1f, ["cho"] = hero.Stats.Healing, ["chi"] = 1f, ["cmc"] = 1f
    };

    public static JObject Update(Hero hero) => new()
    {
        ["Cmd"] = "statUpdate", ["player"] = hero.Target, ["DmgMin"] = (int)(hero.Stats.Damage * (1 - hero.Stats.Wild)),
        ["DmgMax"] = (int)(hero.Stats.Damage * (1 + hero.Stats.Wild)), ["HP"] = hero.HP, ["MaxHP"] = hero.Stats.MaxHP,
        ["sta"] = Record(hero)
    };

    public static JObject Health(Hero hero) => new()
    {
        ["Cmd"] = "hpmp", ["unm"] = hero.Name, ["HP"] = hero.HP, ["RP"] = (int)hero.RP, ["State"] = (int)hero.Condition, ["Resting"] = false
    };
}
