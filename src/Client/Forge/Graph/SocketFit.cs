/*
 * Decides from the Accepts words of a socket's layout whether a node of some kind may be linked to
 * it. The check of a pair picks the socket whose list counts, and the check of one socket tests
 * its words with Matches. Whether there is room for another link is a separate question, which
 * IsFull answers.
 */
namespace Everglow.Forge;

/// <summary>Decides which node may be plugged in where.</summary>
public static class SocketFit
{
    public static bool Fits(SocketOutput output, SocketInput input)
    {
        // Only one list is asked: that of a named input, else that of the output.
        if (output.Owner == input.Owner || output.IsNamed && input.IsNamed) return false;
        return input.IsNamed ? Fits(input, output.Owner.Kind) : Fits(output, input.Owner.Kind);
    }

    /// <summary>Whether a plug takes such nodes. One that names none takes all.</summary>
    public static bool Fits(Socket socket, NodeKind kind) =>
        socket.Layout.Accepts is { Length: 0 } || Array.Exists(socket.Layout.Accepts, word => Matches(word, kind));

    public static bool TakesAny(Socket socket) =>
        Enum.GetValues<NodeType>().SelectMany(NodeKind.All).Any(kind => Fits(socket, kind));

    /// <summary>
    /// A word without a case of its own must equal the kind's name exactly, case included.
    /// </summary>
    static bool Matches(string word, NodeKind kind) => word switch
    {
        "@node" => kind.Type == NodeType.Node,
        "@helper" => kind is { Type: NodeType.Helper, Name: not ("Roll" or "RollRange") },
        "@conditional" => kind.Type == NodeType.Conditional,
        "@activator" => kind.Type == NodeType.Activator,
        "@none" => false,
        _ => kind.Name == word,
    };

    /// <summary>
    /// An output is full at its first link unless it is multi. A linked input is full only if its
    /// type is Conditional.
    /// </summary>
    public static bool IsFull(Socket socket) =>
        socket.HasConnection && (socket is SocketOutput output ? !output.multi : socket.Type == NodeComponentType.Conditional);

    /// <summary>The node at the other end, or null.</summary>
    public static Node? LinkedNode(Socket socket) =>
        socket is SocketOutput output ? output.connection?.input.Owner : socket.connections.FirstOrDefault()?.output.Owner;

    /// <summary>Says what a plug takes.</summary>
    public static string Describe(Socket socket) =>
        socket.Layout.Accepts is { Length: > 0 } words ? string.Join(" · ", words.Select(Describe)) : "Anything";

    static string Describe(string word) => word switch
    {
        "@node" => "Any action",
        "@helper" => "Number helpers",
        "@conditional" => "Conditions",
        "@activator" => "Aura triggers",
        "@none" => "Nothing",
        _ => NodeKind.GetDisplayName(word),
    };
}
