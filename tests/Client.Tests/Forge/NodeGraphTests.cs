using System.Numerics;
using Everglow.Forge;

namespace Everglow.Client.Tests.Forge;

/// <summary>What staff do with the nodes of a graph.</summary>
public sealed class NodeGraphTests : GraphTestBase
{
    [Theory]
    [InlineData("Percent", "2,5", null)]
    [InlineData("Percent", "NaN", null)]
    [InlineData("Percent", "-.50", "-0.5")]
    [InlineData("Slot", "2.5", null)]
    [InlineData("Slot", "99999999999", null)]
    [InlineData("Slot", "4", "4")]
    [InlineData("Slot", "0", null)]
    [InlineData("Target", "hostile", "Hostile")]
    [InlineData("Target", "Nobody", null)]
    [InlineData("Immediate", "True", "true")]
    public void A_value_that_makes_no_sense_leaves_the_old_one(string field, string typed, string? value)
    {
        var row = Value(Make("Damage"), field);
        string before = row.Value;
        Assert.Equal(value != null, row.SetValue(typed));
        Assert.Equal(value ?? before, row.Value);
    }

    [Fact]
    public void Rows_that_a_switch_or_an_optional_piece_hides_take_no_room_and_a_removed_piece_is_forgotten()
    {
        var node = Make("Damage");
        var (delay, races) = (Value(node, "Delay"), (InputField)Value(node, "Races"));
        float height = node.Area.Height;
        Assert.False(delay.IsVisible || races.IsVisible);
        ((InputButton)Value(node, "Immediate")).OnButtonClick();
        Assert.True(delay.IsVisible);
        Assert.Equal(height + delay.Height, node.Area.Height);

        node.Plug(node.Pieces[0]);
        Assert.True(races.IsVisible && races.Top + races.Height < node.Area.Height);
        races.SetList(["Imp", "Ogre"]);
        Assert.Equal("Imp,Ogre", node.OnSerialize()["Races"]);
        graph.Duplicate(node);
        Assert.True(graph.Selection.Main!.Pieces[0].Plugged);
        node.Unplug(node.Pieces[0]);
        Assert.Null(node.OnSerialize()["Races"]);
    }

    [Fact]
    public void A_list_keeps_the_way_its_things_are_divided()
    {
        var races = (InputField)Value(Make("Damage"), "Races");
        races.SetValue("Imp, Ogre");
        races.RemoveToken(0);
        races.Replace(1, "Elf", "Cat");
        Assert.Equal("Ogre, Elf, Cat", races.Value);
    }

    [Fact]
    public void A_node_that_vanishes_takes_the_link_along_that_is_dragged_from_it()
    {
        var node = Make("Damage");
        graph.Signals.OnOutputSocketDragStartEvent.Raise(node.Output!);
        Assert.True(graph.IsDragging);
        graph.Delete(node);
        Assert.False(graph.IsDragging);
    }

    [Theory]
    [InlineData("Damage", "@output", "Damage", "@input", true)]
    [InlineData("Damage", "Amount", "Level", "@input", true)]
    [InlineData("Damage", "Amount", "RollRange", "@input", false)]
    [InlineData("Damage", "Amount", "Damage", "@input", false)]
    [InlineData("HasAura", "@output", "Damage", "Only", true)]
    [InlineData("AuraEnds", "@output", "Damage", "Only", false)]
    [InlineData("Damage", "Amount", "Damage", "Only", false)]
    public void Plugs_take_only_what_fits(string from, string output, string to, string input, bool fits)
    {
        Node first = Make(from), second = Make(to);
        Assert.Equal(fits, SocketFit.Fits(first.Outputs.First(it => it.Name == output), second.Inputs.First(it => it.Name == input)));
        if (first.Input != null) Assert.False(SocketFit.Fits(first.Outputs.First(it => it.Name == output), first.Input));
    }

    [Fact]
    public void An_output_has_one_link_but_a_pool_has_many()
    {
        Node everyone = Make("Everyone"), first = Make("Damage"), second = Make("Damage");
        var each = (SocketOutput)everyone.GetField("Each")!;
        Assert.True(graph.Connect(first.Input, each) && graph.Connect(second.Input, each) && graph.Connect(first.Input, everyone.Output));
        Assert.False(graph.Connect(first.Input, each));
        Assert.False(graph.Connect(second.Input, everyone.Output));
        graph.Delete(first);
        Assert.Equal(second, Assert.Single(graph.AllConnections).input.Owner);
        Assert.False(SocketFit.IsFull(each) || everyone.Output!.HasConnection);
    }

    [Fact]
    public void Steps_lead_back_and_forward_through_all_changes_and_keep_the_nodes_that_stay()
    {
        List<string> states = [graph.Snapshot()];
        Node[] chain = [];
        Action[] changes =
        [
            () => chain = Chain("Index Damage PlayerAnimation"),
            () => Value(chain[1], "Percent").SetValue("7"),
            () => { chain[1].Position = new(5, 6); graph.NotifyEdited(); },
            () => graph.Disconnect(chain[1].Output!),
            () => graph.Delete(chain[1]),
            () => Make("Level"),
        ];
        foreach (var change in changes)
        {
            change();
            Frame();
            states.Add(graph.Snapshot());
        }
        for (int i = states.Count - 2; i >= 0; i--)
        {
            graph.History.Undo();
            Assert.Equal(states[i], graph.Snapshot());
            if (i > 0) Assert.True(chain[0].IsAlive);
        }
        Assert.False(graph.History.CanUndo);
        foreach (string state in states.Skip(1))
        {
            graph.History.Redo();
            Assert.Equal(state, graph.Snapshot());
        }
    }

    [Fact]
    public void Copies_have_values_and_the_links_between_them_and_hide_nothing()
    {
        var chain = Chain("Index Damage:Percent=7 Damage");
        Frame();
        graph.Selection.Select(chain[1]);
        graph.Selection.Select(chain[2], true);
        graph.CopySelection();
        graph.PasteClipboard();
        graph.PasteClipboard();
        Frame();
        var pasted = graph.Selection.Things;
        Assert.Equal((7, 4, "7"), (graph.Nodes.Count, graph.AllConnections.Count, Value(pasted[0], "Percent").Value));
        Assert.Equal(pasted[1], pasted[0].Next);
        Assert.Equal(7, graph.Nodes.Select(static node => node.Position).Distinct().Count());
        graph.DeleteSelection();
        Assert.Equal(5, graph.Nodes.Count);
        graph.History.Undo();
        graph.History.Undo();
        Assert.Equal(3, graph.Nodes.Count);
    }

    [Fact]
    public void New_nodes_find_a_place_where_they_hide_no_other()
    {
        var kind = NodeKind.Find(NodeType.Node, "Damage")!;
        for (int i = 0; i < 10; i++) graph.Create(kind, graph.FreePlace(kind, default));
        AssertNoneIsHidden();
    }

    void AssertNoneIsHidden() =>
        Assert.DoesNotContain(graph.Nodes, node => graph.Nodes.Any(other => other != node && other.Area.Overlaps(node.Area)));

    [Fact]
    public void Organized_nodes_stand_in_columns_that_follow_the_chain()
    {
        var chain = Chain("Index Damage Conditional Damage PlayerAnimation");
        var ring = Chain("Damage Everyone");
        Link(ring[1], ring[0]);
        Node helper = Make("Level"), alone = Make("Damage"), condition = Make("HasAura");
        Link(chain[3], helper, "Amount");
        Link(condition, chain[1], "Only");
        var random = new Random(5);
        foreach (var node in graph.Nodes) node.Position = new Vector2(random.Next(2000), random.Next(2000));
        chain[0].Position = new(0, 3000);
        graph.Organize();

        AssertNoneIsHidden();
        Assert.Equal(new(0, 3000), chain[0].Position);
        foreach (var (node, next) in chain.Zip(chain.Skip(1))) Assert.Equal(node.Area.Max.X + 100, next.Position.X);
        Assert.Equal(chain[4].Position.X, helper.Position.X);
        Assert.Equal(new(chain[1].Position.X, chain[1].Area.Y - 40), condition.Position);
        Assert.All(ring, node => Assert.True(node.Area.Max.Y < helper.Area.Y));
        Assert.All(ring, node => Assert.True(alone.Area.Max.Y < node.Area.Y));
    }
}
