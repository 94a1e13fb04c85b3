using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>The names of the sorting layers, from back to front. They are compared first in the draw order.</summary>
public static class SortingLayers
{
    const int Cutscenes = 64;
    static readonly Dictionary<string, int> Known = Number();

    static Dictionary<string, int> Number()
    {
        var known = new Dictionary<string, int>(StringComparer.Ordinal);
        foreach (string name in (string[])["BGBack", "BGMid", "BGFront", "FXBehindPlayer", "Default"]) known[name] = known.Count;
        for (int i = 0; i < Cutscenes; i++) known[$"Cutscene-{i}"] = known.Count;
        known["UI"] = known.Count;
        return known;
    }

    public static IEnumerable<string> Names => Known.Keys;

    /// <summary>Its index from the back; an unknown name counts as "Default".</summary>
    internal static int Find(string name)
    {
        if (Known.TryGetValue(name, out int found)) return found;
        Log.Warning($"there is no sorting layer '{name}'");
        return Known["Default"];
    }
}
