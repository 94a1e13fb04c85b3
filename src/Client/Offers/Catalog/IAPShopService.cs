using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Offers;

/// <summary>The catalog of the premium shop, and what is said when somebody wants to buy. Nothing is ever bought.</summary>
public static class IAPShopService
{
    const int NoticeTime = 3;

    static IAPShopCatalog? catalog;
    static string flashDealsDay = "";
    static bool? serverImages;

    /// <summary>Raised when the catalog, or where its pictures come from, has changed.</summary>
    public static Signal Changed { get; } = new();
    /// <summary>Raised when a badge may have to appear or go.</summary>
    public static Signal AttentionChanged { get; } = new();
    /// <summary>The deals that the player has unwrapped.</summary>
    public static HashSet<string> RevealedOffers { get; } = [];

    static IAPShopSettings Settings => IAPShopSettings.Instance;

    /// <summary>Every reader sees the pictures of today's deals.</summary>
    public static IAPShopCatalog Catalog
    {
        get
        {
            var now = DateTime.UtcNow;
            catalog ??= Settings.CreatePlaceholderCatalog(now);
            if (Settings.FlashDealsDay(now) is var day && day != flashDealsDay) catalog.StampFlashDealPaths(now, Settings);
            flashDealsDay = day;
            return catalog;
        }
    }

    /// <summary>Builds the catalog anew, with everything still wrapped.</summary>
    public static void Refresh()
    {
        (catalog, flashDealsDay) = (null, "");
        RevealedOffers.Clear();
        NotifyChanged();
    }

    static void NotifyChanged()
    {
        Changed.Raise();
        NotifyAttention();
    }

    public static void NotifyAttention() => AttentionChanged.Raise();

    public static bool DailyClaimable() => Catalog.daily.CanClaimNow();

    public static bool IsWrapped(IAPOffer? offer) => offer is { id: not "" } && !RevealedOffers.Contains(offer.id);
    public static bool HasUnrevealedDeals() => Catalog.bundles.Exists(IsWrapped) || Catalog.flashDeals.Exists(IsWrapped);
    public static bool NeedsAttention() => DailyClaimable() || HasUnrevealedDeals();

    /// <summary>Whether pictures come from the server instead of the game's own content.</summary>
    public static bool ServerImages
    {
        get => serverImages ??= Settings.useServerImages;
        set
        {
            serverImages = value;
            NotifyChanged();
        }
    }

    public static string PriceText(IAPPrice price) => PriceText(price, price.placeholderLabel, price.amount);
    public static string WasPriceText(IAPPrice price) => PriceText(price, price.wasLabel, price.wasAmount);
    static string PriceText(IAPPrice price, string label, int amount) =>
        price.currency == IAPCurrency.RealMoney ? label : amount > 0 ? amount.ToString("N0") : "";

    public static string FormatTimeLeft(TimeSpan left)
    {
        if (left < TimeSpan.Zero) left = TimeSpan.Zero;
        if (left.Days > 0) return $"{left.Days}d {left.Hours}h {left.Minutes}m";
        if (left.Hours > 0) return $"{left.Hours}h {left.Minutes}m";
        return left.Minutes > 0 ? $"{left.Minutes}m {left.Seconds}s" : $"{left.Seconds}s";
    }

    /// <summary>How much cheaper the coins of a pack are than in the least generous one, in percent.</summary>
    public static int SavingsPercent(IAPOffer offer, List<IAPOffer> packs)
    {
        static bool Counts(IAPOffer pack) => pack is { coins: >= 1, price: { currency: IAPCurrency.RealMoney, placeholderValue: > 0 } };
        if (!Counts(offer)) return 0;
        float least = packs.Where(Counts).Select(static pack => pack.coins / pack.price.placeholderValue).DefaultIfEmpty().Min();
        float percent = MathF.Floor((1 - offer.price.placeholderValue / (offer.coins / least)) * 100 + 0.0001f);
        return float.IsFinite(percent) && percent > 0 ? (int)percent : 0;
    }

    public static void Purchase(IAPOffer offer)
    {
        int coins = PlayerCoins();
        if (offer.price.currency == IAPCurrency.Glintmarks && coins >= 0 && offer.price.amount > coins)
            NeedMoreCoins(offer, offer.price.amount - coins);
        else NotHookedUp("purchase " + offer.id);
    }

    /// <summary>The player's Glintmarks, or -1 if they are not known.</summary>
    static int PlayerCoins() => Entity.myPlayerData.Info?.Coins ?? -1;

    /// <summary>Leads to where there are Glintmarks.</summary>
    static void NeedMoreCoins(IAPOffer offer, int missing)
    {
        string message = string.Format(Settings.needMoreCoinsMessage, missing.ToString("N0"), offer.title);
        GameWindows.Close<IAPBundlePopup>();
        if (IAPShopWindow.Open(IAPShopTab.BuyGlintmarks) is { } window) window.ShowNeedCoins(message);
        else UINotify.Show(message, NoticeTime);
    }

    public static void NotHookedUp(string what)
    {
        Log.Warning("[IAPShop] not hooked up yet: " + what);
        if (Settings.notHookedUpMessage != "") UINotify.Show(Settings.notHookedUpMessage, NoticeTime);
    }

    /// <summary>The map where the player is; empty without one.</summary>
    public static (string Name, string DisplayName) CurrentMap
    {
        get
        {
            string name = Area.currentArea.OrNull()?.Name ?? "", shown = Area.currentArea.OrNull()?.DisplayName ?? "";
            return (name, shown == "" ? name : shown);
        }
    }
}
