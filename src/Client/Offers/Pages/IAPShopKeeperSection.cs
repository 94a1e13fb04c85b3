/*
 * Shows a keeper's title and binds one pooled card to each offer, with the shop service's purchase
 * as its action.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>The shop of one NPC, with a card for each offer.</summary>
public sealed class IAPShopKeeperSection : Component
{
    public TextLabel? title;
    public string titleWithShopFormat = "{0}<size=70%><color=#ECE5D8>  -  {1}</color></size>", untitled = "Shop";
    [Required] public UiRect cardsRoot = null!;

    public void Bind(IAPShopKeeper keeper, List<IAPOffer> offers, IAPShopSettings settings)
    {
        string name = keeper.npcName == "" ? untitled : keeper.npcName;
        IAPShopUI.SetText(title, keeper.shopName == "" ? name : string.Format(titleWithShopFormat, name, keeper.shopName), false);
        // The pool comes back empty when the root holds no card to copy, so the loop counts cards
        // and not offers.
        var cards = IAPShopUI.Pool<IAPOfferCard>(cardsRoot, offers.Count);
        for (int i = 0; i < cards.Count; i++) cards[i].Bind(offers[i], settings, IAPShopService.Purchase);
    }
}
