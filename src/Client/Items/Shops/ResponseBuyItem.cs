using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseBuyItem : Response
{
    public InventoryItem? item;
    public HouseItem? houseItem;
    public InventoryItem? classItem;
    public bool IsDrop;
    public int Cost;
    public bool Success;
    public bool Show;
    public string? Message;
    public bool InBank;

    public ResponseBuyItem() => Cmd = "buyItem";
}
