/*
 * Edits a graph in the running game, from opening the forge as staff to typing, undoing and
 * saving. The constructor goes through the real windows until the graph of the first skill is
 * filled, and the tests rely on the nodes and values of that skill. Calls into the game go through
 * run.Do, while FakeDevices stands for keyboard, mouse and controller and needs frames to take
 * effect. Row finds a value in the graph, and View finds the object on the screen that shows it.
 */
using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Forge;
using Everglow.Hud;
using Everglow.Skills;
using Everglow.Ui;

namespace Everglow.Client.Tests.Forge;

/// <summary>How staff change the values of a graph, and what stands beside it.</summary>
public sealed class NodeEditingTests : IDisposable
{
    readonly GameRun run = new();
    readonly SkillForge forge;
    readonly NodeGraph graph;

    public NodeEditingTests()
    {
        run.Enter("StaffMira");
        run.Do(static () => UIMiniMenu.Instance!.ToggleSkillForge());
        // The skills arrive some frames after the forge is opened, and an entry of the list can be
        // chosen once they are there.
        run.Until(static () => CharacterClass.AllSkills != null, "the skills");
        forge = GameWindows.Find<SkillForge>()!;
        graph = forge.graph;
        run.Do(() => forge.WC_Content.Press(0));
        run.Frames(20);
        run.Do(forge.SetupNodes);
        run.Frames(10);
    }

    public void Dispose() => run.Dispose();

    /// <summary>
    /// Takes the first node with this entry name, and throws if the graph has none.
    /// </summary>
    ValueComponent Row(string node, string field) => (ValueComponent)graph.Nodes.First(it => it.EntryName == node).GetField(field)!;

    void Key(string key) => Press("<Keyboard>/" + key);

    /// <summary>
    /// The control is down for one full frame and up for another, so both changes are noticed.
    /// </summary>
    void Press(string control)
    {
        FakeDevices.Press(control);
        run.Frames(1);
        FakeDevices.Release(control);
        run.Frames(1);
    }

    void Type(string text, string end)
    {
        FakeDevices.Type(text);
        run.Frames(1);
        Key(end);
    }

    /// <summary>The object that shows a row of a node.</summary>
    SceneObject View(ValueComponent row)
    {
        var found = new List<ValueRowView>();
        graph.Object.GetAllBelow(found);
        // Several nodes can have rows with the same label, so the owner is compared too.
        return found.First(view => view.Object.GetAbove<TemplateNode>()!.Node == row.Owner && view.label.Text == row.Label).Object;
    }

    /// <summary>
    /// Calls the cell directly and so works for rows out of view. PressWithMouse sends a real
    /// press, for which the row has to be on the screen.
    /// </summary>
    void Click(ValueComponent row, PointerButton button = PointerButton.Left) =>
        run.Do(() => View(row).GetBelow<ValueCell>()!.OnPointerClick(new() { Button = button }));

    void PressWithMouse(ValueComponent row)
    {
        var box = (UiRect)View(row).GetBelow<ValueCell>()!.Transform;
        FakeDevices.Move(box.AreaOnScreen().Center);
        run.Frames(1);
        Press("<Mouse>/leftButton");
    }

    [Fact]
    public void Typing_is_one_step_and_neither_nonsense_nor_Escape_changes_the_value()
    {
        var range = Row("Range", "HRange");
        Click(range);
        FakeDevices.Type("4.5");
        run.Frames(3);
        // While typing goes on, the value keeps its old state and the step in the history stays
        // open.
        Assert.Equal(("3", true), (range.Value, graph.History.IsBusy));
        Key("enter");
        Assert.Equal(("4.5", true), (range.Value, graph.History.CanUndo));
        run.Do(forge.Undo);
        // One undo brings back "3" and leaves nothing more to undo, so the three typed characters
        // were a single step.
        Assert.Equal(("3", false), (range.Value, graph.History.CanUndo));

        Click(range);
        // A comma does not make a number here, so Enter leaves the value at "3".
        Type("2,5", "enter");
        Assert.Equal("3", range.Value);
        Click(range);
        Type("8", "escape");
        // The first Escape ends the typing and leaves the node selected; the second clears the
        // selection.
        Assert.Equal(("3", range.Owner), (range.Value, graph.Selection.Main));
        Key("escape");
        Assert.Null(graph.Selection.Main);

        Click(range);
        FakeDevices.Type("7");
        run.Frames(1);
        // Saving takes over the text that is still being typed, without Enter.
        run.Do(forge.EditSave);
        Assert.Equal("7", range.Value);
    }

    [Fact]
    public void A_press_on_another_value_ends_typing_and_Cancel_closes_its_list_before_all_else()
    {
        var (power, immediate, priority) = (Row("Damage", "Power"), Row("Damage", "Immediate"), Row("PlayerAnimation", "Priority"));
        // The mouse is about to be used, so the rows have to be on the screen.
        run.Do(graph.FitToScreen);
        run.Frames(5);
        Click(power);
        FakeDevices.Type("7");
        run.Frames(1);
        // This one press does two things: it finishes the typing in "Power" and switches
        // "Immediate" to true.
        PressWithMouse(immediate);
        Assert.Equal(("7", "true", false), (power.Value, immediate.Value, graph.History.IsBusy));

        run.Do(() => graph.Selection.Select(priority.Owner));
        run.Do(() => graph.FitRequested.Raise(priority.Owner.Output!));
        PressWithMouse(priority);
        var chip = forge.WN.GetBelow<NodePalette>()!.WN_FitChip;
        Assert.Equal((true, true), (graph.Editors!.IsPicking, chip.IsActive));
        // Escape closes one thing at a time: the list of the value, then the chip in the palette,
        // and the selection would come last. A menu opened in between goes before the chip.
        Key("escape");
        Assert.Equal((false, true), (graph.Editors.IsPicking, chip.IsActive));

        var menu = graph.Object.Get<MainNodeEditor>()!.menu;
        run.Do(() => menu.Show(new ContextMenuBuilder().Add("Nothing", static () => { }).Build(), default));
        Key("escape");
        Assert.Equal((false, true), (menu.IsOpen, chip.IsActive));
        Key("escape");
        Assert.Equal((false, priority.Owner), (chip.IsActive, graph.Selection.Main));
    }

    [Fact]
    public void Home_shows_the_whole_graph()
    {
        // Guards the premise: the last node is not wholly in view, or the key would have nothing
        // to show.
        Assert.NotEqual(graph.Nodes[^1].Area, graph.Nodes[^1].Area.Within(graph.Seen));
        Key("home");
        Assert.All(graph.Nodes, node => Assert.Equal(node.Area, node.Area.Within(graph.Seen)));
    }

    [Fact]
    public void With_a_controller_at_hand_Enter_ends_typing_and_presses_nothing_else()
    {
        // The controller moves the selection onto a button, which Enter could press as well. The
        // counter has to stay at 0 while Enter ends the typing.
        for (int i = 0; i < 2; i++) Press("<Gamepad>/dpad/right");
        int pressed = 0;
        ((Button)forge.Object.Get<UIGamepadNav>()!.SpatialSelection!).Clicked.Add(() => pressed++);
        var power = Row("Damage", "Power");
        Click(power);
        Type("7", "enter");
        Assert.Equal(("7", 0), (power.Value, pressed));
    }

    [Fact]
    public void A_list_is_changed_thing_by_thing()
    {
        var sounds = (InputField)Row("SoundFX", "Animation");
        run.Do(() => graph.FrameNode(sounds.Owner));
        run.Frames(5);
        Assert.Equal(["Attack1", "Attack2", "Attack3"], sounds.ListTokens);

        // Two other children stand before the chips, hence the 2. The chip is looked up at each
        // call, because the row of chips changes with the value.
        Button Chip(int index) => View(sounds).GetBelow<ChipFlow>()!.Transform.Children[index + 2].Object.Get<Button>()!;
        run.Do(() => Chip(1).Click());
        // Typing over the second chip replaces "Attack2" with two entries at the same place.
        Type("Slash, Jump", "enter");
        Assert.Equal("Attack1,Slash,Jump,Attack3", sounds.Value);
        run.Do(() => Chip(0).Object.Find("Close")!.Get<Button>()!.Click());
        run.Frames(1);
        run.Do(() => View(sounds).GetBelow<ChipFlow>()!.add.Click());
        Type("Bow", "enter");
        Assert.Equal("Slash,Jump,Attack3,Bow", sounds.Value);

        // Removes all four entries. It is the first chip each time, as the others move up, so
        // "Bow" is the last to go.
        for (int i = 0; i < 4; i++)
        {
            run.Do(() => Chip(0).Object.Find("Close")!.Get<Button>()!.Click());
            run.Frames(1);
        }
        Assert.True(sounds.IsNull);
        Click(sounds, PointerButton.Right);
        // A right click on the empty row brings back the value it had last, "Bow".
        Assert.Equal((false, "Bow"), (sounds.IsNull, sounds.Value));
    }

    [Fact]
    public void Notices_of_the_game_leave_map_and_zoom_free()
    {
        run.Do(static () => UINotify.Show("The world ends in five minutes, so please find a safe place"));
        run.Frames(5);
        var notice = ((UiRect)UINotify.Instance!.Transform).AreaOnScreen();
        var map = ((UiRect)graph.Object.Find("MinimapPanel")!.Transform).AreaOnScreen();
        // The notice begins where the map ends or beyond, so the two do not overlap in height.
        Assert.True(notice.Y >= map.Max.Y);
    }

    [Fact]
    public void Behind_a_plug_comes_the_node_whose_name_is_typed()
    {
        // A node with an output and nothing behind it, so its plug is free to be filled.
        var last = graph.Nodes.First(static node => node.Next == null && node.Output != null);
        run.Do(() => graph.FitRequested.Raise(last.Output!));
        var palette = forge.WN.GetBelow<NodePalette>()!;
        Assert.Equal($"Fits {last.Name} · Next", palette.WN_FitChipText.Text);
        // The request has made the palette ready for typing, so no click is needed. Enter creates
        // the node, links it to the plug and selects it.
        Type("message", "enter");
        Assert.Equal(("Message", last.Next), (last.Next?.EntryName, graph.Selection.Main));
        Assert.Equal((last.Next, false), (palette.WN_Inspector.Current, palette.WN_FitChip.IsActive));

        Assert.Equal(27, ((UiRect)palette.WN_Inspector.Object.GetBelow<ValueCell>()!.Transform).Size.Y, 1f);

        // A step back takes the node away, and nothing beside the graph goes on about it.
        run.Do(() => graph.FitRequested.Raise(last.Next!.Output!));
        run.Do(forge.Undo);
        run.Frames(2);
        // The inspector showed the node and the chip waited for its plug. Both have to let go of
        // it, and the list comes back.
        Assert.Equal((null, false, true), (palette.WN_Inspector.Current, palette.WN_FitChip.IsActive, palette.list.Object.IsActive));

        // Only what fits the plug is offered.
        var power = graph.Nodes.First(static node => node.EntryName == "Damage").Inputs.First(static input => input.IsNamed);
        int nodes = graph.Nodes.Count;
        run.Do(() => graph.FitRequested.Raise(power));
        // A Message does not fit this input, so Enter finds nothing to create and the number of
        // nodes stays.
        Type("message", "enter");
        Assert.Equal(nodes, graph.Nodes.Count);

        run.Do(() => graph.FitRequested.Raise(last.Output!));
        Type("mess", "escape");
        // The first Escape drops the typed text and keeps the request; the second drops the
        // request too.
        Assert.True(palette.WN_FitChip.IsActive);
        Key("escape");
        Assert.False(palette.WN_FitChip.IsActive);

        // A link that is drawn by hand fills the plug too.
        run.Do(() => graph.FitRequested.Raise(last.Output!));
        run.Do(() => graph.Connect(graph.Create(NodeKind.Find(NodeType.Node, "Message")!, default).Input, last.Output));
        run.Frames(2);
        Assert.False(palette.WN_FitChip.IsActive);
    }

    /// <summary>
    /// The last text fills exactly four lines, counting the empty one, which is the limit set on
    /// the label.
    /// </summary>
    [Theory]
    [InlineData("A rather short text")]
    [InlineData("Takes a third less from the front. Every blow that lands on the door adds a stack, and every stack throws them further.")]
    [InlineData("Supercalifragilisticexpialidocious, even though the sound of it is something quite atrocious")]
    [InlineData("First,\nsecond,\n\nand fourth")]
    public void A_text_gets_as_much_room_as_it_needs(string text)
    {
        var node = graph.Create(NodeKind.Find(NodeType.Node, "Message")!, default);
        var row = (ValueComponent)node.GetField("Text")!;
        row.SetValue(text);
        var label = new SceneObject("Text").Add<TextLabel>();
        (label.Text, label.Font, label.Size, label.MaxLines) = (text, Library.Load<Font>("Fonts/Mono"), 13, 4);
        // A separate label measures the same text at the width that is left in the node, 42 less
        // than the whole. The row has to be as high as that text plus 46, so both numbers follow
        // the layout of the row.
        Assert.Equal(label.Measure(node.Kind.Width - 42).Y, row.Height - 46, 0.5f);
    }
}
