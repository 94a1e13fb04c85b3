namespace Everglow.PracticeServer;

/// <summary>An attack of a monster that waits for the report of a client.</summary>
sealed class PendingAttack(string node, MonsterStep? step, long until)
{
    /// <summary>The name in the client's report.</summary>
    public string Node => node;

    /// <summary>The step that hits the target; null for movements.</summary>
    public MonsterStep? Step => step;

    public long Until => until;

    /// <summary>Continues the attack when the client has reported the target's position; null for hits, which are reported later.</summary>
    public Action<float, float>? Answered { get; set; }

    public HashSet<Hero> Inside { get; } = [];
    public Dictionary<Hero, long> Next { get; } = [];
}

/// <summary>Attacks of monsters: questions to clients, messages that show them, and hits.</summary>
static class MonsterAttacks
{
    /// <summary>How long after its beginning the simple attack of a monster hurts.</summary>
    const int BiteLands = 550;

    /// <summary>How near a projectile has to come.</summary>
    const float Wide = 1.2f;

    static readonly string[] moves = ["MonsterLeap", "MonsterRetreat", "MonsterTeleport"];

    /// <summary>Starts an attack that is ready and in range; returns false if there is none.</summary>
    public static bool Start(GameWorld world, Area area, Creature creature, Hero prey)
    {
        long now = WorldClock.Now;
        // Companions have no client to ask, so only attacks without a question can target them.
        var ready = creature.Kind.Attacks.Where(a => creature.NextAttack.GetValueOrDefault(a.nam) <= now && Reaches(creature, prey, a)
            && (prey.Line != null || a.steps[0].MonReq == null)).ToList();
        if (ready.Count == 0) return false;

        Begin(world, area, creature, prey, ready[Random.Shared.Next(ready.Count)]);
        return true;
    }

    /// <summary>Whether all its attacks reach the target from its position.</summary>
    public static bool Reaches(Creature creature, Hero prey) => creature.Kind.Attacks.All(attack => Reaches(creature, prey, attack));

    static bool Reaches(Creature creature, Hero prey, MonsterAttack attack) =>
        MathF.Abs(prey.X - creature.X) <= attack.hrange && MathF.Abs(prey.Y - creature.Y) <= attack.vrange;

    public static void Begin(GameWorld world, Area area, Creature creature, Hero prey, MonsterAttack attack)
    {
        long now = WorldClock.Now;
        creature.NextAttack[attack.nam] = now + attack.everyMs;
        creature.NextStep = now + Length(attack.steps[0].MonReq);
        creature.Condition = Condition.Combat;
        creature.Direction = prey.X >= creature.X ? 1 : 0;
        Go(new Assault(world, area, creature, prey, attack.steps));
    }

    /// <summary>How long the attack keeps the monster busy, in milliseconds; areas on the ground need time to play.</summary>
    static int Length(JToken? question)
    {
        const float Round = 54;
        if (question?["Speed"] is not { } speed) return 1800;
        float seconds = (string?)question["Name"] switch
        {
            "TileMove" => Round / (float)speed, "TileWave" => 1.8f * (float)speed, _ => (float)speed
        };
        return 600 + (int)(1000 * seconds);
    }

    /// <summary>A running attack, with the values that its steps share.</summary>
    sealed record Assault(GameWorld World, Area Area, Creature By, Hero Prey, MonsterStep[] Steps)
    {
        readonly int breaks = By.Breaks;

        public Dictionary<string, JToken> Words { get; } = [];
        public (float X, float Y) Aim { get; set; } = Walking.Whereabouts(Prey);
        /// <summary>Of the bar on the ground that shows where it will hit.</summary>
        public float Length { get; set; }
        public List<(float X, float Y)> Spots { get; } = [];
        /// <summary>Whoever its projectile has met.</summary>
        public Hero? Touched { get; set; }
        public bool Over => By.Breaks != breaks;
    }

    static void Go(Assault assault, int at = 0)
    {
        for (; at < assault.Steps.Length && !assault.Over; at++)
        {
            var (step, next) = (assault.Steps[at], at + 1);
            // What it aims at one player alone misses who has hidden meanwhile.
            if (step.hit?.who == HitTarget.target && assault.Prey.IsHidden) return;
            if (step.MonReq is { } question)
            {
                Ask(assault, question, next);
                return;
            }
            switch (step.when)
            {
                case null: Show(assault, step); break;
                case StepWait.afterMs:
                    assault.By.NextStep = Math.Max(assault.By.NextStep, WorldClock.Now + step.afterMs ?? 0);
                    assault.World.Clock.After(step.afterMs ?? 0, () => { if (!assault.Over) Show(assault, step); });
                    return;
                case StepWait.hit: Fly(assault, step); return;
                // The remaining steps wait for reports about the areas that were just shown.
                default: Expect(assault.By, "HitStream", step, 7000); return;
            }
        }
    }

    static void Ask(Assault assault, JObject question, int next)
    {
        string name = (string)question["Name"]!;
        assault.Words["$target"] = assault.Prey.Target;
        // A position beside the monster that players can reach.
        assault.Words["$x"] = Random.Shared.Next(6, 11) * (assault.By.X > 0 ? -1 : 1);
        assault.Words["$y"] = Math.Clamp(Random.Shared.Next(-3, 4), -12 - assault.By.Y, -4 - assault.By.Y);
        if (moves.Contains(name))
        {
            var pending = Expect(assault.By, name, null, 3000);
            pending.Inside.Add(assault.Prey);
            pending.Answered = (x, y) => Arrive(assault, name, x, y, next);
        }
        // Damage over time ends with the animation, because clients do not report that a player is no longer inside when it is over.
        else Expect(assault.By, name, assault.Steps[next], assault.Steps[next].when == StepWait.inside ? Length(question) : 12_000);

        var message = new JObject
        {
            ["Cmd"] = "MonReq", ["TargetString"] = assault.By.Target, ["ReqTS"] = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(),
            ["Response"] = Steps.Fill(question, assault.Words)
        };
        if (moves.Contains(name)) assault.Prey.Send(message);
        else assault.Area.TellCell(assault.By.Frame, message);
    }

    static PendingAttack Expect(Creature creature, string node, MonsterStep? step, int milliseconds)
    {
        creature.Pending.RemoveAll(p => p.Node == node || p.Until < WorldClock.Now);
        var pending = new PendingAttack(node, step, WorldClock.Now + milliseconds);
        creature.Pending.Add(pending);
        return pending;
    }

    /// <summary>The client has reported both positions; the monster moves there and attacks.</summary>
    static void Arrive(Assault assault, string name, float x, float y, int next)
    {
        int side = assault.By.X < x ? -1 : 1;
        var (toX, toY) = name switch
        {
            "MonsterRetreat" => (assault.By.X + side * 6, assault.By.Y),
            "MonsterTeleport" => (x - side * 2.5f, y),
            _ => Monsters.PlaceAround(assault.Area, assault.By, assault.Prey, (x, y))
        };
        (assault.By.X, assault.By.Y) = Monsters.OnGround(toX, toY);
        assault.Words["$x"] = assault.By.X;
        assault.Words["$y"] = assault.By.Y;
        Go(assault, next);
    }

    static void Show(Assault assault, MonsterStep step)
    {
        var (area, creature) = (assault.Area, assault.By);
        // The bar on the ground no longer follows a player who steps aside.
        if (step.hit?.who != HitTarget.bar) assault.Aim = Walking.Whereabouts(assault.Prey);
        foreach (var bar in step.Attack!.Nodes.Where(n => (string?)n["Name"] == "AimTelegraph"))
        {
            assault.Length = (float)bar["Length"]!;
            assault.World.Clock.After((float)bar["Duration"]! * (float)bar["LockOn"]!,
                () => assault.Aim = Walking.Whereabouts(assault.Prey));
        }
        assault.Words["$target"] = assault.Prey.Target;
        assault.Words["$face"] = creature.Direction;
        assault.Words["$unixms"] = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        assault.Words.TryAdd("$id", assault.World.NextNumber());
        if (step.projectiles != null) assault.Words["$projectiles"] = new JArray(Bolt(assault));
        if (step.spots is { } spots) Mark(assault, spots);
        Strike(assault.World, area, creature, step, () => Targets(assault, step), assault.Words);
    }

    static IEnumerable<Hero> Targets(Assault assault, MonsterStep step)
    {
        var near = assault.Area.In(assault.By.Frame).Where(h => h.Settled);
        return step.hit?.who switch
        {
            HitTarget.target => [assault.Prey],
            HitTarget.touched => assault.Touched is { } met ? [met] : [],
            HitTarget.bar => near.Where(hero =>
                ToLine((assault.By.X, assault.By.Y), assault.Aim, Walking.Whereabouts(hero), assault.Length) < 1.4f),
            HitTarget.spots => near.Where(hero => assault.Spots.Any(spot => IsNear(hero, spot, 2.6f, 1.6f))),
            _ => []
        };
    }

    static bool IsNear(Hero hero, (float X, float Y) place, float width, float height) =>
        Walking.Whereabouts(hero) is var at && MathF.Abs(at.X - place.X) < width && MathF.Abs(at.Y - place.Y) < height;

    /// <summary>Sends one step and applies its hit.</summary>
    static void Strike(GameWorld world, Area area, Creature creature, MonsterStep step, Func<IEnumerable<Hero>> targets,
        Dictionary<string, JToken> words, int times = 1)
    {
        var struck = new List<Hero>();
        var message = Steps.Attack(step.Attack!, creature.Target, -1, words, world.Data, _ =>
        {
            var results = new List<(string, int, int, int)>();
            foreach (var hero in targets().Where(h => h.Condition != Condition.Dead && h.Frame == creature.Frame).ToList())
            {
                if (step.hit?.who == HitTarget.target && !hero.Spars && Random.Shared.NextSingle() < hero.Stats.Evasion)
                {
                    results.Add((hero.Target, Hits.Dodged, 0, hero.HP));
                    Health.Rouse(world, hero, false);
                    continue;
                }
                float power = (step.hit?.power ?? 0) * times * world.Trouble.Strong * Auras.Force(creature) * Auras.Harm(hero);
                int damage = Math.Max(1, (int)(2.5f * creature.Kind.Being.wDPS * power * (0.9f + 0.2f * Random.Shared.NextSingle())));
                if (creature.Yields != null) damage = Math.Min(damage, hero.HP - hero.Stats.MaxHP / 4);
                if (damage <= 0)
                {
                    creature.Yields!();
                    continue;
                }
                results.Add((hero.Target, 0, damage, Health.Hurt(world, hero, damage)));
                struck.Add(hero);
            }
            return results;
        });
        area.TellCell(creature.Frame, message);
        foreach (var hero in struck.Where(h => h.HP == 0))
            Health.Fall(world, hero, creature.Target, step.hit?.who == HitTarget.target ? BiteLands : 0);
    }

    static JObject Bolt(Assault assault)
    {
        var (x, y) = Way(assault);
        return new JObject { ["id"] = assault.Words["$id"], ["x"] = assault.By.X, ["y"] = assault.By.Y, ["dx"] = x, ["dy"] = y };
    }

    /// <summary>The direction towards the place that it aims at.</summary>
    static (float X, float Y) Way(Assault assault)
    {
        var (dx, dy) = (assault.Aim.X - assault.By.X, assault.Aim.Y - assault.By.Y);
        float length = Math.Max(0.1f, MathF.Sqrt(dx * dx + dy * dy));
        return (dx / length, dy / length);
    }

    /// <summary>Clients only show the projectile; it hits the first hero whom it meets on its way.</summary>
    static void Fly(Assault assault, MonsterStep step)
    {
        const int Often = 40;
        var bolt = assault.Steps.SelectMany(shown => shown.Attack?.Nodes ?? []).First(node => (string?)node["Name"] == "MonsterProjectile");
        var (start, way, speed) = ((assault.By.X, assault.By.Y), Way(assault), (float)bolt["Speed"]!);
        Move(0);

        void Move(float gone)
        {
            if (assault.Over || gone > (float)bolt["MaxDistance"]!) return;
            var (x, y) = (start.X + gone * way.X, start.Y + gone * way.Y);
            assault.Touched = assault.Area.In(assault.By.Frame).FirstOrDefault(hero => hero.Settled && hero.Condition != Condition.Dead
                && IsNear(hero, (x, y), Wide, Wide));
            if (assault.Touched != null) Show(assault, step);
            else assault.World.Clock.After(Often, () => Move(gone + speed * Often / 1000));
        }
    }

    static void Mark(Assault assault, int count)
    {
        for (int i = 0; i < count; i++)
            assault.Spots.Add(i == 0 ? assault.Aim : (assault.Aim.X + 12 * (Random.Shared.NextSingle() - 0.5f),
                assault.Aim.Y + 6 * (Random.Shared.NextSingle() - 0.5f)));
        assault.Words["$spots"] = new JArray(assault.Spots.SelectMany(s => new[] { s.X, s.Y }));
    }

    static float ToLine((float X, float Y) from, (float X, float Y) through, (float X, float Y) point, float length)
    {
        var (dx, dy) = (through.X - from.X, through.Y - from.Y);
        float way = Math.Max(0.1f, MathF.Sqrt(dx * dx + dy * dy));
        float along = ((point.X - from.X) * dx + (point.Y - from.Y) * dy) / way;
        return along < 0 || along > length ? float.MaxValue : MathF.Abs((point.X - from.X) * dy - (point.Y - from.Y) * dx) / way;
    }

    static Creature? Of(Hero hero, string target) =>
        hero.Area is { } area && target.StartsWith("m:", StringComparison.Ordinal) && int.TryParse(target.AsSpan(2), out int id)
        && area.Creatures.TryGetValue(id, out var creature) && creature.Frame == hero.Frame && creature.Condition != Condition.Dead
            ? creature : null;

    /// <summary>Monster, movement, position of the monster, position of its target.</summary>
    [Request("gmai")]
    static void Answer(GameWorld world, Hero hero, Request request)
    {
        if (Of(hero, request.Text(0)) is not { } creature) return;
        var pending = creature.Pending.Find(p => p.Node == request.Text(1) && p.Answered != null && p.Inside.Contains(hero));
        if (pending == null) return;
        creature.Pending.Remove(pending);
        pending.Answered!(request.Float(4), request.Float(5));
    }

    /// <summary>Monster and area; a third word "1" means escaped, "0" is followed by the number of hits.</summary>
    [Request("gmah")]
    static void Report(GameWorld world, Hero hero, Request request)
    {
        long now = WorldClock.Now;
        if (Of(hero, request.Text(0)) is not { } creature) return;
        if (creature.Pending.Find(p => p.Node == request.Text(1) && p.Until >= now && p.Answered == null) is not { Step: { } step } pending)
            return;
        if (step.when == StepWait.inside)
        {
            // The client reports both entering and leaving.
            if (!pending.Inside.Remove(hero)) { pending.Inside.Add(hero); Burn(world, hero, creature, pending, step); }
            return;
        }
        if (request.Text(2) == "1" || pending.Next.GetValueOrDefault(hero) > now) return;
        pending.Next[hero] = now + 200;
        Strike(world, hero.Area!, creature, step, () => [hero], [], Math.Clamp(request.Int(3, 1), 1, 4));
    }

    static void Burn(GameWorld world, Hero hero, Creature creature, PendingAttack pending, MonsterStep step)
    {
        if (!pending.Inside.Contains(hero) || pending.Until < WorldClock.Now || !creature.Pending.Contains(pending)
            || Of(hero, creature.Target) != creature || hero.Condition == Condition.Dead)
            return;
        long wait = pending.Next.GetValueOrDefault(hero) - WorldClock.Now;
        if (wait <= 0)
        {
            Strike(world, hero.Area!, creature, step, () => [hero], []);
            wait = step.hit?.everyMs ?? 1000;
            pending.Next[hero] = WorldClock.Now + wait;
        }
        world.Clock.After(wait, () => Burn(world, hero, creature, pending, step));
    }
}
