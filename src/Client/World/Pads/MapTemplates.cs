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
            string name = Path.GetFileName(folder);
            if (Library.LoadFrom<Template>(name, folder, Path.Combine(content, ".baked", "Archives", "maps", name)) is not { } template)
                continue;
            var map = template.Instantiate(active: false);
            yield return ($"Archives/maps/{name}/{name}.xml", map);
            map.DestroyNow();
        }
    }
}
