using Everglow.Entities;

namespace Everglow.Items;

/// <summary>Takes all loot, or discards it all.</summary>
public sealed class RequestBulkOperation : Request<ResponseBulkOperation>
{
    public bool IsLootAll;

    public RequestBulkOperation() => Cmd = "bulkOperation";

    public RequestBulkOperation(bool isLootAll) : this()
    {
        IsLootAll = isLootAll;
        SetParams();
    }

    public void SetParams() => Params = [Text(IsLootAll)];
}

/// <summary>Takes an item out of the loot bag.</summary>
public sealed class RequestGetDrop : Request<ResponseGetLoot>
{
    public int ItemID;
    public int LootID;

    public RequestGetDrop() => Cmd = "getDrop";

    public RequestGetDrop(InventoryItem item) : this()
    {
        (ItemID, LootID) = (item.ID, item.LootID);
        SetParams();
    }

    public RequestGetDrop(IEnumerable<InventoryItem> items)
    {
        (Cmd, Params) = ("getDrops", new List<string>());
        foreach (var item in items) Params.AddRange([Text(item.ID), Text(item.LootID)]);
    }

    public void SetParams() => Params = [Text(ItemID), Text(LootID)];

    public override bool IsAnswer(ResponseGetLoot response) => Cmd == "getDrops" || (response.ItemID, response.LootID) == (ItemID, LootID);
}

/// <summary>Discards an item of the loot bag.</summary>
public sealed class RequestDiscardDrop : Request<ResponseDiscardDrop>
{
    public int ItemID;
    public int LootID;

    public RequestDiscardDrop() => Cmd = "discardDrop";

    public RequestDiscardDrop(InventoryItem item) : this()
    {
        (ItemID, LootID) = (item.ID, item.LootID);
        SetParams();
    }

    public void SetParams() => Params = [Text(ItemID), Text(LootID)];

    public override bool IsAnswer(ResponseDiscardDrop response) => (response.ItemID, response.LootID) == (ItemID, LootID);
}
