using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Check;

/// <summary>Dialogs and the world map.</summary>
sealed class DialogCheck(Report report, Names names)
{
    const string File = "dialogs.json";

    readonly WorldData data = names.Data;
    readonly StepCheck steps = new(report, names);

    public void Run()
    {
        foreach (var (id, dialog) in names.Dialogs) Dialog(id, dialog);
        report.Missing("dialog buttons", Enumerable.Range(0, 28), Names.Walk(data.Dialogs["dialogs"]!).Where(b => b["action"] is not null)
            .Select(b => (int)b["action"]!));
        report.Missing("requirements", Known.Requirements.Keys, Names.Walk(data.Dialogs["dialogs"]!).Where(r => r["Type"] is not null)
            .Select(r => (string)r["Type"]!));

        var world = data.Dialogs["world"]!;
        foreach (var button in Names.Walk(world).Where(b => b["Action"] is not null))
        {
            var most = (int)button["Action"]! switch { 15 => world["MapScreens"]!.Count(), 14 => world["MapPanels"]!.Count(), _ => 999 };
            if ((int)button["MapPanelIndex"]! >= most) report.Bad(File, $"world map, {button["activeName"]}", "leads nowhere");
            if ((int)button["Action"]! == 9 && !names.Cells.ContainsKey(button["commandString"] + "/Enter"))
                report.Bad(File, $"world map, {button["activeName"]}", $"there is no map {button["commandString"]}");
        }
    }

    void Dialog(string id, JObject dialog)
    {
        var panels = dialog["panels"]!.ToDictionary(p => (int)p["PID"]!);
        report.Unique(File, id, panels.Values.SelectMany(p => p["elements"]!).Select(e => (int)e["ID"]!));
        if (!data.Kind.ContainsKey((int)dialog["actors"]![0]!["npcid"]!)) report.Bad(File, id, "nobody speaks it");
        var opened = dialog["startingPanels"]!.Select(p => (int)p).ToHashSet();
        var single = (bool?)dialog["IsSingleAction"] == true;
        foreach (var (number, panel) in panels)
        {
            var entry = $"{id} panel {number}";
            var buttons = panel["elements"]!.Where(e => (string?)e["type"] == "Button").ToList();
            if (!single && !buttons.Any(b => (int)b["action"]! is 3 or 23 && b["requirements"] is null && b["staffed"] is null))
                report.Bad(File, entry, "there is no way out");
            if (panel["autoButton"] is { } auto && buttons.All(b => (int)b["ID"]! != (int)auto)) report.Bad(File, entry, "presses a missing button");
            foreach (var wants in panel["elements"]!.SelectMany(e => e["requirements"] ?? new JArray())) steps.Requirement(File, entry, wants);
            foreach (var button in buttons)
            {
                if ((int)button["action"]! == 12) opened.UnionWith(button["targets"]!.Select(t => (int)t));
                if (single && (int)button["action"]! is not (4 or 5 or 6 or 7 or 19)) report.Bad(File, entry, "a dialog of one action cannot do that");
                if (Problem(button, panels.Keys) is { } problem) report.Bad(File, $"{entry}, '{button["label"]}'", problem);
            }
        }
        foreach (var panel in panels.Keys.Except(opened)) report.Bad(File, id, $"nobody opens panel {panel}");
    }

    string? Problem(JToken button, IEnumerable<int> panels)
    {
        var (action, number, text) = ((int)button["action"]!, (int?)button["intMin"] ?? 0, (string?)button["strData"] ?? "");
        var targets = (button["targets"] ?? new JArray()).Select(t => (int)t).ToList();
        if (Known.SilentButtons.Contains(action) && button["staffed"] is null) return "does nothing";
        return action switch
        {
            4 or 6 when !data.Shop.ContainsKey(number) => "there is no such shop",
            5 when !data.HairShop.ContainsKey(number) => "there is no such mirror",
            7 when targets.Except(data.Quest.Keys).Any() => "there is no such quest",
            9 => text.Split(',') is [var map, var cell, var pad] ? names.Place($"{map}/{cell}", pad) : "names no place",
            12 when targets.Except(panels).Any() => "there is no such panel",
            13 when !Uri.TryCreate((string?)button["link"], UriKind.Absolute, out var link)
                || !link.Scheme.StartsWith("http", StringComparison.Ordinal) => "has no address",
            17 when !names.Scenes.ContainsKey(number.ToString()) => "there is no such cutscene",
            19 => Command(text),
            21 => text.Split(',') is [var cell, var pad] ? names.Place("tallowby/" + cell, pad) : "names no place",
            27 when !names.Dialogs.ContainsKey(number.ToString()) => "there is no such dialog",
            _ => null
        };
    }

    string? Command(string line)
    {
        var words = line.TrimStart('/').Split(' ');
        if (words[0] != "house" && data.Chat["commands"]!.All(c => (string?)c["name"] != words[0])) return $"there is no command {words[0]}";
        return words[0] == "hear" && (int?)names.Objectives.GetValueOrDefault(int.Parse(words[1]))?["QOType"] != 3
            ? "that objective is not for listening" : null;
    }
}
