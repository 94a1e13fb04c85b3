using System.Text;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The skill forge, which edits skills as graphs. Saved skills are kept until the server ends, but are not used in fights.</summary>
static class Forge
{
    // The headers above the phases of a skill.
    static readonly string[] headerNames = ["KeyDown", "KeyUp", "SecondPress", "Tick", "TheEnd"];

    // The forge's numbers for kinds of components and values.
    const int Button = 0, Field = 1, About = 7, Text = 0, Number = 1, Whole = 2, YesNo = 3;

    [Request("sfInit")]
    static void Open(GameWorld world, Hero hero, Request request)
    {
        if (!hero.IsStaff) return;
        var bench = world.Forge;
        if (bench.Skills.Count == 0) Fill(world.Data, bench);
        var answer = new JObject { ["Cmd"] = "sfInit", ["nodes"] = bench.Nodes.DeepClone(), ["classes"] = bench.Classes.DeepClone(),
            ["skills"] = bench.Skills.DeepClone() };
        foreach (var palette in new[] { "headers", "helpers", "conditionals", "activators", "guides" })
            answer[palette] = world.Data.Forge.Json[palette]!.DeepClone();
        hero.Send(answer);
    }

    static void Fill(WorldData data, ForgeBench bench)
    {
        var used = data.Files["classes.json"].Descendants().OfType<JObject>()
            .Where(n => n["Name"] is not null).ToLookup(n => n["Name"]!.ToString());
        foreach (var (name, words) in data.Forge.steps) bench.Nodes[name] = Layout(name, words, used[name], data);
        foreach (var job in data.Classes.Values)
        {
            foreach (var (slot, skill) in job.skills) bench.Skills[skill.skill.id.ToString()] = Skill(slot, skill, bench.Nodes);
            bench.Classes[job.Name] = new JObject { ["ID"] = job.classID,
                ["Skills"] = new JObject(job.skills.Select(s => new JProperty(s.Key.ToString(), s.Value.skill.id))) };
        }
    }

    /// <summary>The fields of a step: all simple values that existing skills use there.</summary>
    static JArray Layout(string name, string[] words, IEnumerable<JObject> examples, WorldData data)
    {
        var layout = new JArray(new JObject
        {
            ["Name"] = Spaced(name), ["ComponentType"] = About, ["Family"] = words[0], ["Description"] = words[1],
            ["Color"] = data.Forge.families[words[0]]
        });
        foreach (var field in examples.SelectMany(e => e.Properties()).Where(p => p.Name != "Name" && Simple(p.Value)).GroupBy(p => p.Name))
        {
            var kinds = field.Select(p => p.Value.Type).ToHashSet();
            layout.Add(new JObject
            {
                ["Name"] = field.Key, ["AllowNulls"] = true, ["ComponentType"] = kinds.Contains(JTokenType.Boolean) ? Button : Field,
                ["ReturnType"] = kinds.Contains(JTokenType.Boolean) ? YesNo : kinds.Contains(JTokenType.String) ? Text
                    : kinds.Contains(JTokenType.Float) ? Number : Whole
            });
        }
        return layout;
    }

    static bool Simple(JToken value) => value.Type is JTokenType.Boolean or JTokenType.Integer or JTokenType.Float
        || value.Type == JTokenType.String && !value.ToString().StartsWith('$');

    static string Spaced(string name)
    {
        var text = new StringBuilder();
        for (var i = 0; i < name.Length; i++)
        {
            if (i > 0 && char.IsUpper(name[i]) && !char.IsUpper(name[i - 1])) text.Append(' ');
            text.Append(name[i]);
        }
        return text.ToString();
    }

    /// <summary>Converts a skill to the format of the forge: a chain of nodes for each phase, arranged in rows.</summary>
    static JObject Skill(int slot, SkillRules skill, JObject palette)
    {
        var (headers, nodes, places, chains, next) = (new JObject(), new JObject(), new JObject(), new JObject(), 0);
        string Add(JObject table, JObject record, float x, float y)
        {
            var id = next++.ToString();
            table[id] = record;
            places[id] = new JObject { ["X"] = x, ["Y"] = y };
            return id;
        }

        for (var row = 0; row < headerNames.Length; row++)
        {
            if (skill.Phases[row] is not { } steps) continue;
            var y = 150 - 420f * row;
            var header = Add(headers, new JObject { ["Name"] = headerNames[row] }, -950, y);
            var chain = new JObject();
            var end = chain;
            var parts = steps.SelectMany(s => s.igai is { } question ? [question.Response] : s.Attack!.Nodes)
                .Where(n => palette.ContainsKey((string)n["Name"]!)).ToList();
            for (var i = 0; i < parts.Count; i++)
            {
                var record = new JObject(parts[i].Properties().Where(p => p.Name == "Name" || Simple(p.Value))
                    .Select(p => new JProperty(p.Name, p.Value)));
                var link = new JObject { ["id"] = Add(nodes, record, -600 + 340 * i, y) };
                end["Next"] = link;
                end = (JObject)end["Next"]!;
            }
            if (parts.Count > 0) chains[header] = chain;
        }

        var sheet = skill.skill;
        return Record(sheet.id, slot, (int)sheet.act, sheet.nam, sheet.desc, sheet.icon, new JArray(headers, nodes),
            new JArray(places, chains));
    }

    static JObject Record(int id, int slot, JToken action, JToken name, JToken description, JToken icon, JArray data, JArray layout) =>
        new()
    {
        ["ID"] = id, ["Action"] = action, ["Name"] = name, ["Description"] = description, ["Icon"] = icon, ["Slot"] = slot, ["Data"] = data,
        ["ForgeData"] = layout
    };

    /// <summary>Reads action, name, description, icon, data and layout, from an index in the request on.</summary>
    static JObject? Read(Hero hero, Request request, int id, int slot, int from)
    {
        try { return Record(id, slot, request.Int(from), request.Text(from + 1), request.Text(from + 2), request.Text(from + 3),
            JArray.Parse(request.Text(request.Count - 2)), JArray.Parse(request.Text(request.Count - 1))); }
        catch (JsonException)
        {
            Refuse(hero, "That graph cannot be read.");
            return null;
        }
    }

    static void Refuse(Hero hero, string why) => hero.Send(new JObject { ["Cmd"] = "sfError", ["msg"] = why });

    static JProperty? Class(GameWorld world, Hero hero, int id)
    {
        var job = hero.IsStaff ? world.Forge.Classes.Properties().FirstOrDefault(c => (int)c.Value["ID"]! == id) : null;
        if (job is null) Refuse(hero, "There is no such class.");
        return job;
    }

    static int FreeSlot(JProperty job) => Enumerable.Range(0, 100).First(slot => job.Value["Skills"]![slot.ToString()] is null);

    static void Keep(GameWorld world, JObject skill, JProperty? job = null, int slot = 0)
    {
        world.Forge.Skills[skill["ID"]!.ToString()] = skill;
        if (job is not null) job.Value["Skills"]![slot.ToString()] = skill["ID"];
    }

    [Request("sfNew")]
    static void New(GameWorld world, Hero hero, Request request)
    {
        var (id, slot) = (world.NextNumber() + 1000, request.Int(5));
        if (Class(world, hero, request.Int(0)) is not { } job || Read(hero, request, id, slot, 1) is not { } skill) return;
        Keep(world, skill, job, slot);
        hero.Send(new JObject { ["Cmd"] = "sfNew", ["Name"] = job.Name, ["Slot"] = slot, ["Skill"] = id, ["Data"] = skill.DeepClone() });
    }

    [Request("sfNewLib")]
    static void NewInLibrary(GameWorld world, Hero hero, Request request)
    {
        var id = world.NextNumber() + 1000;
        if (!hero.IsStaff || Read(hero, request, id, 0, 0) is not { } skill) return;
        Keep(world, skill);
        hero.Send(new JObject { ["Cmd"] = "sfNewLib", ["Skill"] = id, ["Data"] = skill.DeepClone() });
    }

    /// <summary>Class, old slot, new slot and skill, followed by the data of the skill.</summary>
    [Request("sfSave")]
    static void Save(GameWorld world, Hero hero, Request request)
    {
        var (before, slot, id) = (request.Int(1), request.Int(2), request.Int(3));
        if (Class(world, hero, request.Int(0)) is not { } job || Read(hero, request, id, slot, 4) is not { } skill) return;
        if (before != slot) ((JObject)job.Value["Skills"]!).Remove(before.ToString());
        Keep(world, skill, job, slot);
        hero.Send(new JObject { ["Cmd"] = "sfUpdate", ["Name"] = job.Name, ["OldSlot"] = before, ["Slot"] = slot, ["Skill"] = id,
            ["Data"] = skill.DeepClone() });
    }

    [Request("sfEdit")]
    static void Edit(GameWorld world, Hero hero, Request request)
    {
        if (!hero.IsStaff || Read(hero, request, request.Int(0), 0, 1) is not { } skill) return;
        Keep(world, skill);
        hero.Send(new JObject { ["Cmd"] = "sfEdit", ["Skill"] = request.Int(0), ["Data"] = skill.DeepClone() });
    }

    [Request("sfClone")]
    static void Clone(GameWorld world, Hero hero, Request request)
    {
        if (Class(world, hero, request.Int(0)) is not { } job || world.Forge.Skills[request.Text(1)]?.DeepClone() is not JObject skill)
            return;
        var (id, slot) = (world.NextNumber() + 1000, FreeSlot(job));
        (skill["ID"], skill["Slot"]) = (id, slot);
        Keep(world, skill, job, slot);
        hero.Send(new JObject { ["Cmd"] = "sfClone", ["Name"] = job.Name, ["Slot"] = slot, ["Skill"] = id, ["Copy"] = request.Int(1) });
    }

    [Request("sfLink")]
    static void Link(GameWorld world, Hero hero, Request request)
    {
        if (Class(world, hero, request.Int(0)) is not { } job || world.Forge.Skills[request.Text(1)] is null) return;
        var slot = FreeSlot(job);
        job.Value["Skills"]![slot.ToString()] = request.Int(1);
        hero.Send(new JObject { ["Cmd"] = "sfLink", ["Name"] = job.Name, ["Slot"] = slot, ["Skill"] = request.Int(1) });
    }

    [Request("sfDel")]
    static void Remove(GameWorld world, Hero hero, Request request)
    {
        if (Class(world, hero, request.Int(0)) is not { } job) return;
        ((JObject)job.Value["Skills"]!).Remove(request.Text(1));
        hero.Send(new JObject { ["Cmd"] = "sfRemove", ["Name"] = job.Name, ["Slot"] = request.Int(1) });
    }
}

/// <summary>The skills that staff have saved.</summary>
sealed class ForgeBench
{
    public JObject Nodes { get; } = [];
    public JObject Classes { get; } = [];
    public JObject Skills { get; } = [];
}
