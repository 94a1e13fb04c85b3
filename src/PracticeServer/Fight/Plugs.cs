namespace Everglow.PracticeServer;

/// <summary>Conditions and numbers that are plugged into the nodes of a skill.</summary>
static class Plugs
{
    /// <summary>Whether the node's target, or else the player, meets all conditions of the node.</summary>
    public static bool Hold(Hero hero, Cast cast, JObject node)
    {
        var conditions = (node["OnlyIf"] ?? node["Condition"])?.Children<JObject>().ToList() ?? [];
        if (conditions.Count == 0) return true;
        if ((string?)node["Target"] != "Hostile")
            return conditions.All(c => Holds(c, hero.HP, hero.Stats.MaxHP, hero.Auras));
        return Hits.Victims(hero, hero.Area!, cast.Answered).FirstOrDefault() is { } foe
            && conditions.All(c => Holds(c, foe.HP, foe.MaxHP, foe.Auras));
    }

    static bool Holds(JObject condition, int health, int most, List<Aura> auras) => (string)condition["Name"]! switch
    {
        "HasAura" => auras.Any(aura => aura.Name == (string?)condition["AuraName"]),
        _ => health * 100L < most * (long?)condition["Percent"]
    };

    /// <summary>The node with the numbers that its helpers tell at the moment.</summary>
    public static JObject Count(Hero hero, Cast cast, JObject node)
    {
        var helpers = node.Properties().Where(field => field.Value is JObject).ToList();
        if (helpers.Count == 0) return node;
        var counted = (JObject)node.DeepClone();
        // PowerFrom stands for Power.
        foreach (var helper in helpers) counted[helper.Name[..^"From".Length]] = Number(hero, cast, (JObject)helper.Value);
        return counted;
    }

    static float Number(Hero hero, Cast cast, JObject helper)
    {
        if ((string)helper["Name"]! == "PartOfHealth")
        {
            var foe = (string?)helper["Whose"] == "Target" ? Hits.Victims(hero, hero.Area!, cast.Answered).FirstOrDefault() : null;
            return ((float?)helper["Part"] ?? 0) * (foe == null ? (float)hero.HP / hero.Stats.MaxHP : (float)foe.HP / foe.MaxHP);
        }
        var (from, to) = ((float?)helper["From"] ?? 0, (float?)helper["To"] ?? 0);
        return from + (to - from) * ((string)helper["Name"]! == "RollRange" ? Random.Shared.NextSingle() : cast.Held);
    }
}
