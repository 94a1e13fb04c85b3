namespace Everglow.PracticeServer;

/// <summary>A player before one monster, to look at single skills and attacks: nobody falls, and it strikes when told to.</summary>
static class Sparring
{
    const float BesidePad = 4;
    static readonly int[] weapons = [1002, 1003, 1004];

    /// <summary>Puts a monster before a player, or the one that is there already back to its place.</summary>
    public static void Face(GameWorld world, Hero hero, int kind)
    {
        if (hero.Area is not { } area) return;
        if (!hero.Spars)
            foreach (var weapon in weapons) Things.Give(world, hero, weapon, 1);
        hero.Spars = true;
        if (Foe(hero) is { } foe && foe.Kind.ID == kind)
        {
            foe.Pending.Clear();
            (foe.X, foe.Y, foe.HP, foe.StunnedUntil) = (foe.Home.X, foe.Home.Y, foe.MaxHP, 0);
            return;
        }
        foreach (var id in area.Creatures.Keys.Where(id => id < 0).ToList()) area.Creatures.Remove(id);
        var (x, y) = area.Map.Pad(hero.Frame, "Spawn");
        Monsters.Spawn(world, hero, kind, x + BesidePad, y);
        if (Foe(hero) is { } next) next.Spars = true;
    }

    public static Creature? Foe(Hero hero) => hero.Area?.Creatures.Values.FirstOrDefault(c => c.MapID < 0 && c.Frame == hero.Frame);

    /// <summary>Lets the monster begin an attack; false when it knows none of that name.</summary>
    public static bool Strike(GameWorld world, Hero hero, string attack)
    {
        if (Foe(hero) is not { } foe || foe.Kind.Attacks.FirstOrDefault(a => a.nam == attack) is not { } wanted) return false;
        MonsterAttacks.Begin(world, hero.Area!, foe, hero, wanted);
        return true;
    }
}
