/*
 * Plays the server by hand and checks what the client makes of its messages. Tests send raw JSON
 * with Send or Tell, or lay down a reply to a request with Answer, and then look at the bag, the
 * windows and the requests the server has heard. The constructor enters the game first, so every
 * test starts as a greeted player with three soups of ID 1051 in the bag. Many cases turn on
 * PendingRequests, which marks a request as open until it is answered or its wait runs out.
 */
using Everglow.Core;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Story;
using Everglow.Ui;

namespace Everglow.Client.Tests.Items;

/// <summary>What the player owns, when the server leaves out an answer or speaks unasked.</summary>
public sealed class ItemAnswerTests : OnBareServer
{
    /// <summary>
    /// A bare item without a Cmd, so that it can be set into the items list of any message. Its
    /// EquipSpot makes it something that can be worn.
    /// </summary>
    const string Sword =
        """{"ID":1002,"Name":"Sword","ItemType":6,"EquipSpot":2,"Level":1,"StackSize":1,"CharItemID":7,"Quantity":1,"MobileCompatibility":2,"Bundle":{"ID":21,"Filename":"items/weapons.ostrel3d","VersionContent":1},"PrefabName":"sword","ItemPattern":{"Name":"Ember","EquipSpot":2}}""";

    public ItemAnswerTests() => EnterAndBeGreeted();

    static Inventory Bag => Entity.myPlayerData.playerInventory;

    [Fact]
    public void A_purchase_counts_for_a_quest_and_leaves_an_open_question_open()
    {
        server.Send("""{"Cmd":"questData","questsAccepted":[9],"TrackedID":9,"quests":[{"QuestID":9,"Name":"Lunch","turnin":[{"RefIDs":"1052","Quantity":1,"Name":"Big Soup","QOID":90}]}]}""");
        game.Until(static () => UIQuestTracker.Instance!.item.TextMessage.Text.Contains("0/1 Big Soup"), "the quest");
        // This question has nothing to do with the purchase. It must outlast the answer, whose
        // Show flag asks for news of its own.
        game.Do(static () => UIConfirmation.Ask("Party", "Join Marla?", "Yes", null, "No"));
        server.Send("""{"Cmd":"buyItem","Success":true,"Show":true,"Cost":9,"item":{"ID":1052,"Name":"Big Soup","StackSize":50,"CharItemID":8,"Quantity":1}}""");
        game.Until(static () => UIQuestTracker.Instance!.item.TextMessage.Text.Contains("Ready to turn in"), "the quest to be ready");
        game.Frames(5);
        // The Cost of 9 is taken off by the client, which leaves 41 of 50 gold. The success is
        // told as a notice and not in a box that would replace the question.
        Assert.Equal((41, true, "Purchase successful!"),
            (Entity.myPlayerData.Info!.Gold, UIConfirmation.instance != null, UINotify.messageText!.Text));
    }

    [Fact]
    public void The_day_on_which_premium_items_sell_well_is_one_of_the_server()
    {
        // There it is 2026-06-01, 13:02.
        string Bought(int id, string date) =>
            $$"""{"ID":{{id}},"Name":"Hat","ItemType":44,"StackSize":1,"CharItemID":{{id}},"Quantity":1,"Coins":true,"Cost":100,"purchaseDate":"{{date}}"}""";
        // These two dates carry a zone and are therefore measured against the real clock, 23 and
        // 25 hours back. The nine-hour offset shows that the zone is read and not dropped.
        string utc = DateTime.UtcNow.AddHours(-23).ToString("s"),
            here = DateTimeOffset.Now.ToOffset(TimeSpan.FromHours(9)).AddHours(-25).ToString("yyyy-MM-ddTHH:mm:sszzz");
        // The first two dates have no zone and count as server time: 14:00 the day before is 23
        // hours and 2 minutes back, 12:00 is 25 hours and 2 minutes.
        Tell($$"""{"Cmd":"addItems","items":[{{Bought(1, "2026-05-31T14:00:00")}},{{Bought(2, "2026-05-31T12:00:00")}},{{Bought(3, utc + "Z")}},{{Bought(4, here)}}]}""");
        // Within a day of the purchase an item bought for 100 coins sells for 90, later for 25.
        Assert.Equal([90, 25, 90, 25], new[] { 1, 2, 3, 4 }.Select(static id => Bag[id]!.getSellValue()));
    }

    [Fact]
    public void The_server_may_open_the_bank_and_refuse_clothes_without_an_answer()
    {
        // The client has asked for neither the bank nor the move, and must follow both all the
        // same.
        server.Send($$"""{"Cmd":"LoadBank","items":[{{Sword}}]}""");
        game.Until(static () => GameWindows.Find<UIBank>() != null, "the bank");
        server.Send("""{"Cmd":"BankToInv","bankID":1002}""");
        game.Until(static () => Bag[1002] != null, "the sword");

        game.Do(static () => ItemPreviewNew.Open(Bag[1002]!));
        game.Do(static () => ItemPreviewNew.current!.ActionClicked());
        // The first click has sent equipItem and no reply is laid down, so this one and the one
        // after the detour must send nothing.
        game.Do(static () => ItemPreviewNew.current!.ActionClicked());
        // Whoever looks at something else meanwhile finds the button as it was.
        game.Do(static () => ItemPreviewNew.Open(Bag[1051]!));
        game.Do(static () => ItemPreviewNew.Open(Bag[1002]!));
        game.Do(static () => ItemPreviewNew.current!.ActionClicked());
        Assert.False(ItemPreviewNew.current!.btnAction.IsUsable);
        // Long enough for the unanswered request to run out, which makes the button usable again
        // without a second request having been sent.
        game.Frames(260);
        Assert.Equal((1, true), (server.Times("equipItem"), ItemPreviewNew.current!.btnAction.IsUsable));
        game.Do(static () => ItemPreviewNew.current!.ActionClicked());
        game.Until(() => server.Times("equipItem") == 2, "the second try");
    }

    [Fact]
    public void What_is_put_on_during_the_question_is_not_deleted()
    {
        Tell($$"""{"Cmd":"addItems","items":[{{Sword}}]}""");
        game.Do(static () => ItemPreviewNew.Open(Bag[1002]!));
        game.Do(static () => ItemPreviewNew.current!.DeleteClicked());
        // The sword was not worn when the question was asked, so the check has to be made again
        // when Yes is clicked.
        game.Do(static () => Bag.EquipItem(Bag[1002]!));
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(static () => UIMessageBox.instance?.TextMessage.Text == "You can not delete equipped Items", "the refusal");
        Assert.False(server.HasHeard("removeItem"));
    }

    [Fact]
    public void Who_moves_house_hears_no_complaint()
    {
        // The reply to equipItem carries another Cmd. It must still end the wait for equipItem, or
        // the player would later be told that no answer came.
        server.Answer("equipItem", """{"Cmd":"equipHouse","ItemID":1081,"Msg":"Welcome home."}""");
        game.Do(static () => PendingRequests.Send(new RequestEquipItem(1081)));
        game.Until(static () => UIMessageBox.instance?.TextMessage.Text == "Welcome home.", "the news");
        Assert.False(PendingRequests.IsPending("equipItem"));
    }

    /// <summary>Of ten slots, three soups take one, and nine hats the others.</summary>
    [Theory]
    [InlineData(77, 0, 0, false)]
    [InlineData(77, 1051, 2, false)]
    [InlineData(77, 1051, 3, true)]
    [InlineData(77, 1, 1, true)]
    [InlineData(1051, 0, 0, true)]
    public void A_full_bag_takes_what_needs_no_slot_more(int offered, int given, int quantity, bool isBought)
    {
        // The nine hats cannot be stacked and have no place to be worn in, so giving one away
        // raises no question that would hold up the purchase.
        Tell($$"""{"Cmd":"addItems","items":[{{string.Join(',', Enumerable.Range(1, 9).Select(static id =>
            $$"""{"ID":{{id}},"Name":"Hat","ItemType":6,"StackSize":1,"CharItemID":{{id}},"Quantity":1}"""))}}]}""");
        // Item 77 needs a slot of its own, while another 1051 fits on the stack of three soups,
        // whose limit is 50.
        var offer = new ShopItem { ID = offered, ItemType = offered == 1051 ? iType.Spellstone : iType.Sword, StackSize = 50, shopID = 13 };
        // What is given in return counts only if it empties a slot: two of three soups leave the
        // stack there, three soups or a hat free the place.
        if (given > 0) offer.turnins = [new() { ItemID = given, quantity = quantity }];
        game.Do(() => Shop.buyItem(offer));
        game.Frames(5);
        // A purchase that is refused on the client sends nothing, so the pending mark tells the
        // two outcomes apart.
        Assert.Equal(isBought, PendingRequests.IsPending("buyItem"));
    }

    [Fact]
    public void What_the_player_cannot_equip_yet_is_bought_only_after_a_question()
    {
        var offer = new ShopItem { ID = 77, Name = "Plate", ItemType = iType.Armor, EquipSpot = EquipSpots.Armor, Level = 5, shopID = 13 };
        Assert.Contains("You can equip it from level 5.", ItemWords.Price(offer));
        // No comes first, because after Yes the request would be pending and the next round could
        // prove nothing.
        foreach (bool buys in new[] { false, true })
        {
            game.Do(() => Shop.buyItem(offer));
            Assert.Equal("You can equip it from level 5. Buy Plate all the same?", UIConfirmation.instance!.textMessage.Text);
            game.Do(buys ? UIConfirmation.instance.ClickYes : UIConfirmation.instance.ClickNo);
            game.Frames(5);
            Assert.Equal(buys, PendingRequests.IsPending("buyItem"));
        }
    }

    [Fact]
    public void What_could_be_worn_is_given_away_only_after_a_question()
    {
        // The EquipSpot makes the difference: giving away a thing that cannot be worn is not asked
        // about.
        Tell("""{"Cmd":"addItems","items":[{"ID":5,"Name":"Old Hat","ItemType":18,"EquipSpot":3,"StackSize":1,"CharItemID":5,"Quantity":1}]}""");
        var offer = new ShopItem { ID = 77, Name = "New Hat", ItemType = iType.Armor, shopID = 13, turnins = [new() { ItemID = 5, quantity = 1 }] };
        game.Do(() => Shop.buyItem(offer));
        Assert.Equal("Give Old Hat for New Hat?", UIConfirmation.instance!.textMessage.Text);
        Assert.False(PendingRequests.IsPending("buyItem"));
    }

    [Fact]
    public void A_refusal_is_read_before_the_window_in_which_the_player_has_pressed()
    {
        game.Do(static () => GameWindows.Open<UIInventory>());
        Tell("""{"Cmd":"Attack","Caster":"p:5","Nodes":[],"Slot":-1,"StatusCode":0,"Error":"You are full already."}""");
        // The refusal must appear as a notice although a window is open, and not wait until that
        // window is closed.
        Assert.Equal("You are full already.", UINotify.messageText!.Text);
    }

    [Fact]
    public void All_loot_is_discarded_only_after_a_question_that_names_it()
    {
        game.Do(static () => Find(1, 2));
        game.Do(static () => GameWindows.Open<UILoot>()!.discardAllBtn.Click());
        Assert.Contains("discard Find, Find?", UIConfirmation.instance!.textMessage.Text);
        // What is won meanwhile is not lost with it.
        game.Do(static () => Find(3));
        game.Do(UIConfirmation.instance.ClickYes);
        game.Frames(5);
        Assert.Contains("discard Find, Find, Find?", UIConfirmation.instance!.textMessage.Text);
        Assert.False(server.HasHeard("bulkOperation"));
        game.Do(UIConfirmation.instance.ClickYes);
        game.Until(() => server.HasHeard("bulkOperation"), "the end of the loot");
    }

    /// <summary>
    /// ID and LootID are the same number, so the entry for 1 is found as (1, 1).
    /// </summary>
    static void Find(params int[] ids) =>
        Loot.Bag.AddItems(ids.Select(static id => new InventoryItem { ID = id, LootID = id, Name = "Find" }));

    [Theory]
    [InlineData("Your bag is full.", 1, true)]
    [InlineData("It is gone.", 0, false)]
    public void A_find_whose_first_answer_is_lost_leaves_the_loot_only_when_it_is_gone(string refusal, int left, bool isTold)
    {
        game.Do(static () => Find(1));
        game.Do(static () => Loot.MoveToInv(Loot.Bag.Find(1, 1)!));
        // The first getDrop gets no answer and the client asks again by itself. The refusal below
        // may thus mean that the first one had already worked.
        game.Until(() => server.Times("getDrop") == 2, "the second question");
        Tell($$"""{"Cmd":"getLoot","message":"{{refusal}}","ItemID":1,"LootID":1}""");
        // With a full bag the find is still there, so it stays and the player is told. If it is
        // gone, the entry goes too, and the player, who may well have received it, hears nothing.
        Assert.Equal((left, isTold), (Loot.Bag.getLootCount(), UINotify.messageText!.Text == refusal));
    }

    [Fact]
    public void Keeping_all_takes_no_more_than_the_server_says_whatever_was_lost_before()
    {
        game.Do(static () => Find(1, 2));
        game.Do(static () => Loot.Bag.LootAll());
        // Lets the unanswered request run out, so that LootAll can be sent again.
        game.Frames(260);
        server.Answer("bulkOperation", """{"Cmd":"bulkOperation","Success":true,"IsLootAll":true,"consumedLoot":[{"ID":1,"LootID":1}]}""");
        game.Do(static () => Loot.Bag.LootAll());
        // Only entry 1 is named as taken. Entry 2 may have been taken by the lost request, so the
        // client asks about it and keeps it until the answer comes.
        game.Until(() => server.HasHeard("getDrops"), "the question about the other one");
        Assert.Equal(1, Loot.Bag.getLootCount());
        Tell("""{"Cmd":"getLoot","message":"It is gone.","ItemID":2,"LootID":2}""");
        Assert.False(Loot.Bag.hasLoot());
    }
}
