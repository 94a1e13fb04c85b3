namespace Everglow.PracticeServer;

/// <summary>A player that the server controls; those of a crowd have no lines to say.</summary>
sealed class Companion(Hero hero, Character? words)
{
    public Hero Hero => hero;
    public Character Words => words!;

    /// <summary>Increased by every new plan, which ends older ones.</summary>
    public int Plan { get; set; }

    /// <summary>When he has said what. Of several lines he takes the one that was not heard for longest.</summary>
    public Dictionary<string, long> Said { get; } = [];

    /// <summary>Until when he fights without a word.</summary>
    public long SilentUntil { get; set; }

    public (float X, float Y) Stand => (Words.stand.x, Words.stand.y);
}

/// <summary>Wrenna and Tobin, whom the server controls like players.</summary>
sealed class Companions(GameWorld world)
{
    // Clients move them in whole units per second: six here, where players run nine.
    const float Pace = 6 / 0.62f;
    const int StepMs = 500;

    /// <summary>How long they say nothing in a fight after each line, or the chat would hold nothing else.</summary>
    const int Breath = 90_000;

    readonly List<Companion> all = [];
    readonly Dictionary<Moment, long> rests = [];

    public Hero First => all[0].Hero;

    /// <summary>Whether that is the name of a player that the server controls.</summary>
    public bool IsOne(string name) => world.Find(name) is { IsCompanion: true };

    public void Arrive()
    {
        foreach (var words in world.Data.Chat.companions)
        {
            var hero = new Hero(words.uid, words.Name) { IsCompanion = true, Gender = words.strGender, Level = words.intLevel,
                Title = words.title };
            hero.Look = new JObject { ["SkinColor"] = words.SkinColor, ["EyeColor"] = words.EyeColor, ["HairColor"] = words.HairColor,
                ["BaseColor"] = words.BaseColor, ["TrimColor"] = words.TrimColor, ["AccessoryColor"] = words.AccessoryColor };
            Accounts.Wear(hero, world.Data.Hair.First(h => h.HairID == words.HairID));
            Things.Own(world, hero, words.classItem, 0).Equipped = true;
            foreach (int item in words.equips.Values) Things.Own(world, hero, item, 1).Equipped = true;
            Balance.Refresh(hero, world.Data);
            (hero.HP, hero.RP) = (hero.Stats.MaxHP, hero.Stats.MaxRP);

            var companion = new Companion(hero, words);
            all.Add(companion);
            world.Heroes[hero.Name] = hero;
            world.Enter(hero, world.Data.Maps[words.stand.map], words.stand.Frame, "Spawn", companion.Stand);
            Idle(companion);
        }
    }

    /// <summary>Handles a chat message; the companion that it is meant for answers on the same channel after a short time.</summary>
    public void Heard(Hero speaker, string text, string channel, Hero? to)
    {
        if (speaker.IsCompanion) return;
        string line = $" {new string([.. text.ToLowerInvariant().Select(c => char.IsLetterOrDigit(c) ? c : ' ')])} ";
        var near = all.Where(c => to != null ? c.Hero == to : c.Hero.Party is { } party && party == speaker.Party
            || channel == "zone" && (Sees(c, speaker) || c.Hero.IsDueling && c.Hero.Area == speaker.Area)).ToList();
        var named = near.Where(c => to != null || line.Contains($" {c.Hero.Name.ToLowerInvariant()} ")).ToList();
        foreach (var companion in named.Count > 0 ? named : near.Where(static c => !c.Hero.IsDueling))
        {
            var answer = companion.Words.answers.FirstOrDefault(a => a.words.Any(w => line.Contains($" {w}")));
            if (answer == null && named.Count == 0) continue;
            world.Clock.After(2000, () =>
            {
                if (companion.Hero.IsDueling) { Duels.TellBusy(speaker, companion.Hero); return; }
                Speak(companion, answer?.say ?? companion.Words.fallback, speaker, channel);
                if (answer?.@do is { } act) Run(companion, world.Data.Chat.acts[act], speaker);
            });
            return;
        }
    }

    public void SawSettle(Hero hero)
    {
        if (hero.Area?.Map.name != "tallowby" || hero.IsGreeted) return;
        hero.IsGreeted = true;
        Moment("player's first arrival", hero);
    }

    public void SawQuest(Hero hero, int id, bool done) => Moment($"quest {id} {(done ? "completed" : "accepted")}", hero);

    public void SawFall(Hero hero)
    {
        if (!hero.IsCompanion) Moment("player dies beside them", hero);
    }

    public void SawEnter(Hero hero, Map map)
    {
        if (map.name == "mumblewood" && hero.Party != null) Moment("party enters mumblewood", hero);
    }

    void Moment(string when, Hero hero)
    {
        foreach (var moment in world.Data.Chat.moments.Where(m => m.when == when))
        {
            if (rests.GetValueOrDefault(moment) > WorldClock.Now) continue;
            var near = all.Where(c => moment.who is "both" or "either" || c.Hero.Name == moment.who)
                .Where(c => when.StartsWith("party", StringComparison.Ordinal) ? c.Hero.Party == hero.Party : Sees(c, hero)).ToList();
            if (near.Count > 0) rests[moment] = WorldClock.Now + (moment.restMs ?? 0);
            foreach (var companion in moment.who == "either" ? near.Take(1) : near)
                world.Clock.After(moment.afterMs ?? 0, () => Run(companion, moment.@do, hero));
        }
    }

    static bool Sees(Companion companion, Hero hero) => companion.Hero.Area == hero.Area && companion.Hero.Frame == hero.Frame;

    void Idle(Companion companion) => world.Clock.After(Random.Shared.Next(70_000, 160_000), () =>
    {
        if (companion.Hero.Area?.In(companion.Hero.Frame).Any(h => h.Line != null) == true)
            Speak(companion, companion.Words.idle, null);
        Idle(companion);
    });

    void Speak(Companion companion, string[] lines, Hero? to, string channel = "zone")
    {
        string line = lines.OrderBy(line => companion.Said.GetValueOrDefault(line)).ThenBy(static _ => Random.Shared.Next()).First();
        companion.Said[line] = WorldClock.Now;
        Talking.Say(world, companion.Hero, line.Replace("@name", to?.Name ?? "you"), channel, to?.Name ?? "");
    }

    void Run(Companion companion, Act[] steps, Hero asker)
    {
        // Merely saying something does not interrupt a walk. Walks end at home.
        bool leaves = steps.Any(s => s.walk != null || s.area != null || s.fight != null);
        if (leaves) companion.Plan++;
        int plan = companion.Plan;
        Next(companion, steps, 0, asker, plan, () => { if (leaves && companion.Plan == plan) GoHome(companion); });
    }

    void Next(Companion companion, Act[] steps, int at, Hero asker, int plan, Action end)
    {
        if (companion.Plan != plan) return;
        if (at >= steps.Length) { end(); return; }
        var (hero, step) = (companion.Hero, steps[at]);
        void Then(double wait) => world.Clock.After(wait, () => Next(companion, steps, at + 1, asker, plan, end));

        if (step.say is { } list) Speak(companion, companion.Words.Lines(list)!, asker);
        if (step.emotea is { } emote) Talking.Emote(world, hero, emote);
        if (step.pi != null && hero.Party is not { HasBegun: true } && asker.Party?.Members.Contains(hero) != true)
            Parties.Invite(world, hero, asker);

        if (step.walk is { } walk)
        {
            var (x, y) = walk is JArray ? ((float)walk[0]!, (float)walk[1]!) : companion.Stand;
            Walk(companion, x, y, plan, () => Then(0));
        }
        else if (step.area is [var map, var frame, var pad])
        {
            world.Enter(hero, world.Data.Maps[map], frame, pad);
            Then(1500);
        }
        else if (step.cell is [var cell, var place])
            world.Clock.After(step.afterMs ?? 0, () =>
            {
                if (companion.Plan == plan && hero.Area is { } here)
                    Walking.Place(world, hero, cell, place, here.PlaceFor(hero, cell, here.Map.Pad(cell, place)), false);
                Then(0);
            });
        else if (step.fight is JArray kinds)
            Fight(companion, [.. kinds.Select(k => (int)k)], WorldClock.Now + (step.forMs ?? 240_000), plan, () => Then(0));
        else if (step.fight != null)
        {
            Duels.Start(world, hero, asker);
            Then(300);
        }
        else Then(step.waitMs ?? 300);
    }

    void GoHome(Companion companion)
    {
        var stand = companion.Words.stand;
        if (companion.Hero.Area?.Map.name == stand.map) return;
        world.Enter(companion.Hero, world.Data.Maps[stand.map], stand.Frame, "Spawn", companion.Stand);
    }

    /// <summary>Walks back to his usual place, unless he has something else to do.</summary>
    public void Return(Hero hero)
    {
        if (all.Find(it => it.Hero == hero) is not { } companion || hero.Area?.Map.name != companion.Words.stand.map
            || hero.Frame != companion.Words.stand.Frame)
            return;
        Walk(companion, companion.Stand.X, companion.Stand.Y, companion.Plan, () => { });
    }

    public void Walk(Companion companion, float x, float y, int plan, Action then)
    {
        if (companion.Plan != plan || companion.Hero.Area == null) return;
        if (Step(companion.Hero, x, y) is > 0 and var time) world.Clock.After(time, () => Walk(companion, x, y, plan, then));
        else then();
    }

    /// <summary>Lets a hero without a client take a step to a place, or stand still there.</summary>
    /// <returns>The time that it takes, in milliseconds; 0 if he is there.</returns>
    public static int Step(Hero hero, float x, float y)
    {
        var (dx, dy) = (x - hero.X, y - hero.Y);
        float away = MathF.Sqrt(dx * dx + dy * dy);
        if (away < 0.05f)
        {
            if ((hero.DirectionX, hero.DirectionY) == (0, 0)) return 0;
            (hero.X, hero.Y, hero.DirectionX, hero.DirectionY) = (x, y, 0, 0);
            hero.Area?.TellCell(hero.Frame, Walking.Movement(hero), hero);
            return 0;
        }

        // Clients receive the start of each step and continue the movement until the next one.
        int time = Math.Clamp((int)(away / Pace * 1000), 1, StepMs);
        (hero.DirectionX, hero.DirectionY, hero.Facing, hero.Pose) = (dx / away, dy / away, dx >= 0 ? 1 : -1, null);
        hero.Area?.TellCell(hero.Frame, Walking.Movement(hero), hero);
        hero.X += hero.DirectionX * Pace * time / 1000;
        hero.Y += hero.DirectionY * Pace * time / 1000;
        return time;
    }

    void Fight(Companion companion, int[] kinds, long until, int plan, Action then)
    {
        var hero = companion.Hero;
        if (companion.Plan != plan || hero.Area is not { } area) return;
        if (WorldClock.Now > until) { then(); return; }
        if (hero.Condition == Condition.Dead)
        {
            world.Clock.After(6000, () =>
            {
                Health.Revive(world, hero, new Request("resPlayerTimed", []));
                Fight(companion, kinds, until, plan, then);
            });
            return;
        }

        // Companions fight only where a player can see it, and help their party first.
        var prey = area.In(hero.Frame).Any(h => h.Line != null)
            ? area.Creatures.Values.Where(c => c.Frame == hero.Frame && c.Condition != Condition.Dead && c.Reaction == Reaction.Hostile
                && kinds.Contains(c.Kind.ID)).OrderBy(c => c.Prey?.Party is not { } party || party != hero.Party || c.Prey == hero)
                .ThenBy(c => Monsters.Distance(c, (hero.X, hero.Y))).FirstOrDefault() : null;
        if (prey == null) world.Clock.After(2000, () => Fight(companion, kinds, until, plan, then));
        else
            Walk(companion, prey.X + (hero.X < prey.X ? -2.5f : 2.5f), prey.Y, plan, () =>
            {
                Casts.Use(world, hero, 0, prey);
                if (WorldClock.Now > companion.SilentUntil && Random.Shared.Next(8) == 0)
                {
                    Speak(companion, companion.Words.fight, null);
                    companion.SilentUntil = WorldClock.Now + Breath;
                }
                world.Clock.After(2000, () => Fight(companion, kinds, until, plan, then));
            });
    }
}
