namespace Everglow.Core.Comm.Messages;

public sealed class ResponseLoadShop : Response
{
    public shopData? shop;
    public Dictionary<int, Pattern>? gemPreviews;

    public ResponseLoadShop() => Cmd = "loadShop";
}
