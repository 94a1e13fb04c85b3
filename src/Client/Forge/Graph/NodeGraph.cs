using System.Numerics;

namespace Everglow.Forge;

/// <summary>The graph of a skill while staff edit it: its nodes and the links between them.</summary>
[LooksOnly]
public sealed partial class NodeGraph : Component
{
    readonly List<Node> nodes = [];
    readonly Dictionary<string, Node> nodesById = [];
    readonly List<Connection> connections = [];
    int nextId;
    /// <summary>Whether a whole graph is being read, so that its nodes need not tell their changes.</summary>
    bool isReading;

    public IReadOnlyList<Node> Nodes => nodes;
    public IReadOnlyList<Connection> AllConnections => connections;
    public SignalSystem Signals { get; } = new();
    /// <summary>Edit its values where they stand, while a window shows it.</summary>
    [CodeOnly] public SfEditors? Editors { get; internal set; }
    /// <summary>Raised after every change that counts for what is saved.</summary>
    public Signal Edited { get; } = new();
    /// <summary>Whether saving would lose fields that only a newer client knows.</summary>
    public bool HasUnknownComponents => nodes.Exists(static node => node.Kind.hasUnknownComponents);

    public Node? GetNode(string? id) => id == null ? null : nodesById.GetValueOrDefault(id);

    /// <summary>Tells that something has changed. Whoever has moved nodes calls it once at the end.</summary>
    public void NotifyEdited()
    {
        if (isReading) return;
        History.Touch();
        Edited.Raise();
    }

    public Node Create(NodeKind kind, Vector2 position)
    {
        var node = Add(kind, null, position);
        NotifyEdited();
        return node;
    }

    /// <summary>Adds a node, with the given id if that is free.</summary>
    Node Add(NodeKind kind, string? id, Vector2 position)
    {
        while (id == null || nodesById.ContainsKey(id)) id = nextId++.ToString();
        var node = new Node(this, kind, id) { Position = position };
        nodes.Add(node);
        nodesById.Add(id, node);
        return node;
    }

    /// <summary>The next place below a point where a node of this kind hides no other.</summary>
    public Vector2 FreePlace(NodeKind kind, Vector2 from) => FreePlace(new Node(this, kind, "").Area.Size, from, []);

    /// <param name="size">The room that is needed.</param>
    /// <param name="from">Its upper left corner.</param>
    /// <param name="moving">Nodes that do not stay where they are.</param>
    Vector2 FreePlace(Vector2 size, Vector2 from, IReadOnlyCollection<Node> moving)
    {
        const float gap = 40;
        for (; ; )
        {
            var area = new Rect(from.X, from.Y - size.Y, size.X, size.Y);
            if (nodes.Find(node => node.Area.Overlaps(area) && !moving.Contains(node)) is not { } hidden) return from;
            from.Y = hidden.Area.Y - gap;
        }
    }

    /// <summary>Arranges all nodes in columns that follow the chains.</summary>
    public void Organize()
    {
        NodeColumns.Arrange(nodes, connections);
        NotifyEdited();
    }

    /// <summary>Links two plugs, unless they are linked already or the output has no room.</summary>
    public bool Connect(SocketInput? input, SocketOutput? output)
    {
        if (input == null || output == null || output.HasConnection && !output.multi) return false;
        if (output.links.Exists(link => link.input == input)) return false;
        var link = new Connection(input, output);
        connections.Add(link);
        input.links.Add(link);
        output.links.Add(link);
        NotifyLinked(link);
        return true;
    }

    public void Disconnect(Connection link)
    {
        if (!connections.Remove(link)) return;
        link.input.links.Remove(link);
        link.output.links.Remove(link);
        NotifyLinked(link);
    }

    public void Disconnect(Socket socket)
    {
        while (socket.links.Count > 0) Disconnect(socket.links[^1]);
    }

    void NotifyLinked(Connection link)
    {
        link.input.Owner.Touch();
        link.output.Owner.Touch();
        NotifyEdited();
    }

    public void ClearConnectionsOf(Node node)
    {
        foreach (var input in node.Inputs) Disconnect(input);
        foreach (var output in node.Outputs) Disconnect(output);
    }

    public void Delete(Node node)
    {
        if (!node.IsAlive) return;
        ForgetDrag();
        Selection.Deselect(node);
        ClearConnectionsOf(node);
        nodes.Remove(node);
        nodesById.Remove(node.ID);
        NotifyEdited();
    }

    /// <summary>Empties the graph and forgets its steps back.</summary>
    public void Clear()
    {
        Empty();
        NotifyEdited();
        History.Begin();
    }

    void Empty()
    {
        ForgetDrag();
        Selection.Clear();
        foreach (var node in nodes) node.ForgetLinks();
        nodes.Clear();
        nodesById.Clear();
        connections.Clear();
        nextId = 0;
    }
}
