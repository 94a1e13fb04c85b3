namespace Everglow.PracticeServer;

/// <summary>Achievements and how players earn them.</summary>
static class Achievements
{
    public static bool Has(Hero hero, Achievement achievement) =>
        (hero.Achievements.GetValueOrDefault(achievement.mask) & 1 << achievement.index) != 0;

    /// <summary>Gives all achievements that are earned by this event.</summary>
    public static void Earn(GameWorld world, Hero hero, Func<Feat, object?> what, int which)
    {
        foreach (var achievement in world.Data.Achievements)
        {
            if (what(achievement.when)?.ToString() is not { } wanted || wanted != "*" && wanted != which.ToString()) continue;
            int count = hero.Counts[achievement.id] = hero.Counts.GetValueOrDefault(achievement.id) + 1;
            if (count >= achievement.target) Award(hero, achievement);
        }
    }

    static void Award(Hero hero, Achievement achievement)
    {
        if (Has(hero, achievement)) return;
        hero.Achievements[achievement.mask] = hero.Achievements.GetValueOrDefault(achievement.mask) | 1 << achievement.index;
        hero.Send(new JObject { ["Cmd"] = "rNotify", ["msg"] = $"New title: {achievement.name}" });
    }

    public static void CountOwned(GameWorld world, Hero hero)
    {
        foreach (var achievement in world.Data.Achievements)
            if (achievement.when.spots is { } spots && hero.Things.Keys.Count(id =>
                spots.Contains(world.Data.Items[id].EquipSpot)) >= achievement.target)
                Award(hero, achievement);
    }
}
