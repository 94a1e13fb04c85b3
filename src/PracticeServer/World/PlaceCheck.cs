namespace Everglow.PracticeServer;

/// <summary>Checks maps: every cell can be reached, every exit leads somewhere, and every machine is in a cell.</summary>
sealed class PlaceCheck(Report report, Names names)
{
    const string File = "places.json";

    readonly WorldData data = names.Data;

    public void Run()
    {
        var joins = data.Dialogs.dialogs.Values.SelectMany(d => d.Buttons)
            .Where(b => b.action == ButtonAction.Join && b.strData != null);
        var reached = data.Maps.Values.SelectMany(m => m.cells.Values).SelectMany(c => c.exits).Select(exit => exit.Split('@')[0])
            .Concat(joins.Select(b => string.Join('/', b.strData!.Split(',')[..2])))
                .Concat(data.Maps.Keys.Select(m => m + "/Enter")).ToHashSet();
        foreach (var map in data.Maps.Values)
        {
            if (!data.Archives.ContainsKey(map.Bundle)) report.Bad(File, map.name, "has no archive");
            if (names.Place(map.name + "/Enter", "Spawn") != null) report.Bad(File, map.name, "needs a cell Enter with a pad Spawn");
            foreach (var (name, cell) in map.cells)
            {
                if (!reached.Contains($"{map.name}/{name}")) report.Bad(File, $"{map.name}/{name}", "there is no way in");
                foreach (string exit in cell.exits) LeadsSomewhere($"{map.name}/{name}", exit);
            }
        }
        foreach (var (name, place) in data.Places.aliases) LeadsSomewhere(name, place);
        foreach (var (name, machine) in data.Machines)
        {
            if (!names.Cells.ContainsKey($"{machine.map}/{machine.Frame}"))
                report.Bad("quests.json", $"machine {name}", "stands in no cell");
            if (machine.gives is [var item, ..] && !data.Items.ContainsKey(item))
                report.Bad("quests.json", $"machine {name}", "gives an unknown item");
        }
    }

    void LeadsSomewhere(string entry, string place)
    {
        if (names.Place(place.Split('@')[0], place.Split('@')[1]) is { } problem) report.Bad(File, entry, problem);
    }
}
