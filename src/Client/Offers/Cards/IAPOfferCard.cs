/*
 * Fills the widgets of one offer card from an IAPOffer and passes clicks back to its owner. Bind
 * stores the offer and both callbacks, then writes texts, pictures, tags, timer, price and reward
 * slots; the button handlers read those stored fields when clicked. Most widgets may be null, so a
 * card can leave out parts it doesn't show. Savings come from outside through ShowSavings, which
 * has to follow Bind.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Shows an offer: what it is, what it contains and what it costs.</summary>
public sealed class IAPOfferCard : Component
{
    public TextLabel? titleLabel, subtitleLabel, descriptionLabel;
    public bool usePopupDescription;
    public Image? image;
    public Color emptyImageColor = new(0.06f, 0.06f, 0.07f);
    public bool usePopupImage;
    public SceneObject? ribbon, badge, savingsBadge;
    public TextLabel? ribbonLabel, badgeLabel, savingsLabel;
    public string savingsFormat = "SAVE\n{0}%";
    public IAPTimerLabel? timer;
    public TextLabel? priceLabel, wasPriceLabel;
    public Image? currencyIcon;
    public string wasPriceFormat = "<s>{0}</s>";
    public SceneObject? wasPriceRow;
    public Button? buyButton;
    public TextLabel? buyLabel;
    public string defaultButtonText = "Buy Now";
    /// <summary>Over the whole card.</summary>
    public Button? cardButton;
    public UiRect? itemsRoot;
    /// <summary>How many of its contents are shown; 0 for all.</summary>
    public int maxItems;

    Action<IAPOffer>? onBuy, onCardClick;

    [CodeOnly] public IAPOffer? Offer { get; private set; }

    protected override void OnCreated()
    {
        // Added once, while the lambda reads onBuy at the moment of the click, so binding again
        // swaps the action without stacking handlers.
        buyButton?.Clicked.Add(() => Press(onBuy));
        cardButton?.Clicked.Add(() => Press(onCardClick));
    }

    void Press(Action<IAPOffer>? act)
    {
        // Before the first Bind there is no offer, and a click does nothing.
        if (Offer != null) act?.Invoke(Offer);
    }

    public void Bind(IAPOffer offer, IAPShopSettings settings, Action<IAPOffer>? buy, Action<IAPOffer>? cardClick = null)
    {
        (Offer, onBuy, onCardClick) = (offer, buy, cardClick);
        IAPShopUI.SetText(titleLabel, offer.title);
        IAPShopUI.SetText(subtitleLabel, offer.subtitle);
        bool hasLongText = usePopupDescription && offer.popupDescription != "";
        IAPShopUI.SetText(descriptionLabel, hasLongText ? offer.popupDescription : offer.description);
        // The popup picture is used only if it has content; otherwise the popup falls back to the
        // card's own picture.
        IAPShopUI.SetImage(image, usePopupImage && IAPShopUI.HasImage(offer.popupImage) ? offer.popupImage : offer.image, emptyImageColor);
        ShowTag(ribbon, ribbonLabel, offer.ribbon);
        ShowTag(badge, badgeLabel, offer.badge);
        // Clears the percentage of the previously bound offer; a caller that wants one calls
        // ShowSavings afterwards.
        ShowSavings(0);
        timer?.SetEnd(offer.endUtc);
        BindPrice(offer.price, settings);
        IAPShopUI.SetText(buyLabel, offer.buttonText == "" ? defaultButtonText : offer.buttonText);
        BindItems(offer.items);
    }

    static void ShowTag(SceneObject? tag, TextLabel? label, string text)
    {
        IAPShopUI.SetActive(tag, text != "");
        IAPShopUI.SetText(label, text, false);
    }

    public void ShowSavings(int percent) => ShowTag(savingsBadge, savingsLabel, percent > 0 ? string.Format(savingsFormat, percent) : "");

    void BindPrice(IAPPrice price, IAPShopSettings settings)
    {
        IAPShopUI.SetText(priceLabel, IAPShopService.PriceText(price), false);
        if (currencyIcon != null)
        {
            // CurrencyIcon gives null for real money or an unset icon, and the sprite then stays
            // as it is; for real money the next line hides it.
            currencyIcon.Sprite = settings.CurrencyIcon(price.currency) ?? currencyIcon.Sprite;
            currencyIcon.Object.IsActive = price.currency != IAPCurrency.RealMoney;
        }
        string was = IAPShopService.WasPriceText(price);
        // An empty earlier price skips the format, which would otherwise leave bare strike-through
        // tags.
        IAPShopUI.SetText(wasPriceLabel, was == "" ? "" : string.Format(wasPriceFormat, was));
        IAPShopUI.SetActive(wasPriceRow, was != "");
    }

    void BindItems(List<IAPRewardItem> items)
    {
        if (itemsRoot == null) return;
        // With maxItems 4, six items give 4 slots and two items give 2.
        int count = maxItems > 0 ? Math.Min(maxItems, items.Count) : items.Count;
        var slots = IAPShopUI.Pool<IAPRewardSlot>(itemsRoot, count);
        // Slots and items share an index, so the pool must not hand back more slots than count.
        for (int i = 0; i < slots.Count; i++) slots[i].Bind(items[i]);
        itemsRoot.Object.IsActive = count > 0;
    }
}
