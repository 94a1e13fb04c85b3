namespace Everglow.PracticeServer;

/// <summary>Plays skills of players, from the key press through all questions to the client.</summary>
static class Casts
{
    const int LongestHold = 12_000, ChargeMs = 12_000, Dazed = 300;

    // How far targets are thrown, in units of the client's world, which are larger than the server's.
    const float Nearest = 11, Farthest = 18, WorldScale = 0.62f;

    /// <summary>The key of a skill slot was pressed or, for held skills, released.</summary>
    [Request("gar")]
    static void Use(GameWorld world, Hero hero, Request request)
    {
        var (slot, target, now, book) = (request.Int(0), request.Text(1), WorldClock.Now, hero.Skills);
        if (hero.Area is null || hero.Condition == Condition.Dead) return;
        if (!Balance.Class(hero, world.Data).skills.TryGetValue(slot, out var skill)) { Refuse(hero, slot, ""); return; }

        if (hero.Spars)
        {
            hero.RP = hero.Stats.MaxRP;
            book.ReadyAt.Clear();
            book.Charges.Clear();
        }

        if (book.Held is { } held && held.Cast.Slot == slot) { Release(world, hero, held.Cast, now - held.Since); return; }
        if (book.Shape is { } shape && shape.Slot == slot) { Unshape(world, hero, shape); return; }

        var cost = -skill.skill.regMana;
        if (book.ReadyAt.GetValueOrDefault(slot) > now + 250) { Refuse(hero, slot, ""); return; }
        if (hero.RP < cost) { Refuse(hero, slot, $"Not enough Mana!,{cost}"); return; }
        if (skill.skill.charges > 0 && !TakeCharge(book, slot, skill.skill.charges, now)) { Refuse(hero, slot, ""); return; }

        Pay(hero, cost);
        // Combat must not end while a skill is cast or held.
        if (hero.Condition == Condition.Combat) hero.LastFight = now;
        var again = book.AgainUntil.Remove(slot, out var until) && until > now;
        Advance(world, hero, new Cast(slot, skill, again ? skill.again : skill.press, target));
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
        for (; left < most && next <= now; left++) next += ChargeMs;
        if (left == 0) return false;
        book.Charges[slot] = (left - 1, left == most ? now + ChargeMs : next);
        return true;
    }

    public static void Refuse(Hero hero, int slot, string reason)
    {
        hero.Send(new JObject { ["Cmd"] = "Attack", ["Caster"] = hero.Target, ["Nodes"] = new JArray(), ["Slot"] = slot, ["Wait"] = true,
            ["StatusCode"] = (int)StepStatus.Fail, ["Error"] = reason });
    }

    /// <summary>Plays the steps until the client must be asked something.</summary>
    static void Advance(GameWorld world, Hero hero, Cast cast)
    {
        while (cast.Next < cast.Steps.Length)
        {
            var step = cast.Steps[cast.Next++];
            if (step.igai is { } question)
            {
                Ask(world, hero, cast, question);
                return;
            }
            if (step.afterMs is { } wait)
            {
                world.Clock.After(wait, () =>
                {
                    if (hero.Area is null || hero.Condition == Condition.Dead) return;
                    Perform(world, hero, cast, step);
                    Advance(world, hero, cast);
                });
                return;
            }
            Perform(world, hero, cast, step);
        }
        if (cast.Skill.release is not null && cast.Steps == cast.Skill.press) hero.Skills.Held = (cast, WorldClock.Now);
    }

    static void Ask(GameWorld world, Hero hero, Cast cast, Question question)
    {
        var context = world.NextNumber().ToString();
        hero.Skills.Waiting[context] = cast;
        cast.Question = question.Name;
        // The client answers this question only if the cast is cancelled.
        if (cast.Question == "Cast")
            world.Clock.After((int)question.Response["Time"]!, () =>
            {
                if (hero.Skills.Waiting.Remove(context) && hero.Condition != Condition.Dead) Advance(world, hero, cast);
            });
        var response = Steps.Fill(question.Response, new() { ["$slot"] = cast.Slot, ["$target"] = cast.Target });
        // Without a target the client is asked for the nearest one.
        if (cast.Question == "Range" && cast.Target == "") response["mode"] = "find";
        hero.Send(new JObject
        {
            ["Cmd"] = "igai", ["Caster"] = hero.Target, ["ReturnType"] = question.ReturnType, ["ContextId"] = context, ["El"] = 0,
            ["HoldMove"] = question.HoldMove, ["Response"] = response
        });
    }

    /// <summary>Slot, context, name of the question, and the client's answer.</summary>
    [Request("gai")]
    static void Answer(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Skills.Waiting.Remove(request.Text(1), out var cast) || hero.Condition == Condition.Dead) return;
        var found = request.Words.Skip(3).ToList();
        var said = cast.Question == "Range" ? found.ElementAtOrDefault(1) : found.ElementAtOrDefault(0);
        if (request.Text(2) != cast.Question || said == "false" && cast.Question != "ConditionalRange")
        {
            Refuse(hero, cast.Slot, "");
            if (cast.Number != 0) BreakOff(hero);
            else Pay(hero, cast.Skill.skill.regMana);        // nothing has happened yet, so the energy is returned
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

    /// <summary>Ends the cast animation on the clients of the other players.</summary>
    static void BreakOff(Hero hero) => Show(hero, new JArray(new JObject { ["Name"] = "AnimationCancel" }), hero);

    public static void Show(Hero hero, JArray nodes, Hero? except = null) => hero.Area?.TellCell(hero.Frame, new JObject
    {
        ["Cmd"] = "Attack", ["Caster"] = hero.Target, ["Slot"] = -1, ["Wait"] = false, ["StatusCode"] = (int)StepStatus.Branch,
        ["Nodes"] = nodes
    }, except);

    /// <summary>The hero dies or leaves: ends running skills, and the stance of a held one.</summary>
    public static void Interrupt(Hero hero)
    {
        var stance = (hero.Skills.Held?.Cast.Skill.release ?? []).SelectMany(s => s.Attack?.Nodes ?? [])
            .Where(n => (string?)n["Name"] == "UpdateAnimation").ToList();
        if (stance.Count > 0) Show(hero, new JArray(stance));
        hero.Skills.Interrupt();
    }

    /// <summary>A held skill, or the run towards a target, was cancelled.</summary>
    [Request("cancelCharge")]
    static void GiveUp(GameWorld world, Hero hero, Request request)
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
                if (cast.Number == 0) Pay(hero, cast.Skill.skill.regMana);
            }
    }

    static void Release(GameWorld world, Hero hero, Cast cast, long held)
    {
        hero.Skills.Held = null;
        var longest = cast.Steps.SelectMany(s => s.Attack?.Nodes ?? []).FirstOrDefault(n => (string?)n["Name"] == "MaxSkillHold")?["Time"];
        Advance(world, hero, new Cast(cast.Slot, cast.Skill, cast.Skill.release, cast.Target)
        {
            Held = Math.Clamp(held / ((float?)longest ?? 3000), 0, 1), Answered = cast.Answered, Number = cast.Number
        });
    }

    static void Perform(GameWorld world, Hero hero, Cast cast, SkillStep step)
    {
        var (attack, hit, now) = (step.Attack!, step.hit, WorldClock.Now);
        var fallen = new List<Action>();
        var pickup = hit?.pickup is { } gift ? Pickups.Drop(world, hero, gift) : 0;
        var charges = hero.Skills.Charges.GetValueOrDefault(cast.Slot);
        var words = new Dictionary<string, JToken>
        {
            ["$target"] = cast.Target, ["$caster"] = hero.Target, ["$slot"] = cast.Slot, ["$struck"] = cast.Struck,
            ["$now"] = DateTime.UtcNow.Ticks / TimeSpan.TicksPerMillisecond, ["$id"] = pickup,
            ["$thrown"] = Nearest + (Farthest - Nearest) * cast.Held, ["$x"] = hero.X + 3 * hero.Facing, ["$y"] = hero.Y,
            ["$rp"] = (int)hero.RP, ["$charges"] = charges.Left, ["$nextin"] = Math.Max(0, charges.Next - now)
        };
        var job = Balance.Class(hero, world.Data);
        foreach (var skill in job.spare ?? []) words[$"$spare:{skill.id}"] = skill.Json;
        foreach (var skill in job.skills.Values) words[$"$skill:{skill.skill.id}"] = skill.skill.Json;

        // Before the hit, because it may end the fight.
        if (hit is not null && hit.who is not (HitTarget.self or HitTarget.friend)) Health.Rouse(world, hero, true);
        var message = Steps.Attack(attack, hero.Target, cast.Slot, words, world.Data, () => Hits.Land(world, hero, cast, hit, fallen));
        // A later part of a skill names the message that it belongs to, so that clients show it after that one.
        if (attack.StatusCode == StepStatus.Header) message["AfterSeq"] = cast.Number;
        else message["Seq"] = cast.Number = world.NextNumber();
        if (hit is not null) cast.Struck = (string)words["$targetlist"]!;
        if (hero.Spars && cast.Slot != 0)
            foreach (var node in message["Nodes"]!.Where(n => n["CD"] is JValue)) node["CD"] = 100;
        Remember(world, hero, cast, message, now);
        hero.Area?.TellCell(hero.Frame, message);
        if (hit?.aura is { } aura) Hits.Lay(world, hero, cast, hit, aura);
        foreach (var fall in fallen) fall();
    }

    /// <summary>Stores the cooldowns and zones that the message contains.</summary>
    static void Remember(GameWorld world, Hero hero, Cast cast, JObject message, long now)
    {
        var book = hero.Skills;
        Shapes.Remember(hero, message);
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
                    foreach (var creature in Hits.Victims(hero, area, ((string)node["Targets"]!).Split(',')))
                    {
                        (creature.X, creature.Y) = Monsters.OnGround(hero.X + hero.Facing * (float)node["OffsetX"]! / WorldScale, hero.Y);
                        creature.NextStep = Math.Max(creature.NextStep, now + (int)node["Duration"]! + Dazed);
                    }
                    break;
                case "PlayerHitStream": book.Zone = (cast, now + (int)node["Duration"]! + 500, 0); break;
                case "MonTransform" when cast.Skill.end is not null && node["Linkage"] is not null:
                    book.Shape = cast;
                    world.Clock.After(cast.Steps[^1].hit!.aura!.totalMs, () => { if (book.Shape == cast) Unshape(world, hero, cast); });
                    break;
            }
    }

    /// <summary>Ends a skill that changed the player's form.</summary>
    public static void Unshape(GameWorld world, Hero hero, Cast cast)
    {
        // Clients ignore messages about dead players, so this happens when the player is revived.
        if (hero.Condition == Condition.Dead) return;
        hero.Skills.Shape = null;
        Auras.Take(hero, "Puddle");
        Advance(world, hero, new Cast(cast.Slot, cast.Skill, cast.Skill.end, ""));
    }

    /// <summary>Plays a skill of a companion. It has no client to ask, so it simply hits its target.</summary>
    /// <remarks>Without knockback: when many companions throw the same monster about, nobody can see the fight.</remarks>
    public static void Use(GameWorld world, Hero hero, int slot, Creature creature)
    {
        if (hero.Area is null || creature.Condition == Condition.Dead) return;
        var skill = Balance.Class(hero, world.Data).skills[slot];
        var cast = new Cast(slot, skill, skill.release ?? skill.press, creature.Target) { Answered = [creature.Target] };
        foreach (var step in cast.Steps.Where(s => s.hit is not null)) Perform(world, hero, cast, step);
    }

    /// <summary>While a channelled skill is held, the client reports the targets that it hits.</summary>
    [Request("gas")]
    static void Stream(GameWorld world, Hero hero, Request request)
    {
        if (hero.Skills.Held is not { } held || WorldClock.Now - held.Since > LongestHold) return;
        held.Cast.Answered = [.. request.Words];
        if (held.Cast.Skill.tick is not { } ticks || hero.Skills.NextStreamHit > WorldClock.Now) return;
        hero.Skills.NextStreamHit = WorldClock.Now + (ticks[0].hit?.everyMs ?? 0);
        Advance(world, hero, new Cast(held.Cast.Slot, held.Cast.Skill, ticks, "") { Answered = held.Cast.Answered });
    }

    /// <summary>The key of a zone, then the targets that the client found in it.</summary>
    [Request("pmah")]
    static void Zone(GameWorld world, Hero hero, Request request)
    {
        var now = WorldClock.Now;
        if (hero.Skills.Zone is not { } zone || zone.Until < now || zone.Next > now) return;
        if (request.Text(0) != $"PlayerHitStream:{zone.Cast.Slot}") return;
        hero.Skills.Zone = zone with { Next = now + 150 };
        Advance(world, hero, new Cast(zone.Cast.Slot, zone.Cast.Skill, zone.Cast.Skill.tick, "") { Answered = [.. request.Words.Skip(1)] });
    }
}
