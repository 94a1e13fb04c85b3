/*
 * Holds a shop's offers and flags, and once read, stamps its shopID on each offer, whose own
 * shopID is not read from JSON.
 */
using System.Runtime.Serialization;

namespace Everglow.Items;

/// <summary>A shop as the server sends it.</summary>
public sealed class shopData
{
    public int shopID;
    public string? Name;
    public bool staffOnly;
    public bool upgradeOnly;
    public bool houseShop;
    public bool mergeShop;
    public string? Location;
    public List<ShopItem>? items;
    public List<int>? lockedItems;

    [OnDeserialized]
    void Read(StreamingContext context)
    {
        foreach (var offer in items ?? []) offer.shopID = shopID;
    }
}
