/*
 * Carries the outcome of the "bulkOperation" command, with the loot that it consumed.
 */
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseBulkOperation : Response
{
    public bool Success;
    public bool IsLootAll;
    public string? Message;
    public List<InventoryItem>? consumedLoot;

    public ResponseBulkOperation() => Cmd = "bulkOperation";
}
