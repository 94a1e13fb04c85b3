using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

// How staff make links: they drag from an output to an input, or click on a plug and choose a new node for it.
public sealed partial class NodeGraph
{
    /// <summary>How far from a plug its new node stands.</summary>
    const float SpawnGap = 80;

    readonly List<SocketInput> fitInputs = [];

    /// <summary>The output that a link is being dragged from.</summary>
    public SocketOutput? DraggedFrom { get; private set; }
    /// <summary>The inputs that take the dragged link.</summary>
    public IReadOnlyList<SocketInput> FitInputs => fitInputs;
    /// <summary>The input under the pointer that does not take it.</summary>
    public SocketInput? RefusedInput { get; private set; }
    /// <summary>Raised for a plug that staff want a new node for.</summary>
    public Signal<Socket> FitRequested { get; } = new();

    void HearLinks()
    {
        Hear(Signals.OnOutputSocketDragStartEvent, OnOutputDragStarted);
        Hear(Signals.OnOutputSocketDragDropEvent, OnOutputDragDroppedTo);
        Hear(Signals.OnInputSocketHoverEvent, hover => OnInputSocketHover(hover.Socket, hover.HasEntered));
        Hear(Signals.OnInputSocketClickEvent, click => OnSocketClicked(click.Socket, click.Event));
        Hear(Signals.OnOutputSocketClickEvent, click => OnSocketClicked(click.Socket, click.Event));
    }

    void OnOutputDragStarted(SocketOutput output)
    {
        if (DraggedFrom == output) return;
        EndFit();
        DraggedFrom = output;
        if (!output.multi) Disconnect(output);           // its link is picked up
        BeginFit(output);
    }

    /// <summary>Finds the inputs that take a link, and fades the nodes that have none.</summary>
    void BeginFit(SocketOutput output)
    {
        foreach (var node in nodes)
        {
            int before = fitInputs.Count;
            foreach (var input in node.Inputs)
                if (!SocketFit.IsFull(input) && SocketFit.Fits(output, input)) fitInputs.Add(input);
            node.IsDimmed = fitInputs.Count == before && node != output.Owner;
        }
    }

    void OnInputSocketHover(SocketInput input, bool hasEntered)
    {
        if (DraggedFrom == null) return;
        if (!hasEntered && RefusedInput == input) RefusedInput = null;
        else if (hasEntered && !fitInputs.Contains(input)) RefusedInput = input;
    }

    void OnOutputDragDroppedTo(SocketInput? target)
    {
        if (target != null && fitInputs.Contains(target)) Connect(target, DraggedFrom);
        EndFit();
    }

    void EndFit()
    {
        if (DraggedFrom == null) return;
        (DraggedFrom, RefusedInput) = (null, null);
        fitInputs.Clear();
        foreach (var node in nodes) node.IsDimmed = false;
    }

    void OnSocketClicked(Socket socket, PointerEvent e)
    {
        if (e.ClickedAs == PointerButton.Right) Disconnect(socket);
        else if (e.ClickedAs == PointerButton.Left) RequestFit(socket);
    }

    void RequestFit(Socket socket)
    {
        if (socket.IsNamed && !SocketFit.IsFull(socket) && SocketFit.TakesAny(socket)) FitRequested.Raise(socket);
    }

    /// <summary>Adds a node beside a plug, links it there and selects it.</summary>
    public Node? SpawnFitted(NodeKind kind, Socket socket)
    {
        if (!socket.Owner.IsAlive || SocketFit.IsFull(socket)) return null;
        var node = Create(kind, FreePlace(kind, socket.Point + new Vector2(SpawnGap, SkillForgeTheme.Instance.titleMiddle)));
        if (socket is SocketInput input) Connect(input, node.Output);
        else Connect(node.Input, (SocketOutput)socket);
        Selection.Select(node);
        return BringIntoView(node);
    }
}
