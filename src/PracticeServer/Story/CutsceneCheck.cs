using System.Globalization;

namespace Everglow.PracticeServer;

/// <summary>Checks cutscenes, command by command.</summary>
sealed class CutsceneCheck(Report report, Names names)
{
    const string File = "cutscenes.json";
    static readonly string[] commandsInTexts = ["Load", "SpawnBox", "Invisibox", "ToBlack", "FromBlack", "{"];

    public void Run()
    {
        foreach (var (id, scene) in names.Data.Cutscenes.cutscenes)
        {
            var stage = new Stage();
            var pages = scene.frames;
            for (var page = 0; page < pages.Length; page++)
                foreach (var line in pages[page])
                    if (Problem(line, page, stage) is { } problem) report.Bad(File, $"{id} page {page}", problem);
            if (scene.completeActions.Length > 1) report.Bad(File, id, "would end more than once");
            if (pages[^1].Last() != "FadeToBlack") report.Bad(File, id, "does not fade out at the end");
            foreach (var jump in stage.Jumps.Except(stage.Labels)) report.Bad(File, id, $"there is no page {jump}");
        }
    }

    sealed class Stage
    {
        public HashSet<string> Things { get; } = [];
        public HashSet<string> Boxes { get; } = [];
        public HashSet<string> Labels { get; } = [];
        public HashSet<string> Jumps { get; } = [];
    }

    string? Problem(string line, int page, Stage stage)
    {
        var name = line.Split('{')[0];
        var rest = line.Length > name.Length ? line[(name.Length + 1)..].TrimEnd('}') : "";
        var parts = rest == "" ? [] : rest.Split('|');
        if (!Known.SceneCommands.TryGetValue(name, out var count) || count != parts.Length) return $"{name} with {parts.Length} parts";
        if (commandsInTexts.Any(rest.Contains)) return $"a text would run as a command: {rest}";
        if (name is "Load" or "SpawnBox" && page > 0) return $"{name} belongs on page 0";
        switch (name)
        {
            case "Load":
                if (parts[2] != "music") stage.Things.Add(parts[0]);
                return parts[2] switch
                {
                    "npc" when !names.Data.Kinds.ContainsKey(int.Parse(parts[1])) => $"there is no person {parts[1]}",
                    "bg" when !names.Data.Cutscenes.pictures.ContainsKey(parts[1]) => $"there is no picture {parts[1]}",
                    "music" when names.Data.Places.soundtracks.All(s => s.SoundtrackID.ToString() != parts[1]) =>
                    $"there is no music {parts[1]}",
                    _ => null
                };
            case "SpawnBox": stage.Boxes.Add(parts[0]); return null;
            case "Box": return stage.Boxes.Contains(parts[0]) ? null : $"box {parts[0]} was never made";
            case "Object" or "Actor" when !stage.Things.Contains(parts[0]): return $"{name} {parts[0]} was never made";
            case "Object":
                return parts[8].Split(' ') switch
                {
                    [_] or [_, not "0"] or [_, _, _, _, _] => null,
                    [_, _] => $"{parts[0]} jumps, and does not move: {parts[8]}",
                    _ => $"the motion {parts[8]} cannot be read"
                };
            case "Actor": return names.Client.Poses.Contains(parts[1]) ? null : $"there is no pose {parts[1]}";
            case "Camera": return MathF.Abs(Number(parts[1])) > 220 || MathF.Abs(Number(parts[2])) > 120
                ? "looks past the edge of the picture" : null;
            case "Label": stage.Labels.Add(parts[0]); return null;
            case "Redirect": stage.Jumps.Add(parts[0]); return null;
            case "Buttons": stage.Jumps.UnionWith(Enumerable.Range(0, 3).Where(i => parts[i] != "").Select(i => parts[i + 3])); return null;
            default: return null;
        }
    }

    static float Number(string text) => float.Parse(text);
}
