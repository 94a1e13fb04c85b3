namespace Everglow.PracticeServer;

/// <summary>
/// Skills as the forge stores them: 'Data' has all headers and all other nodes by number, 'ForgeData' their places, and for each header
/// the chain that hangs from it.
/// </summary>
sealed class SkillGraph
{
    const int MostNodes = 2000;
    const float Left = -950, Top = 150, AfterHeader = 290, Column = 390, Gap = 60, Title = 48, Row = 34, LongText = 62;

    readonly ForgeFile forge;
    readonly JObject nodes, headers = [], places = [], chains = [];

    // For reading: where each node's chain is written out, and the nodes that lead to the current one.
    readonly Dictionary<string, JObject> links = [];
    readonly List<string> way = [];
    int count;
    float lowest = Top;

    SkillGraph(ForgeFile forge, JObject nodes) => (this.forge, this.nodes) = (forge, nodes);

    public static (JArray Data, JArray ForgeData) Write(ForgeFile forge, IEnumerable<JObject> graph)
    {
        var it = new SkillGraph(forge, []);
        foreach (var header in graph)
        {
            float y = it.lowest;
            var (id, chain) = it.Add(forge.headers, it.headers, header, Left, y);
            chain.Remove("id");
            if (it.AddChain(header["Next"], Left + AfterHeader, y) is { } next) chain["Next"] = next;
            it.chains[id] = chain;
            it.lowest -= Gap;
        }
        return ([it.headers, it.nodes], [it.places, it.chains]);
    }

    /// <summary>Adds nodes side by side; returns the first one's chain.</summary>
    JObject? AddChain(JToken? chain, float x, float y)
    {
        JObject? first = null, last = null;
        foreach (var node in chain?.Children<JObject>() ?? [])
        {
            var (_, next) = Add(forge.nodes, nodes, node, x, y);
            if (last == null) first = next;
            else last["Next"] = next;
            last = next;
            x += Column;
        }
        return first;
    }

    /// <summary>Adds a node, with what is plugged into it below, and the ways on from it to its right.</summary>
    (string ID, JObject Chain) Add(Dictionary<string, ForgeRow[]> palette, JObject table, JObject node, float x, float y)
    {
        var (id, rows) = (count++.ToString(), Rows(palette, node));
        if (node.Properties().FirstOrDefault(p => p.Name is not ("Name" or "Next") && rows.All(r => r.Name != p.Name)) is { } odd)
            throw new InvalidDataException($"{node["Name"]} has no field {odd.Name}");
        var (record, chain, plugs) = (new JObject { ["Name"] = node["Name"] }, new JObject { ["id"] = id }, new JObject());
        table[id] = record;
        places[id] = new JObject { ["X"] = x, ["Y"] = y };

        float below = y - Title - rows.Sum(row => node[row.Name] is JValue { Value: string { Length: > 18 } } ? Row + LongText : Row);
        lowest = Math.Min(lowest, below);
        (string ID, JObject Chain) Plug(Dictionary<string, ForgeRow[]> from, JObject plug)
        {
            var added = Add(from, nodes, plug, x, below - Gap);
            below = lowest;
            return added;
        }

        foreach (var row in rows)
            switch (row.ComponentType)
            {
                case RowKind.Helper:
                    record[row.Name] = new JObject();
                    if (node[row.Name] is not JObject helper) break;
                    var number = Plug(forge.helpers, helper);
                    (record[row.Name]!["id"], chain[row.Name]) = (number.ID, number.Chain);
                    break;
                case RowKind.Condition or RowKind.Trigger:
                    var from = row.ComponentType == RowKind.Condition ? forge.conditionals : forge.activators;
                    var asks = node[row.Name]?.Children<JObject>().Select(plug => Plug(from, plug)).ToList() ?? [];
                    record[row.Name] = new JArray(asks.Select(ask => ask.ID));
                    if (asks.Count > 0) plugs[row.Name] = asks.Count == 1 ? asks[0].Chain : new JArray(asks.Select(ask => ask.ID));
                    break;
                case RowKind.Way:
                    if (AddChain(node[row.Name], x + Column, chain.Count == 1 ? y : lowest - Gap) is not { } way) break;
                    (record[row.Name], chain[row.Name]) = (new JObject { ["id"] = way["id"] }, way);
                    break;
                case RowKind.Ways:
                    var ways = node[row.Name]?.Select(way => AddChain(way, x + Column, lowest - Gap)).OfType<JObject>().ToList() ?? [];
                    record[row.Name] = new JArray(ways.Select(way => way["id"]));
                    if (ways.Count > 0) chain[row.Name] = new JArray(ways);
                    break;
                case RowKind.Button or RowKind.Field or RowKind.List when node[row.Name] is { } value:
                    record[row.Name] = row.ReturnType == ValueKind.Number ? (double)value : value;
                    break;
            }
        chain.Add(plugs.Properties());
        return (id, chain);
    }

    static ForgeRow[] Rows(Dictionary<string, ForgeRow[]> palette, JObject node) =>
        palette.GetValueOrDefault((string?)node["Name"] ?? "")
            ?? throw new InvalidDataException($"nothing called {node["Name"]} fits there");

    /// <exception cref="InvalidDataException">Says what does not fit.</exception>
    public static JObject[] Read(ForgeFile forge, JArray data, JArray layout)
    {
        // New skills have neither.
        if (data.Count < 2 || layout.Count < 2) return [];
        var it = new SkillGraph(forge, (JObject)data[1]);
        // Where chains meet, only one of them goes on.
        foreach (var link in ((JObject)layout[1]).Descendants().OfType<JObject>())
            if ((string?)link["id"] is { } id && (link.Count > 1 || !it.links.ContainsKey(id))) it.links[id] = link;
        return [.. ((JObject)data[0]).Properties().Select(header =>
        {
            var chain = layout[1][header.Name] as JObject ?? [];
            var read = it.Node(forge.headers, (JObject)header.Value, chain);
            read["Next"] = it.Chain(chain["Next"]);
            return read;
        })];
    }

    JArray Chain(JToken? link)
    {
        var (chain, before) = (new JArray(), way.Count);
        while ((string?)link?["id"] is { } id)
        {
            var node = Find(id);
            if (way.Contains(id)) throw new InvalidDataException($"{node["Name"]} leads back to itself");
            way.Add(id);
            chain.Add(Node(forge.nodes, node, link = links[id]));
            link = link["Next"];
        }
        way.RemoveRange(before, way.Count - before);
        return chain;
    }

    JObject Find(JToken? id) => nodes[(string?)id ?? ""] as JObject ?? throw new InvalidDataException($"there is no node {id}");

    JObject Node(Dictionary<string, ForgeRow[]> palette, JObject record, JToken link)
    {
        if (++count > MostNodes) throw new InvalidDataException($"more than {MostNodes} nodes are too many");
        var node = new JObject { ["Name"] = record["Name"] };
        foreach (var row in Rows(palette, record))
        {
            var value = row.ComponentType switch
            {
                RowKind.Helper => record[row.Name]?["id"] is { } helper ? Node(forge.helpers, Find(helper), new JObject()) : null,
                RowKind.Condition => Plugged(forge.conditionals, record[row.Name]),
                RowKind.Trigger => Plugged(forge.activators, record[row.Name]),
                RowKind.Way => link[row.Name] is { } way ? Chain(way) : null,
                RowKind.Ways => link[row.Name] is JArray { Count: > 0 } ways ? new JArray(ways.Select(Chain)) : null,
                RowKind.About or RowKind.Label => null,
                _ => Value(row, record)
            };
            if (value != null) node[row.Name] = value;
        }
        return node;
    }

    JArray? Plugged(Dictionary<string, ForgeRow[]> palette, JToken? ids) =>
        ids is JArray { Count: > 0 } ? new JArray(ids.Select(id => Node(palette, Find(id), new JObject()))) : null;

    static JToken? Value(ForgeRow row, JObject record)
    {
        var value = record[row.Name];
        if (value is null or { Type: JTokenType.Null }) return null;
        bool fits = row.ReturnType switch
        {
            ValueKind.Number => value.Type is JTokenType.Float or JTokenType.Integer && Math.Abs((double)value) < 1e6,
            ValueKind.Whole => value.Type == JTokenType.Integer && Math.Abs((double)value) < 1e9,
            ValueKind.YesNo => value.Type == JTokenType.Boolean,
            _ => value.Type == JTokenType.String && row.Options?.Contains((string)value!) != false
        };
        if (!fits) throw new InvalidDataException($"{record["Name"]}: {row.NameOverride ?? row.Name} cannot be {value}");
        return value.Type == JTokenType.Float && (double)value is var number && number == Math.Floor(number) ? (long)number : value;
    }
}
