using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseLoadShop : Response
{
    public shopData? shop;
    public Dictionary<int, Pattern>? gemPreviews;

    public ResponseLoadShop() => Cmd = "loadShop";

    [ChatCommand("shop", Access = 30, Refusal = "")]
    static void HandleShop(string word)
    {
        int id = Util.Whole(word);
        ChatLines.Notice($"Opening Shop ID#{word}.");
        Tellum.Instance?.sendRequest(new RequestLoadShop(id));
    }
}
