namespace Everglow.Entities;

/// <summary>A piece of furniture for a house.</summary>
public sealed class HouseItem : InventoryItem;
