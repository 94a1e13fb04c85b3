using System.Numerics;
using Everglow.Editing;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

public sealed partial class NodeGraph
{
    const int HistoryLimit = 100;

    /// <summary>Copied nodes, as <see cref="Write"/> has written them. They can be pasted into other skills.</summary>
    static JObject? clipboard;

    readonly List<Func<bool>> changes = [];

    public NodeGraph() =>
        History = new(HistoryLimit, Snapshot, Restore, () => IsDragging || changes.Exists(static isGoingOn => isGoingOn()));

    public History History { get; }
    public Selection<Node> Selection { get; } = new(static (node, isSelected) => node.IsSelected = isSelected);

    /// <summary>Takes no step while something else is going on, such as typing.</summary>
    public void HoldHistoryWhile(Func<bool> isGoingOn) => changes.Add(isGoingOn);

    protected override void OnLateUpdate() => History.Flush();

    public void SelectAll()
    {
        using var batch = Selection.Together();
        foreach (var node in nodes) Selection.Select(node, true);
    }

    public static int ClipboardCount => clipboard?["nodes"]!.Count() ?? 0;

    public void CopySelection()
    {
        if (Selection.Things.Count > 0) clipboard = Write(Selection.Things);
    }

    public void PasteClipboard()
    {
        if (clipboard != null) Paste(clipboard, new(50, -50));
    }

    public void Duplicate(Node node) => Paste(Write([node]), new(10, 10));

    public void DeleteSelection()
    {
        using var batch = Selection.Together();
        foreach (var node in Selection.Things.ToArray()) Delete(node);
    }

    /// <summary>Puts nodes beside those that they were copied from, and selects them.</summary>
    /// <param name="step">How far from those. If copies are there already, the new ones stand as far from them.</param>
    void Paste(JObject copies, Vector2 step)
    {
        using var batch = Selection.Together();
        Selection.Clear();
        var shift = step;
        while (copies["nodes"]!.Any(copy => nodes.Exists(node => node.Position == PlaceOf(copy) + shift))) shift += step;
        foreach (var node in Read(copies, (kind, copy) => Add(kind, null, PlaceOf(copy) + shift))) Selection.Select(node, true);
    }

    /// <summary>Writes the whole graph, with those nodes that no chain leads to.</summary>
    public string Snapshot() => Write(nodes).ToString(Newtonsoft.Json.Formatting.None);

    /// <summary>Goes to a written state. Nodes that are there already stay the same objects.</summary>
    public void Restore(string snapshot)
    {
        var state = Wire.Read<JObject>(snapshot)!;
        using var batch = Selection.Together();
        var before = new Dictionary<string, Node>(nodesById);
        foreach (var node in nodes) node.ForgetLinks();
        connections.Clear();
        nodes.Clear();
        nodesById.Clear();
        Read(state, (kind, copy) =>
        {
            string id = copy["ID"]!.ToString();
            if (!before.TryGetValue(id, out var node) || node.Kind != kind) return Add(kind, id, PlaceOf(copy));
            before.Remove(id);
            nodes.Add(node);
            nodesById.Add(id, node);
            node.Position = PlaceOf(copy);
            return node;
        });
        foreach (var gone in before.Values) Selection.Deselect(gone);
    }

    static Vector2 PlaceOf(JToken copy) => new((float)copy["X"]!, (float)copy["Y"]!);

    /// <summary>Writes nodes and the links between them.</summary>
    JObject Write(IReadOnlyList<Node> some)
    {
        JArray copies = [], links = [];
        foreach (var node in some)
            copies.Add(new JObject
            {
                ["ID"] = node.ID, ["Type"] = (int)node.Type, ["Name"] = node.EntryName,
                ["X"] = node.Position.X, ["Y"] = node.Position.Y, ["Data"] = node.OnSerialize(),
            });
        var written = new HashSet<Node>(some);
        foreach (var link in connections)
            if (written.Contains(link.input.Owner) && written.Contains(link.output.Owner))
                links.Add(new JObject
                {
                    ["In"] = link.input.Owner.ID, ["InSocket"] = link.input.Name,
                    ["Out"] = link.output.Owner.ID, ["OutSocket"] = link.output.Name,
                });
        return new() { ["nodes"] = copies, ["links"] = links };
    }

    /// <summary>Reads what <see cref="Write"/> has written, without the nodes that the server no longer knows.</summary>
    ICollection<Node> Read(JObject copies, Func<NodeKind, JToken, Node> make)
    {
        var made = new Dictionary<string, Node>();
        isReading = true;
        try
        {
            foreach (var copy in copies["nodes"]!)
            {
                if (NodeKind.Find((NodeType)(int)copy["Type"]!, copy["Name"]!.ToString()) is not { } kind) continue;
                var node = made[copy["ID"]!.ToString()] = make(kind, copy);
                node.OnDeserialize((JObject)copy["Data"]!);
            }
            foreach (var link in copies["links"]!)
            {
                string Part(string name) => link[name]!.ToString();
                if (!made.TryGetValue(Part("In"), out var to) || !made.TryGetValue(Part("Out"), out var from)) continue;
                var input = to.Inputs.FirstOrDefault(it => it.Name == Part("InSocket"));
                Connect(input, from.Outputs.FirstOrDefault(it => it.Name == Part("OutSocket")));
            }
        }
        finally { isReading = false; }
        NotifyEdited();
        return made.Values;
    }
}
