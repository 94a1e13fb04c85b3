namespace Everglow.PracticeServer;

/// <summary>Health of players: damage, recovery, death and revival.</summary>
static class Health
{
    /// <summary>How long monsters stay beside somebody who has fallen.</summary>
    const int Triumph = 1000;

    /// <summary>The player fights. Clients end a changed form when a fight begins, so all that came with it ends too.</summary>
    public static void Rouse(GameWorld world, Hero hero, bool attacks)
    {
        hero.LastFight = WorldClock.Now;
        if (attacks)
        {
            hero.LastBlow = hero.LastFight;
            foreach (var aura in hero.Auras.Where(aura => aura.Rules.Hides).ToList()) Auras.Take(hero, aura.Name);
        }
        // What hits him by chance does not betray him.
        else if (hero.IsHidden) return;
        if ((attacks || hero.Condition == Condition.Alive) && hero.Skills.Shape is { } shape) Casts.Unshape(world, hero, shape);
        if (hero.Condition == Condition.Alive) Change(hero, Condition.Combat);
    }

    /// <summary>No monster sees the player any more, so his fight is over, and his client ends the automatic attack.</summary>
    public static void Hide(Hero hero)
    {
        if (hero.Area is { } area) Monsters.Forget(area, hero);
        if (hero.Condition == Condition.Combat) Change(hero, Condition.Alive);
    }

    static void Change(Hero hero, Condition condition)
    {
        hero.Condition = condition;
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "ChangeState", ["unm"] = hero.Name, ["State"] = (int)condition });
    }

    /// <summary>Regenerates health and energy; called every second.</summary>
    public static void Recover(Hero hero)
    {
        if (hero.Condition == Condition.Dead) return;
        var (health, energy) = (hero.HP, (int)hero.RP);
        Auras.Tick(hero);
        hero.RP = Math.Min(hero.Stats.MaxRP, hero.RP + hero.Stats.RPPerSecond);
        if (WorldClock.Now - hero.LastFight > 5000)
        {
            if (hero.Condition == Condition.Combat) Change(hero, Condition.Alive);
            hero.HP = Math.Min(hero.Stats.MaxHP, hero.HP + hero.Stats.MaxHP / 5);
        }
        if (health != hero.HP || energy != (int)hero.RP) hero.Area?.TellCell(hero.Frame, Balance.Health(hero));
    }

    /// <summary>Applies damage; returns the remaining health.</summary>
    public static int Hurt(GameWorld world, Hero hero, int damage)
    {
        hero.HP = hero.Spars ? Math.Max(1, hero.Stats.MaxHP - damage) : Math.Max(0, hero.HP - damage);
        foreach (var aura in hero.Auras.Where(a => a.Rules.EndsWhenHit).ToList()) Auras.Take(hero, aura.Name);
        Rouse(world, hero, false);
        return hero.HP;
    }

    /// <param name="landsAfter">How long the blow takes to land. His own game shows the fall with it, so others hear of it then.</param>
    public static void Fall(GameWorld world, Hero hero, string killer, int landsAfter = 0)
    {
        if (hero.Condition == Condition.Dead || hero.Area is not { } area) return;
        hero.Condition = Condition.Dead;
        (hero.DirectionX, hero.DirectionY) = (0, 0);
        Casts.Interrupt(hero);
        Auras.Clear(hero);
        hero.Shape = [];
        var death = new JObject { ["Cmd"] = "entityDeath", ["targetString"] = hero.Target, ["HP"] = 0, ["efbTargetString"] = killer };
        var news = new JObject { ["Cmd"] = "PlayerDeath", ["userID"] = hero.Uid };
        hero.Send(death);
        hero.Send(news);
        if (landsAfter > 0) world.Clock.After(landsAfter, TellOthers);
        else TellOthers();
        Monsters.Forget(area, hero);
        // They stay until the blow has landed and everybody has seen it.
        string frame = hero.Frame;
        world.Clock.After(landsAfter + Triumph, () => Monsters.Calm(area, frame));
        world.Companions.SawFall(hero);

        void TellOthers()
        {
            if (hero.Condition != Condition.Dead || hero.Area != area) return;
            area.TellCell(hero.Frame, death, hero);
            area.Tell(news, hero);
        }
    }

    [Request("resPlayerTimed")]
    public static void Revive(GameWorld world, Hero hero, Request request)
    {
        if (hero.Condition != Condition.Dead) return;
        Revive(hero);
        hero.Area?.Tell(new JObject { ["Cmd"] = "playerRes", ["unm"] = hero.Name, ["HP"] = hero.HP, ["MaxHP"] = hero.Stats.MaxHP });
        // Resets the stats, because auras have ended with the death.
        hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
        // Clients only know how much energy he had when they saw him first.
        hero.Area?.Tell(Balance.Health(hero));
        if (hero.Skills.Shape is { } shape) Casts.Unshape(world, hero, shape);
    }

    public static void Revive(Hero hero) => (hero.Condition, hero.HP, hero.RP, hero.LastFight) =
        (Condition.Alive, hero.Stats.MaxHP, hero.Stats.MaxRP, -100_000);
}
