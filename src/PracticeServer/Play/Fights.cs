using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Players' skills from the key press to the blow, and what happens to the players themselves.</summary>
static class Fights
{
    const int Regular = 0, Lucky = 1, LongestHold = 12_000, FarthestTarget = 30, MostTargets = 12, FollowUp = 3;

    // How far people are thrown, in units of the client's world, which are larger than the server's.
    const float Nearest = 6, Farthest = 12, WorldScale = 0.62f;

    // --- using a skill ---

    /// <summary>A slot's key went down or, for held skills, came up.</summary>
    public static void Use(GameWorld world, Hero hero, Request request)
    {
        var (slot, target, now, book) = (request.Int(0), request.Text(1), WorldClock.Now, hero.Skills);
        if (hero.Area is null || hero.Condition == Condition.Dead) return;
        if (world.Data.Class[Balance.Class(hero, world.Data).ID]["skills"]![slot.ToString()] is not JObject skill) { Refuse(hero, slot, ""); return; }

        if (hero.Spars)
        {
            hero.RP = hero.Stats.MaxRP;
            book.ReadyAt.Clear();
            book.Charges.Clear();
        }

        if (book.Held is { } held && held.Cast.Slot == slot) { Release(world, hero, held.Cast, now - held.Since); return; }
        if (book.Shape is { } shape && shape.Slot == slot) { Unshape(world, hero, shape); return; }

        var rules = skill["skill"]!;
        var cost = -(int)rules["regMana"]!;
        if (book.ReadyAt.GetValueOrDefault(slot) > now + 250) { Refuse(hero, slot, ""); return; }
        if (hero.RP < cost) { Refuse(hero, slot, $"Not enough Mana!,{cost}"); return; }
        if ((int)rules["charges"]! is > 0 and var most && !TakeCharge(book, slot, most, now)) { Refuse(hero, slot, ""); return; }

        Pay(hero, cost);
        // No fight ends under a cast or a held skill.
        if (hero.Condition == Condition.Combat) hero.LastFight = now;
        var again = book.AgainUntil.Remove(slot, out var until) && until > now;
        Advance(world, hero, new Cast(slot, skill, again ? "again" : "press", target));
    }

    static void Pay(Hero hero, int cost)
    {
        if (cost == 0) return;
        hero.RP = Math.Min(hero.Stats.MaxRP, hero.RP - cost);
        hero.Area?.TellCell(hero.Frame, Balance.Health(hero));
    }

    static bool TakeCharge(SkillBook book, int slot, int most, long now)
    {
        var (left, next) = book.Charges.GetValueOrDefault(slot, (most, 0));
        for (; left < most && next <= now; left++) next += 12_000;
        if (left == 0) return false;
        book.Charges[slot] = (left - 1, left == most ? now + 12_000 : next);
        return true;
    }

    static void Refuse(Hero hero, int slot, string reason)
    {
        hero.Send(new JObject { ["Cmd"] = "Attack", ["Caster"] = hero.Target, ["Nodes"] = new JArray(), ["Slot"] = slot, ["Wait"] = true,
            ["StatusCode"] = 0, ["Error"] = reason });
    }

    /// <summary>Goes on until the client must be asked something.</summary>
    static void Advance(GameWorld world, Hero hero, Cast cast)
    {
        while (cast.Next < cast.Steps.Count)
        {
            var step = cast.Steps[cast.Next++];
            if (step["igai"] is { } question)
            {
                Ask(world, hero, cast, question);
                return;
            }
            Perform(world, hero, cast, step);
        }
        if (cast.Skill["release"] is not null && cast.Steps == cast.Skill["press"]) hero.Skills.Held = (cast, WorldClock.Now);
    }

    static void Ask(GameWorld world, Hero hero, Cast cast, JToken question)
    {
        var context = world.NextNumber().ToString();
        hero.Skills.Waiting[context] = cast;
        cast.Question = (string)question["Response"]!["Name"]!;
        // A cast is only answered when it is broken off.
        if (cast.Question == "Cast")
            world.Clock.After((int)question["Response"]!["Time"]!, () =>
            {
                if (hero.Skills.Waiting.Remove(context) && hero.Condition != Condition.Dead) Advance(world, hero, cast);
            });
        hero.Send(new JObject
        {
            ["Cmd"] = "igai", ["Caster"] = hero.Target, ["ReturnType"] = question["ReturnType"], ["ContextId"] = context, ["El"] = 0,
            ["HoldMove"] = question["HoldMove"],
            ["Response"] = Steps.Fill(question["Response"]!, new Dictionary<string, JToken> { ["$slot"] = cast.Slot, ["$target"] = cast.Target })
        });
    }

    /// <summary>Slot, context, the question's name, and what the client found.</summary>
    public static void Answer(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Skills.Waiting.Remove(request.Text(1), out var cast) || hero.Condition == Condition.Dead) return;
        var found = request.Words.Skip(3).ToList();
        var said = cast.Question == "Range" ? found.ElementAtOrDefault(1) : found.ElementAtOrDefault(0);
        if (request.Text(2) != cast.Question || said == "false" && cast.Question != "ConditionalRange")
        {
            Refuse(hero, cast.Slot, "");
            if (cast.Number != 0) BreakOff(hero);
            else Pay(hero, (int)cast.Skill["skill"]!["regMana"]!);        // what has not begun costs nothing
            return;
        }

        switch (cast.Question)
        {
            case "Range": cast.Target = found.ElementAtOrDefault(2) ?? cast.Target; break;
            case "RangeMulti": cast.Answered = [.. found.Skip(1)]; break;
            case "Hitbox" or "AnimationHitbox": cast.Answered = [.. found.TakeWhile(f => f != "hb")]; break;
            case "ConditionalRange": cast.Far = said != "true"; break;
        }
        Advance(world, hero, cast);
    }

    /// <summary>Nobody else sees somebody cast for ever when nothing comes of it.</summary>
    static void BreakOff(Hero hero) => Show(hero, new JArray(new JObject { ["Name"] = "AnimationCancel" }), hero);

    static void Show(Hero hero, JArray nodes, Hero? except = null) => hero.Area?.TellCell(hero.Frame, new JObject
    {
        ["Cmd"] = "Attack", ["Caster"] = hero.Target, ["Slot"] = -1, ["Wait"] = false, ["StatusCode"] = 4, ["Nodes"] = nodes
    }, except);

    /// <summary>The hero falls or goes elsewhere: what runs ends, and with a held skill the stance that it gave.</summary>
    public static void Interrupt(Hero hero)
    {
        var stance = hero.Skills.Held?.Cast.Skill["release"]!.SelectMany(s => s["Attack"]?["Nodes"] ?? new JArray()).Where(n => (string?)n["Name"] == "UpdateAnimation");
        if (stance?.Any() == true) Show(hero, new JArray(stance));
        hero.Skills.Interrupt();
    }

    /// <summary>A held skill, or the run up to a target, is given up for something else.</summary>
    public static void GiveUp(GameWorld world, Hero hero, Request request)
    {
        var (slot, book) = (request.Int(0), hero.Skills);
        if (book.Held?.Cast.Slot == slot)
        {
            book.Held = null;
            BreakOff(hero);
        }
        foreach (var (context, cast) in book.Waiting)
            if (cast.Slot == slot && cast.Question == "Range")
            {
                book.Waiting.Remove(context);
                if (cast.Number == 0) Pay(hero, (int)cast.Skill["skill"]!["regMana"]!);
            }
    }

    static void Release(GameWorld world, Hero hero, Cast cast, long held)
    {
        hero.Skills.Held = null;
        var longest = cast.Steps.SelectMany(s => s["Attack"]!["Nodes"]!).FirstOrDefault(n => (string?)n["Name"] == "MaxSkillHold")?["Time"];
        Advance(world, hero, new Cast(cast.Slot, cast.Skill, "release", cast.Target)
        {
            Held = Math.Clamp(held / ((float?)longest ?? 3000), 0, 1), Answered = cast.Answered, Number = cast.Number
        });
    }

    static void Perform(GameWorld world, Hero hero, Cast cast, JToken step)
    {
        var (attack, hit, now) = (step["Attack"]!, step["hit"] as JObject, WorldClock.Now);
        var fallen = new List<Action>();
        var pickup = hit?["pickup"] is JObject gift ? DropPickup(world, hero, gift) : 0;
        var charges = hero.Skills.Charges.GetValueOrDefault(cast.Slot);
        var words = new Dictionary<string, JToken>
        {
            ["$target"] = cast.Target, ["$caster"] = hero.Target, ["$slot"] = cast.Slot, ["$now"] = DateTime.UtcNow.Ticks / TimeSpan.TicksPerMillisecond,
            ["$id"] = pickup, ["$thrown"] = Nearest + (Farthest - Nearest) * cast.Held,
            ["$x"] = hero.X + 3 * hero.Facing, ["$y"] = hero.Y, ["$rp"] = (int)hero.RP, ["$charges"] = charges.Left,
            ["$nextin"] = Math.Max(0, charges.Next - now)
        };
        var job = world.Data.Class[Balance.Class(hero, world.Data).ID];
        foreach (var skill in job["spare"] ?? new JArray()) words[$"$spare:{skill["id"]}"] = skill;
        foreach (var (_, skill) in (JObject)job["skills"]!) words[$"$skill:{skill!["skill"]!["id"]}"] = skill["skill"]!;

        // Before the blow: it may be the last one.
        if (hit is not null && (string?)hit["who"] is not ("self" or "friend")) Rouse(hero);
        var message = Steps.Attack(attack, hero.Target, cast.Slot, words, world.Data, () => Hit(world, hero, cast, hit, fallen));
        // What follows a blow names it, so that it is seen after it.
        if ((int)attack["StatusCode"]! == FollowUp) message["AfterSeq"] = cast.Number;
        else message["Seq"] = cast.Number = world.NextNumber();
        // Many who throw the same monster about see little of it.
        if (hero.IsCompanion)
            foreach (var node in message["Nodes"]!.Where(n => (string?)n["Name"] == "MoveTargets").ToList()) node.Remove();
        if (hero.Spars && cast.Slot != 0)
            foreach (var node in message["Nodes"]!.Where(n => n["CD"] is JValue)) node["CD"] = 100;
        Remember(world, hero, cast, message, now);
        hero.Area?.TellCell(hero.Frame, message);
        if (hit?["aura"] is JObject aura) Lay(world, hero, cast, hit, aura);
        foreach (var fall in fallen) fall();
    }

    /// <summary>Takes over the cooldowns and zones that the client is told about.</summary>
    static void Remember(GameWorld world, Hero hero, Cast cast, JObject message, long now)
    {
        var book = hero.Skills;
        Reshape(hero, message);
        foreach (var node in message["Nodes"]!)
            switch ((string?)node["Name"])
            {
                case "Cooldown": book.ReadyAt[(int)node["Slot"]!] = now + (int)node["CD"]!; break;
                case "IndexReset":
                    book.AgainUntil[cast.Slot] = now + (int)node["Time"]!;
                    world.Clock.After((int)node["Time"]!, () =>
                    {
                        if (book.AgainUntil.Remove(cast.Slot)) book.ReadyAt[cast.Slot] = WorldClock.Now + (int)node["CD"]!;
                    });
                    break;
                case "MoveTargets" when hero.Area is { } area:
                    foreach (var creature in Victims(hero, area, ((string)node["Targets"]!).Split(',')))
                        (creature.X, creature.Y) = (Math.Clamp(hero.X + hero.Facing * (float)node["OffsetX"]! / WorldScale, -29, 29), hero.Y);
                    break;
                case "PlayerHitStream": book.Zone = (cast, now + (int)node["Duration"]! + 500, 0); break;
                case "MonTransform" when cast.Skill["end"] is not null && node["Linkage"] is not null:
                    book.Shape = cast;
                    world.Clock.After((int)(cast.Steps.Last()["hit"]!["aura"]!["totalMs"]!),
                        () => { if (book.Shape == cast) Unshape(world, hero, cast); });
                    break;
            }
    }

    /// <summary>Remembers the form that a message gives or takes, for those who come later; true when it gives one.</summary>
    static bool Reshape(Hero hero, JObject message)
    {
        if (message["Nodes"]!.LastOrDefault(n => (string?)n["Name"] == "MonTransform") is not { } form) return false;
        hero.Shape = form["Linkage"] is null ? [] : new JObject
        {
            ["monTransformBundle"] = form["Bundle"], ["monTransformLinkage"] = form["Linkage"], ["monTransformScale"] = form["Scale"],
            ["monTransformButtonIcon"] = form["NPCButton"]?["Icon"], ["monTransformButtonApopID"] = form["NPCButton"]?["ApopID"]
        };
        return hero.Shape.Count > 0;
    }

    static void TurnBack(Hero hero)
    {
        if (hero.Shape.Count == 0) return;
        hero.Shape = [];
        Show(hero, new JArray(new JObject { ["Name"] = "MonTransform", ["detransform"] = true, ["VFX"] = "Magic" }));
    }

    static void Unshape(GameWorld world, Hero hero, Cast cast)
    {
        // Clients show nothing of the dead; they hear of it when they stand again.
        if (hero.Condition == Condition.Dead) return;
        hero.Skills.Shape = null;
        Auras.Take(hero, "Puddle");
        Advance(world, hero, new Cast(cast.Slot, cast.Skill, "end", ""));
    }

    // --- what a skill does ---

    static List<(string, int, int, int)> Hit(GameWorld world, Hero hero, Cast cast, JObject? hit, List<Action> fallen)
    {
        var results = new List<(string, int, int, int)>();
        if (hit is null || hero.Area is not { } area) return results;

        if ((float?)hit["heal"] is { } share)
        {
            var friend = Friend(hero, cast.Target);
            var amount = (int)(friend.Stats.MaxHP * share * hero.Stats.Healing);
            friend.HP = Math.Min(friend.Stats.MaxHP, friend.HP + amount);
            results.Add((friend.Target, Regular, -amount, friend.HP));
            return results;
        }

        var power = (float?)hit["power"] ?? 0;
        if ((float?)hit["powerHeld"] is { } full) power += (full - power) * cast.Held;
        if (cast.Far && (float?)hit["powerFar"] is { } far) power = far;
        if (power <= 0) return results;
        foreach (var creature in Victims(hero, area, (string?)hit["who"] == "target" ? [cast.Target] : cast.Answered))
        {
            var (damage, type) = Blow(hero.Stats, power);
            creature.HP = creature.Spars ? Math.Max(1, creature.MaxHP - damage) : Math.Max(0, creature.HP - damage);
            results.Add((creature.Target, type, damage, creature.HP));
            Monsters.Hurt(creature, hero, damage);
            if (creature.HP == 0) fallen.Add(() => Monsters.Die(world, area, creature, hero));
        }
        return results;
    }

    static Hero Friend(Hero hero, string target) =>
        hero.Area!.In(hero.Frame).FirstOrDefault(h => h.Target == target && h.Condition != Condition.Dead) ?? hero;

    static IEnumerable<Creature> Victims(Hero hero, Area area, IEnumerable<string> targets) => targets.Distinct().Take(MostTargets)
        .Select(t => t.StartsWith("m:", StringComparison.Ordinal)
            && int.TryParse(t.AsSpan(2), out var id) ? area.Creatures.GetValueOrDefault(id) : null).OfType<Creature>()
        .Where(c => c.Hostile && c.Condition != Condition.Dead && c.Frame == hero.Frame && MathF.Abs(c.X - hero.X) < FarthestTarget).ToList();

    public static (int Damage, int Type) Blow(Stats stats, float power)
    {
        var damage = stats.Blow * (1 + stats.Wild * (2 * Random.Shared.NextSingle() - 1)) * power * (1 + stats.Bonus);
        var lucky = Random.Shared.NextSingle() < stats.Luck;
        return (Math.Max(1, (int)MathF.Round(lucky ? damage * 1.5f : damage)), lucky ? Lucky : Regular);
    }

    /// <summary>A skill of somebody who has no client to ask: he hits whom he means.</summary>
    public static void Use(GameWorld world, Hero hero, int slot, Creature creature)
    {
        if (hero.Area is null || creature.Condition == Condition.Dead) return;
        var skill = (JObject)world.Data.Class[Balance.Class(hero, world.Data).ID]["skills"]![slot.ToString()]!;
        var cast = new Cast(slot, skill, skill["release"] is null ? "press" : "release", creature.Target) { Answered = [creature.Target] };
        foreach (var step in cast.Steps.Where(s => s["hit"] is not null)) Perform(world, hero, cast, step);
    }

    static void Lay(GameWorld world, Hero hero, Cast cast, JObject hit, JObject aura)
    {
        if ((string?)hit["who"] is "self") Auras.Put(hero, aura, hero.Target);
        else if ((string?)hit["who"] is "friend") Auras.Put(Friend(hero, cast.Target), aura, hero.Target);
        else if ((int?)aura["status"] == 1 && hero.Area is { } area)
            foreach (var creature in Victims(hero, area, [cast.Target]))
            {
                Monsters.Stun(world, area, creature, (int)aura["totalMs"]!);
                world.Clock.After((int)aura["totalMs"]!, () => area.TellCell(creature.Frame, new JObject { ["Cmd"] = "AuraChange", ["auraCmd"] = 1, ["nam"] = aura["nam"],
                    ["Target"] = creature.Target, ["casterTS"] = hero.Target }));
            }
        if ((bool?)hit["forget"] == true && hero.Area is { } here)
            foreach (var creature in here.Creatures.Values) Monsters.Forget(creature, hero);
    }

    /// <summary>While a channelled skill runs, the client tells whom it touches.</summary>
    public static void Stream(GameWorld world, Hero hero, Request request)
    {
        if (hero.Skills.Held is not { } held || WorldClock.Now - held.Since > LongestHold) return;
        held.Cast.Answered = [.. request.Words];
        if (held.Cast.Skill["tick"] is not JArray ticks || hero.Skills.NextStreamHit > WorldClock.Now) return;
        hero.Skills.NextStreamHit = WorldClock.Now + (int)ticks[0]["hit"]!["everyMs"]!;
        Advance(world, hero, new Cast(held.Cast.Slot, held.Cast.Skill, "tick", "") { Answered = held.Cast.Answered });
    }

    /// <summary>A zone's key, then whom the client found in it.</summary>
    public static void Zone(GameWorld world, Hero hero, Request request)
    {
        var now = WorldClock.Now;
        if (hero.Skills.Zone is not { } zone || zone.Until < now || zone.Next > now || request.Text(0) != $"PlayerHitStream:{zone.Cast.Slot}") return;
        hero.Skills.Zone = zone with { Next = now + 150 };
        Advance(world, hero, new Cast(zone.Cast.Slot, zone.Cast.Skill, "tick", "") { Answered = [.. request.Words.Skip(1)] });
    }

    public static void MoveTargets(GameWorld world, Hero hero, Request request)
    {
        for (var i = 0; i + 2 < request.Count && hero.Area is { } area; i += 3)
            foreach (var creature in Victims(hero, area, [request.Text(i)])) (creature.X, creature.Y) = (request.Float(i + 1), request.Float(i + 2));
    }

    static int DropPickup(GameWorld world, Hero hero, JObject gift)
    {
        var id = world.NextNumber();
        hero.Area!.Pickups[id] = gift;
        world.Clock.After(10_500, () => hero.Area?.Pickups.Remove(id));
        return id;
    }

    public static void Collect(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area || !area.Pickups.Remove(request.Int(0), out var gift)) return;
        hero.HP = Math.Min(hero.Stats.MaxHP, hero.HP + (int)(hero.Stats.MaxHP * (float)gift["heal"]!));
        area.TellCell(hero.Frame, new JObject { ["Cmd"] = "pickupCollect", ["PickupId"] = request.Int(0), ["Auras"] = gift["Auras"],
            ["Collector"] = hero.Target });
        area.TellCell(hero.Frame, Balance.Health(hero));
    }

    /// <summary>Eats, drinks or lights something from the bag.</summary>
    public static void UseSpellstone(GameWorld world, Hero hero, Request request)
    {
        var id = request.Int(0);
        if (hero.Condition == Condition.Dead || Things.Count(hero, id) < 1 || world.Data.Item[id]["use"] is not { } use) return;
        if (hero.Skills.ReadyAt.GetValueOrDefault(5) > WorldClock.Now) { Refuse(hero, -1, "Not so fast. Chew."); return; }
        hero.Skills.ReadyAt[5] = WorldClock.Now + (int)use["cd"]!;

        var attack = new JObject { ["StatusCode"] = 1, ["Wait"] = false, ["Nodes"] = use["Nodes"]!.DeepClone() };
        ((JArray)attack["Nodes"]!).Add(new JObject { ["Name"] = "Cooldown", ["Slot"] = 5, ["CD"] = use["cd"] });
        var message = Steps.Attack(attack, hero.Target, -1, new() { ["$caster"] = hero.Target }, world.Data, () =>
        {
            var amount = (int?)use["heal"] ?? 0;
            hero.HP = Math.Min(hero.Stats.MaxHP, hero.HP + amount);
            return [(hero.Target, Regular, -amount, hero.HP)];
        });
        hero.Area?.TellCell(hero.Frame, message);
        if (Reshape(hero, message)) world.Clock.After((int)use["cd"]!, () => TurnBack(hero));
        Things.Lose(hero, (id, 1));
        Tasks.Progress(world, hero, TaskKind.UseSpellstone, id);
    }

    // --- what happens to players ---

    public static void Rouse(Hero hero)
    {
        hero.LastFight = WorldClock.Now;
        if (hero.Condition == Condition.Alive) Change(hero, Condition.Combat);
    }

    static void Change(Hero hero, Condition condition)
    {
        hero.Condition = condition;
        hero.Area?.TellCell(hero.Frame, new JObject { ["Cmd"] = "ChangeState", ["unm"] = hero.Name, ["State"] = (int)condition });
    }

    /// <summary>Rest and recovery; called every second.</summary>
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

    /// <summary>Takes health; returns what is left.</summary>
    public static int Hurt(Hero hero, int damage)
    {
        if (hero.Auras.Any(a => a.Name == "Puddle")) damage /= 2;
        hero.HP = hero.Spars ? Math.Max(1, hero.Stats.MaxHP - damage) : Math.Max(0, hero.HP - damage);
        Rouse(hero);
        return hero.HP;
    }

    public static void Fall(GameWorld world, Hero hero, string killer)
    {
        if (hero.Condition == Condition.Dead || hero.Area is not { } area) return;
        hero.Condition = Condition.Dead;
        Interrupt(hero);
        hero.Auras.Clear();
        hero.Shape = [];
        area.TellCell(hero.Frame, new JObject { ["Cmd"] = "entityDeath", ["targetString"] = hero.Target, ["HP"] = 0, ["efbTargetString"] = killer });
        area.Tell(new JObject { ["Cmd"] = "PlayerDeath", ["userID"] = hero.Uid });
        foreach (var creature in area.Creatures.Values) Monsters.Forget(creature, hero);
        world.Companions.SawFall(hero);
    }

    public static void Revive(GameWorld world, Hero hero, Request request)
    {
        if (hero.Condition != Condition.Dead) return;
        Revive(hero);
        hero.Area?.Tell(new JObject { ["Cmd"] = "playerRes", ["unm"] = hero.Name, ["HP"] = hero.HP, ["MaxHP"] = hero.Stats.MaxHP });
        if (hero.Skills.Shape is { } shape) Unshape(world, hero, shape);
    }

    public static void Revive(Hero hero) => (hero.Condition, hero.HP, hero.RP, hero.LastFight) =
        (Condition.Alive, hero.Stats.MaxHP, hero.Stats.MaxRP, -100_000);

    public static void StaffKill(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area) return;
        if (request.Text(0) == hero.Target) { hero.HP = 0; Fall(world, hero, ""); }
        else if (hero.IsStaff)
            foreach (var creature in Victims(hero, area, [request.Text(0)]))
            {
                creature.HP = 0;
                Monsters.Hurt(creature, hero, 1);
                Monsters.Die(world, area, creature, hero);
            }
    }
}
