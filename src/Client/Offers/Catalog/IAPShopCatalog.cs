using Everglow.Engine.Graphics;

namespace Everglow.Offers;

public enum IAPShopTab { FlashDeals, GMShop, Packages, BuyGlintmarks, DailyRewards, BattlePass, Guilds, Misc }
public enum IAPCurrency { Glintmarks, Gold, RealMoney }
public enum IAPItemCategory { Gear, Consumables, Pets, Cosmetics }
public enum IAPMiscCategory { Emotes, Consumables, Upgrades, Spellstones }

/// <summary>A picture of the game's own content, or one from the web.</summary>
public sealed record IAPImage
{
    public Sprite? sprite;
    public string url = "";
    /// <summary>Below the server's folder of pictures.</summary>
    public string path = "";
}

public sealed record IAPPrice
{
    public IAPCurrency currency;
    /// <summary>In Glintmarks or gold, like <see cref="wasAmount"/>, which is 0 without an earlier price.</summary>
    public int amount, wasAmount;
    public string productId = "";
    /// <summary>Shown for real money.</summary>
    public string placeholderLabel = "", wasLabel = "";
    /// <summary>The same price as a number, by which packs of coins are compared.</summary>
    public float placeholderValue;
}

public sealed record IAPRewardItem
{
    public string name = "", subtitle = "", amount = "";
    public IAPImage icon = new();
}

public sealed record IAPOffer
{
    public string id = "", title = "", subtitle = "", description = "", popupDescription = "";
    public IAPImage image = new(), popupImage = new();
    public string ribbon = "", badge = "", buttonText = "";
    public IAPPrice price = new();
    /// <summary>The Glintmarks in a pack of them.</summary>
    public int coins;
    public IAPItemCategory category;
    public IAPMiscCategory miscCategory;
    /// <summary>Counted from when the catalog is built; 0 for no end.</summary>
    public float endsInHours;
    public List<IAPRewardItem> items = [];
    [CodeOnly] public DateTime? endUtc;
}

public sealed record IAPMilestone
{
    public int day = 7;
    public string title = "";
    public IAPImage image = new();
}

public sealed record IAPDailyRewards
{
    public string title = "Daily Rewards", subtitle = "", description = "";
    public IAPImage banner = new();
    /// <summary>How many days have been claimed.</summary>
    public int streak = 3;
    public bool canClaimToday = true;
    public List<IAPRewardItem> days = [];
    /// <summary>What there is once all days are claimed.</summary>
    public IAPRewardItem repeatable = new();
    public string repeatableLabel = "Repeatable";
    public List<IAPMilestone> milestones = [];

    public bool HasRepeatable => repeatable.name != "" || repeatable.icon.sprite != null;
    public bool CanClaimNow() => canClaimToday && (streak < days.Count || HasRepeatable);
}

public sealed record IAPPassTier
{
    public IAPRewardItem free = new(), premium = new();
}

public sealed record IAPPassMission
{
    public string label = "";
    public int progress, goal = 1;
    public IAPImage icon = new();
}

public sealed record IAPBattlePass
{
    public string kicker = "BATTLE PASS", title = "SEASON 1", subtitle = "", description = "";
    public IAPImage banner = new();
    public float endsInHours;
    /// <summary>How many tiers have been reached.</summary>
    public int currentTier;
    public bool ownsPremium;
    public List<IAPPassTier> tiers = [];
    public List<IAPPassMission> missions = [];
    public string upgradeTitle = "", upgradeSubtitle = "", upgradeButtonText = "Upgrade Pass";
    public IAPPrice upgradePrice = new() { currency = IAPCurrency.RealMoney };
    [CodeOnly] public DateTime? endUtc;
}

/// <summary>A map with the shops of its people.</summary>
public sealed record IAPShopLocation
{
    public string mapName = "", displayName = "";
    public bool discovered = true;
    public List<IAPShopKeeper> shops = [];

    public int ItemCount() => shops.Sum(static shop => shop.items.featured.Count + shop.items.packs.Count);
}

public sealed record IAPShopKeeper
{
    public string npcName = "", shopName = "";
    public IAPShopSection items = new();
}

public sealed record IAPShopSection
{
    public List<IAPOffer> featured = [], packs = [];
}

/// <summary>Everything that the premium shop shows.</summary>
public sealed record IAPShopCatalog
{
    const int FlashMegaDeals = 2;

    /// <summary>Shown for a map that no location names.</summary>
    public IAPShopSection gmShop = new();
    public List<IAPShopLocation> gmLocations = [];
    /// <summary>The first two are the large deals.</summary>
    public List<IAPOffer> bundles = [];
    public List<IAPOffer> flashDeals = [], packages = [], glintmarkPacks = [], guildShop = [], miscShop = [];
    public IAPDailyRewards daily = new();
    public IAPBattlePass battlePass = new();

    public IAPOffer? FindBundle(string id) => id == "" ? null : bundles.Find(offer => offer.id == id);

    /// <summary>A copy that can be changed without changing this one.</summary>
    public IAPShopCatalog Copy()
    {
        static List<IAPOffer> Own(List<IAPOffer> offers) =>
            offers.ConvertAll(static offer => offer with { image = offer.image with { }, popupImage = offer.popupImage with { } });
        return this with
        {
            gmShop = new() { featured = Own(gmShop.featured), packs = Own(gmShop.packs) },
            bundles = Own(bundles), flashDeals = Own(flashDeals), packages = Own(packages),
            glintmarkPacks = Own(glintmarkPacks), guildShop = Own(guildShop), miscShop = Own(miscShop),
            daily = daily with { }, battlePass = battlePass with { },
        };
    }

    /// <summary>Lets offers and season end so many hours from now.</summary>
    public void StampPlaceholderEndTimes(DateTime nowUtc)
    {
        DateTime? End(float hours) => hours > 0 ? nowUtc.AddHours(hours) : null;
        List<IAPOffer>[] all = [gmShop.featured, gmShop.packs, flashDeals, bundles, packages, glintmarkPacks, guildShop, miscShop];
        foreach (var offer in all.SelectMany(static offers => offers)) offer.endUtc = End(offer.endsInHours);
        battlePass.endUtc = End(battlePass.endsInHours);
    }

    /// <summary>Gives the deals the server's pictures of a day: mega1 and mega2, then deal1 and so on.</summary>
    public void StampFlashDealPaths(DateTime utcNow, IAPShopSettings settings)
    {
        int large = Math.Min(bundles.Count, FlashMegaDeals), number = 0;
        foreach (var offer in bundles.Concat(flashDeals))
        {
            number++;
            offer.image.path = settings.FlashDealPath(number <= large ? $"mega{number}" : $"deal{number - large}", utcNow);
            // The large picture of the day serves the popup too.
            offer.popupImage.path = "";
        }
    }
}
