using Everglow.PracticeServer.Files;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Check;

/// <summary>Checks the practice world: everything that is named exists, can be reached and can be met.</summary>
static class DataCheck
{
    public static List<string> Run(string contentFolder, out string summary)
    {
        var report = new Report();
        WorldData data;
        summary = "";
        try
        {
            if (FileReader.Faults(Path.Combine(contentFolder, "Practice")) is { Count: > 0 } faults) return faults;
            data = new WorldData(contentFolder, new Uri("http://localhost/"));
        }
        catch (Exception e) when (e is InvalidDataException or ArgumentException or NullReferenceException or IOException)
        {
            return [$"The files cannot be read: {e.Message}"];
        }

        var names = new Names(data);
        var steps = new StepCheck(report, names);
        new ItemCheck(report, names, steps).Run();
        new PlaceCheck(report, names, steps).Run();
        new MapCheck(report, names, contentFolder).Run();
        new QuestCheck(report, names).Run();
        new DialogCheck(report, names).Run();
        new SceneCheck(report, names).Run();
        new TextCheck(report, names).Run();
        if (report.Problems.Count > 0) return report.Problems;

        // The road can only be walked once nothing on it is missing.
        var (level, minutes) = Road.Walk(data, report);
        if (level < 9 || minutes is < 90 or > 140) report.Bad("quests.json", "the road", $"ends at level {level} after {minutes:0} minutes");

        summary = $"All well: {data.Item.Count} items, {data.Quest.Count} quests, {names.Dialogs.Count} dialogs, {names.Cells.Count} cells, about {minutes:0} minutes to light the lamp.";
        return report.Problems;
    }
}

/// <summary>Collects what is wrong, with the file and the entry it is in.</summary>
sealed class Report
{
    public List<string> Problems { get; } = [];

    public void Bad(string file, object entry, string what) => Problems.Add($"{file}, {entry}: {what}");

    public void Unique<T>(string file, string what, IEnumerable<T> values)
    {
        foreach (var group in values.GroupBy(v => v).Where(g => g.Count() > 1)) Bad(file, what, $"{group.Key} appears {group.Count()} times");
    }

    /// <summary>Says what the world never uses although the client can play it.</summary>
    public void Missing<T>(string what, IEnumerable<T> wanted, IEnumerable<T> used)
    {
        var never = wanted.Except(used).ToList();
        if (never.Count > 0) Bad("the world", what, $"never used: {string.Join(", ", never)}");
    }
}

/// <summary>Everything that can be named, by kind.</summary>
sealed class Names
{
    public Names(WorldData data)
    {
        Data = data;
        Archives = [.. data.Archives.Select(a => (int)a["ID"]!)];
        Gems = [.. data.Gems["gems"]!.Select(g => (int)g["PatternID"]!)];
        Objectives = data.Quest.Values.SelectMany(q => q["turnin"]!).GroupBy(o => (int)o["QOID"]!).ToDictionary(g => g.Key, g => g.First());
        Dialogs = ((JObject)data.Dialogs["dialogs"]!).Properties().ToDictionary(d => d.Name, d => (JObject)d.Value);
        Scenes = ((JObject)data.Cutscenes["cutscenes"]!).Properties().ToDictionary(c => c.Name, c => (JObject)c.Value);
        Machines = ((JObject)data.Quests["machines"]!).Properties().ToDictionary(m => m.Name, m => (JObject)m.Value);
        Cells = data.Maps.Values.SelectMany(m => m.Cells.Select(c => (Name: $"{m.Name}/{c.Key}", Pads: c.Value.Keys.ToHashSet())))
            .ToDictionary(c => c.Name, c => c.Pads);
        Kinds = new()
        {
            ["items"] = [.. data.Item.Keys], ["quests"] = [.. data.Quest.Keys], ["objectives"] = [.. Objectives.Keys],
            ["maps"] = [.. data.Maps.Values.Select(m => m.ID)],
            ["classes"] = [.. data.Class.Values.Select(c => (int)c["classID"]!)],
            ["monsters"] = [.. data.Kind.Values.Where(k => k.Fights).Select(k => k.ID)]
        };
    }

    public WorldData Data { get; }
    public HashSet<int> Archives { get; }
    public HashSet<int> Gems { get; }
    public Dictionary<int, JToken> Objectives { get; }
    public Dictionary<string, JObject> Dialogs { get; }
    public Dictionary<string, JObject> Scenes { get; }
    public Dictionary<string, JObject> Machines { get; }

    /// <summary>Pads by "map/cell".</summary>
    public Dictionary<string, HashSet<string>> Cells { get; }

    public Dictionary<string, HashSet<int>> Kinds { get; }

    /// <summary>Every object at or below a value.</summary>
    public static IEnumerable<JObject> Walk(JToken value) => value is JContainer container ? container.DescendantsAndSelf().OfType<JObject>() : [];

    /// <summary>What is wrong with a place, if anything.</summary>
    public string? Place(string cell, string pad) => !Cells.TryGetValue(cell, out var pads) ? $"there is no cell {cell}" : pads.Contains(pad) ? null
        : $"there is no pad {pad} in {cell}";
}
