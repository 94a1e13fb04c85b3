/*
 * Passes the received item to the subscribers of OnItemInfoReceived; they get null if none came.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseItemQuery : Response
{
    public Item? item;

    public ResponseItemQuery() => Cmd = "itemQuery";

    public static event Action<Item?>? OnItemInfoReceived;

    public override void Execute() => OnItemInfoReceived?.Invoke(item);
}
