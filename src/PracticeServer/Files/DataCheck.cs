namespace Everglow.PracticeServer;

/// <summary>
/// Checks the practice world's data: everything that is referred to exists and can be reached, and every requirement can be met.
/// </summary>
static class DataCheck
{
    public static List<string> Run(string contentFolder, out string summary)
    {
        var report = new Report();
        WorldData data;
        summary = "";
        try
        {
            data = new WorldData(contentFolder, new Uri("http://localhost/"));
        }
        catch (InvalidDataException e) { return [.. e.Message.Split('\n')]; }
        catch (Exception e) when (e is ArgumentException or IOException)
        {
            return [$"The files cannot be read: {e.Message}"];
        }

        var names = new Names(data, contentFolder);
        if (names.Client.Faults.Count > 0) return names.Client.Faults;
        var steps = new StepCheck(report, names);
        new ItemCheck(report, names, steps).Run();
        new ShopCheck(report, names, steps).Run();
        new ClassCheck(report, names).Run();
        new MonsterCheck(report, names, steps).Run();
        new PlaceCheck(report, names).Run();
        var archives = new ArchiveFolders(contentFolder);
        foreach (var archive in data.Archives.Values.Where(archive => archives.FolderOf(archive) == null))
            report.Bad("items.json", $"archive {archive.ID}", $"there is no folder for {archive.Filename}");
        new MapCheck(report, names, archives).Run();
        new QuestCheck(report, names).Run();
        new DialogCheck(report, names).Run();
        CutsceneCheck.Run(report, names);
        new ChatCheck(report, names).Run();
        new EventCheck(report, names).Run();
        Numbers(report, data);
        if (report.Problems.Count > 0) return report.Problems;

        // Playing through the quests only works without errors in the data.
        var (level, minutes) = Road.Walk(data, report);
        if (level < 9 || minutes is < 90 or > 140)
            report.Bad("quests.json", "the road", $"ends at level {level} after {minutes:0} minutes");

        summary = $"All well: {data.Items.Count} items, {data.Quests.Count} quests, {data.Dialogs.dialogs.Count} dialogs, "
            + $"{names.Cells.Count} cells, about {minutes:0} minutes to light the lamp.";
        return report.Problems;
    }

    /// <summary>What staff have added must not meet anything in newer files.</summary>
    static void Numbers(Report report, WorldData data)
    {
        void Stay(string file, IEnumerable<int> numbers)
        {
            foreach (int number in numbers.Where(number => number >= StaffRecords.FirstNew))
                report.Bad(file, number, $"numbers from {StaffRecords.FirstNew} on are for what staff add in the game");
        }
        Stay("skills.json", data.Skills.Keys);
        Stay("dialogs.json", data.Dialogs.dialogs.Keys.Select(int.Parse));
        Stay("cutscenes.json", data.Cutscenes.cutscenes.Keys.Select(int.Parse));
        Stay("monsters.json", data.Spawns.Select(place => place.MonMapID));
    }
}

/// <summary>Collects the errors, each with its file and entry.</summary>
sealed class Report
{
    public List<string> Problems { get; } = [];

    public void Bad(string file, object entry, string what) => Problems.Add($"{file}, {entry}: {what}");

    public void Unique<T>(string file, string what, IEnumerable<T> values)
    {
        foreach (var group in values.GroupBy(v => v).Where(g => g.Count() > 1))
            Bad(file, what, $"{group.Key} appears {group.Count()} times");
    }

    /// <summary>Reports features that the client has but the data never uses.</summary>
    public void Missing<T>(string what, IEnumerable<T> wanted, IEnumerable<T> used)
    {
        var never = wanted.Except(used).ToList();
        if (never.Count > 0) Bad("the world", what, $"never used: {string.Join(", ", never)}");
    }
}

/// <summary>Lookup tables for everything that several files refer to.</summary>
sealed class Names
{
    public Names(WorldData data, string contentFolder)
    {
        Data = data;
        Client = new ClientContent(contentFolder);
        Objectives = data.Quests.Values.SelectMany(q => q.turnin).GroupBy(o => o.QOID).ToDictionary(g => g.Key, g => g.First());
        Cells = data.Maps.Values.SelectMany(m => m.cells.Select(c => ($"{m.name}/{c.Key}", c.Value.pads.Keys.ToHashSet())))
            .ToDictionary(c => c.Item1, c => c.Item2);
        Numbers = new()
        {
            ["items"] = [.. data.Items.Keys], ["quests"] = [.. data.Quests.Keys], ["objectives"] = [.. Objectives.Keys],
            ["maps"] = [.. data.Maps.Values.Select(m => m.areaId)],
            ["classes"] = [.. data.Classes.Values.Select(c => c.classID)],
            ["monsters"] = [.. data.Kinds.Values.Where(k => k.Fights).Select(k => k.ID)]
        };
    }

    public WorldData Data { get; }
    public ClientContent Client { get; }
    public Dictionary<int, Objective> Objectives { get; }

    /// <summary>Pads by "map/cell".</summary>
    public Dictionary<string, HashSet<string>> Cells { get; }

    /// <summary>The numbers that requirements can refer to.</summary>
    public Dictionary<string, HashSet<int>> Numbers { get; }

    /// <summary>All objects in a JSON value, at any depth.</summary>
    public static IEnumerable<JObject> Walk(JToken value) => value is JContainer container
        ? container.DescendantsAndSelf().OfType<JObject>() : [];

    /// <summary>The error in a reference to a cell and pad, or null.</summary>
    public string? Place(string cell, string pad) => !Cells.TryGetValue(cell, out var pads) ? $"there is no cell {cell}"
        : pads.Contains(pad) ? null : $"there is no pad {pad} in {cell}";
}
