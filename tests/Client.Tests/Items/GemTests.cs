/*
 * Runs the gem window, PatternPreview, through whole client runs and checks both what it shows and
 * what the bag holds afterwards. The two theories only call GemWords; each fact starts its own
 * GameRun, enters, fills the bag by requests or by hand, and then works on the window through
 * run.Do. Answers come later than the clicks that ask for them, so a step that needs one waits for
 * it with run.Until. Window and Bag read shared static state anew at each use, because windows
 * close and gems change hands in the middle of a run.
 */
using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Items;

public sealed class GemTests
{
    /// <summary>
    /// Sword is worn from the start, so the item list opens with it chosen. Asking for BoxedEmber
    /// yields the loose Bright Ember on which the tests work.
    /// </summary>
    const int Sword = 1002, Hatchet = 1010, Edge = 1014, BoxedEmber = 1095;

    static PatternPreview Window => PatternPreview.Instance!;
    static Inventory Bag => Entity.myPlayerData.playerInventory;
    /// <summary>
    /// First throws when no loose gem has the name. Of two with one name it gives the one listed
    /// first, so whoever must tell them apart compares CharPatternID.
    /// </summary>
    static PatternItem Loose(string name) => Bag.GetPatterns().First(gem => gem.pattern!.Name == name);

    /// <summary>
    /// Asks for one thing at a time. A gem does not show up under the ID that was asked for, so a
    /// rise in the number of gems counts as arrival too. An ID that is already in the bag would end
    /// the wait at once.
    /// </summary>
    static void Get(GameRun run, params int[] items)
    {
        foreach (int id in items)
        {
            int before = Bag.PatternCount;
            run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("item", id.ToString())));
            run.Until(() => Bag[id] != null || Bag.PatternCount > before, "the thing to come");
        }
    }

    static void Open(GameRun run, Item item) => run.Do(() => PatternPreview.Open(item));
    static void Open(GameRun run, PatternItem gem) => Open(run, new PatternInventoryItem(gem));

    /// <summary>
    /// Two frames pass before the click, and by then a question must be open, or the null instance
    /// throws.
    /// </summary>
    static void SayYes(GameRun run)
    {
        run.Frames(2);
        run.Do(() => UIConfirmation.instance!.ClickYes());
    }

    /// <summary>
    /// The text runs from the old number to the new one, and the difference is now less before: 8 -
    /// 5 gives a green +3, 5 - 8 a red -3. Equal numbers give the bare number with no arrow.
    /// </summary>
    [Theory]
    [InlineData(8, 5, "5 → 8 (<color=#00FF00>+3</color>)")]
    [InlineData(5, 8, "8 → 5 (<color=#FF0000>-3</color>)")]
    [InlineData(7, 7, "7")]
    public void Stats_are_compared(int now, int before, string text) => Assert.Equal(text, GemWords.FormatStatWithDiff(now, before));

    /// <summary>
    /// Used slots and cost together may reach the maximum but not pass it: 3 + 2 is more than 3 and
    /// is refused, 2 + 1 just fits. Null means that nothing stands in the way.
    /// </summary>
    [Theory]
    [InlineData(2, 3, 3, "This gem needs 2 open slots (3/3 used).")]
    [InlineData(1, 2, 3, null)]
    public void A_trait_needs_open_slots(int cost, int used, int slots, string? why) =>
        Assert.Equal(why, GemWords.TraitRefusal(new ShopItem { ID = 5, Cost = cost }, new Pattern { SlotsUsed = used, MaxSlots = slots }));

    [Fact]
    public void A_gem_is_set_taken_out_and_dusted()
    {
        using var run = new GameRun();
        run.Enter("StaffRowan");
        Get(run, BoxedEmber, Hatchet);
        var ember = Loose("Bright Ember");

        // The first click shows the items, with the worn one chosen; the gem that was in the hatchet is not lost.
        Open(run, ember);
        run.Do(Window.Button_ApplyToAnItem);
        Assert.Equal(Sword, Window.itemList.SelectedItem!.ID);
        run.Do(() => Window.itemList.OnItemClicked.Raise(Bag[Hatchet]!));
        run.Do(Window.Button_ApplyToAnItem);
        // Too low a level is told at once as a notice. The window keeps its gem and its chosen
        // hatchet, so the same press works once the level is 10.
        Assert.Equal("You must be level 5 to apply this enchantment.", UINotify.messageText!.Text);
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("level", "10")));
        run.Until(() => Entity.mainPlayer!.Level == 10, "the level");
        run.Do(Window.Button_ApplyToAnItem);
        run.Until(() => ItemPreviewNew.current != null, "the hatchet with its new gem");
        // The loose gem went in and the one from the hatchet came out, so the count is 1 as
        // before. Both have the same name, and only the changed ID on the next line proves the
        // swap.
        Assert.Equal(("Bright Ember", 1), (Bag[Hatchet]!.ItemPattern!.Name, Bag.PatternCount));
        Assert.NotEqual(ember.CharPatternID, Loose("Bright Ember").CharPatternID);

        // The gem of the item lies over its page.
        run.Do(ItemPreviewNew.current!.EnhClicked);
        Assert.Equal(("Remove Gem", true, false),
            (Window.deleteButton.Text, ItemPreviewNew.current.IsAlive(), Window.ButtonMain.Object.IsActive));
        run.Do(Window.DeleteClicked);
        SayYes(run);
        // The gem that comes out joins the one already loose, which makes 2, and the hatchet is
        // left with a plain gem and not with none.
        run.Until(() => Bag.PatternCount == 2, "the gem to come out");
        run.Until(() => Bag[Hatchet]!.ItemPattern!.Name == "Dull Ember", "a plain gem in its place");

        // A second click while the first one waits dusts nothing else.
        run.Trouble("delay=300");
        var dusted = Loose("Bright Ember");
        Open(run, dusted);
        run.Do(Window.DeleteClicked);
        SayYes(run);
        run.Do(Window.DeleteClicked);
        SayYes(run);
        run.Until(() => PatternPreview.Instance == null, "the window to close");
        // A second dusting would need time to show itself, so more frames run before the count.
        // One gem of the two is left, and the dust is that of a single gem.
        run.Frames(50);
        Assert.Equal((1, 32), (Bag.PatternCount, Entity.myPlayerData.Info!.Dust));
    }

    [Fact]
    public void Staff_improve_gems()
    {
        using var run = new GameRun();
        run.Enter("StaffRowan");
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("gold", "5000")));
        Get(run, BoxedEmber, Edge, 1011, 1012, 1013);
        foreach (int id in (int[])[Edge, 1011, 1012, 1013])
        {
            // The count is taken before sending, so each round waits for its own gem and not for
            // one that came earlier.
            int before = Bag.PatternCount;
            run.Do(() => PendingRequests.Send(new RequestItemDefaultPattern(id)));
            run.Until(() => Bag.PatternCount > before, "a gem to come out");
        }
        // ToList takes a copy first, because dusting removes gems from the collection that is
        // being walked. What is left is the Bright Ember, and the 300 dust pays for everything
        // below.
        foreach (var gem in Bag.GetPatterns().Where(gem => gem.pattern!.Name != "Bright Ember").ToList())
            run.Do(() => PendingRequests.Send(new RequestDustPattern(gem.CharPatternID, -1)));
        run.Until(() => Entity.myPlayerData.Info!.Dust == 300, "the dust");

        // The answer is lost: the button comes free again, and the next press works on what the server has.
        run.Trouble("lose=addItems");
        // The gem keeps this ID through upgrades and rolls, so it can be looked for in the sent
        // request and, at the end, be missed in the bag.
        int id1 = Loose("Bright Ember").CharPatternID;
        Open(run, Loose("Bright Ember"));
        run.Do(Window.UpgradeClicked);
        // Executed straight on the client, as if the server had just announced it. With a quarter
        // off, the price shown is 75, as it would be from 100.
        run.Do(() => new ResponseGemDustDiscount { Percent = 25 }.Execute());
        Assert.Equal("75", Window.upgradeScreen.upDust.Text);
        run.Do(Window.UpgradeConfirmClicked);
        Assert.True(PendingRequests.IsPending("upgradePattern"));
        // No answer ends this wait; the pending mark runs out by itself. Trouble is switched off
        // only afterwards, so that the next answer gets through.
        run.Until(() => !PendingRequests.IsPending("upgradePattern"), "the end of the wait");
        run.Trouble("off");
        run.Do(Window.UpgradeConfirmClicked);
        // The server did carry out the first upgrade, though the client did not hear of it. The
        // second press therefore leads to 2 and not to 1.
        run.Until(() => Loose("Bright Ember").pattern!.Upgrade == 2, "the second upgrade");
        Assert.Equal("+2 (Max)", Window.upgradeScreen.upStep.Text);

        // Cancel goes back one step at a time.
        run.Do(Window.CloseClicked);
        Assert.True(Window.IsAlive() && Window.gemPage.IsActive);

        // A roll whose answer was lost is not paid again, and something else that comes in leaves the choice open.
        int[] old = Loose("Bright Ember").pattern!.Stats;
        run.Trouble("lose=rerollPattern");
        run.Do(Window.RerollClicked);
        SayYes(run);
        run.Until(() => !PendingRequests.IsPending("rerollPattern"), "the end of the wait");
        run.Trouble("off");
        run.Do(Window.RerollClicked);
        SayYes(run);
        run.Until(() => Window.btnTakeNew.Object.IsActive, "the new stats");
        // Of the 300 dust, 240 are gone for two upgrades and one roll. A second payment for the
        // lost roll would leave less.
        Assert.Equal(60, Entity.myPlayerData.Info!.Dust);
        Get(run, 1096);
        run.Frames(5);
        // The new thing refreshes the bag, and the window must not take that for an end of the
        // choice: the button for the new stats stays and the main one stays hidden.
        Assert.True(Window.btnTakeNew.Object.IsActive && !Window.ButtonMain.Object.IsActive);
        run.Do(Window.TakeNewClicked);
        run.Frames(30);
        Assert.True(Window.ButtonMain.Object.IsActive);
        Assert.Equal(old.Sum(), Loose("Bright Ember").pattern!.Stats.Sum());

        // Closing keeps the old stats, after a question.
        var sent = new List<string>();
        run.Do(Window.RerollClicked);
        SayYes(run);
        run.Until(() => Window.btnTakeNew.Object.IsActive, "the new stats");
        // Listening starts only after the roll has come, so the list holds just what closing the
        // window sends.
        Tellum.RawRequestSent.Add(sent.Add);
        run.Do(Window.CloseClicked);
        SayYes(run);
        run.Frames(2);
        Tellum.RawRequestSent.Remove(sent.Add);
        // Single fails if the choice was sent twice or not at all.
        Assert.Contains($"\"rerollPatternChoice\",\"Params\":[\"-1\",\"{id1}\",\"0\"]",
            Assert.Single(sent, static line => line.Contains("rerollPatternChoice")));
        Open(run, Loose("Bright Ember"));

        // The gem in an item takes over the upgrades, and the old one is gone.
        Get(run, Hatchet);
        run.Do(Window.TransferClicked);
        run.Do(() => Window.itemList.OnItemClicked.Raise(Bag[Hatchet]!));
        Assert.Equal("Move upgrades to \"Hatchet of Second Thoughts\"  (becomes +2)", Window.origItemName.Text);
        run.Do(Window.Button_ApplyToAnItem);
        SayYes(run);
        // The hatchet's own gem receives the +2, and the gem that gave it is used up, so its ID
        // finds nothing any more.
        run.Until(() => Bag[Hatchet]!.ItemPattern!.Upgrade == 2, "the upgrades to move");
        Assert.Null(Bag.getPattern(id1));
    }

    [Fact]
    public void Players_see_no_upgrades()
    {
        using var run = new GameRun();
        run.Enter();
        // The gem has an upgrade left, 1 of 2, and a price for a roll. Nothing about the gem
        // itself hides the buttons; it is the plain player, entered without a staff name.
        var gem = new PatternItem
        {
            CharPatternID = 5,
            pattern = new() { Name = "Ember", EquipSpot = EquipSpots.Weapon, Upgrade = 1, MaxUpgrade = 2, RerollDust = 5,
                MaxStats = new() { STR = 9 } },
        };
        run.Do(() => Bag.addPattern(gem));
        Open(run, gem);
        Assert.Equal((false, false, false, false, false, true), (Window.btnUpgrade.Object.IsActive, Window.btnTransfer.Object.IsActive,
            Window.btnReroll.Object.IsActive,
            Window.btnHelp.Object.IsActive, Window.gemInfoLabel.Object.IsActive, Window.btnShowMax.Object.IsActive));
        run.Do(Window.ToggleShowMax);
        // STR stands first among the numbers, so the 9 can only come from MaxStats.
        Assert.Equal("9", Window.stats.numbers[0].Text);
    }

    [Fact]
    public void A_gem_in_the_loot_bag_can_be_kept_or_dusted()
    {
        using var run = new GameRun();
        run.Enter();
        // The find lies in the loot and not in the bag, and this turns the buttons into Keep and
        // Dust. ID and LootID together name the entry when it is removed.
        var found = new InventoryItem
        {
            ID = 2_000_005,
            LootID = 4,
            ItemType = iType.Pattern,
            EquipSpot = EquipSpots.Weapon,
            Name = "Ember",
            ItemPattern = new() { Name = "Ember", EquipSpot = EquipSpots.Weapon },
        };
        run.Do(() => Loot.Bag.AddItem(found));
        Open(run, found);
        Assert.Equal(("Keep", "Dust", true, true),
            (Window.keepButton.Text, Window.deleteButton.Text, Window.keepButton.Object.IsActive, Window.deleteButton.Object.IsActive));
        // Once its loot entry is gone the window has nothing left to decide on, and it closes
        // without waiting for a frame.
        run.Do(() => Loot.Bag.removeLoot(found.ID, found.LootID));
        Assert.Null(PatternPreview.Instance);
    }

    [Fact]
    public void Gems_and_traits_are_bought_for_an_item()
    {
        const int EmberOffer = 120, MannersOffer = 123;
        const string Token = "104072";
        using var run = new GameRun();
        run.Enter("StaffRowan");
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("gold", "500")));
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("item", Token, "10")));
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("level", "10")));
        // Only the last of the three requests is waited for, so the test counts on the gold and
        // the tokens coming before the level.
        run.Until(() => Entity.mainPlayer!.Level == 10, "the level");
        shopData? shop = null;
        run.Do(() => PendingRequests.Send(new RequestLoadShop(10), answer => shop = answer!.shop));
        run.Until(() => shop != null, "the shop");
        // Works only after the shop has come. The preview must be gone right after the click,
        // since PatternPreview takes over the purchase.
        void Buy(int offer)
        {
            run.Do(() => ItemPreviewNew.Open(shop!.items!.Find(it => it.ShopItemID == offer)!, ItemPreviewNew.previewMode.Buy));
            run.Do(ItemPreviewNew.current!.ActionClicked);
            Assert.Null(ItemPreviewNew.current);
        }

        // The answer comes twice, but the player pays once.
        run.Trouble("twice=buyPattern");
        int gold = Entity.myPlayerData.Info!.Gold;
        Buy(EmberOffer);
        // One press is enough here, unlike with a gem from the bag: after a purchase click the
        // list is already open, with the worn sword chosen.
        run.Do(Window.Button_ApplyToAnItem);
        run.Frames(2);
        Assert.Equal("Buy Bright Ember for 110 Gold and apply it to Plain Good Sword? Its stats are rolled when you buy.",
            UIConfirmation.instance!.textMessage.Text);
        SayYes(run);
        run.Until(() => Bag[Sword]!.ItemPattern!.Name == "Bright Ember", "the gem in the sword");
        // These frames leave room for the second copy of the answer, which must not take another
        // 110 gold.
        run.Frames(5);
        Assert.Equal((gold - 110, 0), (Entity.myPlayerData.Info.Gold, Bag.PatternCount));

        // What a trait costs are slots, never gold.
        Buy(MannersOffer);
        run.Do(() => Window.itemList.OnItemClicked.Raise(Bag[Sword]!));
        Assert.Equal("Apply to \"Plain Good Sword\"  (0/2 slots used)", Window.origItemName.Text);
        run.Do(Window.Button_ApplyToAnItem);
        SayYes(run);
        // The trait fills both free slots, from 0/2 to 2 used. Removing it below brings the number
        // back to 0.
        run.Until(() => Bag[Sword]!.ItemPattern!.SlotsUsed == 2, "the trait on the gem");
        Assert.Equal(gold - 110, Entity.myPlayerData.Info.Gold);
        Open(run, Bag[Sword]!);
        // For a gem that sits in an item with a trait, this button takes the trait off.
        run.Do(Window.KeepPattern);
        SayYes(run);
        run.Until(() => Bag[Sword]!.ItemPattern!.SlotsUsed == 0, "the trait to be removed");

        // The gem of the sword would leave it for the gem bag.
        run.Do(static () =>
        {
            // Fills each gem slot, with an ID of its own for every filler, from -1 downwards.
            for (int i = 1; i <= Inventory.GemSlots; i++) Bag.addPattern(new() { CharPatternID = -i, pattern = new() });
        });
        Buy(EmberOffer);
        run.Do(Window.Button_ApplyToAnItem);
        // The refusal comes before the question, so no confirmation is open and nothing is paid.
        Assert.Equal(("Your gem inventory is full.", null), (UINotify.messageText!.Text, UIConfirmation.instance));
    }
}
