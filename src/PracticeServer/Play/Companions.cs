using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Wrenna and Tobin, whom the server plays like any other player.</summary>
sealed class Companions(GameWorld world)
{
    // Clients walk them at whole units of the world a second: six here, where players run nine.
    const float Pace = 6 / 0.62f, PaceShare = 0.67f;
    const int StepMs = 500;

    readonly List<Companion> all = [];
    readonly HashSet<int> greeted = [];

    sealed class Companion(Hero hero, JObject words)
    {
        public Hero Hero => hero;
        public JObject Words => words;

        /// <summary>Grows with every new plan, so that older plans end.</summary>
        public int Plan { get; set; }

        public (float X, float Y) Stand => ((float)words["stand"]!["x"]!, (float)words["stand"]!["y"]!);
    }

    public Hero First => all[0].Hero;

    /// <summary>Whether a name belongs to somebody whom the server plays.</summary>
    public bool IsOne(string name) => world.Find(name) is { IsCompanion: true };

    public void Arrive()
    {
        foreach (var words in world.Data.Chat["companions"]!.Cast<JObject>())
        {
            var hero = new Hero((int)words["uid"]!, (string)words["Name"]!) { IsCompanion = true, Gender = (string)words["strGender"]!,
                Level = (int)words["intLevel"]!, Title = (string)words["title"]! };
            foreach (var colour in new[] { "SkinColor", "HairColor", "EyeColor", "BaseColor", "TrimColor", "AccessoryColor" })
                hero.Look[colour] = words[colour];
            Accounts.Wear(hero, (JObject)world.Data.HairShop[1]["hair"]!.First(h => (int)h["HairID"]! == (int)words["HairID"]!));
            Things.Own(world, hero, (int)words["classItem"]!, 0).Equipped = true;
            foreach (var item in ((JObject)words["equips"]!).Properties()) Things.Own(world, hero, (int)item.Value, 1).Equipped = true;
            Balance.Refresh(hero, world.Data);
            (hero.HP, hero.RP) = (hero.Stats.MaxHP, hero.Stats.MaxRP);

            var companion = new Companion(hero, words);
            all.Add(companion);
            world.Heroes[hero.Name] = hero;
            world.Enter(hero, world.Data.Maps[(string)words["stand"]!["map"]!], (string)words["stand"]!["Frame"]!, "Spawn", companion.Stand);
            Idle(companion);
        }
    }

    // --- extras, to see how many people a square can hold ---

    readonly List<Companion> crowd = [];

    /// <summary>Fills the square with this many dressed strangers who walk about; 0 sends them home.</summary>
    public void Crowd(int count)
    {
        for (; crowd.Count > count; crowd.RemoveAt(crowd.Count - 1))
        {
            crowd[^1].Plan++;
            world.Depart(crowd[^1].Hero);
        }
        while (crowd.Count < count) crowd.Add(Extra(crowd.Count + 1));
    }

    Companion Extra(int number)
    {
        var extra = new Companion(Stranger(number), []);
        world.Enter(extra.Hero, world.Data.Maps["tallowby"], "Enter", "Spawn", Spot(Random.Shared, null));
        Stroll(extra);
        return extra;
    }

    Hero Stranger(int number)
    {
        var (data, random) = (world.Data, new Random(number));
        var hero = new Hero(10_000 + number, $"Extra {number}") { IsCompanion = true, Gender = random.Next(2) == 0 ? "M" : "F" };
        foreach (var colour in new[] { "SkinColor", "HairColor", "EyeColor", "BaseColor", "TrimColor", "AccessoryColor" })
            hero.Look[colour] = random.Next(0x1000000);
        var hairs = data.HairShop[1]["hair"]!.Where(h => (string?)h["sGen"] == hero.Gender).ToList();
        Accounts.Wear(hero, (JObject)hairs[random.Next(hairs.Count)]);
        Things.Own(world, hero, 1041 + random.Next(3), 0).Equipped = true;
        foreach (var spot in new[] { 2, 3, 4, 7 })
        {
            var fitting = data.Item.Values.Where(i => (int)i["EquipSpot"]! == spot && (int?)i["MobileCompatibility"] == 2 && (int)i["Cost"]! > 0).ToList();
            Things.Own(world, hero, (int)fitting[random.Next(fitting.Count)]["ID"]!, 1).Equipped = true;
        }
        Balance.Refresh(hero, data);
        (hero.HP, hero.RP) = (hero.Stats.MaxHP, hero.Stats.MaxRP);

        world.Heroes[hero.Name] = hero;
        return hero;
    }

    readonly List<Hero> helpers = [];

    /// <summary>Lets that many strangers fight the monster that a player spars with, all skills at once; 0 sends them home.</summary>
    public void Help(Hero player, int count)
    {
        const int First = 501;
        foreach (var helper in helpers) world.Depart(helper);
        helpers.Clear();
        if (player.Area is not { } area) return;
        var (x, y) = area.Map.Pad(player.Frame, "Spawn");
        for (var i = 0; i < count; i++)
        {
            var (hero, side) = (Stranger(First + i), i % 2 == 0 ? -1 : 1);
            helpers.Add(hero);
            world.Enter(hero, area.Map, player.Frame, "Spawn", (x + 3 + side * (6 + i / 2 % 3 * 3), Math.Clamp(y + 5 - 1.4f * i, -16, -3)));
            Assist(hero);
        }
    }

    void Assist(Hero hero) => world.Clock.After(Random.Shared.Next(600, 2600), () =>
    {
        if (hero.Area is null) return;
        if (Sparring.Foe(hero) is { } foe) Fights.Use(world, hero, Random.Shared.Next(5), foe);
        Assist(hero);
    });

    void Stroll(Companion extra)
    {
        var plan = extra.Plan;
        var (x, y) = Spot(Random.Shared, (extra.Hero.X, extra.Hero.Y));
        Walk(extra, x, y, plan, () => world.Clock.After(Random.Shared.Next(500, 4000), () =>
        {
            if (extra.Plan == plan) Stroll(extra);
        }));
    }

    /// <summary>Somewhere on the square that a straight way leads to without wet feet.</summary>
    static (float X, float Y) Spot(Random random, (float X, float Y)? from)
    {
        (float X, float Y) to = default;
        for (var tries = 0; tries < 50; tries++)
        {
            to = (random.Next(-28, 29), random.Next(-16, -3));
            if (!CrossesFountain(from ?? to, to)) break;
        }
        return to;
    }

    static bool CrossesFountain((float X, float Y) from, (float X, float Y) to)
    {
        for (var share = 0f; share <= 1; share += 0.02f)
            if (MathF.Abs(from.X + (to.X - from.X) * share) < 6 && from.Y + (to.Y - from.Y) * share is > -11.5f and < -7) return true;
        return false;
    }

    // --- what they notice ---

    /// <summary>Somebody said something; whoever it is meant for answers after a moment.</summary>
    public void Heard(Hero speaker, string text, Hero? to)
    {
        if (speaker.IsCompanion) return;
        var line = $" {new string([.. text.ToLowerInvariant().Select(c => char.IsLetterOrDigit(c) ? c : ' ')])} ";
        var near = all.Where(c => to is null ? c.Hero.Area == speaker.Area && c.Hero.Frame == speaker.Frame || c.Hero.Party is { } p
            && p == speaker.Party : c.Hero == to).ToList();
        var named = near.Where(c => to is not null || line.Contains($" {c.Hero.Name.ToLowerInvariant()} ")).ToList();
        foreach (var companion in named.Count > 0 ? named : near)
        {
            var answer = companion.Words["answers"]!.FirstOrDefault(a => a["words"]!.Any(w => line.Contains($" {w}")));
            if (answer is null && named.Count == 0) continue;
            world.Clock.After(2000, () =>
            {
                Speak(companion, Pick(answer?["say"] ?? companion.Words["fallback"]!), speaker, to is not null);
                if ((string?)answer?["do"] is { } act) Run(companion, (JArray)world.Data.Chat["acts"]![act]!, speaker);
            });
            return;
        }
    }

    public void SawSettle(Hero hero)
    {
        if (hero.Area?.Map.Name != "tallowby" || !greeted.Add(hero.Uid)) return;
        Moment("player's first arrival", hero);
    }

    public void SawQuest(Hero hero, int id, bool done) => Moment($"quest {id} {(done ? "completed" : "accepted")}", hero);

    public void SawFall(Hero hero)
    {
        if (!hero.IsCompanion) Moment("player dies beside them", hero);
    }

    public void SawEnter(Hero hero, Map map)
    {
        if (map.Name == "mumblewood" && hero.Party is not null) Moment("party enters mumblewood", hero);
    }

    void Moment(string when, Hero hero)
    {
        foreach (var moment in world.Data.Chat["moments"]!.Where(m => (string?)m["when"] == when))
        {
            var who = (string)moment["who"]!;
            var near = all.Where(c => who is "both" or "either" || c.Hero.Name == who)
                .Where(c => when.StartsWith("party", StringComparison.Ordinal) ? c.Hero.Party == hero.Party : Sees(c, hero)).ToList();
            foreach (var companion in who == "either" ? near.Take(1) : near)
                world.Clock.After((double?)moment["afterMs"] ?? 0, () => Run(companion, (JArray)moment["do"]!, hero));
        }
    }

    static bool Sees(Companion companion, Hero hero) => companion.Hero.Area == hero.Area && companion.Hero.Frame == hero.Frame;

    void Idle(Companion companion) => world.Clock.After(Random.Shared.Next(70_000, 160_000), () =>
    {
        if (companion.Hero.Area?.In(companion.Hero.Frame).Any(h => h.Line is not null) == true)
            Speak(companion, Pick(companion.Words["idle"]!), null, false);
        Idle(companion);
    });

    // --- what they do ---

    static string Pick(JToken lines) => (string)lines[Random.Shared.Next(lines.Count())]!;

    void Speak(Companion companion, string line, Hero? to, bool whisper) =>
        Talking.Say(world, companion.Hero, line.Replace("@name", to?.Name ?? "you"), whisper ? "whisper" : "zone", to?.Name ?? "");

    void Run(Companion companion, JArray steps, Hero asker)
    {
        // A word in passing does not end a walk; a walk ends at home.
        if (steps.Any(s => (s["walk"] ?? s["area"] ?? s["fight"]) is not null))
        {
            companion.Plan++;
            steps = [.. steps, new JObject { ["home"] = true }];
        }
        Next(companion, steps, 0, asker, companion.Plan);
    }

    void Next(Companion companion, JArray steps, int at, Hero asker, int plan)
    {
        if (at >= steps.Count || companion.Plan != plan) return;
        var (hero, step) = (companion.Hero, steps[at]);
        void Then(double wait) => world.Clock.After(wait, () => Next(companion, steps, at + 1, asker, plan));

        if ((string?)step["say"] is { } list) Speak(companion, Pick(companion.Words[list]!), asker, false);
        if ((string?)step["emotea"] is { } emote) Talking.Emote(hero, emote);
        if (step["pi"] is not null && hero.Party is null && asker.Party?.Members.Contains(hero) != true) Social.Invite(world, hero, asker);

        if (step["home"] is not null) GoHome(companion);
        else if (step["walk"] is { } walk)
        {
            var (x, y) = walk is JArray ? ((float)walk[0]!, (float)walk[1]!) : companion.Stand;
            Walk(companion, x, y, plan, () => Then(0));
        }
        else if (step["area"] is { } area)
        {
            world.Enter(hero, world.Data.Maps[(string)area[0]!], (string)area[1]!, (string)area[2]!);
            Then(1500);
        }
        else if (step["cell"] is { } cell)
            world.Clock.After((double?)step["afterMs"] ?? 0, () =>
            {
                if (companion.Plan == plan && hero.Area is { } here)
                    Walking.Place(world, hero, (string)cell[0]!, (string)cell[1]!, here.Map.Pad((string)cell[0]!, (string)cell[1]!), false);
                Then(0);
            });
        else if ((string?)(step["fight"] as JValue) == "$asker")
        {
            Duels.Start(world, hero, asker);
            Then(300);
        }
        else if (step["fight"] is JArray kinds)
            Fight(companion, [.. kinds.Select(k => (int)k)], WorldClock.Now + ((long?)step["forMs"] ?? 240_000), plan, () => Then(0));
        else Then((double?)step["waitMs"] ?? 300);
    }

    void GoHome(Companion companion)
    {
        var stand = companion.Words["stand"]!;
        if (companion.Hero.Area?.Map.Name == (string?)stand["map"]) return;
        world.Enter(companion.Hero, world.Data.Maps[(string)stand["map"]!], (string)stand["Frame"]!, "Spawn", companion.Stand);
    }

    void Walk(Companion companion, float x, float y, int plan, Action then)
    {
        var hero = companion.Hero;
        if (companion.Plan != plan || hero.Area is not { } area) return;
        var (dx, dy) = (x - hero.X, y - hero.Y);
        var away = MathF.Sqrt(dx * dx + dy * dy);
        if (away < 0.05f)
        {
            (hero.X, hero.Y, hero.DirectionX, hero.DirectionY) = (x, y, 0, 0);
            area.TellCell(hero.Frame, Walking.Movement(hero), hero);
            then();
            return;
        }

        // Others see the start of a step and walk along until they hear of the next one.
        var time = Math.Min(StepMs, away / Pace * 1000);
        (hero.DirectionX, hero.DirectionY, hero.Facing) = (dx / away, dy / away, dx >= 0 ? 1 : -1);
        area.TellCell(hero.Frame, Walking.Movement(hero, PaceShare), hero);
        hero.X += hero.DirectionX * Pace * time / 1000;
        hero.Y += hero.DirectionY * Pace * time / 1000;
        world.Clock.After(time, () => Walk(companion, x, y, plan, then));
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
                Fights.Revive(world, hero, new Request("resPlayerTimed", []));
                Fight(companion, kinds, until, plan, then);
            });
            return;
        }

        // Nobody fights where nobody sees it.
        var prey = area.In(hero.Frame).Any(h => h.Line is not null)
            ? area.Creatures.Values.Where(c => c.Frame == hero.Frame && c.Condition != Condition.Dead && c.Hostile
                && kinds.Contains(c.Kind.ID)).MinBy(c => Monsters.Distance(c, (hero.X, hero.Y))) : null;
        if (prey is null) world.Clock.After(2000, () => Fight(companion, kinds, until, plan, then));
        else
            Walk(companion, prey.X + (hero.X < prey.X ? -2.5f : 2.5f), prey.Y, plan, () =>
            {
                Fights.Use(world, hero, 0, prey);
                if (Random.Shared.Next(12) == 0) Speak(companion, Pick(companion.Words["fight"]!), null, false);
                world.Clock.After(2000, () => Fight(companion, kinds, until, plan, then));
            });
    }
}
