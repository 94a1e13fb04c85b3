namespace Everglow.Engine.Scene;

/// <summary>The layers by which cameras and queries select objects.</summary>
public static class Layers
{
    static readonly Dictionary<string, int> Known = new(StringComparer.OrdinalIgnoreCase)
    {
        ["Default"] = 0, ["TransparentFX"] = 1, ["Ignore Raycast"] = 2, ["Player"] = 3, ["Water"] = 4, ["UI"] = 5,
        ["Blocker"] = 6, ["Walkable"] = 7, ["Level"] = 8, ["Entities"] = 9, ["Monster"] = 10, ["Prop"] = 11,
        ["RenderTextures"] = 12, ["Compositor"] = 13, ["BookEnds"] = 20, ["Cutscene"] = 22, ["FakeUI"] = 23,
        ["Hidden"] = 24, ["PhotoControls"] = 29, ["PhotoHidden"] = 30,
    };

    public static IEnumerable<string> Names => Known.Keys;

    /// <summary>The number of a layer, or -1.</summary>
    public static int Find(string name) => Known.GetValueOrDefault(name, -1);

    /// <summary>A mask with one bit for each named layer; unknown names are ignored.</summary>
    public static uint Mask(params ReadOnlySpan<string> names)
    {
        uint mask = 0;
        foreach (string name in names)
            if (Find(name) is >= 0 and var layer) mask |= 1u << layer;
        return mask;
    }
}
