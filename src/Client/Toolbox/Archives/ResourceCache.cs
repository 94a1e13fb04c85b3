/*
 * Loads a fixed list of resources when InitAssets is called, then serves them from a dictionary by
 * path.
 */
using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Keeps a few built-in resources at hand.</summary>
public static class ResourceCache
{
    static readonly string[] assets =
    [
        "PopupIA", "NPCPlate", "Materials/Spell_CircleTelegraph_Material", "Materials/Spell_RectTelegraph_Material"
    ];
    static readonly Dictionary<string, object?> map = [];

    public static void InitAssets()
    {
        foreach (string path in assets)
            map[path] = path.StartsWith("Materials/", StringComparison.Ordinal) ? Library.Load<Material>(path)
                : Library.Load<Template>(path);
    }

    /// <summary>
    /// Gives null for an unlisted path or before InitAssets; asking for a material's path as a
    /// Template fails on the cast.
    /// </summary>
    public static T? Load<T>(string path) where T : class => (T?)map.GetValueOrDefault(path);
}
