using Everglow.Engine.Graphics;

namespace Everglow.Offers;

public sealed record TabStyle
{
    public string label = "";
}

/// <summary>What the premium shop offers, and how it speaks of it.</summary>
public sealed class IAPShopSettings
{
    const string Path = "UI/IAPShop/IAPShopSettings";

    /// <summary>In the order of <see cref="IAPShopTab"/>.</summary>
    public List<TabStyle> tabs = [];
    public Sprite? glintmarksIcon, goldIcon;
    public string notHookedUpMessage = "Purchases are not hooked up yet -- this is a mock-up.";
    /// <summary>With the missing amount and the title of the offer.</summary>
    public string needMoreCoinsMessage = "You need {0} more GMs to buy {1}.";
    /// <summary>Whether the shop begins with the server's pictures instead of its own.</summary>
    public bool useServerImages;
    public string imageFolder = "images/";
    /// <summary>Makes clients load the server's pictures anew; 0 for none.</summary>
    public int imageVersion = 1;
    public string flashDealsFolder = "iap/flashdeals/";
    /// <summary>The hour at which new flash deals begin.</summary>
    public int flashDealsDayStartUtcHour;
    public IAPShopCatalog placeholder = new();

    static IAPShopSettings? current;
    public static IAPShopSettings Instance => current ??= Library.Load<IAPShopSettings>(Path) ?? new();

    public Sprite? CurrencyIcon(IAPCurrency currency) => currency switch
    {
        IAPCurrency.Glintmarks => glintmarksIcon, IAPCurrency.Gold => goldIcon, _ => null,
    };

    /// <summary>The catalog as players see it; this content never changes.</summary>
    public IAPShopCatalog CreatePlaceholderCatalog(DateTime nowUtc)
    {
        var catalog = placeholder.Copy();
        catalog.StampPlaceholderEndTimes(nowUtc);
        return catalog;
    }

    /// <summary>The address of a picture on the server; empty for an empty path.</summary>
    public string ServerImageUrl(string path)
    {
        if (path == "") return "";
        string address = Main.BaseURL + imageFolder + path.TrimStart('/');
        return imageVersion < 1 ? address : $"{address}{(address.Contains('?') ? '&' : '?')}v={imageVersion}";
    }

    public string FlashDealsDay(DateTime utcNow) => utcNow.AddHours(-flashDealsDayStartUtcHour).ToString("yyyy-MM-dd");

    public string FlashDealPath(string slot, DateTime utcNow)
    {
        string folder = flashDealsFolder is "" || flashDealsFolder.EndsWith('/') ? flashDealsFolder : flashDealsFolder + "/";
        return $"{folder}{FlashDealsDay(utcNow)}/{slot}.png";
    }
}
