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
        var (places, chains) = ScanChains();
        return (new(headers, others), new(places, chains));
    }

    /// <summary>All nodes that no chain of a header leads to. They are not there any more when the skill is opened again.</summary>
    public List<Node> GetDisconnectedNodes()
    {
        var places = ScanChains().Places;
        return nodes.FindAll(node => !node.isHeader && !places.ContainsKey(node.ID));
    }

    (JObject Places, JObject Chains) ScanChains()
    {
        var writing = new Writing();
        JObject chains = [];
        foreach (var header in nodes)
        {
            if (!header.isHeader || header.Output is not { HasConnection: true }) continue;
            var chain = writing.ScanForExport(header, false);
            chain.Remove("id");
            chains[header.ID] = chain;
        }
        return (writing.Places, chains);
    }

    /// <summary>Writes nodes as chains, and notes their places.</summary>
    sealed class Writing
    {
        /// <summary>Chains that meet are written out on each way, but where many meet one after the other, that would never end.</summary>
        const int MostRepeated = 300;

        /// <summary>The nodes that lead to the current one.</summary>
        readonly HashSet<Node> way = [];
        int repeated;

        public JObject Places { get; } = [];

        /// <summary>Writes what hangs on a node and, unless it is itself plugged in, all that follow it.</summary>
        /// <remarks>A node that leads back to itself, and what has been written too often, stands there by its id alone.</remarks>
        public JObject ScanForExport(Node node, bool fromInput)
        {
            var chain = new List<JObject>();
            var passed = new List<Node>();
            for (var at = node; at != null; at = fromInput ? null : at.Next)
            {
                var link = new JObject { ["id"] = at.ID };
                chain.Add(link);
                if (way.Contains(at) || Places.ContainsKey(at.ID) && repeated++ >= MostRepeated) break;
                way.Add(at);
                passed.Add(at);
                Places[at.ID] = new JObject { ["X"] = at.Position.X, ["Y"] = at.Position.Y };
                Hang(at, link);
            }
            way.ExceptWith(passed);
            for (int i = chain.Count - 2; i >= 0; i--) chain[i]["Next"] = chain[i + 1];
            return chain[0];
        }

        void Hang(Node node, JObject link)
        {
            foreach (var output in node.Outputs)
            {
                if (!output.IsNamed || !output.HasConnection) continue;
                var ends = output.connections.Select(end => ScanForExport(end.input.Owner, false)).ToList();
                link[output.Name] = output.multi ? new JArray(ends) : ends[0];
            }
            foreach (var input in node.Inputs)
            {
                if (!input.IsNamed || !input.HasConnection) continue;
                var ends = input.connections.Select(end => ScanForExport(end.output.Owner, true)).ToList();
                link[input.Name] = ends.Count == 1 ? ends[0] : new JArray(ends.Select(static end => IsOnlyHere(end) ? end : end["id"]));
            }
        }

        /// <summary>Whether the records of the nodes do not tell the same: there, no node names the next one.</summary>
        static bool IsOnlyHere(JObject chain) => chain.Descendants().Any(static it => it is JProperty { Name: "Next" });
    }

    /// <summary>Opens a stored skill. What makes no sense there costs a node or a link, never the rest.</summary>
    /// <exception cref="FormatException">There is something, but no list of nodes, or nothing that links them.</exception>
    public void LoadData(JToken? data, JToken? forge)
    {
        isReading = true;
        try
        {
            Empty();
            if (!IsEmpty(data))
            {
                if (data is not (JArray and [JObject headers, JObject others, ..])) throw new FormatException("its nodes are no lists");
                var (places, chains) = forge is JArray and [var first, var second, ..] ? (first as JObject, second as JObject) : default;
                if (others.Count > 0 && chains == null) throw new FormatException("nothing tells how its nodes are linked");
                var reading = new Reading(this, others, places, chains);
                foreach (var (id, record) in headers) reading.BuildData(id, record);
            }
        }
        finally { isReading = false; }
        NotifyEdited();
        History.Begin();
    }

    /// <summary>Whether a stored skill has no nodes yet.</summary>
    static bool IsEmpty(JToken? data) => data is null or JContainer { Count: 0 }
        || data is JArray parts && parts.All(static part => part is JContainer { Count: 0 });

    /// <summary>Builds a graph from a stored skill, chain by chain.</summary>
    sealed class Reading(NodeGraph graph, JObject records, JObject? places, JObject? chains)
    {
        readonly Dictionary<string, Node> made = [];
        /// <summary>Nodes, and what the chains say hangs on them. A chain may be longer than the stack allows.</summary>
        readonly Queue<(Node Node, JObject? Chain)> nodeQueue = [];

        /// <summary>Builds a header, with all that its chain leads to.</summary>
        public void BuildData(string id, JToken? record)
        {
            if (record is not JObject || record["Name"]?.ToString() is not { } name) return;
            if (NodeKind.Find(NodeType.Header, name) is not { } kind)
            {
                Log.Warning($"SkillForge: skipping chain with removed header \"{name}\"");
                return;
            }
            var chain = chains?[id] as JObject;
            // Others store it from the first node on, and not from the header.
            if (chain?["id"] is { } begin && begin.ToString() != id) chain = new() { ["Next"] = chain };
            nodeQueue.Enqueue((Make(kind, id, (JObject)record), chain));
            while (nodeQueue.TryDequeue(out var next)) TraverseNext(next.Node, next.Chain);
        }

        Node Make(NodeKind kind, string id, JObject record)
        {
            var node = graph.Add(kind, id, GetForgeDataPos(id) ?? graph.FreePlace(kind, withoutPlace));
            if (record.ContainsKey("Next"))
            {
                record = (JObject)record.DeepClone();
                record.Remove("Next");             // the chains tell it, and it would be written back as it was
            }
            node.OnDeserialize(record);
            return node;
        }

        Vector2? GetForgeDataPos(string id) =>
            places?[id] is JObject place && Number(place["X"]) is { } x && Number(place["Y"]) is { } y ? new(x, y) : null;
        static float? Number(JToken? value) =>
            value is { Type: JTokenType.Integer or JTokenType.Float } && float.IsFinite((float)value) ? (float)value : null;

        void TraverseNext(Node node, JObject? chain)
        {
            foreach (var row in node.Rows)
            {
                if (row is not Socket socket) continue;
                TraverseData(node, socket, chain?[row.Name]);
                if (socket.Type != NodeComponentType.BranchOutput) TraverseData(node, socket, node.Stored?[row.Name]);
            }
            foreach (var (name, ends) in chain ?? [])
                if (name is not "id" and not "Next" && node.GetField(name) == null) TraverseData(node, null, ends);
            TraverseData(node, node.Output, chain?["Next"]);
        }

        /// <summary>Plugs in one node or several, each given by its id or as a chain that begins with it.</summary>
        void TraverseData(Node node, Socket? socket, JToken? ends)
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
                    if (NodeKind.ResolvePalette(type, name) is not { } kind)
                    {
                        Log.Warning($"SkillForge: skipping removed node type \"{name}\"");
                        TraverseData(node, socket, chain?["Next"]);
                        continue;
                    }
                    made[id] = other = Make(kind, id, record);
                    nodeQueue.Enqueue((other, chain));
                }
                else if (chain?.Count > 1) nodeQueue.Enqueue((other, chain));
                if (socket is SocketInput input) graph.Connect(input, other.Output);
                else graph.Connect(other.Input, socket as SocketOutput);
            }
        }
    }
}
