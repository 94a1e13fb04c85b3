using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseInspectPlayer : Response
{
    public List<InventoryItem>? items;

    public ResponseInspectPlayer() => Cmd = "inspectPlayer";
}
