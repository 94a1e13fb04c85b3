namespace Everglow.PracticeServer;

/// <summary>Generated players in random clothes: a crowd on the square, and helpers against a monster.</summary>
sealed class Strangers(GameWorld world)
{
    const int FirstNumber = 10_000, FirstHelper = 501;

    readonly List<Companion> crowd = [];
    readonly List<Hero> helpers = [];

    /// <summary>Creates that many players who walk about on the square; 0 removes them.</summary>
    public void Crowd(int count)
    {
        for (; crowd.Count > count; crowd.RemoveAt(crowd.Count - 1))
        {
            crowd[^1].Plan++;
            world.Depart(crowd[^1].Hero);
        }
        while (crowd.Count < count)
        {
            var stranger = new Companion(Make(crowd.Count + 1), null);
            world.Enter(stranger.Hero, world.Data.Maps["tallowby"], "Enter", "Spawn", Spot(Random.Shared, null));
            Stroll(stranger);
            crowd.Add(stranger);
        }
    }

    Hero Make(int number)
    {
        var (data, random) = (world.Data, new Random(number));
        var hero = new Hero(FirstNumber + number, $"Extra {number}") { IsCompanion = true, Gender = random.Next(2) == 0 ? "M" : "F" };
        foreach (string colour in new[] { "SkinColor", "HairColor", "EyeColor", "BaseColor", "TrimColor", "AccessoryColor" })
            hero.Look[colour] = random.Next(0x1000000);
        var hairs = data.Hair.Where(h => h.sGen == hero.Gender).ToList();
        Accounts.Wear(hero, hairs[random.Next(hairs.Count)]);
        Things.Own(world, hero, (int)ClassItem.Hearthguard + random.Next(data.Classes.Count), 0).Equipped = true;
        foreach (var spot in new[] { EquipSpot.Weapon, EquipSpot.Head, EquipSpot.Back, EquipSpot.Armor })
        {
            var fitting = data.Items.Values.Where(i => i.EquipSpot == spot && i.MobileCompatibility == 2 && i.Cost > 0).ToList();
            Things.Own(world, hero, fitting[random.Next(fitting.Count)].ID, 1).Equipped = true;
        }
        Balance.Refresh(hero, data);
        (hero.HP, hero.RP) = (hero.Stats.MaxHP, hero.Stats.MaxRP);

        world.Heroes[hero.Name] = hero;
        return hero;
    }

    /// <summary>Creates that many players who fight a player's training monster with all their skills; 0 removes them.</summary>
    public void Help(Hero player, int count)
    {
        foreach (var helper in helpers) world.Depart(helper);
        helpers.Clear();
        if (player.Area is not { } area) return;
        var (x, y) = area.Map.Pad(player.Frame, "Spawn");
        for (int i = 0; i < count; i++)
        {
            var (hero, side) = (Make(FirstHelper + i), i % 2 == 0 ? -1 : 1);
            helpers.Add(hero);
            var at = (x + 3 + side * (6 + i / 2 % 3 * 3), Math.Clamp(y + 5 - 1.4f * i, -12, -3));
            world.Enter(hero, area.Map, player.Frame, "Spawn", at, area.Host);
            Assist(hero);
        }
    }

    void Assist(Hero hero) => world.Clock.After(Random.Shared.Next(600, 2600), () =>
    {
        if (hero.Area == null) return;
        if (Sparring.FindOpponent(hero) is { } foe) Casts.Use(world, hero, Random.Shared.Next(5), foe);
        Assist(hero);
    });

    void Stroll(Companion stranger)
    {
        int plan = stranger.Plan;
        var (x, y) = Spot(Random.Shared, (stranger.Hero.X, stranger.Hero.Y));
        world.Companions.Walk(stranger, x, y, plan, () => world.Clock.After(Random.Shared.Next(500, 4000), () =>
        {
            if (stranger.Plan == plan) Stroll(stranger);
        }));
    }

    /// <summary>A random position on the square that can be reached in a straight line without crossing the fountain or the fire.</summary>
    static (float X, float Y) Spot(Random random, (float X, float Y)? from)
    {
        (float X, float Y) to = default;
        for (int tries = 0; tries < 50; tries++)
        {
            to = (random.Next(-28, 29), random.Next(-11, -3));
            if (!Crosses(from ?? to, to)) break;
        }
        return to;
    }

    static bool Crosses((float X, float Y) from, (float X, float Y) to)
    {
        for (float share = 0f; share <= 1; share += 0.02f)
        {
            var (x, y) = (from.X + (to.X - from.X) * share, from.Y + (to.Y - from.Y) * share);
            bool isFountain = MathF.Abs(x) < 6 && y is > -11.5f and < -7;
            bool isFire = x is > -23 and < -13.5f && y > -5.5f;
            if (isFountain || isFire) return true;
        }
        return false;
    }
}
