namespace Everglow.Items;

public sealed class ResponseSellItem : Response
{
    public int CharItemID;
    public bool Coins;
    public int Amount;
    public bool Success;
    public string? Message;

    public ResponseSellItem() => Cmd = "sellItem";
}
