/*
 * Raises the graph's signals for a link that is dragged out with the left button; drags with other
 * buttons go on as drags of the node.
 */
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Lets staff drag a link out of an output.</summary>
public sealed class SocketDrag : Component, IDrag, IDragEnd
{
    [Required] public SocketHandle handle = null!;

    public void OnDrag(PointerEvent e)
    {
        if (handle.Socket is not SocketOutput { Owner.IsAlive: true } output) return;
        var signals = output.Owner.Graph.Signals;
        if (e.Button == PointerButton.Left) signals.OnOutputSocketDragStartEvent.Raise(output);
        else signals.OnNodePointerDragEvent.Raise((output.Owner, e));
    }

    public void OnDragEnd(PointerEvent e)
    {
        if (e.Button != PointerButton.Left) return;
        // Takes the first input among the hits. Over anything else the target is null, and the
        // drop is raised all the same.
        var target = e.Hits.Select(static hit => hit.Object.Get<SocketHandle>()?.Socket).OfType<SocketInput>().FirstOrDefault();
        handle.Socket?.Owner.Graph.Signals.OnOutputSocketDragDropEvent.Raise(target);
    }
}
