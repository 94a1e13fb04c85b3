using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Items;

public sealed class ShopTests
{
    static ShopItem Offer(int cost = 10, iType type = iType.Sword, EquipSpots spot = EquipSpots.Weapon, int stack = 1) =>
        new() { ID = 5, Name = "Thing", Cost = cost, ItemType = type, EquipSpot = spot, StackSize = stack };

    static ShopItem With(ShopItem offer, Action<ShopItem> change)
    {
        change(offer);
        return offer;
    }

    static ShopItem Costs(ShopItem offer, params (int ID, int Quantity)[] parts) =>
        With(offer,
            it => it.turnins = [.. parts.Select(static part => new mergeItemTurnin { ItemID = part.ID, quantity = part.Quantity })]);

    // The player has 100 gold, 20 Glintmarks, 3 planks (1), a coat that he wears (2), 4 of 10 flasks
    // (3), and a ring (4) and 6 more flasks in the bank.
    public static TheoryData<ShopItem, string, bool, string?> Offers => new()
    {
        { Offer(), "Buy", false, null },
        { Offer(0), "Get", false, null },
        { Offer(101), "Not Enough Gold", true, null },
        { With(Offer(21), static it => it.Coins = true), "Not Enough GM", true, null },
        { With(Offer(), static it => it.Locked = true), "Locked", true, "You haven't unlocked this item yet." },
        { With(Offer(), static it => (it.Locked, it.RequireText) = (true, "Light the lamp.")), "Locked", true, "Light the lamp." },
        { With(Offer(), static it => it.ID = 2), "Already owned", true, null },
        { With(Offer(), static it => it.ID = 4), "Already owned in bank", true, null },
        { With(Offer(stack: 20), static it => it.ID = 3), "Buy (10/20)", false, null },
        { With(Offer(stack: 10), static it => it.ID = 3), "You already own 10/10", true, null },
        { Offer(500, iType.Trait), "Apply", false, null },
        { Offer(type: iType.Pattern), "Buy & Apply", false, null },
        { Costs(Offer(0), (1, 3)), "Trade", false, "<b>Required Items</b>" },
        { Costs(Offer(50), (1, 3)), "Trade 50 Gold", false, "<b>Required Items</b>" },
        { Costs(Offer(101), (1, 3)), "Not Enough Gold", true, "<b>Required Items</b>" },
        { Costs(Offer(), (2, 1)), "Unequip to Trade", true, "<b>Required Items</b>" },
        { Costs(Offer(), (2, 1), (1, 4)), "More Items Required", true, "<b>Required Items</b>" },
        { With(Offer(0), static it => (it.TokID, it.TokQty) = (1, 4)), "More Items Required", true, "<b>Required Items</b>" },
    };

    [Theory]
    [MemberData(nameof(Offers))]
    public void The_button_says_what_an_offer_costs_or_why_it_cannot_be_bought(ShopItem offer, string label, bool isBlocked,
        string? message)
    {
        var info = new PlayerInfo { BagSlots = 40 };
        info.SetGold(100);
        info.SetCoins(20);
        var bag = new Inventory([new() { ID = 1, Quantity = 3 },
            new() { ID = 2, Quantity = 1, Equipped = true, EquipSpot = EquipSpots.Armor }, new() { ID = 3, Quantity = 4 }]);
        bag.setupBank([new() { ID = 4, Quantity = 1 }, new() { ID = 3, Quantity = 6 }]);
        Entity.myPlayerData = new() { playerInventory = bag, Info = info };
        try
        {
            var state = OfferState.Of(offer);
            Assert.Equal((label, isBlocked, message), (state.Label, state.IsBlocked, state.Message));
            Assert.Equal(!isBlocked || label.StartsWith("You already") || label.StartsWith("Already"), offer.hasRequirement(null));
        }
        finally { Entity.myPlayerData = new(); }
    }

    [Fact]
    public void Sponsors_may_have_a_house() =>
        Assert.Equal([new("Mira", false), new("Tor", true), new("Kel", true), new("Ash:maybe", true)],
            SponsorData.Read(["Mira:false", "", "Tor", "Kel: TRUE", "Ash:maybe"]));

    static PlayerInfo Purse => Entity.myPlayerData.Info!;
    static Inventory Bag => Entity.myPlayerData.playerInventory;
    static ItemPreviewNew Page => ItemPreviewNew.current!;

    static void OpenShop(GameRun run, int id)
    {
        run.Do(() => PendingRequests.Send(new RequestLoadShop(id)));
        run.Until(() => Shop.IsOpen && !PendingRequests.IsPending("loadShop"), "the shop to open");
    }

    static void Choose(GameRun run, ItemList list, string name)
    {
        run.Do(() => list.filter!.Text = name);
        run.Do(() => list.rows.Press(0));
    }

    [Fact]
    public void A_controllers_second_quick_press_buys_nothing_yet()
    {
        using var run = new GameRun();
        run.Enter();
        OpenShop(run, 10);
        int gold = Purse.Gold;
        Tap("dpad/down");
        Tap("buttonSouth");
        var chosen = Page;
        Tap("buttonSouth");
        run.Frames(60);
        Assert.Equal((gold, chosen), (Purse.Gold, Page));
        Tap("buttonSouth");
        run.Until(() => Purse.Gold < gold, "the purchase");

        void Tap(string button)
        {
            FakeDevices.Press($"<Gamepad>/{button}");
            run.Frames(2);
            FakeDevices.Release($"<Gamepad>/{button}");
            run.Frames(2);
        }
    }

    /// <summary>However the answers come, a purchase and a sale count once, and the next one is possible.</summary>
    [Theory]
    [InlineData("off", 1)]
    [InlineData("twice=buyItem&twice=sellItem", 1)]
    [InlineData("late=buyItem&late=sellItem", 1)]
    [InlineData("lose=buyItem", 0)]
    public void A_purchase_and_a_sale_count_once(string trouble, int bought)
    {
        using var run = new GameRun();
        run.Enter();
        OpenShop(run, 10);
        run.Trouble(trouble);
        var shop = GameWindows.Find<ItemShop>()!;
        int gold = Purse.Gold;
        Choose(run, shop.list, "Crooked Staff");
        run.Do(() => { var page = Page; page.ActionClicked(); page.ActionClicked(); });
        run.Frames(600);
        Assert.Equal((gold - 20 * bought, bought, false), (Purse.Gold, Bag.getItemQuantity(1003), PendingRequests.IsPending("buyItem")));
        if (bought == 0)
        {
            Assert.StartsWith("The server has not answered.", UINotify.messageText!.Text);
            return;
        }

        run.Do(() => UIMessageBox.instance!.ClickOkay());
        run.Do(() => shop.sides.Transform.Children[1].Object.Get<Button>()!.Click());
        Choose(run, shop.list, "Crooked Staff");
        run.Do(Page.ActionClicked);
        run.Do(() => UIConfirmation.instance!.ClickYes());
        run.Frames(600);
        Assert.Equal((gold - 15, 0, 0), (Purse.Gold, Bag.getItemQuantity(1003), shop.list.rows.Count));
    }

    /// <summary>Also from a slow server, whose answer finds the player at another offer.</summary>
    [Fact]
    public void Each_press_buys_one_more_soup()
    {
        using var run = new GameRun();
        run.Enter();
        OpenShop(run, 11);
        int soups = Bag.getItemQuantity(1051);
        Choose(run, GameWindows.Find<ItemShop>()!.list, "Small Soup");
        run.Do(Page.ActionClicked);
        run.Until(() => Bag.getItemQuantity(1051) == soups + 1, "the first soup");
        Assert.Equal((false, $"Buy ({soups + 1}/50)"), (UIManager.IsDialogOpen, Page.ButtonLabel.Text));
        run.Do(() => { var page = Page; page.ActionClicked(); page.CloseClicked(); });
        run.Until(() => Bag.getItemQuantity(1051) == soups + 2 && UIMessageBox.instance != null, "the second soup");
        Assert.Equal("You received Small Soup", UIMessageBox.instance!.TextMessage.Text);
    }

    [Fact]
    public void A_shop_that_nobody_waits_for_any_more_stays_closed()
    {
        using var run = new GameRun();
        run.Enter();
        run.Trouble("late=loadShop");
        run.Do(() => PendingRequests.Send(new RequestLoadShop(10)));
        run.Frames(400);
        Assert.False(Shop.IsOpen);
        run.Trouble("off");
        OpenShop(run, 10);
    }

    [Fact]
    public void Everybody_can_buy_his_own_statue_and_sees_it()
    {
        using var run = new GameRun();
        run.Enter("StaffRowan");
        OpenShop(run, 2744);
        Choose(run, GameWindows.Find<ItemShop>()!.list, "Statue of You");
        run.Until(static () => Scenes.Find("Stage")?.GetBelow<SpriteRenderer>() is { Sprite.Name: not "plinth" }, "the statue");
        run.Do(Page.ActionClicked);
        Assert.Equal("You do not have enough money!", UIMessageBox.instance!.TextMessage.Text);
        run.Do(() => UIMessageBox.instance!.ClickOkay());
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("gold", "90")));
        run.Until(() => Purse.Gold > 90, "the money");
        Choose(run, GameWindows.Find<ItemShop>()!.list, "Statue of You");
        run.Do(Page.ActionClicked);
        run.Until(() => Entity.myPlayerData.houseItems.Count == 1, "the statue");
        Assert.Equal(Entity.myPlayerData.Info!.CharID.ToString(), Entity.myPlayerData.houseItems[0].StatueCid);
    }

    [Fact]
    public void A_shop_that_opens_over_another_sells_its_own_goods()
    {
        using var run = new GameRun();
        run.Enter("StaffRowan");
        OpenShop(run, 10);
        Choose(run, GameWindows.Find<ItemShop>()!.list, "Butter Knife");
        run.Do(() => PendingRequests.Send(new RequestLoadShop(11)));
        run.Until(() => GameWindows.Find<ItemShop>()?.shopName.Text == "Fern's Pots", "the second shop");
        var shop = GameWindows.Find<ItemShop>()!;
        Choose(run, shop.list, "Bag of Lint");
        run.Frames(30);
        Assert.True(Shop.IsOpen);
        run.Do(Page.ActionClicked);
        run.Until(() => Bag.getItemQuantity(1079) == 1, "the lint");

        // The exchange takes its place, and its counts follow each trade.
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("item", "1062", "4")));
        OpenShop(run, 13);
        run.Until(() => GameWindows.Find<MergeShop>() != null && GameWindows.Find<ItemShop>() == null, "the exchange");
        var exchange = GameWindows.Find<MergeShop>()!;
        Choose(run, exchange.list, "Good Plank");
        Assert.Equal(("Trade (0/99)", "4/2 1/1"), (exchange.buy.Text, Counts()));
        run.Do(exchange.buy.Click);
        run.Until(() => Bag.getItemQuantity(1065) == 1, "the plank");
        run.Frames(2);
        Assert.Equal(("More Items Required", "2/2 0/1"), (exchange.buy.Text, Counts()));
        run.Do(exchange.buy.Click);
        Assert.Equal("Missing required items.", UIMessageBox.instance!.TextMessage.Text);

        string Counts() =>
            string.Join(' ', exchange.turninList.Content.Transform.Children.Where(static row => row.Object.IsActive)
                .Select(static row => row.Object.Get<ItemTurninListItem>()!.Quantity.Text));
    }
}
