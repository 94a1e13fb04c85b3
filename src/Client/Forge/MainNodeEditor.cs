/*
 * Turns input into calls on the graph, which does the work itself. Clicks arrive through the
 * graph's signals, heard from OnEnabled on, and either change the selection or open a context menu
 * built for what was clicked. Keys are polled in OnUpdate, which passes letters pressed with Ctrl
 * on to Do. A handler for Cancel is renewed with each change of the selection.
 */
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Forge;

/// <summary>Makes commands for a graph of keys, clicks and menus.</summary>
[RunOrder(-150)]                                   // Home leads through windows otherwise
public sealed class MainNodeEditor : Component
{
    [Required] public NodeGraph graph = null!;
    [Required] public ContextMenu menu = null!;

    protected override void OnEnabled()
    {
        Hear(graph.Signals.OnGraphPointerClickEvent, OnGraphPointerClick);
        Hear(graph.Signals.OnNodePointerClickEvent, click => OnNodePointerClick(click.Node, click.Event));
        Hear(graph.Signals.OnConnectionPointerClickEvent, click => OnNodeConnectionPointerClick(click.Link, click.Event));
        Hear(graph.Selection.Changed, _ => LetCancelClear());
        LetCancelClear();
    }

    /// <summary>
    /// With nothing selected it passes null instead of a handler, so this editor does not take a
    /// Cancel that it has no use for.
    /// </summary>
    void LetCancelClear() => this.OnCancel(graph.Selection.Things.Count == 0 ? null : () =>
    {
        if (!graph.History.IsBusy) graph.Selection.Clear();
    });

    [Bindable]
    public void Organize()
    {
        graph.Organize();
        graph.FitToScreen();
    }

    protected override void OnUpdate()
    {
        // Keys are left alone while text is typed, a window or the menu is open, or the history is
        // busy.
        if (InputManager.IsTextInputFocused || UIManager.IsAnyShown || menu.IsOpen || graph.History.IsBusy) return;
        if (InputManager.ShiftHeld && InputManager.AltHeld && InputManager.KeyPressedThisFrame(Key.T)) Organize();
        else if (InputManager.KeyPressedThisFrame(Key.Home)) graph.FitToScreen();
        else if (InputManager.KeyPressedThisFrame(Key.Delete)) graph.DeleteSelection();
        else if (InputManager.CtrlHeld)
        {
            // Goes through the key events in order, so two letters pressed in one frame both
            // count. Repeats are skipped, so holding Ctrl+V pastes once.
            var keys = Devices.Keyboard.Events;
            for (int i = 0; i < keys.Count; i++)
                if (keys[i] is { Kind: KeyEventKind.Down, IsRepeat: false }) Do(keys[i].Command);
        }
    }

    void Do(char command)
    {
        switch (command)
        {
            case 'c': graph.CopySelection(); break;
            case 'v': graph.PasteInView(); break;
            case 'a': graph.SelectAll(); break;
            case 'y':
            // The condition belongs to 'z' alone: Ctrl+Y and Ctrl+Shift+Z both redo. This case
            // must stay above the plain 'z', which undoes.
            case 'z' when InputManager.ShiftHeld: graph.History.Redo(); break;
            case 'z': graph.History.Undo(); break;
        }
    }

    void OnGraphPointerClick(PointerEvent e)
    {
        if (e.ClickedAs == PointerButton.Left) graph.Selection.Clear();
        if (e.ClickedAs != PointerButton.Right) return;
        // Entries that depend on a selection, a clipboard or a history are added only if there is
        // something for them to act on.
        var entries = new ContextMenuBuilder();
        if (graph.Selection.Things.Count is > 0 and var selected) entries.Add($"Delete ({selected})", graph.DeleteSelection);
        if (NodeGraph.ClipboardCount is > 0 and var copied) entries.Add($"paste ({copied})", graph.PasteInView);
        if (graph.History.CanUndo) entries.Add("Undo", graph.History.Undo);
        if (graph.History.CanRedo) entries.Add("Redo", graph.History.Redo);
        entries.Add("Fit to screen", graph.FitToScreen).Add("Organize", Organize).Add("Reset position", graph.FrameContent);
        menu.Show(entries.Build(), e.Position);
    }

    void OnNodePointerClick(Node node, PointerEvent e)
    {
        if (e.ClickedAs == PointerButton.Left)
        {
            if (InputManager.ShiftHeld) graph.Selection.Toggle(node);
            else graph.Selection.Select(node);
        }
        if (e.ClickedAs != PointerButton.Right) return;
        var entries = new ContextMenuBuilder();
        // The menu acts on the whole selection only if the clicked node is part of it and more
        // than one thing is selected. Otherwise it acts on the clicked node alone and leaves the
        // selection as it is.
        if (node.IsSelected && graph.Selection.Things.Count is > 1 and var count)
            entries.Add($"copy ({count})", graph.CopySelection).Add($"Delete ({count})", graph.DeleteSelection);
        else
            entries.Add("duplicate", () => graph.Duplicate(node)).Add("clear connections", () => graph.ClearConnectionsOf(node))
                .Add("delete", () => graph.Delete(node));
        menu.Show(entries.Build(), e.Position);
    }

    /// <summary>
    /// The button is not checked, so a left click on a link opens the menu too.
    /// </summary>
    void OnNodeConnectionPointerClick(Connection link, PointerEvent e) =>
        menu.Show(new ContextMenuBuilder().Add("clear connection", () => graph.Disconnect(link)).Build(), e.Position);
}
