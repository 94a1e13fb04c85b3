using System.Numerics;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

// A stored skill has two parts. Data holds the records of all headers, and those of all other nodes. ForgeData holds the places of
// the nodes, and for each header the chain that begins there: nodes inside each other, under the names of the plugs that lead to them.
public sealed partial class NodeGraph
{
    static readonly Vector2 withoutPlace = new(-950, -250);

    /// <summary>Raised before the graph is written: who edits a field takes over what was typed.</summary>
    public Signal Exporting { get; } = new();

    public (JArray Data, JArray ForgeData) Export()
    {
        Exporting.Raise();
        JObject headers = [], others = [];
        foreach (var node in nodes) (node.isHeader ? headers : others)[node.ID] = node.OnSerialize();
        var (places, chains) = ScanForExport();
        return (new(headers, others), new(places, chains));
    }

    /// <summary>All nodes that no chain of a header leads to. They are not there any more when the skill is opened again.</summary>
    public List<Node> GetDisconnectedNodes()
    {
        var places = ScanForExport().Places;
        return nodes.FindAll(node => !node.isHeader && !places.ContainsKey(node.ID));
    }

    (JObject Places, JObject Chains) ScanForExport()
    {
        JObject places = [], chains = [];
        var followed = new HashSet<Node>();
        foreach (var header in nodes)
        {
            if (!header.isHeader || header.Output is not { HasConnection: true }) continue;
            var chain = Scan(header, true, places, followed);
            chain.Remove("id");
            chains[header.ID] = chain;
        }
        return (places, chains);
    }

    /// <summary>Writes what hangs on a node and, if wanted, all that follow it.</summary>
    /// <remarks>What is written already stands there by its id alone. So rings end, and chains that meet are written once.</remarks>
    static JObject Scan(Node node, bool withNext, JObject places, HashSet<Node> followed)
    {
        var chain = new List<JObject>();
        for (var at = node; at != null; at = withNext && followed.Add(at) ? at.Next : null)
        {
            var link = new JObject { ["id"] = at.ID };
            chain.Add(link);
            if (places.ContainsKey(at.ID)) continue;
            places[at.ID] = new JObject { ["X"] = at.Position.X, ["Y"] = at.Position.Y };
            foreach (var output in at.Outputs)
            {
                if (!output.IsNamed || !output.HasConnection) continue;
                var ends = output.connections.Select(end => Scan(end.input.Owner, true, places, followed)).ToList();
                link[output.Name] = output.multi ? new JArray(ends) : ends[0];
            }
            foreach (var input in at.Inputs)
            {
                if (!input.IsNamed || !input.HasConnection) continue;
                var ends = input.connections.Select(end => Scan(end.output.Owner, false, places, followed)).ToList();
                link[input.Name] = ends.Count == 1 ? ends[0] : new JArray(ends.Select(static end => end.Count == 1 ? end["id"] : end));
            }
        }
        for (int i = chain.Count - 2; i >= 0; i--) chain[i]["Next"] = chain[i + 1];
        return chain[0];
    }

    /// <summary>Opens a stored skill. What makes no sense there costs a node or a link, never the rest.</summary>
    public void LoadData(JArray? data, JArray? forge)
    {
        isReading = true;
        try
        {
            Empty();
            if (data is [JObject headers, JObject others, ..] && forge is [_, _, ..])
                new Reading(this, others, forge[0] as JObject, forge[1] as JObject).Read(headers);
        }
        finally { isReading = false; }
        NotifyEdited();
        History.Begin();
    }

    /// <summary>Builds a graph from a stored skill, chain by chain.</summary>
    sealed class Reading(NodeGraph graph, JObject records, JObject? places, JObject? chains)
    {
        readonly Dictionary<string, Node> made = [];
        /// <summary>Nodes, and what the chains say hangs on them. A chain may be longer than the stack allows.</summary>
        readonly Queue<(Node Node, JObject? Chain)> due = [];

        public void Read(JObject headers)
        {
            foreach (var (id, record) in headers)
            {
                if (record is not JObject || record["Name"]?.ToString() is not { } name) continue;
                if (NodeKind.Find(NodeType.Header, name) is not { } kind)
                {
                    Log.Warning($"SkillForge: skipping chain with removed header \"{name}\"");
                    continue;
                }
                due.Enqueue((Make(kind, id, (JObject)record), chains?[id] as JObject));
                while (due.TryDequeue(out var next)) Follow(next.Node, next.Chain);
            }
        }

        Node Make(NodeKind kind, string id, JObject record)
        {
            var node = graph.Add(kind, id, PlaceOf(id) ?? graph.FreePlace(kind, withoutPlace));
            node.OnDeserialize(record);
            return node;
        }

        Vector2? PlaceOf(string id) =>
            places?[id] is JObject place && Number(place["X"]) is { } x && Number(place["Y"]) is { } y ? new(x, y) : null;
        static float? Number(JToken? value) =>
            value is { Type: JTokenType.Integer or JTokenType.Float } && float.IsFinite((float)value) ? (float)value : null;

        void Follow(Node node, JObject? chain)
        {
            foreach (var row in node.Rows)
            {
                if (row is not Socket socket) continue;
                Attach(node, socket, chain?[row.Name]);
                Attach(node, socket, node.Stored?[row.Name]);
            }
            foreach (var (name, ends) in chain ?? [])
                if (name is not "id" and not "Next" && node.GetField(name) == null) Attach(node, null, ends);
            Attach(node, node.Output, chain?["Next"]);
        }

        /// <summary>Plugs in one node or several, each given by its id or as a chain that begins with it.</summary>
        void Attach(Node node, Socket? socket, JToken? ends)
        {
            foreach (var end in ends is JArray several ? several : (IEnumerable<JToken?>)[ends])
            {
                var chain = end as JObject;
                string? id = (chain?["id"] ?? end as JValue)?.ToString();
                if (id == null) continue;
                if (!made.TryGetValue(id, out var other))
                {
                    if (records[id] is not JObject record || record["Name"]?.ToString() is not { } name) continue;
                    var type = socket?.Type switch
                    {
                        NodeComponentType.Helper => NodeType.Helper,
                        NodeComponentType.Conditional => NodeType.Conditional,
                        NodeComponentType.Activator => NodeType.Activator,
                        _ => NodeType.Node,
                    };
                    if (NodeKind.Resolve(type, name) is not { } kind)
                    {
                        Log.Warning($"SkillForge: skipping removed node type \"{name}\"");
                        Attach(node, socket, chain?["Next"]);
                        continue;
                    }
                    made[id] = other = Make(kind, id, record);
                    due.Enqueue((other, chain));
                }
                else if (chain?.Count > 1) due.Enqueue((other, chain));
                if (socket is SocketInput input) graph.Connect(input, other.Output);
                else graph.Connect(other.Input, socket as SocketOutput);
            }
        }
    }
}
