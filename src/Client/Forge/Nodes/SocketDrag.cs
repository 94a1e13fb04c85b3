using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Lets staff drag a link out of an output.</summary>
public sealed class SocketDrag : Component, IDrag, IDragEnd
{
    [Required] public SocketHandle handle = null!;

    public void OnDrag(PointerEvent e)
    {
        if (handle.Socket is SocketOutput output) output.Owner.Graph.Signals.OnOutputSocketDragStartEvent.Raise(output);
    }

    public void OnDragEnd(PointerEvent e)
    {
        var target = e.Hits.Select(static hit => hit.Object.Get<SocketHandle>()?.Socket).OfType<SocketInput>().FirstOrDefault();
        handle.Socket?.Owner.Graph.Signals.OnOutputSocketDragDropEvent.Raise(target);
    }
}
