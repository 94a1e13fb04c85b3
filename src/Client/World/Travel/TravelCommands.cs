using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

// Chat commands that take the player somewhere or show his position.
static class TravelCommands
{
    /// <summary>A plain name means any instance of the map; a number behind it, that instance.</summary>
    [ChatCommand("join", ForArchives = true)]
    static void HandleJoin(string[] words)
    {
        if (words is not [_, { Length: > 0 } target, ..]) return;
        if (target.Equals("house", StringComparison.OrdinalIgnoreCase))
        {
            ChatLines.Warn("Use /house to visit houses.");
            return;
        }
        string here = Area.currentArea?.Name ?? "";
        if (!target.Contains('-') && int.TryParse(words.ElementAtOrDefault(2), out _)) target += "-" + words[2];
        if (!target.Contains('-')) here = here.Split('-')[0];
        if (target.Equals(here, StringComparison.OrdinalIgnoreCase)) ChatLines.Warn("You can't join the same map you are already in.");
        else Area.moveToArea(target);
    }

    [ChatCommand("cell", Access = Access.Staff, Refusal = "")]
    static void HandleCell(string[] words)
    {
        if (words is not [_, { Length: > 0 } cell, ..]) return;
        if (cell == Entity.mainPlayer?.Frame) ChatLines.Warn($"You are already in the {cell} cell.");
        else if (Area.currentArea is { } area && area.hasCell(cell)) area.GoToCell(cell, words.Length > 2 ? words[2] : "");
        else ChatLines.Warn($"Cell: {cell} does not exist.");
    }

    [ChatCommand("house", ForArchives = true)]
    static void HandleHouse(string[] words) => Journey.Choose(new RequestHouse([.. words.Skip(1)]));

    [ChatCommand("mapinfo", Access = Access.Tester, Refusal = "")]
    static void HandleMapInfo()
    {
        if (Area.currentArea is not { } area) return;
        ChatLines.Notice($"Map Info:\n    Map ID: {area.ID}\n    Map Name: {area.Name}\n"
            + $"    Join Command: /join {area.Name?.ToLowerInvariant()}"
            + $"\n    Current Cell ID: {Entity.mainPlayer?.Frame}");
    }
}
