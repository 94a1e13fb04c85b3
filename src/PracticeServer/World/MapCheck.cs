using System.Xml.Linq;

namespace Everglow.PracticeServer;

/// <summary>Compares the maps in the client's archives with the cells and pads that the server knows.</summary>
sealed class MapCheck(Report report, Names names, ArchiveFolders archives)
{
    /// <summary>Players are drawn at this scale, and the server's positions are in their units.</summary>
    const float Scale = 0.62f;
    const float Near = 0.1f;
    /// <summary>Half the width of a monster with that of an exit's name, and its height, as drawn.</summary>
    const float Wide = 4, Tall = 3;

    public void Run()
    {
        foreach (var map in names.Data.Maps.Values)
        {
            // An archive that is missing is reported elsewhere.
            if (!names.Data.Archives.TryGetValue(map.Bundle, out var archive) || archives.FolderOf(archive) is not { } folder) continue;
            var missing = map.Templates.Where(template => !File.Exists(Path.Combine(folder, template + ".xml"))).ToList();
            foreach (string template in missing) report.Bad("places.json", map.name, $"its archive has no {template}.xml");
            if (missing.Count > 0) continue;
            string file = Path.Combine(folder, map.PrefabName + ".xml");
            var cells = XDocument.Load(file).Root!.Elements("Use").Where(cell => cell.Attribute("name") != null)
                .ToDictionary(cell => cell.Attribute("name")!.Value);
            foreach (string cell in map.cells.Keys)
                if (cells.TryGetValue(cell, out var drawn)) Cell(map, cell, [.. Parts(folder, drawn)]);
                else report.Bad(Path.GetFileName(file), cell, "is not drawn");

            string all = string.Concat(Directory.GetFiles(folder, "*.xml").Select(File.ReadAllText));
            foreach (var (name, machine) in names.Data.Machines.Where(machine => machine.Value.map == map.name))
            {
                if (machine.stays is { } stays && stays.Length != machine.shows?.Length)
                    report.Bad("quests.json", name, "'stays' needs as many numbers as 'shows'");
                foreach (int number in (machine.shows ?? []).Concat(machine.stays ?? [])
                    .Concat(new[] { machine.over, machine.used }.OfType<int>()).Where(number => !all.Contains($" machineID=\"{number}\"")))
                    report.Bad("quests.json", name, $"its map does not show {number}");
            }
        }
    }

    /// <summary>All elements of a cell, including those of the template that it uses.</summary>
    static IEnumerable<XElement> Parts(string folder, XElement cell)
    {
        string template = Path.Combine(folder, cell.Attribute("template")!.Value + ".xml");
        return File.Exists(template) ? XDocument.Load(template).Root!.Elements().Concat(cell.Elements()) : cell.Elements();
    }

    void Cell(Map map, string cell, List<XElement> parts)
    {
        var zones = parts.Where(part => part.Attribute("template")?.Value == "Prefab/Exit").ToList();
        foreach (string pad in map.cells[cell].pads.Keys)
        {
            var (x, y) = map.Pad(cell, pad);
            string entry = $"{map.name}/{cell}@{pad}";
            var spawn = parts.Find(part => part.Attribute("template")?.Value == "Prefab/Spawn" && part.Attribute("name")?.Value == pad);
            if (spawn == null) { report.Bad(map.name + ".xml", entry, "is not there"); continue; }
            var at = Pair(spawn.Attribute("at")?.Value);
            if (MathF.Abs(at.X - x * Scale) > Near || MathF.Abs(at.Y - y * Scale) > Near)
                report.Bad(map.name + ".xml", entry, "stands elsewhere than the server thinks");
            foreach (var zone in zones)
            {
                var (middle, size) = (Pair(zone.Attribute("at")?.Value), Pair(zone.Element("BoxCollider")?.Attribute("Size")?.Value));
                if (MathF.Abs(at.X - middle.X) < size.X / 2 + Scale && MathF.Abs(at.Y - middle.Y) < size.Y / 2 + Scale / 2)
                    report.Bad(map.name + ".xml", entry, $"lies in the exit {zone.Attribute("name")?.Value}");
            }
        }
        // The ways of a dungeon open when its monsters are dead.
        if (!map.perParty)
            foreach (var zone in zones) StaysFree(map, cell, zone);
        foreach (var exit in zones.SelectMany(zone => zone.Elements())
            .Where(part => part.Name.LocalName is "MapGoToCell" or "MapChangeArea"))
        {
            string to = exit.Attribute("Area")?.Value ?? map.name;
            if (names.Place($"{to}/{exit.Attribute("TargetCell")?.Value}", exit.Attribute("TargetSpawnPad")?.Value ?? "") is { } problem)
                report.Bad(map.name + ".xml", cell, problem);
        }
    }

    /// <summary>No enemy may wander in front of an exit's arrow and its name.</summary>
    void StaysFree(Map map, string cell, XElement exit)
    {
        var (zone, arrow) = (Pair(exit.Attribute("at")?.Value), Pair(exit.Attribute("arrowAt")?.Value));
        foreach (var spawn in names.Data.Spawns.Where(spawn => spawn.map == map.name && spawn.strFrame == cell))
        {
            if (names.Data.Kinds[spawn.MonID].Monster is not { } monster || spawn.reactionType is not (null or Reaction.Hostile)) continue;
            float way = monster.wander.radius * Scale;
            var (x, y) = (spawn.x * Scale - zone.X - arrow.X, spawn.y * Scale - zone.Y - arrow.Y);
            if (MathF.Abs(x) < way + Wide && y < way / 2 && y > -way / 2 - Tall)
                report.Bad("monsters.json", $"{map.name}/{cell} {spawn.MonMapID}",
                    $"may stand on the arrow of {exit.Attribute("name")?.Value}");
        }
    }

    static (float X, float Y) Pair(string? text)
    {
        float[] parts = (text ?? "0 0").Split(' ').Select(part => float.Parse(part)).ToArray();
        return (parts[0], parts[1]);
    }
}
