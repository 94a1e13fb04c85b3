using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>What the player has won and neither kept nor thrown away yet.</summary>
public sealed class Loot
{
    /// <summary>What a server says of an item that it no longer has. All other refusals leave the item in the bag.</summary>
    const string Gone = "It is gone.";

    /// <summary>The loot bag of this client's player.</summary>
    public static Loot Bag { get; } = new();

    readonly Dictionary<(int ID, int LootID), InventoryItem> lootItems = [];
    /// <summary>What the player has kept or discarded without an answer. The server may have carried it out.</summary>
    readonly HashSet<(int ID, int LootID)> doubtful = [];

    static Loot() => Visit.AtEnd(static () =>
    {
        Bag.lootItems.Clear();
        Bag.doubtful.Clear();
    });

    public Signal LootUpdated { get; } = new();
    /// <summary>Raised when the player wants to see what is in it.</summary>
    public static Signal Opened { get; } = new();

    public bool hasLoot() => lootItems.Count > 0;
    public int getLootCount() => lootItems.Count;
    public List<InventoryItem> getLootList() => [.. lootItems.Values.OrderBy(static item => item.ID)];
    public InventoryItem? Find(int id, int lootID) => lootItems.GetValueOrDefault((id, lootID));

    /// <summary>The color of the rarest item; white when there is none.</summary>
    public Color getHighestRarity() =>
        hasLoot() ? Util.JustGetTheRarityColor(Math.Max(0, lootItems.Values.Max(static item => item.Rarity))) : Color.White;

    public void AddItem(InventoryItem item) => AddItems([item]);

    public void AddItems(IEnumerable<InventoryItem>? items)
    {
        bool isAny = false;
        foreach (var item in items ?? []) (lootItems[(item.ID, item.LootID)], isAny) = (item, true);
        if (isAny) LootUpdated.Raise();
    }

    public void removeLoot(int id, int lootID)
    {
        if (lootItems.Remove((id, lootID))) LootUpdated.Raise();
    }

    /// <summary>Removes what the server took or threw away.</summary>
    public void RemoveAll(IEnumerable<InventoryItem>? gone)
    {
        bool isAny = false;
        foreach (var item in gone ?? []) isAny |= lootItems.Remove((item.ID, item.LootID));
        if (isAny) LootUpdated.Raise();
    }

    /// <summary>Shows why an item could not be kept or discarded, unless an earlier request without an answer has done it.</summary>
    public void Refuse(int id, int lootID, string? why)
    {
        bool isDone = doubtful.Remove((id, lootID)) && why == Gone;
        if (why == Gone) removeLoot(id, lootID);
        if (!isDone && !string.IsNullOrEmpty(why)) UINotify.ShowError(why, 3);
    }

    /// <summary>Asks for an item of the loot bag; it moves when the server says so.</summary>
    public static bool MoveToInv(InventoryItem item) => Send(new RequestGetDrop(item), item);
    public static bool DiscardItem(InventoryItem item) => Send(new RequestDiscardDrop(item), item);

    /// <summary>Asked again, the server refuses what it has done already.</summary>
    static bool Send<T>(Request<T> request, InventoryItem item) where T : Response =>
        PendingRequests.Insist(request, () => Bag.doubtful.Add((item.ID, item.LootID)));

    /// <param name="done">Called when the server has answered, or has not.</param>
    public bool LootAll(Action? done = null) => SendForAll(true, done);
    /// <inheritdoc cref="LootAll"/>
    public bool DiscardAll(Action? done = null) => SendForAll(false, done);

    bool SendForAll(bool isLootAll, Action? done)
    {
        if (!hasLoot() || PendingRequests.IsPending("bulkOperation")) return false;
        List<(int, int)> asked = [.. lootItems.Keys];
        return PendingRequests.Send(new RequestBulkOperation(isLootAll), answer =>
        {
            // It is not sent again by itself, for the player may have won something else meanwhile.
            if (answer == null) doubtful.UnionWith(asked);
            done?.Invoke();
        });
    }

    public void Clear()
    {
        if (!hasLoot()) return;
        lootItems.Clear();
        LootUpdated.Raise();
    }

    /// <summary>Removes what the server has taken all at once, and asks for what an earlier request may have taken.</summary>
    public void OnBulkLootSuccess(IEnumerable<InventoryItem>? consumed)
    {
        AudioManager.Play("SFX_Loot_KeepAll");
        RemoveAll(consumed);
        var unsure = lootItems.Where(entry => doubtful.Contains(entry.Key)).Select(static entry => entry.Value).ToList();
        if (unsure.Count > 0) PendingRequests.Send(new RequestGetDrop(unsure), static _ => { });
    }

    public void OnBulkDiscardSuccess()
    {
        AudioManager.Play("SFX_Loot_Discard");
        Clear();
    }
}
