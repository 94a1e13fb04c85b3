namespace Everglow.PracticeServer;

/// <summary>Behaviour of monsters: they wander, notice players, chase them, die and respawn.</summary>
static class Monsters
{
    /// <summary>The front edge of the ground in every cell.</summary>
    public const float Front = -12.6f;

    /// <summary>The least reach of an attack, or it would miss from some of the positions around a target.</summary>
    public const float ShortReach = 4;

    const float Notice = 9, GiveUp = 32, Edge = 29, WayOut = 6, Back = -2.5f, Near = 0.8f;
    const int Peace = 5000;

    // Positions around the target for several monsters; those with a longer range are larger and stand further away.
    static readonly (float X, float Y)[] around =
    [
        (-2.9f, 0), (2.9f, 0), (-3.8f, 1.4f), (3.8f, 1.4f), (-3.8f, -1.4f), (3.8f, -1.4f), (-1.8f, 1.4f), (1.8f, 1.4f),
        (-1.8f, -1.4f), (1.8f, -1.4f)
    ];

    public static void Update(GameWorld world, Area area)
    {
        long now = WorldClock.Now;
        if (area.NextSecond <= now)
        {
            area.NextSecond = now + 1000;
            foreach (var hero in area.Heroes.ToList())
            {
                Health.Recover(hero);
                Parties.Share(hero);
            }
            foreach (var creature in area.Creatures.Values.ToList())
            {
                WarmThoseNear(area, creature);
                Auras.Tick(world, area, creature);
            }
        }
        foreach (var creature in area.Creatures.Values.ToList())
            if (creature.Condition != Condition.Dead && creature.StunnedUntil <= now && !creature.Spars
                && area.Heroes.Any(h => h.Settled && h.Line != null && h.Frame == creature.Frame))
                Live(world, area, creature, now);
    }

    static void Live(GameWorld world, Area area, Creature creature, long now)
    {
        if (creature.Kind.Fights && creature.Reaction == Reaction.Hostile)
        {
            if (creature.Prey is { } prey && (IsTooFar(area, creature) || !CanReach(creature, prey) && !TurnToAnother(area, creature)))
                Leash(area, creature);
            if (creature.Prey == null && creature.Attacks)
                creature.Prey = area.In(creature.Frame).FirstOrDefault(h => CanReach(creature, h)
                    && Distance(creature, (h.X, h.Y)) < Notice);
            if (creature.Prey is { } victim) { Hunt(world, area, creature, victim, now); return; }
        }
        // Clients let nobody walk who is no enemy.
        if (creature.Reaction == Reaction.Hostile) Wander(area, creature, now);
    }

    /// <summary>Whether it was led or thrown too far from its post. In dungeons and duels it fights to the end, wherever that is.</summary>
    static bool IsTooFar(Area area, Creature creature) =>
        !area.Map.perParty && creature.Yields == null && Distance(creature, creature.Home) > GiveUp;

    /// <summary>Goes on with somebody else who has fought it.</summary>
    static bool TurnToAnother(Area area, Creature creature)
    {
        creature.Prey = area.In(creature.Frame).FirstOrDefault(hero => creature.Hate.ContainsKey(hero.Uid) && CanReach(creature, hero));
        return creature.Prey != null;
    }

    static bool CanReach(Creature creature, Hero hero) => hero.Area != null && hero.Frame == creature.Frame
        && hero is { Settled: true, IsHidden: false, Condition: not Condition.Dead } && (creature.Yields != null || !MayGo(hero));

    /// <summary>Whoever walks to a way out and does not fight back may leave, for clients let nobody out of a fight.</summary>
    static bool MayGo(Hero hero) => hero.Area is { Map: { perParty: false } map }
        && hero.LastStep > hero.LastBlow && WorldClock.Now - hero.LastBlow > Peace
        && map.cells[hero.Frame].pads.Values.Any(pad => MathF.Abs(hero.X - pad[0]) < WayOut && MathF.Abs(hero.Y - pad[1]) < WayOut);

    public static float Distance(Creature creature, (float X, float Y) to) =>
        MathF.Sqrt((creature.X - to.X) * (creature.X - to.X) + (creature.Y - to.Y) * (creature.Y - to.Y));

    static void Hunt(GameWorld world, Area area, Creature creature, Hero prey, long now)
    {
        if (creature.NextStep > now) return;
        var (x, y) = PlaceAround(area, creature, prey, (prey.X, prey.Y));
        float away = Distance(creature, (x, y));
        // A monster that stands where another one already is moves before it attacks.
        bool stuck = creature.Kind.Being.NoMove == true || away < 0.1f;
        bool crowded = !stuck && IsTaken(Others(area, creature, prey), (creature.X, creature.Y));
        if (!crowded && MonsterAttacks.Start(world, area, creature, prey)) return;
        creature.NextStep = now + 500;
        if (stuck || !crowded && away <= Near && MonsterAttacks.Reaches(creature, prey)) return;
        float speed = 1.6f * creature.Kind.Monster!.wander.speed;
        float share = Math.Min(1, speed * 0.5f / away);
        Walk(area, creature, creature.X + (x - creature.X) * share, creature.Y + (y - creature.Y) * share, speed);
    }

    /// <summary>The nearest free position around its target, on the side with fewer other monsters.</summary>
    public static (float X, float Y) PlaceAround(Area area, Creature creature, Hero prey, (float X, float Y) at)
    {
        var others = Others(area, creature, prey).ToList();
        float size = Math.Clamp(creature.Kind.Attacks.Min(attack => attack.hrange) / ShortReach, 1, 1.6f);
        return around.Select(to => OnGround(at.X + size * to.X, at.Y + size * to.Y)).OrderBy(to => IsTaken(others, to))
            .ThenBy(to => others.Count(other => other.X < at.X == to.X < at.X)).ThenBy(to => Distance(creature, to)).First();
    }

    static IEnumerable<Creature> Others(Area area, Creature creature, Hero prey) =>
        area.Creatures.Values.Where(other => other != creature && other.Prey == prey && other.Condition != Condition.Dead);

    static bool IsTaken(IEnumerable<Creature> others, (float X, float Y) place) => others.Any(other => Distance(other, place) < Near);

    /// <summary>The nearest position on walkable ground.</summary>
    public static (float X, float Y) OnGround(float x, float y) => (Math.Clamp(x, -Edge, Edge), Math.Clamp(y, Front, Back));

    static void Wander(Area area, Creature creature, long now)
    {
        if (creature.Kind.Monster?.wander is not { } ways || Math.Max(creature.NextStep, creature.NextStroll) > now) return;
        bool waited = creature.NextStroll > 0;
        creature.NextStroll = now + Random.Shared.Next(ways.pauseMs[0], ways.pauseMs[1]);
        if (!waited) return;
        var (radius, turn) = (ways.radius * Random.Shared.NextSingle(), MathF.Tau * Random.Shared.NextSingle());
        Walk(area, creature, creature.Home.X + radius * MathF.Cos(turn), creature.Home.Y + radius * MathF.Sin(turn) / 2, ways.speed);
    }

    static void Walk(Area area, Creature creature, float x, float y, float speed)
    {
        (x, y) = OnGround(x, y);
        creature.Direction = x >= creature.X ? 1 : 0;
        (creature.X, creature.Y) = (x, y);
        area.TellCell(creature.Frame, new JObject { ["Cmd"] = "monWalk", ["monMapID"] = creature.MapID, ["x"] = x, ["y"] = y,
            ["speed"] = speed, ["charge"] = false });
    }

    static void Leash(Area area, Creature creature)
    {
        creature.Prey = null;
        creature.Hate.Clear();
        creature.BreakOff();
        foreach (var aura in creature.Auras.ToList()) Auras.Take(area, creature, aura);
        if (creature.StunnedUntil > WorldClock.Now) TellStun(area, creature, 0);
        creature.StunnedUntil = 0;
        (creature.X, creature.Y, creature.HP, creature.Condition) = (creature.Home.X, creature.Home.Y, creature.MaxHP, Condition.Alive);
        area.TellCell(creature.Frame, new JObject { ["Cmd"] = "monLeash", ["monMapID"] = creature.MapID });
        area.TellCell(creature.Frame, new JObject { ["Cmd"] = "mtls", ["monMapID"] = creature.MapID, ["HP"] = creature.HP });
    }

    static void WarmThoseNear(Area area, Creature shrine)
    {
        if (shrine.Kind.Being.healNear is not { } warmth) return;
        foreach (var hero in area.In(shrine.Frame).Where(h => h.Condition != Condition.Dead
            && Distance(shrine, (h.X, h.Y)) < warmth.radius))
            hero.HP = Math.Min(hero.Stats.MaxHP, hero.HP + (int)(hero.Stats.MaxHP * warmth.perSecond));
    }

    public static void Hurt(Creature creature, Hero hero, int damage)
    {
        creature.Hate[hero.Uid] = creature.Hate.GetValueOrDefault(hero.Uid) + damage;
        creature.Condition = Condition.Combat;
        if (!hero.IsHidden && (creature.Prey == null || creature.Prey.IsCompanion && !hero.IsCompanion)) creature.Prey = hero;
    }

    /// <summary>They leave a player alone who has fallen, gone or changed his form.</summary>
    /// <param name="isGone">Whether he may come back before they fall. Then he has his share.</param>
    public static void Forget(Area area, Hero hero, bool isGone = false)
    {
        foreach (var creature in area.Creatures.Values)
        {
            if (!isGone) creature.Hate.Remove(hero.Uid);
            if (creature.Prey == hero) creature.Prey = null;
        }
    }

    /// <summary>Those who have lost their enemy turn to another one, or run home and are well again.</summary>
    public static void Calm(Area area, string frame)
    {
        foreach (var creature in area.Creatures.Values)
            if (creature.Frame == frame && creature is { Condition: Condition.Combat, Prey: null, Spars: false }
                && !TurnToAnother(area, creature))
                Leash(area, creature);
    }

    public static void Stun(GameWorld world, Area area, Creature creature, int milliseconds)
    {
        if (creature.Condition == Condition.Dead) return;
        creature.BreakOff();
        creature.StunnedUntil = Math.Max(creature.StunnedUntil, WorldClock.Now + milliseconds);
        TellStun(area, creature, 1);
        world.Clock.After(milliseconds, () => { if (creature.StunnedUntil <= WorldClock.Now) TellStun(area, creature, 0); });
    }

    static void TellStun(Area area, Creature creature, int status) => area.TellCell(creature.Frame,
        new JObject { ["Cmd"] = "statusEffect", ["targetString"] = creature.Target, ["status"] = status });

    public static void Die(GameWorld world, Area area, Creature creature, Hero killer)
    {
        if (creature.Condition == Condition.Dead) return;
        if (creature.Yields is { } yields) { yields(); return; }
        Fall(area, creature, killer);

        // A dungeon's monsters stay dead, so all of the party have won, also who fell and waits in another room.
        var winners = (area.Map.perParty ? area.Heroes : area.In(creature.Frame)).Where(h => !h.IsCompanion
            && (creature.Hate.ContainsKey(h.Uid) || h.Party is { } party && party.Members.Any(m => creature.Hate.ContainsKey(m.Uid))))
            .ToList();
        foreach (var winner in winners) Pay(world, winner, creature);

        creature.Hate.Clear();
        creature.Prey = null;
        if (creature.MapID < 0) { area.Creatures.Remove(creature.MapID); return; }
        if (area.Map.perParty) return;
        world.Clock.After(creature.Kind.Monster?.respawnMs ?? 30_000, () => world.MapPads.Refill(area, creature.MapID, creature));
    }

    /// <summary>Kills it, without a reward for anybody.</summary>
    public static void Fall(Area area, Creature creature, Hero killer)
    {
        creature.Condition = Condition.Dead;
        creature.BreakOff();
        creature.Auras.Clear();
        area.TellCell(creature.Frame, new JObject { ["Cmd"] = "entityDeath", ["targetString"] = creature.Target, ["HP"] = 0,
            ["efbTargetString"] = killer.Target });
    }

    /// <summary>
    /// Puts another monster on a pad, or none. Those who fight see the old one leave, for their map loads again only after the fight.
    /// </summary>
    public static void Replace(Area area, int pad, Creature? next, Hero editor)
    {
        if (area.Creatures.Remove(pad, out var old) && old.Condition != Condition.Dead
            && area.In(old.Frame).Any(static hero => hero.Condition == Condition.Combat))
        {
            if (next?.Frame == old.Frame) Leash(area, old);
            else Fall(area, old, editor);
        }
        if (next != null) area.Creatures[pad] = next;
    }

    public static void Return(Area area, Creature creature)
    {
        (creature.HP, creature.Condition, creature.X, creature.Y, creature.StunnedUntil) =
            (creature.MaxHP, Condition.Alive, creature.Home.X, creature.Home.Y, 0);
        area.Tell(new JObject { ["Cmd"] = "RespawnMon", ["monID"] = creature.Kind.ID, ["monMapID"] = creature.MapID,
            ["Frame"] = creature.Frame });
    }

    static void Pay(GameWorld world, Hero hero, Creature creature)
    {
        var (kind, monster) = (creature.Kind, creature.Kind.Monster);
        hero.Send(new JObject { ["Cmd"] = "mKill", ["targetString"] = creature.Target });
        var loot = new JArray();
        foreach (var drop in kind.Drops)
        {
            if (!world.Trouble.Lucky && Random.Shared.NextDouble() >= drop.rate || hero.Loot.Count >= 100) continue;
            var thing = drop.ID is { } id ? new Thing(id, 0) { Quantity = drop.qty ?? 1 } : null;
            if (thing != null && !Loot.HasRoom(hero, world.Data.Items[thing.ID])) continue;
            var gem = thing == null ? new Gem(world.NextNumber(), world.Data.Gems[drop.PatternID ?? 0]) : null;
            loot.Add(Loot.Add(world, hero, thing, gem));
        }
        int gold = monster == null ? 0 : Random.Shared.Next(monster.gold[0], monster.gold[1] + 1);
        Growth.Earn(world, hero, Boost(monster?.exp ?? 0, static drink => drink.exp), Boost(gold, static drink => drink.gold),
            monster?.classPoints ?? 0, hero.Frame == creature.Frame ? creature.MapID : -1, loot.Count > 0 ? loot : null);
        Loot.KeepResources(world, hero);
        Quests.Advance(world, hero, ObjectiveKind.Kill, kind.ID.ToString());
        if (monster == null) return;
        Tasks.Progress(world, hero, TaskKind.KillMonsters, kind.ID);
        Achievements.Earn(world, hero, feat => feat.monster, kind.ID);
        if (monster.boss == true) Tasks.Progress(world, hero, TaskKind.KillBoss, kind.ID);

        // The best of the drinks that the player carries counts.
        int Boost(int reward, Func<Boosts, float?> of) => (int)MathF.Round(reward * (1 + hero.Things.Values
            .Where(thing => !thing.Banked).Max(thing => world.Data.Items[thing.ID].boostValues is { } drink ? of(drink) ?? 0 : 0)));
    }

    [Request("getMonDrops")]
    static void Drops(GameWorld world, Hero hero, Request request)
    {
        if (!world.Data.Kinds.TryGetValue(request.Int(0), out var kind)) return;
        hero.Send(new JObject
        {
            ["Cmd"] = "getMonDrops", ["monID"] = kind.ID,
            ["ItemDrops"] = new JArray(kind.Drops.Where(d => d.ID != null).Select(d => new JObject
            {
                ["itemID"] = d.ID, ["Quantity"] = d.qty ?? 1, ["QtyMax"] = d.qty ?? 1, ["Rate"] = d.rate,
                ["ItemData"] = world.Data.ItemRecord(d.ID ?? 0)
            }))
        });
    }

    public static void Spawn(GameWorld world, Hero hero, int kindID, float x, float y)
    {
        if (hero.Area is not { } area || !world.Data.Kinds.TryGetValue(kindID, out var kind)
            || area.Creatures.Keys.Count(id => id < 0) >= 50) return;
        Add(world, hero, area, kind, --area.LastSummoned, x, y);
    }

    public static Creature Add(GameWorld world, Hero hero, Area area, Kind kind, int mapID, float x, float y)
    {
        var creature = new Creature(kind, new Spawn(area.Map.name, hero.Frame, mapID, kind.ID, x, y));
        area.Creatures[creature.MapID] = creature;
        area.TellCell(hero.Frame, new JObject { ["Cmd"] = "spawnMob", ["monBranch"] = creature.Record(world.Data), ["x"] = x, ["y"] = y,
            ["reload"] = false });
        return creature;
    }
}
