using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Offers;

/// <summary>One bundle, large, with the names of all that it contains. It lies over the shop and closes before it.</summary>
[Window("UI/IAPShop/IAP Bundle Popup")]
public sealed class IAPBundlePopup : UIWindow
{
    [Required] public IAPOfferCard card = null!;
    public Button? maybeLaterButton, closeButton;
    public UIGamepadNav? gamepadNav;

    [CodeOnly] public IAPOffer? Bundle { get; private set; }

    public override bool CentreOnScreen => true;

    public static IAPBundlePopup? Show(string bundleId)
    {
        if (IAPShopService.Catalog.FindBundle(bundleId) is { } bundle) return Show(bundle);
        Log.Warning($"IAPBundlePopup: no bundle with ID '{bundleId}'.");
        return null;
    }

    public static IAPBundlePopup? Show(IAPOffer bundle)
    {
        if (Landmarks.WindowArea == null || GameWindows.Open<IAPBundlePopup>(false) is not { } popup) return null;
        popup.Bind(bundle);
        popup.setIndex(int.MaxValue);
        return popup;
    }

    protected override void OnCreated()
    {
        Object.Name = nameof(IAPBundlePopup);
        maybeLaterButton?.Clicked.Add(closeClick);
        closeButton?.Clicked.Add(closeClick);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        IAPShopUI.HoldGameplay(this);
        Hear(IAPShopService.Changed, Rebind);
    }

    protected override void init() => UIGamepadNav.SetFocus(gamepadNav);

    void Bind(IAPOffer bundle)
    {
        Bundle = bundle;
        card.Bind(bundle, IAPShopSettings.Instance, IAPShopService.Purchase);
    }

    void Rebind()
    {
        if (Bundle == null) return;
        var catalog = IAPShopService.Catalog;
        if ((catalog.FindBundle(Bundle.id) ?? catalog.packages.Find(offer => offer.id == Bundle.id)) is { } same) Bind(same);
        else closeClick();
    }
}
