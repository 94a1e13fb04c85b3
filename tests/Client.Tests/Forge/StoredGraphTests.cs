using Everglow.Core;
using Everglow.Forge;
using Everglow.Skills;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Forge;

/// <summary>Skills as the server stores them.</summary>
public sealed class StoredGraphTests : GraphTestBase
{
    const string Data = """
        [{"0": {"Name": "Index", "Value": 0, "If": ["9"]}},
         {"1": {"Name": "Damage", "Target": "Hostile", "Percent": 3, "Slot": 2, "Immediate": true, "Amount": {"id": "5"},
                "Only": ["6", "7"], "OnHit": [], "New": {"a": 1}},
          "2": {"Name": "Conditional", "True": {"id": "3"}, "False": {"id": "4"}},
          "3": {"Name": "Damage", "Percent": 0.123456789, "Races": "Imp, Ogre", "Amount": {}, "Only": [], "OnHit": []},
          "4": {"Name": "Everyone", "Each": ["3", "8"]},
          "5": {"Name": "RollRange", "Most": 2.5},
          "6": {"Name": "HasAura", "Aura": "7"},
          "7": {"Name": "HasAura", "Aura": ""},
          "8": {"Name": "SoundFX"},
          "9": {"Name": "HasAura", "Aura": "x"}}]
        """;
    const string Layout = """
        [{"0": {"X": -950.0, "Y": 10.5}, "1": {"X": 1.0, "Y": 2.0}, "2": {"X": 3.0, "Y": 4.0}, "3": {"X": 5.0, "Y": 6.0},
          "4": {"X": 7.0, "Y": 8.0}, "5": {"X": 9.0, "Y": 1.0}, "6": {"X": 2.0, "Y": 3.0}, "7": {"X": 4.0, "Y": 5.0},
          "8": {"X": 6.0, "Y": 7.0}, "9": {"X": 8.0, "Y": 9.0}},
         {"0": {"If": {"id": "9"}, "Next": {"id": "1", "Amount": {"id": "5"}, "Only": ["6", "7"], "Next": {"id": "2",
            "True": {"id": "3", "Next": {"id": "8", "Next": {"id": "1"}}},
            "False": {"id": "4", "Each": [{"id": "3", "Next": {"id": "8", "Next": {"id": "1"}}}, {"id": "8", "Next": {"id": "1"}}]}}}}}]
        """;

    static JArray Read(string text) => Wire.Read<JArray>(text)!;

    void Load(string data, string layout) => graph.LoadData(Read(data), Read(layout));

    /// <summary>The nodes that follow each other from the header on.</summary>
    string Chain() => string.Join(" ", Follow(graph.Nodes[0]).Take(10).Select(static node => node.EntryName));

    static IEnumerable<Node> Follow(Node? node)
    {
        for (; node != null; node = node.Next) yield return node;
    }

    [Fact]
    public void A_skill_is_written_back_as_it_was()
    {
        Load(Data, Layout);
        var (data, layout) = graph.Export();
        Assert.True(JToken.DeepEquals(Read(Data), data), data.ToString());
        Assert.True(JToken.DeepEquals(Read(Layout), layout), layout.ToString());
        Assert.Empty(graph.GetDisconnectedNodes());

        // What staff change is all that changes.
        var damage = graph.GetNode("1")!;
        Assert.Equal(("3", "true"), (Value(damage, "Slot").Value, Value(damage, "Immediate").Value));
        Value(damage, "Slot").SetValue("1");
        Value(damage, "Target").SetNull(true);
        data = graph.Export().Data;
        Assert.Equal(0, data[1]!["1"]!["Slot"]);
        Assert.Null(data[1]!["1"]!["Target"]);
        (data[1]!["1"]!["Slot"], data[1]!["1"]!["Target"]) = (2, "Hostile");
        Assert.True(JToken.DeepEquals(Read(Data), data), data.ToString());
    }

    [Theory]
    [InlineData("\"Name\": \"Damage\", \"Target\"", "\"Name\": \"Gone\", \"Target\"", "Index Conditional")]
    [InlineData("\"Name\": \"Index\"", "\"Name\": \"Gone\"", null)]
    [InlineData("\"Name\": \"Index\"", "\"Name\": 7", null)]
    [InlineData("\"Name\": \"Damage\", \"Target\"", "\"Target\"", "Index")]
    [InlineData("{\"Name\": \"SoundFX\"}", "\"SoundFX\"", "Index Damage Conditional")]
    [InlineData("\"Percent\": 3", "\"Percent\": \"much\"", "Index Damage Conditional")]
    [InlineData("\"Slot\": 2", "\"Slot\": [2]", "Index Damage Conditional")]
    [InlineData("\"Amount\": {\"id\": \"5\"}", "\"Amount\": 5", "Index Damage Conditional")]
    [InlineData("\"Only\": [\"6\", \"7\"]", "\"Only\": {\"id\": {}}", "Index Damage Conditional")]
    [InlineData("{\"X\": 1.0, \"Y\": 2.0}", "{\"X\": \"left\"}", "Index Damage Conditional")]
    [InlineData("{\"id\": \"3\", \"Next\"", "{\"id\": \"99\", \"Next\"", "Index Damage Conditional")]
    [InlineData("{\"0\": {\"If\"", "{\"0\": 5, \"99\": {\"If\"", "Index")]
    public void What_makes_no_sense_costs_a_node_or_a_link_at_most(string from, string to, string? chain)
    {
        Assert.Contains(from, Data + Layout);
        Load(Data.Replace(from, to), Layout.Replace(from, to));
        if (chain == null) Assert.Empty(graph.Nodes);
        else Assert.Equal(chain, Chain());
        graph.Export();
    }

    [Theory]
    [InlineData("[]", "[]", 0)]
    [InlineData("[{}, {}]", "[]", 0)]
    [InlineData("[[], []]", "[[], []]", 0)]
    [InlineData("[{'0': {Name: 'Index'}}, {}]", "[5, 6]", 1)]
    [InlineData("[{}, 5]", "[{}, {}]", null)]
    [InlineData("'[]'", "[]", null)]
    [InlineData("[{'0': {Name: 'Index'}}, {'1': {Name: 'Damage'}}]", "[]", null)]
    public void A_new_skill_opens_empty_and_one_without_its_parts_not_at_all(string data, string layout, int? nodes)
    {
        void Open() => graph.LoadData(JToken.Parse(data), JToken.Parse(layout));
        if (nodes == null) Assert.Throws<FormatException>(Open);
        else Open();
        Assert.Equal(nodes ?? 0, graph.Nodes.Count);
    }

    [Fact]
    public void Skills_stored_by_others_keep_their_first_node_and_get_no_old_links_back()
    {
        Load("""
            [{"0": {"Name": "Index"}},
             {"1": {"Name": "Conditional", "True": {"id": "3"}}, "2": {"Name": "Damage", "Next": {"id": "3"}}, "3": {"Name": "Damage"}}]
            """, """[{}, {"0": {"id": "1", "True": {"id": "2"}}}]""");
        Assert.Equal(["0", "1", "2"], graph.Nodes.Select(static node => node.ID));
        Assert.Equal(2, graph.AllConnections.Count);
        var written = graph.Export().Data[1]!;
        Assert.Equal(("2", null), ((string?)written["1"]!["True"]!["id"], written["2"]!["Next"]));
    }

    [Fact]
    public void A_value_of_the_wrong_kind_is_kept_until_somebody_sets_it()
    {
        Load(Data.Replace("\"Percent\": 3", "\"Percent\": \"much\""), Layout);
        var percent = Value(graph.GetNode("1")!, "Percent");
        Assert.True(percent.IsNull);
        Assert.Equal("much", graph.Export().Data[1]!["1"]!["Percent"]);
        percent.SetValue("2.50");
        Assert.Equal(2.5, (double)graph.Export().Data[1]!["1"]!["Percent"]!);
    }

    [Fact]
    public void Long_chains_and_branches_that_join_again_and_again_are_saved_and_opened()
    {
        var header = Make("Index");
        var last = header;
        for (int i = 0; i < 500; i++)
        {
            var next = Make("Damage");
            Link(last, next);
            last = next;
        }
        for (int i = 0; i < 30; i++)
        {
            Node fork = Make("Conditional"), yes = Make("Damage"), no = Make("Damage"), join = Make("Damage");
            Link(last, fork);
            Link(fork, yes, "True");
            Link(fork, no, "False");
            Link(yes, join);
            Link(no, join);
            last = join;
        }
        var (data, layout) = graph.Export();
        string text = layout.ToString(Formatting.None);
        Assert.True(text.Length < 50_000, $"{text.Length}");
        int nodes = graph.Nodes.Count, links = graph.AllConnections.Count;
        Load(data.ToString(Formatting.None), text);
        Assert.Equal((nodes, links), (graph.Nodes.Count, graph.AllConnections.Count));
        Assert.True(JToken.DeepEquals(layout, graph.Export().ForgeData));
    }

    [Fact]
    public void Nodes_that_will_not_be_there_again_are_named_before()
    {
        var chain = Chain("Index Damage");
        Node before = Make("Damage"), condition = Make("HasAura"), alone = Make("Damage");
        Link(before, chain[1]);                   // leads into the chain, but nothing leads to it
        Link(condition, chain[1], "Only");
        Assert.Equal([before, alone], graph.GetDisconnectedNodes());
        var (data, layout) = graph.Export();
        graph.LoadData(data, layout);
        Assert.Equal([chain[0].ID, chain[1].ID, condition.ID], graph.Nodes.Select(static node => node.ID));
    }

    [Fact]
    public void A_row_that_only_newer_clients_know_keeps_skills_from_being_saved()
    {
        Assert.False(graph.HasUnknownComponents);
        var fields = JArray.Parse("[{Name: 'Shape', ComponentType: 12}, {Name: 'Size', ComponentType: 1}]");
        CharacterClass.SkillNodes = new() { ["nodes"] = new() { ["Odd"] = fields } };
        var odd = Make("Odd");
        Assert.True(graph.HasUnknownComponents);
        Assert.Equal(["Size"], odd.Rows.Select(static row => row.Name));
    }
}
