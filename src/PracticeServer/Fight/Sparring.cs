namespace Everglow.PracticeServer;

/// <summary>
/// Training with one monster, for trying out single skills and attacks: nobody dies, and the monster attacks only on command.
/// </summary>
static class Sparring
{
    const float BesidePad = 4;
    static readonly int[] weapons = [1002, 1003, 1004];

    /// <summary>Spawns the training monster in front of the player, or resets it if it is there already.</summary>
    public static void Face(GameWorld world, Hero hero, int kind)
    {
        if (hero.Area is not { } area) return;
        if (!hero.Spars)
            foreach (int weapon in weapons) Things.Give(world, hero, weapon, 1);
        hero.Spars = true;
        if (FindOpponent(hero) is { } foe && foe.Kind.ID == kind)
        {
            foe.BreakOff();
            (foe.X, foe.Y, foe.HP, foe.StunnedUntil) = (foe.Home.X, foe.Home.Y, foe.MaxHP, 0);
            return;
        }
        foreach (int id in area.Creatures.Keys.Where(id => id < 0).ToList()) area.Creatures.Remove(id);
        var (x, y) = area.Map.Pad(hero.Frame, "Spawn");
        Monsters.Spawn(world, hero, kind, x + BesidePad, y);
        if (FindOpponent(hero) is { } next) next.Spars = true;
    }

    public static Creature? FindOpponent(Hero hero) =>
        hero.Area?.Creatures.Values.FirstOrDefault(c => c.MapID < 0 && c.Frame == hero.Frame);

    /// <summary>Makes the monster start an attack; returns false if it has none of that name.</summary>
    public static bool Strike(GameWorld world, Hero hero, string attack)
    {
        if (FindOpponent(hero) is not { } foe || foe.Kind.Attacks.FirstOrDefault(a => a.nam == attack) is not { } wanted) return false;
        MonsterAttacks.Begin(world, hero.Area!, foe, hero, wanted);
        return true;
    }
}
