using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Takes the pointer for a plug. What it does not take, its node gets.</summary>
public sealed class SocketHandle : Component, IPointerClick, IPointerEnter, IPointerExit
{
    [CodeOnly] public Socket? Socket { get; internal set; }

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
