using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseLoadShop : Response
{
    public shopData? shop;
    public Dictionary<int, Pattern>? gemPreviews;

    public ResponseLoadShop() => Cmd = "loadShop";

    /// <summary>Opens the shop in place of any other. If it is open already, it shows what has changed.</summary>
    public override void Execute()
    {
        // By now the player does something else, such as taking a photo.
        if (shop == null || PendingRequests.IsLate(this) || Player.IsOutOfPlay) return;
        foreach (var offer in shop.items ?? [])
        {
            if (gemPreviews?.GetValueOrDefault(offer.ShopItemID) is { } gem) offer.ItemPattern = gem;
            // The statue of a player bears his name.
            if (offer.StatueCid != null) offer.Name = PlayerNames.Shown(offer.Name);
            if (shop.lockedItems != null) offer.Locked = shop.lockedItems.Contains(offer.ShopItemID);
        }
        if (shop.mergeShop) ShopWindow.Open<MergeShop>(shop);
        else ShopWindow.Open<ItemShop>(shop);
    }

    [ChatCommand("shop", Access = Access.Staff, Refusal = "")]
    static void HandleShop(string word)
    {
        int id = Util.Whole(word);
        ChatLines.Notice($"Opening Shop ID#{word}.");
        Tellum.Instance?.sendRequest(new RequestLoadShop(id));
    }
}
