namespace Everglow.PracticeServer;

/// <summary>Checks dialogs.</summary>
sealed class DialogCheck(Report report, Names names)
{
    const string File = "dialogs.json";

    static readonly ButtonAction?[] singleActions =
        [ButtonAction.ItemShop, ButtonAction.HairShop, ButtonAction.EnhanceShop, ButtonAction.ShowQuests, ButtonAction.Chat];

    readonly WorldData data = names.Data;
    readonly StepCheck steps = new(report, names);

    public void Run()
    {
        var dialogs = data.Dialogs.dialogs;
        foreach (var (id, dialog) in dialogs) Dialog(id, dialog);
        report.Missing("dialog buttons", Enum.GetValues<ButtonAction>(), dialogs.Values.SelectMany(d => d.Buttons)
            .Select(b => b.action ?? ButtonAction.Next));
        report.Missing("requirements", Known.Requirements.Keys, dialogs.Values.SelectMany(d => d.panels).SelectMany(p => p.elements)
            .SelectMany(e => e.requirements ?? []).Select(r => r.Type));
    }

    void Dialog(string id, Dialog dialog)
    {
        report.Unique(File, id, dialog.panels.SelectMany(p => p.elements).Select(e => e.ID));
        if (!data.Kinds.ContainsKey(dialog.actors[0].npcid)) report.Bad(File, id, "nobody speaks it");
        if (dialog.IsSingleAction == true)
        {
            // The first number is a position here, not a panel's name.
            if (dialog.startingPanels is not [var at, ..] || at >= dialog.panels.Length) report.Bad(File, id, "its action is in no panel");
        }
        var opened = dialog.startingPanels.Concat(dialog.Buttons.Where(b => b.action == ButtonAction.ApopList)
            .SelectMany(b => b.targets ?? [])).ToHashSet();
        foreach (var panel in dialog.panels)
        {
            string entry = $"{id} panel {panel.PID}";
            var buttons = panel.elements.Where(e => e.type == "Button").ToList();
            if (dialog.IsSingleAction != true && !buttons.Exists(b => b is { requirements: null, staffed: null }
                && (b.action is ButtonAction.CloseApop or ButtonAction.ClosePanel || IsWayBack(b, dialog))))
                report.Bad(File, entry, "there is no way out");
            if (buttons.Exists(b => b.action == ButtonAction.CloseApop) && OpenedBeside(panel, dialog) is { } other)
                report.Bad(File, entry, $"its farewell leaves panel {other} open");
            if (panel.autoButton is { } auto && !buttons.Exists(b => b.ID == auto)) report.Bad(File, entry, "presses a missing button");
            foreach (var wants in panel.elements.SelectMany(e => e.requirements ?? [])) steps.Requirement(File, entry, wants);
            foreach (var button in buttons)
            {
                if (dialog.IsSingleAction == true && !singleActions.Contains(button.action))
                    report.Bad(File, entry, "a dialog of one action cannot do that");
                if (Problem(button, dialog) is { } problem) report.Bad(File, $"{entry}, '{button.label}'", problem);
            }
        }
        foreach (int panel in dialog.panels.Select(p => p.PID).Except(opened).Where(_ => dialog.IsSingleAction != true))
            report.Bad(File, id, $"nobody opens panel {panel}");
    }

    /// <summary>Whether a button leads to where the talk began.</summary>
    static bool IsWayBack(DialogElement button, Dialog dialog) => button.action == ButtonAction.Reset
        || button.action == ButtonAction.ApopList && button.targets is [var first] && dialog.startingPanels.Contains(first);

    /// <summary>A panel that players can have in another column at the same time, where a farewell closes only its own; or null.</summary>
    static int? OpenedBeside(Panel panel, Dialog dialog)
    {
        var opened = dialog.Buttons.Where(b => b is { action: ButtonAction.ApopList, staffed: null }).SelectMany(b => b.targets ?? [])
            .Concat(dialog.startingPanels);
        return dialog.panels.FirstOrDefault(other => other.panelPosition != panel.panelPosition && opened.Contains(other.PID))?.PID;
    }

    string? Problem(DialogElement button, Dialog dialog)
    {
        var (number, text, targets) = (button.intMin ?? 0, button.strData ?? "", button.targets ?? []);
        if (Known.SilentButtons.Contains(button.action ?? ButtonAction.Next) && button.staffed == null) return "does nothing";
        return button.action switch
        {
            ButtonAction.ItemShop or ButtonAction.EnhanceShop when !data.Shops.ContainsKey(number) => "there is no such shop",
            ButtonAction.HairShop when !data.HairShops.ContainsKey(number) => "there is no such mirror",
            ButtonAction.ShowQuests when targets.Except(data.Quests.Keys).Any() => "there is no such quest",
            ButtonAction.Join => text.Split(',') is [var map, var cell, var pad] ? names.Place($"{map}/{cell}", pad) : "names no place",
            ButtonAction.ApopList when targets.Except(dialog.panels.Select(p => p.PID)).Any() => "there is no such panel",
            ButtonAction.Link when !Uri.TryCreate(button.link, UriKind.Absolute, out var link)
                || !link.Scheme.StartsWith("http", StringComparison.Ordinal) => "has no address",
            ButtonAction.OpenCutscene when !data.Cutscenes.cutscenes.ContainsKey(number.ToString()) => "there is no such cutscene",
            ButtonAction.OpenCinematic when !data.Cutscenes.cinematics.ContainsKey(number.ToString())
                && !data.Cutscenes.talks.ContainsKey(number.ToString()) => "there is no such film",
            ButtonAction.Chat => Command(text),
            ButtonAction.MoveCell => text.Split(',') is [var cell, var pad] ? names.Place("tallowby/" + cell, pad) : "names no place",
            ButtonAction.LoadApop when !data.Dialogs.dialogs.ContainsKey(number.ToString()) => "there is no such dialog",
            _ => null
        };
    }

    string? Command(string line)
    {
        string[] words = line.TrimStart('/').Split(' ');
        if (words[0] != "house" && data.Chat.commands.All(c => c.name != words[0])) return $"there is no command {words[0]}";
        return words[0] == "hear" && names.Objectives.GetValueOrDefault(int.Parse(words[1]))?.QOType != ObjectiveKind.Listen
            ? "that objective is not for listening" : null;
    }
}
