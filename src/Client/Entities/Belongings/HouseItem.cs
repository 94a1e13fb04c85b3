namespace Everglow.Entities;

/// <summary>Something to furnish a house with.</summary>
public sealed class HouseItem : InventoryItem;
