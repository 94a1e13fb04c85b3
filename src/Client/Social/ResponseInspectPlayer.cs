namespace Everglow.Core.Comm.Messages;

public sealed class ResponseInspectPlayer : Response
{
    public List<InventoryItem>? items;

    public ResponseInspectPlayer() => Cmd = "inspectPlayer";
}
