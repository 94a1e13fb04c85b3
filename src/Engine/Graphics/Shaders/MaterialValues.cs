using System.Numerics;

namespace Everglow.Engine.Graphics;

/// <summary>A number or vector, an array of vectors, or a texture.</summary>
readonly record struct MaterialValue(Vector4 Vector, Vector4[]? Row = null, Texture? Texture = null);

/// <summary>Shader parameters by name.</summary>
sealed class MaterialValues
{
    readonly Dictionary<string, MaterialValue> known = new(StringComparer.Ordinal);

    public bool TryGet(string name, out MaterialValue value) => known.TryGetValue(name, out value);

    public void Set(string name, MaterialValue value)
    {
        if (value.Row == null && known.TryGetValue(name, out var old) && old == value) return;
        Painter.BeforeChange(this);
        known[name] = value;
    }

    public void Clear()
    {
        Painter.BeforeChange(this);
        known.Clear();
    }

    public MaterialValues Copy()
    {
        var copy = new MaterialValues();
        foreach (var (name, value) in known) copy.known[name] = value.Row == null ? value : value with { Row = [.. value.Row] };
        return copy;
    }
}
