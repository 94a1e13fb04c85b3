namespace Everglow.PracticeServer;

/// <summary>A copy of a player, which the server controls as he orders.</summary>
sealed class Clone(int number, Hero hero)
{
    public int Number => number;
    public Hero Hero => hero;
    public string Move { get; set; } = "follow";
    public string Combat { get; set; } = "off";
    public int[] Slots { get; set; } = [];
    public string Target { get; set; } = "mine";

    /// <summary>The clone that it supports, if its target is one.</summary>
    public int TargetNumber { get; set; }
    public bool Revives { get; set; }
    public bool WasDead { get; set; }
    public long NextBlow { get; set; }

    /// <summary>Where it walks on its own.</summary>
    public (float X, float Y)? Goal { get; set; }
}

/// <summary>Clones, with which staff try out fights: they walk, follow and fight as their owner orders, and leave with him.</summary>
[Needs(Access.Developer)]
sealed class Clones(GameWorld world)
{
    const int FirstNumber = 20_000, Most = 10, PauseMs = 500, ReviveMs = 3000, BlowMs = 1500;
    const float Reach = 5, Close = 4, Gap = 1.8f;

    static readonly string[] moves = ["stay", "follow", "wander", "run"], fights = ["off", "auto", "skills", "slot", "once"];
    static readonly string[] targets = ["mine", "nearest", "me", "self", "clone"];

    sealed class Troop(Hero owner)
    {
        public Hero Owner => owner;
        public List<Clone> Clones { get; } = [];

        /// <summary>Whether the owner is told everything, twice a second.</summary>
        public bool IsLive { get; set; }
        public bool IsWatched { get; set; }

        /// <summary>What he was told last about those who come, go, fall and join him.</summary>
        public string Told { get; set; } = "";
        public string News => string.Join(' ', Clones.Select(c =>
            $"{c.Number}{c.Hero.Condition == Condition.Dead}{c.Hero.Party?.ID}{c.Combat}"));
    }

    readonly Dictionary<Hero, Troop> troops = [];
    int lastNumber = FirstNumber;

    [Command("clone")]
    static void Obey(GameWorld world, Hero hero, Request request) => world.Clones.Obey(hero, request);

    public bool Has(Hero hero) => troops.Values.Any(troop => troop.Clones.Exists(clone => clone.Hero == hero));

    /// <summary>One of four words with its values; or which clones, an order and its values.</summary>
    void Obey(Hero owner, Request request)
    {
        if (!troops.TryGetValue(owner, out var troop)) troops[owner] = troop = new Troop(owner);
        string which = request.Text(0);
        switch (which)
        {
            case "open": break;
            case "live": troop.IsLive = request.Text(1) == "on"; break;
            case "add":
                for (int left = Math.Min(request.Int(3), Most); left > 0; left--) Add(troop, request.Int(1), request.Int(2));
                break;
            case "remove":
                foreach (var clone in troop.Clones.Where(c => c.Number == request.Int(1)).ToList()) Dismiss(troop, clone);
                break;
            default:
                string[] numbers = which.Split(',');
                var chosen = troop.Clones.Where(c => which == "all" || numbers.Contains(c.Number.ToString())).ToList();
                for (int i = 0; i < chosen.Count; i++) Order(troop, chosen[i], request, i);
                break;
        }
        Tell(troop, which == "open");
    }

    void Add(Troop troop, int job, int rank)
    {
        var (owner, data) = (troop.Owner, world.Data);
        if (owner.Area is not { } area || troop.Clones.Count >= Most) return;
        int number = Enumerable.Range(1, Most).First(n => troop.Clones.All(c => c.Number != n));
        var hero = new Hero(++lastNumber, $"{owner.Name} {number}")
        {
            IsCompanion = true, Gender = owner.Gender, Level = owner.Level, Look = (JObject)owner.Look.DeepClone()
        };
        foreach (var worn in owner.Things.Values.Where(t => t.Equipped && data.Items[t.ID].IsWorn && !data.Classes.ContainsKey(t.ID)))
        {
            var copy = Things.Own(world, hero, worn.ID, 1);
            (copy.Equipped, copy.Gem) = (true, worn.Gem);
        }
        var clone = new Clone(number, hero);
        Teach(owner, clone, job, rank);
        hero.HP = hero.Stats.MaxHP;
        world.Heroes[hero.Name] = hero;
        troop.Clones.Add(clone);
        world.Enter(hero, area.Map, owner.Frame, owner.Pad, Beside(owner, clone), area.Host);
        Live(troop, clone);
        if (!troop.IsWatched) Watch(troop);
    }

    /// <summary>Gives it a class with a rank; 0 is that of its owner.</summary>
    void Teach(Hero owner, Clone clone, int job, int rank)
    {
        int id = world.Data.Classes.ContainsKey(job) ? job : Balance.ClassItem(owner, world.Data).ID;
        var thing = Things.Own(world, clone.Hero, id, 0);
        thing.Quantity = Balance.PointsOf(rank);
        Things.Wear(world, clone.Hero, thing);
    }

    void Dismiss(Troop troop, Clone clone)
    {
        troop.Clones.Remove(clone);
        Parties.Leave(clone.Hero, "l");
        world.Depart(clone.Hero);
    }

    void Order(Troop troop, Clone clone, Request request, int at)
    {
        var (hero, owner, word) = (clone.Hero, troop.Owner, request.Text(2));
        switch (request.Text(1))
        {
            case "class": Teach(owner, clone, request.Int(2), request.Int(3)); break;
            case "here": Put(owner, clone, Beside(owner, clone)); break;
            case "place":
                clone.Move = "stay";
                Put(owner, clone, Monsters.OnGround(request.Float(2) + at * Gap, request.Float(3)));
                break;
            case "move" when moves.Contains(word): (clone.Move, clone.Goal) = (word, null); break;
            case "combat" when fights.Contains(word):
                int[] slots = request.Words.Skip(3).Select(slot => int.TryParse(slot, out int n) ? n : 0).ToArray();
                // The slots of one mode come one after the other, and go when they come again.
                clone.Slots = word == "slot" && clone.Combat == word ? [.. clone.Slots.Except(slots), .. slots.Except(clone.Slots)] : slots;
                clone.Combat = word is "slot" or "once" && clone.Slots.Length == 0 ? "off" : word;
                break;
            case "target" when targets.Contains(word): (clone.Target, clone.TargetNumber) = (word, request.Int(3)); break;
            case "party" when word == "on" && (hero.Party == null || hero.Party != owner.Party): Parties.Invite(world, owner, hero); break;
            case "party" when word == "off": Parties.Leave(hero, "l"); break;
            case "hp" when hero.Condition != Condition.Dead:
                hero.HP = Math.Max(1, hero.Stats.MaxHP * Math.Clamp(request.Int(2), 1, 100) / 100);
                hero.Area?.TellCell(hero.Frame, Balance.Health(hero));
                break;
            case "kill":
                hero.HP = 0;
                Health.Fall(world, hero, "");
                break;
            case "respawn" when word == "now": Health.Revive(world, hero, request); break;
            case "respawn": clone.Revives = word == "on"; break;
        }
    }

    void Put(Hero owner, Clone clone, (float X, float Y) at)
    {
        if (clone.Hero.Area == owner.Area) Walking.Place(world, clone.Hero, owner.Frame, "Custom", at, false);
    }

    /// <summary>Its own place at its owner's left or right.</summary>
    static (float X, float Y) Beside(Hero owner, Clone clone)
    {
        var (row, side) = ((clone.Number + 1) / 2, clone.Number % 2 == 0 ? 1 : -1);
        return Monsters.OnGround(owner.X + side * Gap * row, owner.Y + 0.4f * row);
    }

    void Live(Troop troop, Clone clone)
    {
        if (!troop.Clones.Contains(clone)) return;
        if (clone.Hero.Area != troop.Owner.Area) Dismiss(troop, clone);
        else world.Clock.After(Act(troop.Owner, troop.Clones, clone), () => Live(troop, clone));
    }

    /// <summary>Does what it has to do now.</summary>
    /// <returns>The time that this takes, in milliseconds.</returns>
    int Act(Hero owner, List<Clone> all, Clone clone)
    {
        var hero = clone.Hero;
        if (hero.Condition == Condition.Dead)
        {
            bool wasDead = clone.WasDead;
            clone.WasDead = true;
            if (!clone.Revives) return PauseMs;
            if (!wasDead) return ReviveMs;
            Health.Revive(world, hero, new Request("resPlayerTimed", []));
        }
        clone.WasDead = false;
        if (hero.Frame != owner.Frame)
        {
            if (clone.Move == "follow") Put(owner, clone, Beside(owner, clone));
            return PauseMs;
        }
        return Fight(owner, all, clone) ?? Walk(owner, clone);
    }

    /// <returns>The time that it takes; null without anybody to fight or to help.</returns>
    int? Fight(Hero owner, List<Clone> all, Clone clone)
    {
        var (hero, now) = (clone.Hero, WorldClock.Now);
        if (clone.Combat == "off" || hero.Area is not { } area) return null;
        var friend = clone.Target switch
        {
            "me" => owner, "self" => hero, "clone" => all.Find(c => c.Number == clone.TargetNumber)?.Hero, _ => null
        };
        var foe = area.Creatures.Values.Where(c => c.Frame == hero.Frame && c.Reaction == Reaction.Hostile && c.Condition != Condition.Dead
                && (clone.Target == "nearest" || clone.Target == "mine" && c.Target == owner.Aim))
            .MinBy(c => Monsters.Distance(c, (hero.X, hero.Y)));
        if (friend == null && foe == null) return null;
        if (foe != null && Monsters.Distance(foe, (hero.X, hero.Y)) > Reach)
        {
            if (clone.Move == "stay") return null;
            return Companions.Step(hero, foe.X + (hero.X < foe.X ? -Reach / 2 : Reach / 2), foe.Y + clone.Number % 3 - 1);
        }

        Companions.Step(hero, hero.X, hero.Y);
        int[] usable = SlotsOf(hero).Where(slot =>
            (clone.Combat == "skills" || (clone.Combat == "auto" ? slot == 0 : clone.Slots.Contains(slot)))
            && hero.Skills.ReadyAt.GetValueOrDefault(slot) <= now && (friend == null || Helps(hero, slot))).ToArray();
        if (clone.NextBlow > now || usable.Length == 0) return PauseMs;
        clone.NextBlow = now + BlowMs;
        Casts.Use(world, hero, usable[Random.Shared.Next(usable.Length)], friend?.Target ?? foe!.Target);
        if (clone.Combat == "once") (clone.Combat, clone.Slots) = ("off", []);
        return PauseMs;
    }

    IEnumerable<int> SlotsOf(Hero hero) => Balance.Class(hero, world.Data).skills.Keys.Order();

    /// <summary>Whether a skill does something for a friend.</summary>
    bool Helps(Hero hero, int slot) =>
        world.Data.Skill(hero, slot)!.All.SelectMany(phase => phase.Nodes).Any(node => (string?)node["Target"] == "Friend Or Self");

    int Walk(Hero owner, Clone clone)
    {
        var hero = clone.Hero;
        var to = (hero.X, hero.Y);
        if (clone.Move == "follow")
        {
            var beside = Beside(owner, clone);
            bool isFar = MathF.Abs(beside.X - hero.X) + MathF.Abs(beside.Y - hero.Y) > Close;
            if (isFar || (hero.DirectionX, hero.DirectionY) != (0, 0)) to = beside;
        }
        else if (clone.Move is "wander" or "run") to = clone.Goal ?? to;
        if (Companions.Step(hero, to.X, to.Y) is > 0 and var time) return time;

        // Who wanders rests now and then.
        if (clone.Move == "run" || clone.Move == "wander" && Random.Shared.Next(5) == 0)
            clone.Goal = Monsters.OnGround(hero.X + Random.Shared.Next(-12, 13), hero.Y + Random.Shared.Next(-6, 7));
        return clone.Move == "run" ? PauseMs / 10 : PauseMs;
    }

    void Watch(Troop troop)
    {
        if (troop.IsLive || troop.Told != troop.News) Tell(troop, false);
        troop.IsWatched = troop.Clones.Count > 0;
        if (troop.IsWatched) world.Clock.After(PauseMs, () => Watch(troop));
        else if (troop.Owner.Line == null) troops.Remove(troop.Owner);
    }

    void Tell(Troop troop, bool withClasses)
    {
        var state = new JObject { ["Cmd"] = "cloneState", ["max"] = Most, ["live"] = troop.IsLive,
            ["clones"] = new JArray(troop.Clones.Select(clone => Record(troop.Owner, clone))) };
        if (withClasses)
            state["classes"] = new JArray(world.Data.Classes.Select(job => new JObject { ["id"] = job.Key, ["name"] = job.Value.Name }));
        troop.Told = troop.News;
        troop.Owner.Send(state);
    }

    JObject Record(Hero owner, Clone clone)
    {
        var (hero, data, now) = (clone.Hero, world.Data, WorldClock.Now);
        var job = Balance.ClassItem(hero, data);
        return new JObject
        {
            ["n"] = clone.Number, ["uid"] = hero.Uid, ["name"] = hero.Name, ["classId"] = job.ID, ["className"] = data.Classes[job.ID].Name,
            ["rank"] = Balance.Rank(job.Quantity), ["move"] = clone.Move, ["combat"] = clone.Combat, ["slots"] = new JArray(clone.Slots),
            ["target"] = clone.Target, ["targetN"] = clone.TargetNumber, ["party"] = hero.Party != null && hero.Party == owner.Party,
            ["respawn"] = clone.Revives, ["dead"] = hero.Condition == Condition.Dead, ["hp"] = hero.HP, ["hpMax"] = hero.Stats.MaxHP,
            ["rp"] = (int)hero.RP, ["rpMax"] = hero.Stats.MaxRP, ["skillSlots"] = new JArray(SlotsOf(hero)),
            ["auras"] = new JArray(hero.Auras.Select(aura => new JObject
            {
                ["name"] = aura.Name, ["stacks"] = 1, ["msLeft"] = Math.Max(0, aura.Ends - now), ["icon"] = aura.Icon, ["hidden"] = false
            })),
            ["cds"] = new JArray(hero.Skills.ReadyAt.Where(ready => ready.Value > now)
                .Select(ready => new JObject { ["slot"] = ready.Key, ["msLeft"] = ready.Value - now }))
        };
    }
}
