namespace Everglow.Forge;

/// <summary>Fields of a node that are there only if staff want them.</summary>
public sealed class Piece(string name, string? description)
{
    public string Name => name;
    public string? Description => description;
    public List<ValueComponent> Fields { get; } = [];
    public bool Plugged { get; internal set; }

    /// <summary>How far its upper edge is below that of the node.</summary>
    public float Top { get; internal set; }
    public float Height { get; internal set; }
}
