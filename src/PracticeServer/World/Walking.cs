namespace Everglow.PracticeServer;

/// <summary>Movement: steps, cells, maps, and teleporting to other players.</summary>
static class Walking
{
    const float RushPace = 2.5f, CompanionPace = 0.67f;
    const int AtOnce = 200, LongestWay = 600;
    // In units of the cell, each second.
    const float Run = 9 / 0.62f;

    /// <summary>Position, direction, footprint on maps that measure it, and the direction that the figure faces.</summary>
    [Request("mv")]
    static void Move(GameWorld world, Hero hero, Request request)
    {
        // While the client loads another cell it may still send steps in the old one.
        if (hero.Area is not { } area || hero.Condition == Condition.Dead || !hero.Settled) return;
        var (x, y) = (Math.Clamp(request.Float(2), -1, 1), Math.Clamp(request.Float(3), -1, 1));
        // Stopping or turning ends the run towards an enemy.
        hero.Rushes = (x, y) != (0, 0)
            && (WorldClock.Now - hero.RushedAt < AtOnce || hero.Rushes && x * hero.DirectionX + y * hero.DirectionY > 0.8f);
        (hero.X, hero.Y, hero.DirectionX, hero.DirectionY) = (request.Float(0), request.Float(1), x, y);
        if ((x, y) != (0, 0)) (hero.Pose, hero.LastStep) = (null, WorldClock.Now);
        if (request.Count % 2 == 1) hero.Facing = request.Text(request.Count - 1) == "-1" ? -1 : 1;
        area.TellCell(hero.Frame, Movement(hero), hero);
    }

    /// <summary>Running towards an enemy makes the player faster, except in combat.</summary>
    [Request("startCharge")]
    static void Rush(GameWorld world, Hero hero, Request request)
    {
        if (hero.Condition != Condition.Alive) return;
        (hero.RushedAt, hero.Rushes) = (WorldClock.Now, (hero.DirectionX, hero.DirectionY) != (0, 0));
        if (hero.Rushes) hero.Area?.TellCell(hero.Frame, Movement(hero), hero);
    }

    /// <summary>The speed is a share of the normal one, including auras and the run towards an enemy.</summary>
    public static JObject Movement(Hero hero) => new()
    {
        ["Cmd"] = "movement", ["PlayerID"] = hero.Uid, ["position"] = new JObject { ["x"] = hero.X, ["y"] = hero.Y },
        ["direction"] = new JObject { ["x"] = hero.DirectionX, ["y"] = hero.DirectionY },
        ["speed"] = Pace(hero)
    };

    static float Pace(Hero hero) => Balance.Speed(hero) * (hero.IsCompanion ? CompanionPace : hero.Rushes ? RushPace : 1);

    /// <summary>Where a hero is by now. His client reports a straight walk only twice in a second.</summary>
    public static (float X, float Y) Whereabouts(Hero hero)
    {
        if (hero.Line == null) return (hero.X, hero.Y);
        float way = Run * Pace(hero) * Math.Min(LongestWay, WorldClock.Now - hero.LastStep) / 1000;
        return (hero.X + hero.DirectionX * way, hero.Y + hero.DirectionY * way);
    }

    [Request("stopWalk")]
    static void Stop(GameWorld world, Hero hero, Request request)
    {
        (hero.DirectionX, hero.DirectionY) = (0, 0);
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "stopWalk", ["uid"] = hero.Uid }, hero);
    }

    [Request("moveToCell")]
    static void ToCell(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area || request.Text(2) is { Length: > 0 } map
            && !map.Equals(area.Map.name, StringComparison.OrdinalIgnoreCase)) return;
        var (cell, pad) = (request.Text(0), request.Text(1));
        if (!area.Map.cells.ContainsKey(cell))
        {
            Talking.Warn(hero, $"Map {area.Map.name}: the cell {cell} does not exist.");
            return;
        }
        // "Custom" keeps the player's present position.
        bool stays = pad == "Custom" || hero.IsPlaced && cell == hero.Frame;
        hero.IsPlaced = false;
        Place(world, hero, cell, pad, stays ? (hero.X, hero.Y) : area.PlaceFor(hero, cell, area.Map.Pad(cell, pad)), false);
    }

    /// <summary>Moves a player to a cell of the present map and tells all others.</summary>
    public static void Place(GameWorld world, Hero hero, string cell, string pad, (float X, float Y) at, bool goTo)
    {
        var area = hero.Area!;
        Casts.Interrupt(hero);
        hero.Pose = null;
        Monsters.Forget(area, hero, isGone: true);
        Monsters.Calm(area, hero.Frame);
        if (cell != hero.Frame) (hero.LeftFrame, hero.LeftAt) = (hero.Frame, WorldClock.Now);
        (hero.Frame, hero.Pad, hero.X, hero.Y, hero.DirectionX, hero.DirectionY, hero.Settled) = (cell, pad, at.X, at.Y, 0, 0,
            hero.IsCompanion);

        hero.Send(new JObject
        {
            ["Cmd"] = "CellJoin", ["Frame"] = cell, ["Pad"] = pad, ["x"] = at.X, ["y"] = at.Y, ["isGoTo"] = goTo,
            // Where the map names no places, players step aside by themselves.
            ["serverSpawn"] = area.Map.Places(cell).Length > 0,
            ["entities"] = new JArray(area.In(cell).Where(h => h != hero).Select(Records.State)
                .Concat(area.Creatures.Values.Where(c => c.Frame == cell).Select(Records.State))),
            ["monsterSpawns"] = new JArray(area.Creatures.Values.Where(c => c.MapID < 0 && c.Frame == cell)
                .Select(c => c.Record(world.Data)))
        });
        area.Tell(Shapes.Tell(hero, new JObject
        {
            ["Cmd"] = "CellMove", ["unm"] = hero.Name, ["x"] = at.X, ["y"] = at.Y, ["Frame"] = cell, ["Pad"] = pad,
            ["auraIcons"] = new JArray(hero.Auras.Select(Auras.Icon))
        }), hero);
    }

    [Request("MoveOK")]
    static void Settle(GameWorld world, Hero hero, Request request)
    {
        hero.Settled = hero.Area != null;
        if (hero.Area is { } area && (area.Owner ?? hero) == hero) hero.Stood = (area.Map.name, hero.Frame, hero.Pad);
        Talking.TellPoses(hero);
        Machines.TellShown(world, hero);
        world.Companions.SawSettle(hero);
    }

    /// <summary>The words are player, map, instance, cell and pad.</summary>
    [Request("tfer")]
    public static void ToArea(GameWorld world, Hero hero, Request request)
    {
        if (hero.Condition == Condition.Dead) return;
        if (world.Data.Find(request.Text(1), request.Text(3), request.Text(4)) is not { } place)
        {
            Talking.Warn(hero, $"Map \"{request.Text(1)}\" does not exist.");
            return;
        }
        if (place.Map.IsHouse && !Houses.Has(hero)) { Talking.Warn(hero, "You need a house for that. Corbin sells houses."); return; }
        // What was lost on the line until now, the player would miss on the next map.
        hero.Send(hero.Quests.Record(world.Data));
        Things.Tell(hero, hero.Things.Values.Where(t => !t.Equipped && !world.Data.Items[t.ID].IsWorn).Select(t => t.ID), world.Data);
        if (place.Map.IsHouse) Houses.Enter(world, hero, hero);
        else world.Enter(hero, place.Map, place.Cell, place.Pad);
    }

    [Command("stuck")]
    static void ToFountain(GameWorld world, Hero hero, Request request) =>
        ToArea(world, hero, new Request("tfer", [hero.Name, "tallowby", "", "Enter", "Spawn"]));

    [Request("GoToPlayer")]
    static void ToPlayer(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is not { Area: not null } other || other == hero)
            Talking.Warn(hero, "Nobody of that name is about.");
        else if (!other.Preferences["Goto"] && !hero.IsStaff) Talking.Warn(hero, $"{other.Name} would rather be alone.");
        else Join(world, hero, other);
    }

    static void Join(GameWorld world, Hero hero, Hero other)
    {
        var area = other.Area!;
        var beside = area.PlaceFor(hero, other.Frame, (other.X, other.Y));
        if (hero.Area == area) Place(world, hero, other.Frame, other.Pad, beside, true);
        else world.Enter(hero, area.Map, other.Frame, other.Pad, beside, area.Host);
    }

    [Request("si")]
    static void Summon(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is not { } other || other == hero) { Talking.Warn(hero, "Nobody of that name is about."); return; }
        if (!hero.Friends.Contains(other.Uid) && (hero.Party == null || hero.Party != other.Party) && !hero.IsStaff)
        {
            Talking.Warn(hero, $"{other.Name} comes only to friends and to the party.");
            return;
        }
        other.Send(new JObject { ["Cmd"] = "summonInvite", ["summonerName"] = hero.Name, ["summonerID"] = hero.Uid });
        if (other.IsCompanion) Join(world, other, hero);
        else Talking.Notice(hero, $"{other.Name} has been asked.");
    }

    [Request("sa")]
    static void AcceptSummon(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area == null) return;
        if (world.Find(request.Int(0)) is { Area: not null } other) Join(world, hero, other);
        else Talking.Warn(hero, $"{world.Accounts.Player(request.Int(0))?.Name ?? "Whoever asked"} has left.");
    }

    [Request("sd")]
    static void DeclineSummon(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Int(0)) is { } other) Talking.Notice(other, $"{hero.Name} would rather not.");
    }
}
