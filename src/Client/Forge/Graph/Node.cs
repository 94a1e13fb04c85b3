using System.Numerics;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>A node of a skill's graph: its values and plugs. Only while it is in view, something shows it.</summary>
public sealed class Node
{
    const float FootH = 16, PiecePadding = 5, HeaderH = 28, PieceFoot = 16, LastPieceFoot = 8;

    readonly List<NodeComponent> rows = [];
    readonly List<Piece> pieces = [];
    readonly List<SocketInput> inputs = [];
    readonly List<SocketOutput> outputs = [];
    float height;
    int placed = -1;

    internal Node(NodeGraph graph, NodeKind kind, string id)
    {
        (Graph, Kind, ID) = (graph, kind, id);
        if (kind.Input is { } before) inputs.Add(Input = new(this, before));
        foreach (var layout in kind.Rows) Add(layout);
        if (kind.Output is { } next) outputs.Add(Output = new(this, next));
    }

    public NodeGraph Graph { get; }
    public NodeKind Kind { get; }
    public string ID { get; }
    public string Name => Kind.Title;
    public string EntryName => Kind.Name;
    public NodeType Type => Kind.Type;
    public bool isHeader => Type == NodeType.Header;

    /// <summary>Whether it is still in its graph.</summary>
    public bool IsAlive => Graph.GetNode(ID) == this;
    public bool IsSelected { get; internal set; }
    /// <summary>Whether it is faded, because the link that staff are dragging does not fit there.</summary>
    public bool IsDimmed { get; set; }
    /// <summary>Whether the skill may not do there what its author expects.</summary>
    public bool HasHint { get; set; }
    /// <summary>The record that it was last read from. What no row knows is written back as it was.</summary>
    internal JObject? Stored { get; private set; }
    /// <summary>Grows with every change of its values, links, rows and pieces, so that whoever shows it knows when to do so anew.</summary>
    public int Version { get; private set; }

    /// <summary>The upper left corner.</summary>
    public Vector2 Position { get; set; }
    public Rect Area
    {
        get
        {
            if (placed != Version) PlaceRows();
            return new(Position.X, Position.Y - height, Kind.Width, height);
        }
    }

    /// <summary>Values and plugs, without the plugs in the title.</summary>
    public IReadOnlyList<NodeComponent> Rows => rows;
    public IReadOnlyList<Piece> Pieces => pieces;
    public IReadOnlyList<SocketInput> Inputs => inputs;
    public IReadOnlyList<SocketOutput> Outputs => outputs;
    /// <summary>The plugs in the title, which lead from node to node. Some kinds of nodes lack one.</summary>
    public SocketInput? Input { get; }
    public SocketOutput? Output { get; }
    /// <summary>The node that follows in the chain.</summary>
    public Node? Next => Output?.connection?.input is { IsNamed: false } input ? input.Owner : null;

    public NodeComponent? GetField(string name)
    {
        foreach (var row in rows)
            if (row.Name == name) return row;
        return null;
    }

    void Add(NodeLayout layout)
    {
        switch (layout.ComponentType)
        {
            case NodeComponentType.Conditional or NodeComponentType.Activator:
                inputs.Add(new(this, layout));
                rows.Add(inputs[^1]);
                break;
            case NodeComponentType.Helper or NodeComponentType.BranchOutput or NodeComponentType.Pool:
                outputs.Add(new(this, layout));
                rows.Add(outputs[^1]);
                break;
            case NodeComponentType.InputButton: Add(new InputButton(this, layout)); break;
            case NodeComponentType.Dropdown: Add(new Dropdown(this, layout)); break;
            default: Add(new InputField(this, layout)); break;
        }
    }

    void Add(ValueComponent value)
    {
        rows.Add(value);
        if (value.Layout.Piece is not { Length: > 0 } name) return;
        value.Piece = pieces.Find(it => it.Name == name);
        if (value.Piece == null) pieces.Add(value.Piece = new(name, Kind.About.Pieces.GetValueOrDefault(name)));
        value.Piece.Fields.Add(value);
        value.MarkFresh();
    }

    public void Plug(Piece piece)
    {
        if (piece.Plugged) return;
        piece.Plugged = true;
        NotifyValueChanged();
    }

    /// <summary>Takes a piece away, with what staff have entered there.</summary>
    public void Unplug(Piece piece)
    {
        if (!piece.Plugged) return;
        piece.Plugged = false;
        foreach (var field in piece.Fields) field.ResetToFresh();
        NotifyValueChanged();
    }

    internal void Touch() => Version++;

    internal void NotifyValueChanged()
    {
        Touch();
        Graph.NotifyEdited();
    }

    void PlaceRows()
    {
        placed = Version;
        var theme = SkillForgeTheme.Instance;
        float y = theme.headerHeight + theme.grid;
        Place(null, ref y);
        Input?.Top = theme.titleMiddle - Input.Height / 2;
        Output?.Top = theme.titleMiddle - Output.Height / 2;
        if (pieces.Count == 0)
        {
            height = y + 2 * theme.grid;
            return;
        }
        y += FootH;
        var last = pieces.FindLast(static piece => piece.Plugged);
        bool areAllPlugged = pieces.TrueForAll(static piece => piece.Plugged);
        foreach (var piece in pieces)
        {
            if (!piece.Plugged) continue;
            piece.Top = y;
            y += PiecePadding + HeaderH;
            Place(piece, ref y);
            y += piece == last && areAllPlugged ? LastPieceFoot : PieceFoot;
            piece.Height = y - piece.Top;
        }
        height = y + 1;
    }

    void Place(Piece? piece, ref float y)
    {
        foreach (var row in rows)
        {
            if (row.Piece != piece) continue;
            row.Top = y;
            if (row.IsVisible) y += row.Height;
        }
    }

    internal void ForgetLinks()
    {
        foreach (var input in inputs) input.links.Clear();
        foreach (var output in outputs) output.links.Clear();
    }

    /// <summary>The record of the node in a stored skill.</summary>
    public JObject OnSerialize()
    {
        var record = new JObject { ["Name"] = EntryName };
        foreach (var row in rows)
            if (row.Write() is { } value) record[row.Name] = value;
        foreach (var (name, value) in Stored ?? [])
            if (name != "Name" && GetField(name) == null) record[name] = value;
        return record;
    }

    /// <summary>Takes the values out of a record. The links are the graph's business.</summary>
    public void OnDeserialize(JObject record)
    {
        Stored = record;
        foreach (var row in rows)
            if (row is ValueComponent value) value.Read(record[row.Name]);
        ApplyPieces();
        NotifyValueChanged();
    }

    /// <summary>Plugs in those pieces that say something.</summary>
    void ApplyPieces()
    {
        foreach (var piece in pieces) piece.Plugged = piece.Fields.Exists(static field => !field.IsFresh);
    }
}
