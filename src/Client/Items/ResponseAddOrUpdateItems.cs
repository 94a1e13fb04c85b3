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
}
