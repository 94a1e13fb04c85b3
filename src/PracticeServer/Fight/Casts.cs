namespace Everglow.PracticeServer;

/// <summary>Plays skills of players, from the key press through all questions to the client.</summary>
static class Casts
{
    const int LongestHold = 12_000, UsualHold = 3000, FastestStream = 200, Dazed = 300;

    // Clients count in larger units.
    const float WorldScale = 0.62f, PickupGap = 2.5f;

    /// <summary>The key of a skill slot was pressed or, for held skills, released.</summary>
    [Request("gar")]
    static void Use(GameWorld world, Hero hero, Request request)
    {
        var (slot, target, now, book) = (request.Int(0), request.Text(1), WorldClock.Now, hero.Skills);
        if (hero.Area == null || hero.Condition == Condition.Dead) return;
        if (target != "") hero.Aim = target;
        hero.Pose = null;
        if (hero.Spars)
        {
            hero.RP = hero.Stats.MaxRP;
            book.ReadyAt.Clear();
            book.Charges.Clear();
        }

        if (book.Held is { } held && held.Cast.Slot == slot) { Release(world, hero, held); return; }
        if (book.Shape is { } shape && shape.Slot == slot) { Unshape(world, hero, shape); return; }

        int press = book.Presses.GetValueOrDefault(slot) is var next && next.Until > now ? next.Index : 0;
        if (world.Data.Skill(hero, slot) is not { } skill) { Refuse(hero, slot, ""); return; }
        if (skill.Press(press) is not { Steps.Length: > 0 } phase) { Refuse(hero, slot, "It does nothing yet."); return; }

        var cast = new Cast(slot, skill, phase, target);
        if (book.ReadyAt.GetValueOrDefault(slot) > now + 250) { Refuse(hero, slot, ""); return; }
        if (!Plugs.Hold(hero, cast, phase.Header)) { Refuse(hero, slot, "Not now."); return; }
        if (hero.RP < cast.Cost) { Refuse(hero, slot, $"Not enough Mana!,{cast.Cost}"); return; }
        if (skill.Charges > 0 && !TakeCharge(book, slot, skill, now)) { Refuse(hero, slot, ""); return; }

        Pay(hero, cast.Cost);
        // Combat must not end while a skill is cast or held.
        if (hero.Condition == Condition.Combat) hero.LastFight = now;
        Advance(world, hero, cast);
    }

    static void Pay(Hero hero, int cost)
    {
        if (cost == 0) return;
        hero.RP = Math.Min(hero.Stats.MaxRP, hero.RP - cost);
        hero.Area?.TellCell(hero.Frame, Balance.Health(hero));
    }

    /// <summary>Returns energy and charge of a skill that is broken off, if nothing has happened yet.</summary>
    static void PayBack(Hero hero, Cast cast)
    {
        if (cast.Number != 0) return;
        Pay(hero, -cast.Cost);
        if (hero.Skills.Charges.TryGetValue(cast.Slot, out var charges))
            hero.Skills.Charges[cast.Slot] = charges with { Left = Math.Min(charges.Left + 1, cast.Skill.Charges) };
    }

    static bool TakeCharge(SkillBook book, int slot, SkillRules skill, long now)
    {
        var (left, next) = Stock(book, slot, skill, now);
        if (left == 0) return false;
        book.Charges[slot] = (left - 1, left == skill.Charges ? now + skill.RechargeMs : next);
        return true;
    }

    /// <summary>How many uses are left, and when the next one is there.</summary>
    static (int Left, long Next) Stock(SkillBook book, int slot, SkillRules skill, long now)
    {
        var (left, next) = book.Charges.GetValueOrDefault(slot, (skill.Charges, 0));
        for (; left < skill.Charges && next <= now; left++) next += skill.RechargeMs;
        return (left, next);
    }

    /// <summary>A new rank may keep more uses in stock.</summary>
    public static void TellStock(GameWorld world, Hero hero)
    {
        long now = WorldClock.Now;
        foreach (int slot in Balance.Class(hero, world.Data).skills.Keys)
        {
            if (world.Data.Skill(hero, slot) is not { Charges: > 0 } skill) continue;
            var (left, next) = Stock(hero.Skills, slot, skill, now);
            Show(hero, new JArray(new JObject { ["Name"] = "Charges", ["Slot"] = slot, ["Charges"] = left, ["Max"] = skill.Charges,
                ["NextIn"] = Math.Max(0, next - now), ["Recharge"] = skill.RechargeMs }));
        }
    }

    public static void Refuse(Hero hero, int slot, string reason)
    {
        hero.Send(new JObject { ["Cmd"] = "Attack", ["Caster"] = hero.Target, ["Nodes"] = new JArray(), ["Slot"] = slot, ["Wait"] = true,
            ["StatusCode"] = (int)StepStatus.Fail, ["Error"] = reason });
    }

    /// <summary>Plays the steps until the client must be asked something.</summary>
    static void Advance(GameWorld world, Hero hero, Cast cast)
    {
        while (cast.Steps.TryDequeue(out var step))
            switch (step)
            {
                case Ask ask:
                    Ask(world, hero, cast, ask.Question);
                    return;
                case Fork fork:
                    cast.Steps = new(fork.Ways.ElementAtOrDefault(Choose(hero, cast, fork)) ?? []);
                    break;
                case Deed { AfterMs: > 0 } late:
                    world.Clock.After(late.AfterMs, () =>
                    {
                        if (hero.Area == null || hero.Condition == Condition.Dead) return;
                        Perform(world, hero, cast, late);
                        Advance(world, hero, cast);
                    });
                    return;
                case Deed deed: Perform(world, hero, cast, deed); break;
            }
        // The client waits for an end, even if nothing has happened.
        if (!cast.IsTold && cast.Phase != cast.Skill.Tick) Refuse(hero, cast.Slot, "");
        if (cast.Skill.Release != null && (string?)cast.Phase?.Header["Name"] == "Index") hero.Skills.Held = (cast, WorldClock.Now);
    }

    static int Choose(Hero hero, Cast cast, Fork fork) => (string)fork.Node["Name"]! switch
    {
        "ConditionalRange" => cast.Far ? 1 : 0,
        "Conditional" => Plugs.Hold(hero, cast, fork.Node) ? 0 : 1,
        _ => Random.Shared.Next(fork.Ways.Length)
    };

    static void Ask(GameWorld world, Hero hero, Cast cast, Question question)
    {
        string context = world.NextNumber().ToString();
        hero.Skills.Waiting[context] = cast;
        cast.Question = question;
        // The client answers this question only if the cast is cancelled.
        if (question.Name == "Cast")
            world.Clock.After((int)question.Response["Time"]!, () =>
            {
                if (hero.Skills.Waiting.Remove(context) && hero.Condition != Condition.Dead) Advance(world, hero, cast);
            });
        // The others see the pose begin when the player does, so that the blow and what it does come together.
        if (question.Name == "AnimationHitbox") Show(hero, new JArray(SkillNodes.Begin(question)), hero);
        var response = Steps.Fill(question.Response, new() { ["$slot"] = cast.Slot, ["$target"] = cast.Target });
        // Without a target the client is asked for the nearest one.
        if (question.Name == "Range" && cast.Target == "") response["mode"] = "find";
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
        string question = cast.Question!.Name;
        string? said = question == "Range" ? found.ElementAtOrDefault(1) : found.ElementAtOrDefault(0);
        if (request.Text(2) != question || said == "false" && question != "ConditionalRange")
        {
            Refuse(hero, cast.Slot, "");
            if (cast.Number != 0 || question == "AnimationHitbox") BreakOff(hero);
            PayBack(hero, cast);
            return;
        }

        switch (question)
        {
            case "Range":
                cast.Target = found.ElementAtOrDefault(2) ?? cast.Target;
                cast.Answered = [cast.Target];
                break;
            case "RangeMulti": Take(cast, found.Skip(1)); break;
            case "Hitbox" or "AnimationHitbox": Take(cast, found.TakeWhile(f => f != "hb")); break;
            case "ConditionalRange": cast.Far = said != "true"; break;
        }
        Advance(world, hero, cast);
    }

    static void Take(Cast cast, IEnumerable<string> found) => cast.Answered = cast.Question!.Mode switch
    {
        "Add" => [.. cast.Answered.Union(found)],
        "Subtract" => [.. cast.Answered.Except(found)],
        _ => [.. found]
    };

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
        var stance = hero.Skills.Held?.Cast.Skill.Release?.Nodes.Where(n => (string?)n["Name"] == "UpdateAnimation").ToList() ?? [];
        if (stance.Count > 0) Show(hero, new JArray(stance.Select(SkillNodes.Show)));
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
            if (cast.Slot == slot && cast.Question?.Name == "Range")
            {
                book.Waiting.Remove(context);
                PayBack(hero, cast);
            }
    }

    /// <summary>Ends a held skill, as strong as it has become by now.</summary>
    public static void Release(GameWorld world, Hero hero, (Cast Cast, long Since) held)
    {
        hero.Skills.Held = null;
        var (cast, time) = (held.Cast, WorldClock.Now - held.Since);
        int? longest = (int?)cast.Phase?.Nodes.FirstOrDefault(n => (string?)n["Name"] == "MaxSkillHold")?["Time"];
        Advance(world, hero, new Cast(cast.Slot, cast.Skill, cast.Skill.Release, cast.Target)
        {
            Held = Math.Clamp(time / (float)(longest is > 0 ? longest : UsualHold), 0, 1), Answered = cast.Answered, Number = cast.Number
        });
    }

    static void Perform(GameWorld world, Hero hero, Cast cast, Deed deed)
    {
        var (now, fallen) = (WorldClock.Now, new List<Action>());
        // A press that is broken off before it does anything can be repeated.
        if (cast.Number == 0 && (string?)cast.Phase?.Header["Name"] == "Index") hero.Skills.Presses.Remove(cast.Slot);
        var charges = hero.Skills.Charges.GetValueOrDefault(cast.Slot);
        var words = new Dictionary<string, JToken>
        {
            ["$target"] = cast.Target, ["$caster"] = hero.Target, ["$slot"] = cast.Slot, ["$struck"] = cast.Struck,
            ["$now"] = DateTime.UtcNow.Ticks / TimeSpan.TicksPerMillisecond, ["$x"] = hero.X + 3 * hero.Facing, ["$y"] = hero.Y,
            ["$rp"] = (int)hero.RP, ["$charges"] = charges.Left, ["$nextin"] = Math.Max(0, charges.Next - now),
            // Companions are not asked, and their pose begins only now.
            ["$posetime"] = cast.Question?.Response["Time"] ?? 0
        };
        var nodes = deed.Nodes.Where(n => Plugs.Hold(hero, cast, n)).Select(n => Plugs.Count(hero, cast, n)).ToList();
        var auras = nodes.Where(n => (string?)n["Name"] == "Aura").ToList();

        // Before the hit, because it may end the fight. Who has hidden meanwhile is not betrayed by what he has left behind.
        if (nodes.Where(SkillNodes.Hits).Concat(auras).Any(n => (string?)n["Target"] == "Hostile")
            && !(hero.IsHidden && cast.Phase == cast.Skill.Tick)) Health.Rouse(world, hero, true);
        bool isSure = auras.Any(a => (string?)a["Target"] == "Hostile");
        var message = Steps.Attack(deed.Attack(nodes), hero.Target, cast.Slot, words, world.Data,
            at => Hits.Land(world, hero, cast, nodes[at], isSure, fallen));
        // A later part of a skill names the message that it belongs to, so that clients show it after that one.
        if (deed.Status == StepStatus.Header) message["AfterSeq"] = cast.Number;
        else message["Seq"] = cast.Number = world.NextNumber();
        cast.IsTold |= deed.Status == StepStatus.Success;
        if (nodes.Any(SkillNodes.Hits)) cast.Struck = (string)words["$targetlist"]!;
        if (hero.Spars && cast.Slot != 0)
            foreach (var node in message["Nodes"]!.Where(n => n["CD"] is JValue)) node["CD"] = 100;
        Shapes.Remember(hero, message);
        foreach (var (node, shown) in nodes.Zip(message["Nodes"]!)) Remember(world, hero, cast, node, shown, now);
        hero.Area?.TellCell(hero.Frame, message);
        foreach (var aura in auras)
            if ((int?)aura["Delay"] is > 0 and var delay && hero.Area is { } area)
                world.Clock.After(delay, () => { if (hero.Area == area) Hits.Lay(world, hero, cast, aura); });
            else Hits.Lay(world, hero, cast, aura);
        foreach (var fall in fallen) fall();
    }

    /// <summary>What a node does on the server.</summary>
    /// <param name="shown">The same node for clients.</param>
    static void Remember(GameWorld world, Hero hero, Cast cast, JObject node, JToken shown, long now)
    {
        var book = hero.Skills;
        switch ((string?)node["Name"])
        {
            case "Cooldown": book.ReadyAt[(int)shown["Slot"]!] = now + (int)shown["CD"]!; break;
            case "SetSkillIndex": book.Presses[(int)shown["Slot"]!] = ((int?)node["Index"] ?? 0, long.MaxValue); break;
            case "IndexReset":
                long until = now + (int)shown["Time"]!;
                book.Presses[cast.Slot] = (book.Presses.GetValueOrDefault(cast.Slot).Index, until);
                world.Clock.After((int)shown["Time"]!, () =>
                {
                    if (book.Presses.GetValueOrDefault(cast.Slot).Until != until) return;
                    book.Presses.Remove(cast.Slot);
                    book.ReadyAt[cast.Slot] = WorldClock.Now + ((int?)shown["CD"] ?? 0);
                });
                break;
            case "MoveTargets" when hero.Area is { } area:
                foreach (var creature in Hits.Victims(hero, area, cast.Struck.Split(',')))
                {
                    (creature.X, creature.Y) = Monsters.OnGround(hero.X + hero.Facing * (float)shown["OffsetX"]! / WorldScale, hero.Y);
                    creature.NextStep = Math.Max(creature.NextStep, now + (int)shown["Duration"]! + Dazed);
                }
                break;
            case "PlayerHitStream": book.Zone = (cast, now + ((int?)shown["Duration"] ?? 0) + 500, 0); break;
            case "SpawnPickup":
                shown["PickupId"] = Pickups.Drop(world, hero,
                    new Pickup((float?)node["Heal"] * hero.Stats.Healing ?? 0, (string?)node["Aura"] ?? ""));
                // Several lie side by side.
                int before = shown.BeforeSelf().Count(other => (string?)other["Name"] == "SpawnPickup");
                shown["X"] = (float)shown["X"]! + PickupGap * before * hero.Facing;
                break;
            case "SwapSkill":
                // A stored skill may name one that no longer exists; then the slot stays as it is.
                shown["Skill"] = world.Data.Learned(hero, world.Data.Skills.GetValueOrDefault((int)node["Skill"]!) ?? cast.Skill)
                    .Sheet.DeepClone();
                break;
            case "MonTransform":
                book.Shape = cast;
                world.Clock.After((int?)node["Lasts"] ?? 0, () => { if (book.Shape == cast) Unshape(world, hero, cast); });
                break;
        }
    }

    /// <summary>Ends a skill that changed the player's form.</summary>
    public static void Unshape(GameWorld world, Hero hero, Cast cast)
    {
        // Clients ignore messages about dead players, so this happens when the player is revived.
        if (hero.Condition == Condition.Dead) return;
        hero.Skills.Shape = null;
        foreach (var aura in cast.Phase!.Nodes.Where(n => (string?)n["Name"] == "Aura")) Auras.Take(hero, (string)aura["AuraName"]!);
        if (cast.Skill.End is { } end) Advance(world, hero, new Cast(cast.Slot, cast.Skill, end, ""));
        Shapes.TurnBack(hero);
    }

    /// <summary>Plays a skill of a companion. It has no client to ask, so it simply hits its target.</summary>
    /// <remarks>Without knockback: when many companions throw the same monster about, nobody can see the fight.</remarks>
    public static void Use(GameWorld world, Hero hero, int slot, Creature creature)
    {
        if (creature.Condition != Condition.Dead) Use(world, hero, slot, creature.Target);
    }

    public static void Use(GameWorld world, Hero hero, int slot, string target)
    {
        if (hero.Area == null) return;
        if (world.Data.Skill(hero, slot) is not { } skill || (skill.Release ?? skill.Press(0)) is not { } phase) return;
        var cast = new Cast(slot, skill, phase, target);
        while (cast.Steps.TryDequeue(out var step))
            if (step is Fork fork) cast.Steps = new(fork.Ways.FirstOrDefault() ?? []);
            else if (step is Deed deed && deed.Nodes.Any(n => SkillNodes.Hits(n) || (string?)n["Name"] == "Aura"))
                Perform(world, hero, cast, deed);
    }

    /// <summary>While a channelled skill is held, the client reports the targets that it hits.</summary>
    [Request("gas")]
    static void Stream(GameWorld world, Hero hero, Request request)
    {
        if (hero.Skills.Held is not { } held || WorldClock.Now - held.Since > LongestHold) return;
        var ticks = held.Cast.Skill.Tick;
        // Clients name everybody in front of the player, however far away.
        float reach = ((float?)ticks?.Header["Reach"] ?? float.MaxValue) / WorldScale;
        held.Cast.Answered = [.. Hits.Victims(hero, hero.Area!, request.Words).Where(foe => MathF.Abs(foe.X - hero.X) <= reach)
            .Select(foe => foe.Target)];
        if (ticks == null || hero.Skills.NextStreamHit > WorldClock.Now) return;
        hero.Skills.NextStreamHit = WorldClock.Now + Math.Max(FastestStream, (int?)ticks.Header["Every"] ?? 0);
        Advance(world, hero, new Cast(held.Cast.Slot, held.Cast.Skill, ticks, "") { Answered = held.Cast.Answered });
    }

    /// <summary>The key of a zone, then the targets that the client found in it.</summary>
    [Request("pmah")]
    static void Zone(GameWorld world, Hero hero, Request request)
    {
        long now = WorldClock.Now;
        if (hero.Skills.Zone is not { } zone || zone.Until < now || zone.Next > now) return;
        if (request.Text(0) != $"PlayerHitStream:{zone.Cast.Slot}") return;
        hero.Skills.Zone = zone with { Next = now + 150 };
        Advance(world, hero, new Cast(zone.Cast.Slot, zone.Cast.Skill, zone.Cast.Skill.Tick, "") { Answered = [.. request.Words.Skip(1)] });
    }
}
