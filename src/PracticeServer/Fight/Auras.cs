/*
 * Puts auras on heroes and creatures, lets them work each second and tells everyone in the cell.
 * The two sides end differently: a hero's auras are removed by Tick once their time is over, a
 * creature's by a timer set in Put. Both keep their auras in a list where a name occurs once.
 * Changes to a hero's auras are followed by TellPending, which keeps the announced healing in step
 * with the list.
 */
namespace Everglow.PracticeServer;

/// <summary>Auras: effects that last for a while, on players and monsters.</summary>
static class Auras
{
    /// <summary>
    /// The time left is cut off at 0, since an expired aura can stay in a hero's list until the
    /// next Tick.
    /// </summary>
    public static JObject Icon(Aura aura) => new()
    {
        ["nam"] = aura.Name, ["casterTS"] = aura.Caster, ["by"] = aura.Caster, ["icon"] = aura.Icon, ["stacks"] = 1,
        ["totalMs"] = aura.TotalMs, ["remMs"] = (int)Math.Max(0, aura.Ends - WorldClock.Now)
    };

    /// <summary>
    /// A new aura replaces one of the same name, whoever cast it. Its time starts afresh and
    /// nothing is stacked.
    /// </summary>
    static Aura Add(List<Aura> auras, AuraRules rules, string caster)
    {
        auras.RemoveAll(a => a.Name == rules.Name);
        var aura = new Aura(rules.Name, rules.Icon, caster, rules.TotalMs, WorldClock.Now + rules.TotalMs, rules);
        auras.Add(aura);
        return aura;
    }

    static JObject Icons(string target, bool clear, IEnumerable<Aura> auras) => new()
    {
        ["Cmd"] = "AuraIcon", ["Target"] = target, ["clear"] = clear, ["entries"] = new JArray(auras.Select(Icon))
    };

    static JObject Ended(string name, string target, string caster) => new()
    {
        ["Cmd"] = "AuraChange", ["auraCmd"] = 1, ["nam"] = name, ["Target"] = target, ["casterTS"] = caster
    };

    /// <summary>What an aura does each second; below zero it heals.</summary>
    static JObject Pulse(string target, int damage, int left, string caster) => new()
    {
        ["Cmd"] = "DoTTick", ["targetString"] = target, ["HP"] = damage, ["tHP"] = left, ["casterTS"] = caster
    };

    /// <summary>
    /// No timer is set, because Tick compares Ends with the clock. Add stands among the arguments
    /// of a ?. call, so it runs only while the hero has an Area.
    /// </summary>
    public static void Put(Hero hero, AuraRules rules, string caster)
    {
        hero.Area?.TellCell(hero.Frame, Icons(hero.Target, false, [Add(hero.Auras, rules, caster)]));
        TellPending(hero);
        if (rules.Speed != null) TellSpeed(hero);
    }

    /// <summary>
    /// The timer holds this very aura, not its name. An aura of 5000 ms renewed after 3000 is no
    /// longer listed when the first timer fires, so it lasts until 8000.
    /// </summary>
    public static void Put(GameWorld world, Area area, Creature creature, AuraRules rules, string caster)
    {
        if (creature.Condition == Condition.Dead) return;
        var aura = Add(creature.Auras, rules, caster);
        area.TellCell(creature.Frame, Icons(creature.Target, false, [aura]));
        world.Clock.After(rules.TotalMs, () => Take(area, creature, aura));
    }

    /// <summary>
    /// Does nothing if the hero has no such aura. Otherwise the cell hears of the end and then gets
    /// the whole remaining list with clear set.
    /// </summary>
    public static void Take(Hero hero, string name)
    {
        if (hero.Auras.RemoveAll(a => a.Name == name) == 0) return;
        hero.Opacity.Remove(name);
        hero.Area?.TellCell(hero.Frame, Ended(name, hero.Target, hero.Target));
        hero.Area?.TellCell(hero.Frame, Icons(hero.Target, true, hero.Auras));
        TellPending(hero);
        TellSpeed(hero);
    }

    /// <summary>
    /// Remove returns false when the aura was replaced or is already gone, and then nobody is told.
    /// </summary>
    public static void Take(Area area, Creature creature, Aura aura)
    {
        if (creature.Auras.Remove(aura)) area.TellCell(creature.Frame, Ended(aura.Name, creature.Target, aura.Caster));
    }

    /// <summary>Removes all auras without naming them: clients do so by themselves when the hero dies or changes class.</summary>
    public static void Clear(Hero hero)
    {
        hero.Auras.Clear();
        hero.Opacity.Clear();
        TellPending(hero);
    }

    /// <summary>The hero's own client gets the new speed with the stats, all others with the movement.</summary>
    public static void TellSpeed(Hero hero)
    {
        hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
        // A hero who stands still has no movement to correct. The last argument leaves out the
        // hero's own client.
        if ((hero.DirectionX, hero.DirectionY) != (0, 0)) hero.Area?.TellCell(hero.Frame, Walking.Movement(hero), hero);
    }

    /// <summary>Removes expired auras; called every second.</summary>
    public static void Tick(Hero hero)
    {
        // Works on a copy, because Take changes the list.
        foreach (var aura in hero.Auras.ToList())
        {
            if (aura.Ends <= WorldClock.Now) Take(hero, aura.Name);
            else if (Math.Min(HealingOf(hero, aura), hero.Stats.MaxHP - hero.HP) is > 0 and var healing)
                hero.Area?.TellCell(hero.Frame, Pulse(hero.Target, -healing, hero.HP += healing, aura.Caster));
        }
        TellPending(hero);
    }

    /// <summary>The share of their strength that the monster's hits have.</summary>
    public static float Force(Creature creature) => creature.Auras.Aggregate(1f, (force, aura) => force * (aura.Rules.Force ?? 1));

    /// <summary>The share of each hit that the hero feels.</summary>
    public static float Harm(Hero hero) => hero.Auras.Aggregate(1f, (harm, aura) => harm * (aura.Rules.Harm ?? 1));

    /// <summary>
    /// Whole points for each second, rounded down; 0 for auras that do not heal.
    /// </summary>
    static int HealingOf(Hero hero, Aura aura) => (int)(hero.Stats.MaxHP * (aura.Rules.HealPerSecond ?? 0));

    /// <summary>Tells how much health is still to come from auras.</summary>
    static void TellPending(Hero hero)
    {
        // Only full seconds count: 250 a second with 2900 ms left makes 500. Missing health is not
        // considered here.
        int pending = hero.Auras.Sum(aura => HealingOf(hero, aura) * (int)(Math.Max(0, aura.Ends - WorldClock.Now) / 1000));
        // Sent only when the number has changed, as this is called every second.
        if (pending == hero.PendingHP) return;
        hero.PendingHP = pending;
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "pendingHP", ["targetString"] = hero.Target, ["PendingHP"] = pending });
    }

    /// <summary>Lets auras hurt a monster; called every second.</summary>
    public static void Tick(GameWorld world, Area area, Creature creature)
    {
        foreach (var aura in creature.Auras.ToList())
        {
            // The caster must still be in the area, since the damage comes from that hero's stats.
            // Death is tested for each aura, because the one before may have killed the creature.
            if (aura.Rules.HurtPerSecond is not { } power || creature.Condition == Condition.Dead
                || area.Heroes.FirstOrDefault(h => h.Target == aura.Caster) is not { } hero) continue;
            // Damage of 30 with a share of 0.01 would be cut to 0, so at least 1 is dealt.
            int damage = Math.Max(1, (int)(hero.Stats.Damage * power));
            // Lose takes the health away and gives Pulse what is left, so it must run before HP is
            // compared with 0 below.
            area.TellCell(creature.Frame, Pulse(creature.Target, damage, creature.Lose(damage), aura.Caster));
            Monsters.Hurt(creature, hero, damage);
            if (creature.HP == 0) Monsters.Die(world, area, creature, hero);
        }
    }
}
