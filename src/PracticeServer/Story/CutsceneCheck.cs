namespace Everglow.PracticeServer;

/// <summary>Checks cutscenes, command by command.</summary>
sealed class CutsceneCheck(Names names)
{
    const string File = "cutscenes.json";

    readonly HashSet<string> things = [], boxes = [], labels = [];
    readonly List<(int Page, string Label)> jumps = [];
    int soundLists;

    /// <summary>Checks all in the files. What staff may publish may also stand there.</summary>
    public static void Run(Report report, Names names)
    {
        foreach (var (id, scene) in names.Data.Cutscenes.cutscenes)
            foreach (string problem in new CutsceneCheck(names).Problems(scene.frames)) report.Bad(File, id, problem);
        foreach (string picture in names.Data.Cutscenes.pictures.Keys.Where(picture => !names.Client.HasPicture(picture)))
            report.Bad(File, picture, "is not in the folder of images");
    }

    /// <summary>Everything that would not play, in words for staff.</summary>
    public IEnumerable<string> Problems(string[][] pages)
    {
        if (pages.Length < 2) yield return "there is no page behind the setup page";
        for (int page = 0; page < pages.Length; page++)
            foreach (string line in pages[page].Where(line => line != ""))
                if (Problem(Name(line), Parts(line), page) is { } problem) yield return $"page {page}: {problem}";
        foreach (var (page, label) in jumps)
            if (!labels.Contains(label)) yield return $"page {page}: no page is called '{label}'";
    }

    static string Name(string line) => line.Split('{')[0];

    static string[] Parts(string line) =>
        line.Split('{', 2) is [_, { } rest] && rest.TrimEnd('}') is { Length: > 0 } values ? values.Split('|') : [];

    string? Problem(string name, string[] parts, int page)
    {
        if (!Known.SceneCommands.TryGetValue(name, out var count) || parts.Length < count.Least || parts.Length > count.Most)
            return $"{name} with {parts.Length} parts";
        if (name is "Load" or "SpawnBox" && page > 0) return $"{name} belongs on page 0";
        switch (name)
        {
            case "Load": return Load(parts);
            case "SpawnBox": boxes.Add(parts[0]); return null;
            case "Box": return boxes.Contains(parts[0]) ? null : $"box {parts[0]} was never made";
            case "Object" or "Actor" when !things.Contains(parts[0]): return $"{name} {parts[0]} was never made";
            case "Object": return parts[8].Split(' ').Length is 1 or 2 or 5 ? null : $"the motion {parts[8]} cannot be read";
            case "Actor":
                return parts[1].Split('#').Select(state => state.Split(',')[0])
                    .FirstOrDefault(state => state is not ("" or "n") && !names.Client.States.Contains(state)) is { } unknown
                    ? $"there is no pose {unknown}" : null;
            case "Sound":
                return int.TryParse(parts[0], out int list) && list >= 0 && list < soundLists ? null
                    : $"there is no list of sounds {parts[0]}";
            case "Label": labels.Add(parts[0]); return null;
            case "Redirect": jumps.Add((page, parts[0])); return null;
            case "Buttons":
                jumps.AddRange(Enumerable.Range(0, 3).Where(i => parts[i] != "").Select(i => (page, parts[i + 3]))); return null;
            default: return null;
        }
    }

    string? Load(string[] parts)
    {
        var (link, kind) = (parts[1], parts[2]);
        if (kind == "sfx") soundLists++;
        else if (kind != "music") things.Add(parts[0]);
        bool hasNumber = int.TryParse(link.Split(',')[0], out int number);
        return kind switch
        {
            "player" => null,
            "npc" => hasNumber && names.Data.Kinds.ContainsKey(number) ? null : $"there is no person {link}",
            "bg" => names.Data.Cutscenes.pictures.ContainsKey(link) ? null : $"there is no picture {link}",
            "music" => hasNumber && names.Data.Places.soundtracks.Any(s => s.SoundtrackID == number) ? null : $"there is no music {link}",
            "actor" or "sfx" => hasNumber && link.Contains(',') && names.Data.Archives.ContainsKey(number) ? null
                : $"there is no archive for {link}",
            _ => $"'{kind}' cannot be loaded"
        };
    }
}
