namespace Everglow.Items;

public sealed class ResponseLoadShop : Response
{
    public shopData? shop;
    public Dictionary<int, Pattern>? gemPreviews;

    public ResponseLoadShop() => Cmd = "loadShop";
}
