using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>A row of a node: a value or a plug.</summary>
public abstract class NodeComponent(Node owner, NodeLayout layout)
{
    public Node Owner => owner;
    public NodeLayout Layout => layout;
    public string Name => layout.Name;
    public string Label => layout.Label;
    public NodeComponentType Type => layout.ComponentType;

    /// <summary>The optional piece of the node that it belongs to.</summary>
    public Piece? Piece { get; internal set; }

    /// <summary>Whether its piece is there, and the yes or no that it depends on says yes.</summary>
    public bool IsVisible => Piece is not { Plugged: false } &&
        (string.IsNullOrEmpty(layout.ShowIf) || owner.GetField(layout.ShowIf) is ValueComponent { IsNull: false, Value: "true" });

    /// <summary>How far its upper edge is below that of the node.</summary>
    public float Top { get; internal set; }
    public virtual float Height => SkillForgeTheme.Instance.rowHeight;

    /// <summary>What is stored of it, or null for nothing.</summary>
    internal abstract JToken? Write();
}
