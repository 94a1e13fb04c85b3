using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>What the pointer does in a graph. Who shows a node, a plug or the ground raises it; the graph and its editor hear it.</summary>
public sealed class SignalSystem
{
    public Signal<PointerEvent> OnGraphPointerClickEvent { get; } = new();
    public Signal<PointerEvent> OnGraphPointerDragEvent { get; } = new();
    public Signal<PointerEvent> OnGraphPointerScrollEvent { get; } = new();
    public Signal<(Node Node, PointerEvent Event)> OnNodePointerClickEvent { get; } = new();
    public Signal<(Node Node, PointerEvent Event)> OnNodePointerDownEvent { get; } = new();
    public Signal<(Node Node, PointerEvent Event)> OnNodePointerReleaseEvent { get; } = new();
    public Signal<(Node Node, PointerEvent Event)> OnNodePointerDragEvent { get; } = new();
    /// <summary>Raised again with each movement.</summary>
    public Signal<SocketOutput> OnOutputSocketDragStartEvent { get; } = new();
    /// <summary>Raised with the input under the pointer, or with null.</summary>
    public Signal<SocketInput?> OnOutputSocketDragDropEvent { get; } = new();
    public Signal<(SocketInput Socket, PointerEvent Event)> OnInputSocketClickEvent { get; } = new();
    public Signal<(SocketOutput Socket, PointerEvent Event)> OnOutputSocketClickEvent { get; } = new();
    /// <summary>Raised when the pointer enters and leaves.</summary>
    public Signal<(SocketInput Socket, bool HasEntered)> OnInputSocketHoverEvent { get; } = new();
    public Signal<(Connection Link, PointerEvent Event)> OnConnectionPointerClickEvent { get; } = new();
}
