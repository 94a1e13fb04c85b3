namespace Everglow.Core.Comm.Messages;

public sealed class ResponseItemQuery : Response
{
    public Item? item;

    public ResponseItemQuery() => Cmd = "itemQuery";
}
