using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The skill forge, which edits skills as graphs. Players have what is saved at once.</summary>
[Needs(Access.Developer)]
static class Forge
{
    [Request("sfInit")]
    static void Open(GameWorld world, Hero hero, Request request)
    {
        var (data, answer) = (world.Data, new JObject { ["Cmd"] = "sfInit" });
        foreach (string part in new[] { "headers", "nodes", "helpers", "conditionals", "activators", "guides" })
            answer[part] = data.Forge.Json[part]!.DeepClone();
        foreach (var guide in answer["guides"]!.Children<JProperty>())
            guide.Value["Body"] = WithNames((string)guide.Value["Body"]!, world);
        answer["classes"] = new JObject(data.Classes.Values.Select(job => new JProperty(job.Name, new JObject
        {
            ["ID"] = job.classID, ["Skills"] = JObject.FromObject(job.skills),
            ["Effects"] = new JArray(world.Names.Client.SharedEffects.Union(EffectsOf(world, job)))
        })));
        answer["skills"] = new JObject(data.Skills.Select(s => new JProperty(s.Key.ToString(), Record(data, s.Value))));
        hero.Send(answer);
    }

    /// <summary>Some guides name all that a field can hold.</summary>
    static string WithNames(string guide, GameWorld world) => guide switch
    {
        "@effects" => ForEachClass(world, static effects => effects),
        "@auras" => ForEachClass(world, ClientContent.LooksOfAuras),
        "@poses" => List(world.Names.Client.PeoplesPoses),
        "@shots" => List(world.Names.Client.Shots),
        // Several that are alike stand together: SFX_Miss_A/B/C.
        "@sounds" => List(world.Names.Client.Sounds.Order().GroupBy(name => name is [.., '_', >= 'A' and <= 'Z'] ? name[..^1] : name)
            .Select(alike => alike.Key.EndsWith('_') ? alike.Key + string.Join('/', alike.Select(name => name[^1])) : alike.Key)),
        _ => guide
    };

    static string ForEachClass(GameWorld world, Func<IEnumerable<string>, IEnumerable<string>> offer) =>
        string.Join('\n', world.Data.Classes.Values.Select(job => $"• *{job.Name}*: {List(offer(EffectsOf(world, job)))}")
            .Prepend($"• *All classes*: {List(offer(world.Names.Client.SharedEffects))}"));

    /// <summary>The effects of a class's own, some of which take the place of shared ones.</summary>
    static string[] EffectsOf(GameWorld world, HeroClass job) => world.Data.Items[job.item].ClassParticleBundle is { } archive
        ? world.Names.Client.EffectsIn(world.Data.Archives[archive].Filename) : [];

    static string List(IEnumerable<string> names) =>
        string.Join(", ", names.Where(name => name != "").Order(StringComparer.OrdinalIgnoreCase));

    static JObject Record(WorldData data, SkillRules skill)
    {
        var (text, graph) = (skill.Text, ForgedSkills.Graph(data, skill));
        return new JObject
        {
            ["ID"] = text.id, ["Action"] = (int)text.act, ["Name"] = text.nam, ["Description"] = text.desc, ["Icon"] = text.icon,
            ["Data"] = new JRaw(graph.Data), ["ForgeData"] = new JRaw(graph.Layout)
        };
    }

    /// <summary>Reads type, name, description and icon, from an index in the request on, and the graph at its end.</summary>
    /// <returns>Null if it cannot be played; the player hears why.</returns>
    static SkillRules? Read(GameWorld world, Hero hero, Request request, int id, int from)
    {
        if (!MayStore(world, hero)) return null;
        try
        {
            var text = new SkillText(id, (SkillAction)request.Int(from), request.Text(from + 1), request.Text(from + 3),
                request.Text(from + 2), []);
            var skill = ForgedSkills.Make(world.Data, text, request.Text(request.Count - 2), request.Text(request.Count - 1));
            var report = new Report();
            new SkillCheck(report, world.Names).Run(skill);
            if (report.Problems.Count == 0) return skill;
            Refuse(world, hero, string.Join('\n', report.Problems.Select(p => p[(SkillCheck.File.Length + 2)..])));
        }
        catch (Exception e) when (e is JsonException or InvalidDataException or InvalidCastException or InvalidOperationException
            or ArgumentException or FormatException or OverflowException)
        {
            Refuse(world, hero, $"{request.Text(from + 1)}: {e.Message}");
        }
        return null;
    }

    /// <summary>Tells the hero what was done once it is on the disk, and then his colleagues, always in the order of the changes.</summary>
    /// <param name="news">What the others hear.</param>
    static void Answer(GameWorld world, Hero hero, JObject answer, JObject news) => world.WhenStored(isStored =>
    {
        hero.Send(isStored ? answer : Error(WorldStore.Fails));
        if (!isStored)
        {
            // Players have had the change already.
            foreach (var job in world.Data.Classes.Values) Renew(world, job);
            return;
        }
        // Clients must not mistake it for the answer to a request of their own.
        news = new JObject(news) { ["By"] = hero.Name };
        foreach (var other in world.Heroes.Values)
            if (other != hero && other.Access >= Access.Developer) other.Send(news);
    });

    /// <remarks>It does not overtake earlier answers: clients know by the order to which request each belongs.</remarks>
    static void Refuse(GameWorld world, Hero hero, string why) => world.WhenStored(_ => hero.Send(Error(why)));

    static JObject Error(string why) => new() { ["Cmd"] = "sfError", ["msg"] = why };

    /// <summary>Whether a change would stay. Otherwise the player hears why not.</summary>
    static bool MayStore(GameWorld world, Hero hero)
    {
        if (world.WhyNotStored is { } why) Refuse(world, hero, why);
        return world.WhyNotStored == null;
    }

    /// <summary>The class that the request begins with.</summary>
    static HeroClass? Class(GameWorld world, Hero hero, Request request)
    {
        if (!MayStore(world, hero)) return null;
        var job = world.Data.Classes.Values.FirstOrDefault(job => job.classID == request.Int(0));
        if (job == null) Refuse(world, hero, "There is no such class.");
        return job;
    }

    static int FreeSlot(HeroClass job) => Enumerable.Range(0, int.MaxValue).First(slot => !job.skills.ContainsKey(slot));

    static void Put(GameWorld world, Hero hero, HeroClass job, int slot, int skill)
    {
        world.ForgedSlots.Note(world, SlotOf(job, slot), hero.Name);
        world.ForgedSlots.Keep(job, slot, skill);
    }

    static void Keep(GameWorld world, Hero hero, SkillRules skill)
    {
        world.ForgedSkills.Note(world, $"{skill.Text.id}", hero.Name);
        world.ForgedSkills.Keep(skill);
        foreach (var job in world.Data.Classes.Values.Where(job => job.skills.ContainsValue(skill.Text.id))) Renew(world, job);
    }

    /// <summary>Gives everybody of the class the skills as they are now.</summary>
    static void Renew(GameWorld world, HeroClass job)
    {
        foreach (var hero in world.Heroes.Values.Where(hero => Balance.Class(hero, world.Data).classID == job.classID))
        {
            if (hero.Skills.Shape is { } shape) Casts.Unshape(world, hero, shape);
            // Clients release only what can be held, so the next press would end the former skill.
            if (hero.Skills.Held is { } held && world.Data.Skill(hero, held.Cast.Slot) is not { Text.act: > SkillAction.Flex })
                Casts.Release(world, hero, held);
            hero.Skills.Renew();
            hero.Send(new JObject(new JProperty("Cmd", "sAct"), Records.Actions(hero, world.Data).Children()));
        }
    }

    [Request("sfNew")]
    static void New(GameWorld world, Hero hero, Request request)
    {
        int slot = request.Int(5);
        if (Class(world, hero, request) is not { } job || !IsSlot(world, hero, job, slot)) return;
        if (Read(world, hero, request, world.ForgedSkills.NextNumber(), 1) is not { } skill) return;
        Put(world, hero, job, slot, skill.Text.id);
        Keep(world, hero, skill);
        Answer(world, hero, new JObject { ["Cmd"] = "sfNew", ["Name"] = job.Name, ["Slot"] = slot, ["Skill"] = skill.Text.id,
            ["Data"] = Record(world.Data, skill) }, Placed(world, job, slot, slot, skill.Text.id));
    }

    /// <summary>Whether something can come into a slot. Otherwise the hero hears why not.</summary>
    static bool IsSlot(GameWorld world, Hero hero, HeroClass job, int slot)
    {
        if (slot < 0) Refuse(world, hero, "The first slot is 1.");
        return slot >= 0 && !IsOvertaken(world, hero, world.ForgedSlots, SlotOf(job, slot));
    }

    static string SlotOf(HeroClass job, int slot) => $"{job.classID}/{slot}";

    /// <summary>Whether a colleague has changed something so shortly before that the hero may not know it. Then he hears so.</summary>
    static bool IsOvertaken(GameWorld world, Hero hero, StaffRecords records, string what)
    {
        if (!records.IsNewsTo(hero.Name, what)) return false;
        Refuse(world, hero, "Somebody has just changed the same. Please look at it, and try again.");
        return true;
    }

    [Request("sfNewLib")]
    static void NewInLibrary(GameWorld world, Hero hero, Request request)
    {
        if (Read(world, hero, request, world.ForgedSkills.NextNumber(), 0) is not { } skill) return;
        Keep(world, hero, skill);
        Answer(world, hero, new JObject { ["Cmd"] = "sfNewLib", ["Skill"] = skill.Text.id, ["Data"] = Record(world.Data, skill) },
            Edited(world, skill));
    }

    /// <summary>Class, old slot, new slot and skill, followed by the data of the skill.</summary>
    [Request("sfSave")]
    static void Save(GameWorld world, Hero hero, Request request)
    {
        var (before, slot, id) = (request.Int(1), request.Int(2), request.Int(3));
        if (Class(world, hero, request) is not { } job || !IsSlot(world, hero, job, slot)) return;
        if (!job.skills.ContainsValue(id)) { Refuse(world, hero, $"{job.Name} does not have that skill any more."); return; }
        if (Read(world, hero, request, id, 4) is not { } skill || IsOvertaken(world, hero, world.ForgedSkills, $"{id}")) return;
        // Somebody else may have moved it, or an answer got lost; then the client names a slot that the skill has left.
        int held = job.skills.GetValueOrDefault(before) == id ? before : job.skills.First(entry => entry.Value == id).Key;
        if (held != slot)
        {
            world.ForgedSlots.Keep(job, held, null);
            Put(world, hero, job, slot, id);
        }
        Keep(world, hero, skill);
        Answer(world, hero, Placed(world, job, before, slot, id), Placed(world, job, held, slot, id));
    }

    /// <summary>Which skill a class has in a slot.</summary>
    static JObject Placed(GameWorld world, HeroClass job, int before, int slot, int skill) => new()
    {
        ["Cmd"] = "sfUpdate", ["Name"] = job.Name, ["OldSlot"] = before, ["Slot"] = slot, ["Skill"] = skill,
        ["Data"] = Record(world.Data, world.Data.Skills[skill])
    };

    [Request("sfEdit")]
    static void Edit(GameWorld world, Hero hero, Request request)
    {
        int id = request.Int(0);
        if (!IsKnown(world, hero, id) || Read(world, hero, request, id, 1) is not { } skill) return;
        if (IsOvertaken(world, hero, world.ForgedSkills, $"{id}")) return;
        Keep(world, hero, skill);
        Answer(world, hero, Edited(world, skill), Edited(world, skill));
    }

    static JObject Edited(GameWorld world, SkillRules skill) =>
        new() { ["Cmd"] = "sfEdit", ["Skill"] = skill.Text.id, ["Data"] = Record(world.Data, skill) };

    static bool IsKnown(GameWorld world, Hero hero, int skill)
    {
        if (world.Data.Skills.ContainsKey(skill)) return true;
        Refuse(world, hero, "There is no such skill.");
        return false;
    }

    [Request("sfClone")]
    static void Clone(GameWorld world, Hero hero, Request request)
    {
        int original = request.Int(1);
        if (Class(world, hero, request) is not { } job || !IsKnown(world, hero, original)) return;
        var (skill, slot) = (world.Data.Skills[original], FreeSlot(job));
        var copy = new SkillRules(skill.Text with { id = world.ForgedSkills.NextNumber() }) { Graph = skill.Graph };
        Put(world, hero, job, slot, copy.Text.id);
        Keep(world, hero, copy);
        Answer(world, hero, new JObject { ["Cmd"] = "sfClone", ["Name"] = job.Name, ["Slot"] = slot, ["Skill"] = copy.Text.id,
            ["Copy"] = original }, Placed(world, job, slot, slot, copy.Text.id));
    }

    [Request("sfLink")]
    static void Link(GameWorld world, Hero hero, Request request)
    {
        int skill = request.Int(1);
        if (Class(world, hero, request) is not { } job || !IsKnown(world, hero, skill)) return;
        int slot = FreeSlot(job);
        Put(world, hero, job, slot, skill);
        Renew(world, job);
        Answer(world, hero, new JObject { ["Cmd"] = "sfLink", ["Name"] = job.Name, ["Slot"] = slot, ["Skill"] = skill },
            Placed(world, job, slot, slot, skill));
    }

    [Request("sfDel")]
    static void Remove(GameWorld world, Hero hero, Request request)
    {
        int slot = request.Int(1);
        if (Class(world, hero, request) is not { } job || !IsSlot(world, hero, job, slot)) return;
        if (job.skills.ContainsKey(slot))
        {
            world.ForgedSlots.Keep(job, slot, null);
            Renew(world, job);
        }
        var answer = new JObject { ["Cmd"] = "sfRemove", ["Name"] = job.Name, ["Slot"] = slot };
        Answer(world, hero, answer, answer);
    }
}
