using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The skills that staff have made or changed in the forge.</summary>
sealed class ForgedSkills(GameWorld world) : StaffRecords("skills")
{
    /// <summary>Clients leave out what lies more than 700 levels deep in a message.</summary>
    const int DeepestGraph = 650;

    public int NextNumber() => NextNumber(world.Data.Skills.ContainsKey);

    public void Keep(SkillRules skill)
    {
        var (text, graph) = (skill.Text, Graph(world.Data, skill));
        world.Remember(world.Data.Skills, text.id);
        world.Data.Skills[text.id] = skill;
        Keep(world, $"{text.id}", new JObject
        {
            ["Action"] = (int)text.act, ["Name"] = text.nam, ["Description"] = text.desc, ["Icon"] = text.icon,
            ["Data"] = graph.Data, ["ForgeData"] = graph.Layout
        });
    }

    protected override void Use(string id, JToken record, Action<string> leftOut)
    {
        string Text(string field) => (string?)record[field] ?? "";
        var text = new SkillText(int.Parse(id), (SkillAction)(int)record["Action"]!, Text("Name"), Text("Icon"), Text("Description"), []);
        world.Data.Skills[text.id] = Make(world.Data, text, Text("Data"), Text("ForgeData"));
    }

    /// <summary>A skill with a graph in the format of the forge.</summary>
    /// <exception cref="Exception">The graph makes no sense; the message says why.</exception>
    public static SkillRules Make(WorldData data, SkillText text, string nodes, string layout)
    {
        var (read, places) = (Parse(nodes), Parse(layout));
        return new SkillRules(text with { graph = SkillGraph.Read(data.Forge, read, places) })
        {
            Graph = (read.ToString(Formatting.None), places.ToString(Formatting.None))
        };
    }

    static JArray Parse(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text));
        (reader.MaxDepth, reader.DateParseHandling) = (DeepestGraph, DateParseHandling.None);
        try { return JArray.Load(reader); }
        catch (JsonReaderException) when (reader.Depth >= DeepestGraph)
        {
            throw new InvalidDataException("too many steps follow each other");
        }
    }

    /// <summary>The graph of a skill in the format of the forge.</summary>
    public static (string Data, string Layout) Graph(WorldData data, SkillRules skill)
    {
        if (skill.Graph is { } known) return known;
        var (nodes, layout) = SkillGraph.Write(data.Forge, skill.Text.graph);
        skill.Graph = (nodes.ToString(Formatting.None), layout.ToString(Formatting.None));
        return skill.Graph.Value;
    }
}

/// <summary>The skills in the slots of each class that staff have changed, by the number of the class.</summary>
sealed class ForgedSlots(GameWorld world) : StaffRecords("slots")
{
    /// <param name="skill">Null to leave the slot empty.</param>
    public void Keep(HeroClass job, int slot, int? skill)
    {
        world.Remember(job.skills, slot);
        if (skill is { } id) job.skills[slot] = id;
        else job.skills.Remove(slot);
        Keep(world, $"{job.classID}", JObject.FromObject(job.skills));
    }

    protected override void Use(string id, JToken record, Action<string> leftOut)
    {
        var job = world.Data.Classes.Values.FirstOrDefault(job => $"{job.classID}" == id)
            ?? throw new InvalidDataException("there is no such class");
        var slots = record.ToObject<Dictionary<int, int>>()!;
        job.skills.Clear();
        foreach (var (slot, skill) in slots)
            if (world.Data.Skills.ContainsKey(skill)) job.skills[slot] = skill;
            else leftOut($"there is no skill {skill}");
    }
}
