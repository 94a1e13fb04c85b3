/*
 * Works a shown graph through simulated mouse, keyboard, touch and controller, and checks view,
 * selection, links and history afterwards. Points are given in graph coordinates, where y grows
 * upwards, and OnScreen turns them into screen points for the view of that moment. Hold and Pull
 * leave the button down so that a test can look at the state in the middle of a drag; Release has
 * to follow. The helpers run frames between their steps, because input takes effect when a frame
 * runs.
 */
using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Forge;

namespace Everglow.Client.Tests.Forge;

/// <summary>What staff see of a graph, and do there with the pointer and the keys.</summary>
public sealed class GraphViewTests() : GraphTestBase(true)
{
    /// <summary>
    /// Offset from a node's position, which is its top left corner, to a spot on its title where it
    /// can be grabbed.
    /// </summary>
    static readonly Vector2 title = new(60, -18);

    /// <summary>
    /// The result holds for the current pan and zoom, so a point has to be converted again once the
    /// view has moved.
    /// </summary>
    Vector2 OnScreen(Vector2 point) => graph.canvas.RootCanvas!.WorldToScreen(graph.canvas.ToWorld(point));

    /// <summary>
    /// The pointer gets a frame of its own before the button goes down, so the press finds it
    /// already in place.
    /// </summary>
    void Hold(string button, Vector2 at)
    {
        FakeDevices.Move(OnScreen(at));
        Frame();
        FakeDevices.Press("<Mouse>/" + button);
        Frame();
    }

    void Release(string button = "leftButton")
    {
        FakeDevices.Release("<Mouse>/" + button);
        Frame();
    }

    void Click(Vector2 at, string button = "leftButton")
    {
        Hold(button, at);
        Release(button);
    }

    /// <summary>Presses the button and moves the pointer, without letting go.</summary>
    void Pull(Vector2 from, Vector2 to, string button = "leftButton")
    {
        // Both ends are converted before the press. When the drag moves the view itself, a later
        // conversion would give a target that runs away.
        var (begin, end) = (OnScreen(from), OnScreen(to));
        Hold(button, from);
        // The pointer passes a quarter, a half and three quarters of the way before it reaches the
        // end, so the graph sees a movement and not a jump.
        for (int i = 1; i <= 4; i++)
        {
            FakeDevices.Move(Vector2.Lerp(begin, end, i / 4f));
            Frame();
        }
    }

    void Press(string keys)
    {
        // All keys of a combination go down before the same frame, so "leftCtrl+z" arrives as one
        // shortcut.
        foreach (string key in keys.Split('+')) FakeDevices.Press("<Keyboard>/" + key);
        Frame();
        foreach (string key in keys.Split('+')) FakeDevices.Release("<Keyboard>/" + key);
        Frame();
    }

    /// <summary>
    /// Gathers the items that stand below the menu at this moment, those of an opened submenu
    /// included.
    /// </summary>
    static List<ContextItem> Entries(ContextMenu menu)
    {
        var items = new List<ContextItem>();
        menu.Object.GetAllBelow(items);
        return items;
    }

    /// <summary>
    /// Half a unit of tolerance covers the rounding on the way through screen coordinates.
    /// </summary>
    static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 0.5f, $"{actual} is not {expected}");

    [Fact]
    public void The_wheel_zooms_at_the_pointer_and_buttons_at_the_middle_of_the_view()
    {
        Make("Damage");
        var pointer = new Vector2(900, 200);
        FakeDevices.Move(pointer);
        Frame();
        // The graph point below the pointer is noted before the wheel turns; zooming has to leave
        // it there.
        var under = graph.PointAt(pointer);
        FakeDevices.Scroll(1);
        Frame();
        Assert.Equal(1.1f, graph.Zoom, 0.001f);
        Near(under, graph.PointAt(pointer));

        var middle = graph.Seen.Center;
        // The steps add up and stop at the limits: 1.1 - 0.75 = 0.35, then 0.25 is raised to 0.3,
        // then 0.3 + 1.7 = 2, and a further 0.1 changes nothing. The order of the pairs matters.
        foreach (var (by, zoom) in new[] { (-0.75f, 0.35f), (-0.1f, 0.3f), (1.7f, 2), (0.1f, 2) })
        {
            graph.StepZoom(by);
            Assert.Equal(zoom, graph.Zoom, 0.001f);
        }
        Near(middle, graph.Seen.Center);
    }

    [Fact]
    public void A_graph_opens_whole_if_there_is_room_and_else_at_its_first_header()
    {
        // An empty graph has nothing to frame, and the call has to get through that too.
        graph.FrameContent();
        Make("Damage", 3500, 300);
        graph.FrameContent();
        Near(graph.Nodes[0].Area.Center, graph.Seen.Center);

        // The header at (100, 300) has to win. The one at x 400 is higher by just half a unit,
        // which counts as the same row, and there the leftmost goes first; the one at x 50 stands
        // further left but 100 units lower.
        Make("Index", 400, 300.5f);
        var first = Make("Index", 100, 300);
        Make("Index", 50, 200);
        graph.StepZoom(0.5f);
        graph.FrameContent();
        // The chosen header stands 80 units right of the left edge and 80 below the top edge of
        // the view.
        Near(new(80, -80), first.Position - new Vector2(graph.Seen.X, graph.Seen.Max.Y));

        graph.FitToScreen();
        // An area that stays the same when confined to the view lies wholly inside it.
        Assert.All(graph.Nodes, node => Assert.Equal(node.Area, node.Area.Within(graph.Seen)));
    }

    [Fact]
    public void In_a_node_larger_than_the_view_a_click_on_a_value_does_not_scroll_it_away()
    {
        var node = Make("Damage");
        // The "Races" row belongs to the piece "Race", so the piece is plugged in before its value
        // is set. The long list makes the node taller.
        node.Plug(node.Pieces[0]);
        Value(node, "Races").SetValue("Imps, Ogres, Wolves, Wardens, Mirelets");
        graph.StepZoom(1);
        graph.ShowPoint(new(100, -50));
        Frame();
        var boxes = new List<ValueCell>();
        graph.Object.GetAllBelow(boxes);
        var box = boxes.Find(it => it.Row == node.GetField("Percent"))!;
        var before = graph.Seen;
        // Guards the premise: if the node fitted into the view, an unchanged view would prove
        // nothing.
        Assert.True(node.Area.Height > before.Height, $"{node.Area} fits into {before}");
        graph.Editors!.BeginEdit(box.Row, (UiRect)box.Transform, false);
        Frame();
        Assert.Equal((true, before), (graph.Editors.IsEditingText, graph.Seen));
    }

    [Fact]
    public void Dragging_a_selected_node_moves_all_selected_ones_in_one_step()
    {
        Node first = Make("Damage"), second = Make("Damage", 400), other = Make("Damage", 0, -400);
        graph.FitToScreen();
        Frame();
        // The box begins on empty ground and crosses the upper part of the first two nodes. The
        // third one, 400 units lower, stays outside.
        Pull(new(-40, 40), new(450, -40));
        Release();
        Assert.Equal([first, second], graph.Selection.Things);

        // Only the first node is grabbed, yet the second has to go from x 400 to 500 as well.
        Pull(first.Position + title, title + new Vector2(100, 60));
        Release();
        Near(new(100, 60), first.Position);
        Near(new(500, 60), second.Position);
        Assert.Equal(2, graph.Selection.Things.Count);

        // This node is not part of the selection, so it moves alone and the first one stays at
        // (100, 60).
        Pull(other.Position + title, title + new Vector2(0, -500));
        Release();
        Near(new(0, -500), other.Position);
        Near(new(100, 60), first.Position);
        // The first undo takes back the move of the single node, the second one that of the pair.
        // Both nodes being back after that shows that their move was one step.
        Press("leftCtrl+z");
        Press("leftCtrl+z");
        Near(new(0, 0), first.Position);
        Near(new(400, 0), second.Position);

        // A box selects all that it touches; with Shift, the others stay selected.
        Pull(new(350, -80), new(420, -60));
        Release();
        Assert.Equal([second], graph.Selection.Things);
        // Shift stays down until the button is up, so the end of the drag still sees it.
        FakeDevices.Press("leftShift", Modifiers.Shift);
        Pull(new(350, -80), new(280, -60));
        Release();
        FakeDevices.Release("leftShift");
        Assert.Equal([second, first], graph.Selection.Things);
    }

    [Fact]
    public void With_the_space_bar_or_the_middle_button_the_view_moves_and_the_nodes_stay()
    {
        var node = Make("Damage");
        graph.FrameContent();
        Frame();
        // One drag starts on a node's title and one on empty ground; the view has to move in both
        // cases.
        foreach (var from in (Vector2[])[title, new(-100, 50)])
        {
            var before = graph.Seen.Center;
            FakeDevices.Press("<Keyboard>/space");
            Pull(from, from + new Vector2(80, 40));
            Release();
            FakeDevices.Release("<Keyboard>/space");
            // The content follows the pointer, so the middle of the view goes the opposite way.
            // The drag with the middle button then brings it back.
            Near(before - new Vector2(80, 40), graph.Seen.Center);
            Pull(from, from - new Vector2(80, 40), "middleButton");
            Release("middleButton");
            Near(before, graph.Seen.Center);
        }
        Assert.Equal((Vector2.Zero, 0), (node.Position, graph.Selection.Things.Count));
    }

    [Fact]
    public void A_link_is_dragged_to_a_plug_that_takes_it()
    {
        Node damage = Make("Damage"), level = Make("Level", 500), roll = Make("RollRange", 500, -200), index = Make("Index", 0, 300);
        var amount = (SocketOutput)damage.GetField("Amount")!;
        Link(damage, level, "Amount");
        graph.FitToScreen();
        Frame();

        // The drag starts at a plug that is already linked and lifts the link off, so the plug is
        // empty while the button is down. Of the two helpers, Level fits and RollRange is refused;
        // Index is dimmed as it cannot take the link.
        Pull(amount.Point, roll.Input!.Point);
        Assert.False(amount.HasConnection);
        Assert.Equal([level.Input!], graph.FitInputs);
        Assert.Equal((roll.Input, false, false, true), (graph.RefusedInput, damage.IsDimmed, level.IsDimmed, index.IsDimmed));
        Release();
        // Letting go over a refused input links nothing, and the dimming ends with the drag.
        Assert.False(amount.HasConnection || index.IsDimmed || graph.IsDragging);

        Pull(amount.Point, level.Input!.Point);
        Release();
        Assert.Equal(level.Input, amount.connection?.input);
        // Two steps back undo the new link and then the removal of the first one, so the plug is
        // linked again.
        Press("leftCtrl+z");
        Press("leftCtrl+z");
        Assert.True(((SocketOutput)damage.GetField("Amount")!).HasConnection);
        Click(amount.Point, "rightButton");
        Assert.False(amount.HasConnection);
    }

    [Fact]
    public void A_drag_ends_when_the_graph_is_hidden()
    {
        var node = Make("Damage");
        graph.FrameContent();
        Frame();
        Pull(title, title + new Vector2(100, 0));
        Assert.True(graph.History.IsBusy);
        // The graph is hidden with the button still down, and the frame after that lets it close
        // the drag. The release comes when it is shown again and must not find a drag to finish.
        graph.Object.IsActive = false;
        Frame();
        graph.Object.IsActive = true;
        Release();
        Assert.False(graph.History.IsBusy);
        graph.History.Undo();
        Near(Vector2.Zero, node.Position);
    }

    /// <summary>
    /// The trailing numbers are the indexes of the selected nodes. In the entries, "paste (1)"
    /// counts what was copied and "Delete (2)" what is selected. In the fourth row the second node
    /// is selected but the first is clicked, so the menu is about a single node.
    /// </summary>
    [Theory]
    [InlineData("ground", "paste (1),Undo,Fit to screen,Organize,Reset position")]
    [InlineData("ground", "Delete (2),paste (1),Undo,Fit to screen,Organize,Reset position", 0, 1)]
    [InlineData("node", "copy (2),Delete (2)", 0, 1)]
    [InlineData("node", "duplicate,clear connections,delete", 1)]
    [InlineData("link", "clear connection")]
    public void The_menu_offers_what_can_be_done_there(string place, string entries, params int[] selected)
    {
        var nodes = Chain("Damage Damage");
        // One node is copied first so that there is something to paste, then the selection is
        // cleared so that the row of data decides it alone.
        graph.Selection.Select(nodes[0]);
        graph.CopySelection();
        graph.Selection.Clear();
        graph.FitToScreen();
        Frame();
        foreach (int index in selected) graph.Selection.Select(nodes[index], true);
        // The ground is hit above the nodes, and the link near the middle between its two plugs,
        // two units higher.
        Click(place switch
        {
            "node" => title,
            "link" => (nodes[0].Output!.Point + nodes[1].Input!.Point) / 2 + new Vector2(0, 2),
            _ => new(0, 60),
        }, "rightButton");
        var menu = graph.Object.Get<MainNodeEditor>()!.menu;
        Assert.Equal(entries.Split(','), Entries(menu).Select(static item => item.nameText.Text));
        // Escape works from the top: the first press closes the menu and keeps the selection, the
        // second clears the selection.
        Press("escape");
        Assert.Equal((false, selected.Length), (menu.IsOpen, graph.Selection.Things.Count));
        Press("escape");
        Assert.Empty(graph.Selection.Things);
    }

    /// <summary>
    /// Five frames are 0.1 seconds, a tap that selects. Fifty are a full second, which opens the
    /// menu and leaves the node unselected.
    /// </summary>
    [Theory]
    [InlineData(5, true, false)]
    [InlineData(50, false, true)]
    public void A_finger_selects_a_node_and_opens_its_menu_when_it_is_held(int frames, bool isSelected, bool isOpen)
    {
        var node = Make("Damage");
        graph.FitToScreen();
        Frame();
        FakeDevices.Touch(1, OnScreen(title), true);
        for (int i = 0; i < frames; i++) Frame();
        FakeDevices.Touch(1, OnScreen(title), false);
        Frame();
        Assert.Equal((isSelected, isOpen), (node.IsSelected, graph.Object.Get<MainNodeEditor>()!.menu.IsOpen));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_press_elsewhere_closes_the_menu_and_does_its_work_there(bool byController)
    {
        var node = Make("Damage");
        graph.FitToScreen();
        Frame();
        Click(new(290, -300), "rightButton");
        var menu = graph.Object.Get<MainNodeEditor>()!.menu;
        Assert.True(menu.IsOpen);
        if (!byController) Click(title);
        else
        {
            var pointer = new UiPointer(UiPointer.Led);
            // The controller's pointer hovers, presses and lets go, one run for each state, as it
            // has no button events of its own here.
            foreach (bool isDown in (bool[])[false, true, false]) pointer.Run(OnScreen(title), isDown, 1);
        }
        Assert.Equal((false, node), (menu.IsOpen, graph.Selection.Main));
    }

    [Fact]
    public void An_entry_of_a_menu_opens_a_further_one_and_another_closes_it()
    {
        var menu = graph.Object.Get<MainNodeEditor>()!.menu;
        string done = "";
        // A slash and a backslash both divide a path into menu and entry.
        var entries = new ContextMenuBuilder().Add("A/One", () => done += 1).Add("A/Two", () => done += 2).Add("B\\Three", () => done += 3);
        menu.Show(entries.Build(), default);
        Frame();
        // Clicks the entry with this text and returns the texts that are on show a frame later.
        string[] Choose(string entry)
        {
            Entries(menu).First(item => item.nameText.Text == entry).button.Click();
            Frame();
            return [.. Entries(menu).Select(static item => item.nameText.Text)];
        }
        // The entries of A appear directly behind it, and opening B takes them away again. The
        // last choice closes everything, and "3" shows that its action ran once and no other did.
        Assert.Equal(["A", "One", "Two", "B"], Choose("A"));
        Assert.Equal(["A", "B", "Three"], Choose("B"));
        Assert.Empty(Choose("Three"));
        Assert.Equal("3", done);
    }

    [Fact]
    public void New_nodes_stand_in_view_and_hide_no_other()
    {
        var kind = NodeKind.Find(NodeType.Node, "Damage")!;
        Node first = graph.CreateInView(kind), second = graph.CreateInView(kind);
        Assert.False(first.Area.Overlaps(second.Area));
        Assert.Equal(second.Area, second.Area.Within(graph.Seen));

        // The new node is linked to the plug and selected. A second call for the same plug gives
        // null, because it is now taken.
        var level = graph.SpawnFitted(NodeKind.Find(NodeType.Helper, "Level")!, (Socket)first.GetField("Amount")!)!;
        Assert.Equal((level, level), (SocketFit.LinkedNode((Socket)first.GetField("Amount")!), graph.Selection.Main));
        Assert.Null(graph.SpawnFitted(level.Kind, (Socket)first.GetField("Amount")!));
        var aura = graph.SpawnFitted(NodeKind.Find(NodeType.Conditional, "HasAura")!, (Socket)first.GetField("Only")!);
        Assert.Equal(aura, SocketFit.LinkedNode((Socket)first.GetField("Only")!));
        Assert.Null(graph.SpawnFitted(aura!.Kind, (Socket)first.GetField("Only")!));
    }

    [Fact]
    public void Copies_stand_in_view_however_far_away_the_first_ones_are()
    {
        // The copied node is far outside the view, so pasting beside it would put the copy out of
        // sight.
        Node there = Make("Damage", 3000, 3000), here = Make("Damage");
        graph.Selection.Select(there);
        graph.CopySelection();
        graph.ShowPoint(here.Area.Center);
        graph.PasteInView();
        var copy = Assert.Single(graph.Selection.Things);
        Assert.False(copy.Area.Overlaps(here.Area));
        Assert.True(graph.Seen.Contains(copy.Area.Center));

        // Now the copied node is in view, and the copy goes 50 units right and 50 down from it,
        // wherever the earlier copy went.
        graph.FrameNode(there);
        graph.PasteInView();
        Assert.Equal(there.Position + new Vector2(50, -50), graph.Selection.Things[0].Position);
    }

    [Fact]
    public void A_node_at_the_edge_comes_into_view_when_a_value_is_edited()
    {
        var node = Make("Damage");
        // With the middle of the view at x -600, the node begins 600 units to the right of it.
        // Editing has to bring the whole node in.
        graph.ShowPoint(new(-600, 0));
        graph.Editors!.BeginEdit(Value(node, "Percent"), (UiRect)graph.Transform, false);
        Assert.Equal(node.Area, node.Area.Within(graph.Seen));
    }

    [Fact]
    public void The_map_leads_to_the_place_that_is_pressed()
    {
        Make("Damage", -3000);
        Make("Damage", 3000);
        Frame();
        var map = graph.Object.GetBelow<MinimapPanel>()!.Rect;
        // Hold takes points of the graph, so the press on the map is spelled out with the map's
        // own coordinates.
        FakeDevices.Move(map.RootCanvas!.WorldToScreen(map.ToWorld(map.Area.Center + new Vector2(60, 0))));
        Frame();
        FakeDevices.Press("<Mouse>/leftButton");
        Frame();
        Release();
        // The nodes stand at x -3000 and 3000, so a press right of the map's middle leads towards
        // the second. The range is wide because the exact place depends on the scale of the map.
        Assert.InRange(graph.Seen.Center.X, 1500, 3500);
    }
}
