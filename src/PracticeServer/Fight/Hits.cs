/*
 * Works out what a node of a player's skill does to health and which auras it leaves, and answers
 * two requests that move or kill targets. Land and Lay read the node's Target to choose between
 * Friend, which falls back to the caster, and Victims, which turns target names into creatures
 * that may be hit. Land queues deaths for its caller to run, while Kill carries them out at once.
 */
namespace Everglow.PracticeServer;

/// <summary>Damage and effects of players' skills on their targets.</summary>
static class Hits
{
    /// <summary>
    /// The second number of a result; Regular also marks healing and nodes that do not hit.
    /// </summary>
    public const int Regular = 0;
    public const int Dodged = 2;
    const int Lucky = 1, Missed = 3, FarthestTarget = 30, MostTargets = 12;

    /// <summary>Applies what a node does to health, and tells it for each target.</summary>
    /// <param name="isSure">Hits with an effect on the enemy never miss.</param>
    /// <param name="fallen">Receives the deaths, because their messages must follow the one that shows the hit.</param>
    public static List<(string, int, int, int)> Land(GameWorld world, Hero hero, Cast cast, JObject node, bool isSure, List<Action> fallen)
    {
        var results = new List<(string, int, int, int)>();
        if (hero.Area is not { } area) return results;

        // A missing Power and a Power of 0 both count as 1.
        float power = (float?)node["Power"] is { } told and not 0 ? told : 1;
        if ((string?)node["Target"] is "Friend Or Self" or "Self")
        {
            var friend = Friend(hero, cast.Target);
            // Healing is a share of the friend's maximum, scaled by the caster's stats: 1000 *
            // 0.25 * 1.5 gives 375. It is told as -375 even when the maximum cuts it short.
            int amount = SkillNodes.Hits(node) ? (int)(friend.Stats.MaxHP * power * hero.Stats.Healing) : 0;
            friend.HP = Math.Min(friend.Stats.MaxHP, friend.HP + amount);
            results.Add((friend.Target, Regular, -amount, friend.HP));
            return results;
        }

        foreach (var creature in Victims(hero, area, cast.Answered))
        {
            if (!SkillNodes.Hits(node))
            {
                results.Add((creature.Target, Regular, 0, creature.HP));
                continue;
            }
            // With a Hit of 0.9 about one blow in ten misses; from 1 upwards none does, because
            // the roll stays below 1.
            bool misses = !creature.Spars && !isSure && Random.Shared.NextSingle() >= hero.Stats.Hit;
            var (damage, type) = misses ? (0, Missed) : RollDamage(hero.Stats, power);
            // RollDamage gives at least 1, so 0 can only be a miss, which leaves health alone.
            results.Add((creature.Target, type, damage, damage == 0 ? creature.HP : creature.Lose(damage)));
            Monsters.Hurt(creature, hero, damage);
            if (creature.HP == 0) fallen.Add(() => Monsters.Die(world, area, creature, hero));
        }
        return results;
    }

    static Hero Friend(Hero hero, string target) =>
        hero.Area!.In(hero.Frame).FirstOrDefault(h => h.Target == target && h.Condition != Condition.Dead) ?? hero;

    /// <summary>
    /// Names look like "m:17"; others are dropped. The limit counts distinct names before the
    /// filter, so useless names take up places too. The list is finished before callers move or
    /// kill the creatures in it.
    /// </summary>
    public static IEnumerable<Creature> Victims(Hero hero, Area area, IEnumerable<string> targets) => targets.Distinct().Take(MostTargets)
        .Select(t => t.StartsWith("m:", StringComparison.Ordinal)
            && int.TryParse(t.AsSpan(2), out int id) ? area.Creatures.GetValueOrDefault(id) : null).OfType<Creature>()
        .Where(c => c.Reaction == Reaction.Hostile && c.Condition != Condition.Dead && c.Frame == hero.Frame
            && MathF.Abs(c.X - hero.X) < FarthestTarget)
        .ToList();

    static (int Damage, int Type) RollDamage(Stats stats, float power)
    {
        // With Damage 100, Wild 0.2, power 1.5 and Bonus 0.1 this lies between 132 and 198; luck
        // then multiplies it by 1.5.
        float damage = stats.Damage * (1 + stats.Wild * (2 * Random.Shared.NextSingle() - 1)) * power * (1 + stats.Bonus);
        bool lucky = Random.Shared.NextSingle() < stats.Luck;
        return (Math.Max(1, (int)MathF.Round(lucky ? damage * 1.5f : damage)), lucky ? Lucky : Regular);
    }

    /// <summary>Puts an aura on its targets.</summary>
    public static void Lay(GameWorld world, Hero hero, Cast cast, JObject node)
    {
        var aura = new AuraRules((string)node["AuraName"]!, (string?)node["AuraIcon"] ?? "", (int?)node["Lasts"] ?? 0,
            (float?)node["HealPerSecond"] * hero.Stats.Healing, (float?)node["HurtPerSecond"], (float?)node["Pace"], (float?)node["Force"],
            (float?)node["Harm"], (bool?)node["Stuns"] == true, (bool?)node["Forget"] == true, node["Triggers"]?.Any() == true);
        // Any other Target, even a missing one, puts the aura on the caster.
        if ((string?)node["Target"] is "Friend Or Self") Auras.Put(Friend(hero, cast.Target), aura, hero.Target);
        else if ((string?)node["Target"] != "Hostile") Auras.Put(hero, aura, hero.Target);
        else if (hero.Area is { } area)
            foreach (var creature in Victims(hero, area, cast.Answered))
            {
                if (aura.Stuns) Monsters.Stun(world, area, creature, aura.TotalMs);
                Auras.Put(world, area, creature, aura, hero.Target);
            }
        if (aura.Hides) Health.Hide(hero);
    }

    [Request("mvtgt")]
    static void MoveTargets(GameWorld world, Hero hero, Request request)
    {
        // Reads triples of target, x and y; of seven values the last is ignored.
        for (int i = 0; i + 2 < request.Count && hero.Area is { } area; i += 3)
            foreach (var creature in Victims(hero, area, [request.Text(i)]))
                (creature.X, creature.Y) = (request.Float(i + 1), request.Float(i + 2));
    }

    [Request("tKill")]
    static void Kill(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area) return;
        if (request.Text(0) == hero.Target) { hero.HP = 0; Health.Fall(world, hero, ""); }
        else if (!hero.IsStaff) Requests.Refuse(hero);
        else
            foreach (var creature in Victims(hero, area, [request.Text(0)]))
            {
                creature.HP = 0;
                // Keeps the order of Land: health drops first, then Monsters.Hurt, then
                // Monsters.Die.
                Monsters.Hurt(creature, hero, 1);
                Monsters.Die(world, area, creature, hero);
            }
    }
}
