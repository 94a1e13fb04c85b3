using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Takes the pointer for a plug. What it does not take, its node gets.</summary>
public sealed class SocketHandle : Component, IPointerDown, IPointerClick, IPointerEnter, IPointerExit
{
    [CodeOnly] public Socket? Socket { get; internal set; }

    /// <summary>Without this the node would get the press, and nobody the click.</summary>
    void IPointerDown.OnPointerDown(PointerEvent e) { }

    public void OnPointerClick(PointerEvent e)
    {
        if (Socket is SocketInput input) input.Owner.Graph.Signals.OnInputSocketClickEvent.Raise((input, e));
        else if (Socket is SocketOutput output) output.Owner.Graph.Signals.OnOutputSocketClickEvent.Raise((output, e));
    }

    public void OnPointerEnter(PointerEvent e) => Hover(true);
    public void OnPointerExit(PointerEvent e) => Hover(false);

    void Hover(bool hasEntered)
    {
        if (Socket is SocketInput input) input.Owner.Graph.Signals.OnInputSocketHoverEvent.Raise((input, hasEntered));
    }
}
