using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Offers;
using Everglow.Ui;

namespace Everglow.Client.Tests.Offers;

/// <summary>The premium shop of a player with 50 gold and no Glintmarks.</summary>
public sealed class ShopWindowTests : OnBareServer
{
    static IAPShopWindow Shop => IAPShopWindow.Instance!;
    static int Gold => Entity.myPlayerData.Info!.Gold;

    void Open(IAPShopTab tab)
    {
        if (Entity.mainPlayer == null) game.Enter();
        game.Do(() =>
        {
            IAPShopService.Refresh();
            IAPShopWindow.Open(tab);
        });
        game.Frames(30);
    }

    static T Below<T>(Func<T, bool>? which = null) where T : Component
    {
        var found = new List<T>();
        Shop.Object.GetAllBelow(found);
        return found.First(which ?? (static _ => true));
    }

    static IAPOfferCard Card(string id) => Below<IAPOfferCard>(card => card.Offer?.id == id);

    void Unwrap(string id) => game.Do(() => Card(id).Object.GetBelow<IAPRevealCover>()!.button.Click());

    [Fact]
    public void Who_lacks_Glintmarks_is_led_to_them_and_told_how_many()
    {
        Open(IAPShopTab.FlashDeals);
        Unwrap("dawn-watch");
        game.Frames(30);
        game.Do(static () => Card("dawn-watch").buyButton!.Click());
        game.Frames(20);
        game.Do(static () => GameWindows.Find<IAPBundlePopup>()!.card.buyButton!.Click());
        game.Frames(5);
        Assert.Null(GameWindows.Find<IAPBundlePopup>());
        Assert.Equal(IAPShopTab.BuyGlintmarks, Shop.CurrentTab);
        Assert.Equal("You need 1,450 more GMs to buy Dawn Watch.", Below<IAPNeedCoinsNotice>().label.Text);
        game.Do(static () => Shop.SelectTab(IAPShopTab.Misc, true));
        Assert.False(Shop.needCoinsNotice!.Object.IsActive);
    }

    [Fact]
    public void An_unwrapped_deal_gives_its_gold_once_whatever_happens_to_the_coins()
    {
        Open(IAPShopTab.FlashDeals);
        Unwrap("dawn-watch");
        Unwrap("lantern-walk");
        game.Frames(150);
        Assert.Equal(70, Gold);
        Unwrap("a-chair");
        game.Frames(5);
        game.Do(static () => GameWindows.CloseAll());
        game.Frames(2);
        Assert.Equal(80, Gold);
        game.Do(static () => IAPShopWindow.Open());
        game.Frames(30);
        Assert.Null(Card("a-chair").Object.GetBelow<IAPRevealCover>());

        // The coins of somebody who signs out do not reach the next character.
        Unwrap("winters-loan");
        game.Frames(5);
        var next = new PlayerInfo();
        game.Do(() =>
        {
            Entity.myPlayerData = new() { Info = next };
            GameWindows.CloseAll();
        });
        game.Frames(2);
        Assert.Equal(0, next.Gold);
    }

    [Fact]
    public void A_key_that_agrees_to_visit_a_page_opens_it()
    {
        Open(IAPShopTab.FlashDeals);
        game.Do(static () => Shop.linkTabs[0].button.Click());
        game.Frames(25);
        var opened = new List<string>();
        Desktop.Opened.Add(opened.Add);
        FakeDevices.Press("e");
        game.Frames(2);
        FakeDevices.Release("e");
        Desktop.Opened.Remove(opened.Add);
        Assert.EndsWith("Store", Assert.Single(opened));
    }

    [Fact]
    public void A_controller_goes_on_from_the_paper_to_the_button_below()
    {
        Open(IAPShopTab.FlashDeals);
        var card = Card("lantern-walk");
        FakeDevices.Press("<Gamepad>/dpad/up");
        game.Frames(2);
        game.Do(() => Shop.gamepadNav.SelectButtonOf(card.Object.GetBelow<IAPRevealCover>()!.Object));
        FakeDevices.Press("<Gamepad>/buttonSouth");
        game.Frames(5);
        Assert.Same(card.buyButton, Shop.gamepadNav.SpatialSelection);
    }

    [Fact]
    public void The_time_that_an_offer_has_left_grows_less()
    {
        Open(IAPShopTab.FlashDeals);
        var timer = Card("dawn-watch").timer!;
        Assert.StartsWith("Ends in 1d 14h", timer.label!.Text);
        game.Do(() => timer.SetEnd(DateTime.UtcNow.AddSeconds(50)));
        string before = timer.label.Text;
        game.Until(() => timer.label.Text != before, "the next second");
        game.Do(() =>
        {
            timer.SetEnd(DateTime.UtcNow.AddSeconds(0.5));
            before = timer.label.Text;             // a busy machine may need longer for the next frame
        });
        Assert.Equal("Ends in 0s", before);
        game.Until(() => timer.label.Text == "Ended", "the end");
    }

    [Fact]
    public void A_day_is_claimed_once()
    {
        Open(IAPShopTab.DailyRewards);
        var days = Below<IAPShopPageDailyRewards>().daysRoot;
        IAPRewardState[] States() => [.. days.Children.Take(6).Select(static day => day.Object.Get<IAPRewardSlot>()!.State)];
        const IAPRewardState Has = IAPRewardState.Claimed, Waits = IAPRewardState.Locked;
        Assert.Equal([Has, Has, Has, IAPRewardState.Claimable, Waits, Waits], States());
        Assert.True(Shop.tabs[4].attentionBadge!.IsActive);
        static string UntilWeek() => Below<IAPOfferCard>(static card => card.Offer?.title == "Day 7 Reward").ribbonLabel!.Text;
        Assert.Equal("4 days left", UntilWeek());
        game.Do(static () => Below<IAPRewardSlot>(static slot => slot.State == IAPRewardState.Claimable).claimButton!.Click());
        Assert.Equal([Has, Has, Has, Has, Waits, Waits], States());
        Assert.False(Shop.tabs[4].attentionBadge!.IsActive);
        Assert.Equal("3 days left", UntilWeek());
    }

    [Fact]
    public void The_market_begins_with_the_shops_of_the_place_and_knows_those_of_others()
    {
        Open(IAPShopTab.GMShop);
        var page = Below<IAPShopPageFeatured>();
        Assert.Equal("Tallowby", page.locationLabel.Text);
        game.Do(() => page.categoryTabs[3].button.Click());
        Assert.Equal(["mirelet"], Offers());
        game.Do(() => page.locationButton.Click());
        game.Do(() => Place("Kessford").button.Click());
        game.Frames(20);
        Assert.Equal("Tallowby", page.locationLabel.Text);
        Assert.True(Place("Kessford").undiscoveredMessage.Alpha > 0.9f);
        game.Do(() => Place("The Wickworks").button.Click());
        Assert.Equal(["emberlet"], Offers());
        game.Do(() => page.categoryTabs[2].button.Click());
        Assert.True(page.emptyLabel!.IsActive);

        List<string> Offers()
        {
            var cards = new List<IAPOfferCard>();
            page.Object.GetAllBelow(cards);
            return cards.ConvertAll(static card => card.Offer!.id);
        }
        static IAPShopLocationButton Place(string name) => Below<IAPShopLocationButton>(it => it.nameLabel.Text == name);
    }

    [Fact]
    public void A_picture_that_the_server_lacks_says_so_until_the_games_own_is_back()
    {
        Open(IAPShopTab.FlashDeals);
        Image Picture() => Card("dawn-watch").image!;
        string? Label() => Picture().Object.GetBelow<TextLabel>()?.Text;
        game.Do(static () => IAPShopService.ServerImages = true);
        game.Until(() => Label() == "IMAGE NOT FOUND", "the word that the server has no picture");
        Assert.Null(Picture().Sprite);
        game.Do(static () => IAPShopService.ServerImages = false);
        Assert.Null(Label());
        Assert.NotNull(Picture().Sprite);
    }

    [Fact]
    public void The_purse_tells_the_membership_only_to_members()
    {
        game.Enter();
        game.Do(static () => GameWindows.Open<UI_IAPShop>());
        game.Frames(2);
        var purse = GameWindows.Find<UI_IAPShop>()!;
        Assert.Equal(("0", false), (purse.glintmarkCount.Text, purse.membership.IsActive));
        game.Do(static () =>
        {
            Entity.mainPlayer!.UpgradeDays = 12;
            Entity.myPlayerData.Info!.SetCoins(1860);
        });
        Assert.Equal(("1,860", true), (purse.glintmarkCount.Text, purse.membership.IsActive));
    }
}
