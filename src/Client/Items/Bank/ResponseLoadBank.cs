using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseLoadBank : Response
{
    public List<InventoryItem>? items;

    public ResponseLoadBank() => Cmd = "LoadBank";
}
