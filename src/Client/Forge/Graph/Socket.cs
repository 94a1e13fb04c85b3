using System.Numerics;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>A link between two nodes.</summary>
public sealed class Connection(SocketInput input, SocketOutput output)
{
    public SocketInput input { get; } = input;
    public SocketOutput output { get; } = output;
}

/// <summary>A plug of a node, where links begin or end.</summary>
public abstract class Socket(Node owner, NodeLayout layout) : NodeComponent(owner, layout)
{
    const float Reach = 60;

    internal readonly List<Connection> links = [];

    /// <summary>In the order in which they were made.</summary>
    public IReadOnlyList<Connection> connections => links;
    public bool HasConnection => links.Count > 0;
    /// <summary>Whether it is a row of its own. The plugs in the title are not; they lead from node to node.</summary>
    public bool IsNamed => Name[0] != '@';
    /// <summary>The colour that the server gives it, if any.</summary>
    public Color? HandleColor =>
        Type is NodeComponentType.Helper or NodeComponentType.System && Color.TryParse(Layout.Color, out var color) ? color : null;
    public abstract bool IsOnRight { get; }

    /// <summary>Where its links begin or end, in the same space as the positions of nodes.</summary>
    public Vector2 Point
    {
        get
        {
            var area = Owner.Area;              // places the rows
            return new(IsOnRight ? area.Max.X : area.X, area.Max.Y - Top - Height / 2);
        }
    }

    /// <summary>Where its links bend.</summary>
    public Vector2 Handle => Point + new Vector2(IsOnRight ? Reach : -Reach, 0);
}

public sealed class SocketInput(Node owner, NodeLayout layout) : Socket(owner, layout)
{
    public override bool IsOnRight => IsNamed;

    /// <summary>The ids of all nodes that are plugged in.</summary>
    internal override JToken Write() => new JArray(links.Select(static link => link.output.Owner.ID));
}

public sealed class SocketOutput(Node owner, NodeLayout layout) : Socket(owner, layout)
{
    public override bool IsOnRight => true;
    /// <summary>Whether it may have several links.</summary>
    public bool multi => Type == NodeComponentType.Pool;
    /// <summary>The latest link.</summary>
    public Connection? connection => links.LastOrDefault();

    internal override JToken? Write()
    {
        if (multi) return new JArray(links.Select(static link => link.input.Owner.ID));
        if (connection is { } link) return new JObject { ["id"] = link.input.Owner.ID };
        return Type == NodeComponentType.Helper ? new JObject() : null;
    }
}
