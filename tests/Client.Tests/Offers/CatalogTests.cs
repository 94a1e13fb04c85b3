using Everglow.Offers;

namespace Everglow.Client.Tests.Offers;

public sealed class CatalogTests
{
    [Theory]
    [InlineData("1.02:03:00", "1d 2h 3m")]
    [InlineData("02:03:59", "2h 3m")]
    [InlineData("00:05:07", "5m 7s")]
    [InlineData("00:00:59", "59s")]
    [InlineData("-00:00:09", "0s")]
    public void The_time_left_is_short(string left, string text) => Assert.Equal(text, IAPShopService.FormatTimeLeft(TimeSpan.Parse(left)));

    [Fact]
    public void Savings_compare_with_the_least_generous_pack()
    {
        static IAPOffer Pack(int coins, float value, IAPCurrency currency = IAPCurrency.RealMoney) =>
            new() { coins = coins, price = new() { currency = currency, placeholderValue = value } };
        List<IAPOffer> packs = [Pack(100, 1), Pack(1000, 8), Pack(0, 5), Pack(10, 9, IAPCurrency.Gold)];
        Assert.Equal([0, 20, 0, 0], packs.Select(pack => IAPShopService.SavingsPercent(pack, packs)));
    }

    [Fact]
    public void Deals_get_the_pictures_of_their_day_without_a_change_to_the_content()
    {
        var content = new IAPShopCatalog { bundles = [new(), new(), new() { endsInHours = 2 }], flashDeals = [new(), new()] };
        var settings = new IAPShopSettings { flashDealsDayStartUtcHour = 6, flashDealsFolder = "deals", placeholder = content };
        var start = new DateTime(2026, 10, 2, 5, 59, 0, DateTimeKind.Utc);
        var catalog = settings.CreatePlaceholderCatalog(start);
        IEnumerable<string> Paths(DateTime at)
        {
            catalog.StampFlashDealPaths(at, settings);
            return catalog.bundles.Concat(catalog.flashDeals).Select(static offer => offer.image.path.Replace("deals/2026-10-", ""));
        }
        Assert.Equal(["01/mega1.png", "01/mega2.png", "01/deal1.png", "01/deal2.png", "01/deal3.png"], Paths(start));
        Assert.Equal("02/mega1.png", Paths(start.AddMinutes(1)).First());
        Assert.Equal((start.AddHours(2), null), (catalog.bundles[2].endUtc, catalog.bundles[0].endUtc));
        Assert.All(content.bundles, static offer => Assert.Equal(("", null), (offer.image.path, offer.endUtc)));
    }

    [Theory]
    [InlineData("/a/b.png", 3, "images/a/b.png?v=3")]
    [InlineData("a/b.png?size=2", 3, "images/a/b.png?size=2&v=3")]
    [InlineData("a/b.png", 0, "images/a/b.png")]
    [InlineData("", 3, "")]
    public void Pictures_of_the_server_have_a_version(string path, int version, string ending) =>
        Assert.EndsWith(ending, new IAPShopSettings { imageVersion = version }.ServerImageUrl(path));
}
