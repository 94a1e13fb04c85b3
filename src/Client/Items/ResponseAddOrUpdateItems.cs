/*
 * Takes the items that the server adds or updates into the main player's data: items and patterns
 * first, then house items and classes. Added is raised last, so its listeners find the inventory
 * already changed.
 */
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseAddOrUpdateItems : Response
{
    public List<InventoryItem>? items;
    public List<PatternItem>? patternItems;
    public List<InventoryItem>? bankedItems;
    public List<HouseItem>? houseItems;
    public List<InventoryItem>? classItems;

    public ResponseAddOrUpdateItems() => Cmd = "addItems";

    /// <summary>Raised before items are added and after it, for quests that wait for them.</summary>
    public static Signal Adding { get; } = new();
    public static Signal<List<InventoryItem>> Added { get; } = new();

    public override void Execute()
    {
        var data = Entity.myPlayerData;
        Adding.Raise();
        data.playerInventory.AddOrUpdateItems(items, patternItems);
        foreach (var item in houseItems ?? []) data.addHouseItem(item);
        foreach (var item in classItems ?? []) data.playerInventory.addClassItem(item);
        // Passes on only the plain items, as an empty list if there are none.
        Added.Raise(items ?? []);
    }
}
