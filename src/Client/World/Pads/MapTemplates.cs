namespace Everglow.World;

/// <summary>Opens all maps of a content folder, for its check.</summary>
public static class MapTemplates
{
    /// <summary>Each map with its file, inactive, so that no component of it runs. It is gone when the next one comes.</summary>
    public static IEnumerable<(string File, SceneObject Map)> Open(string content)
    {
        string maps = Path.Combine(content, "Archives", "maps");
        if (!Directory.Exists(maps)) yield break;
        foreach (string folder in Directory.GetDirectories(maps).Order(StringComparer.Ordinal))
        {
            string archive = Path.GetFileName(folder), drawn = Path.Combine(content, ".baked", "Archives", "maps", archive);
            foreach (string file in Directory.GetFiles(folder, "*.xml").Order(StringComparer.Ordinal))
            {
                string name = Path.GetFileNameWithoutExtension(file);
                if (name != archive && !HasCells(file)) continue;
                if (Library.LoadFrom<Template>(name, folder, drawn) is not { } template) continue;
                var map = template.Instantiate(active: false);
                // What is a cell itself is only a part of maps.
                if (map.Get<MapCell>() == null) yield return ($"Archives/maps/{archive}/{name}.xml", map);
                map.DestroyNow();
            }
        }
    }

    static bool HasCells(string file)
    {
        string text = File.ReadAllText(file);
        return text.Contains("<MapPrefab") || text.Contains("Prefab/MapCell");
    }

    /// <summary>Finds maps that the game cannot open, so that it sends players back.</summary>
    /// <returns>One line for each.</returns>
    public static List<string> FindClosed(string content)
    {
        var faults = new List<string>();
        foreach (var (file, map) in Open(content))
            if (map.GetBelow<MapPrefab>(true) is not { } root) faults.Add($"{file}: nobody can enter it, because it has no MapPrefab");
            else if (root.Object.GetBelow<MapCell>(true) == null) faults.Add($"{file}: nobody can enter it, because it has no cell");
        return faults;
    }
}
