using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Items;

public sealed class ItemPageTests
{
    [Theory]
    [InlineData(iType.Sword, 1234, false, "<color=#FFFFFF>1,234</color><color=#FFC023>g</color> Price")]
    [InlineData(iType.Sword, 60, true, "<color=#FFFFFF>60</color><color=#FFC023></color> Price")]
    [InlineData(iType.Trait, 1, false, "<color=#FFFFFF>1</color><color=#FFC023> Gem Slot</color>")]
    [InlineData(iType.Trait, 2, false, "<color=#FFFFFF>2</color><color=#FFC023> Gem Slots</color>")]
    public void Prices_name_what_is_paid(iType type, int cost, bool coins, string text) =>
        Assert.Equal(text, ItemWords.Price(new Item { ItemType = type, Cost = cost, Coins = coins }));

    [Theory]
    [InlineData(EquipSpots.Weapon, 0, "Old\u00a0 \nITEM ART NOT CONVERTED")]
    [InlineData(EquipSpots.Weapon, 1, "Old\n \nART PARTIALLY CONVERTED")]
    [InlineData(EquipSpots.None, 0, "Old")]
    [InlineData(EquipSpots.Weapon, 0, "Old", iType.Pattern)]
    public void Missing_art_is_named(EquipSpots spot, int compatibility, string text, iType type = iType.Sword) =>
        Assert.Equal(text.Replace("\u00a0", " \n"),
            ItemWords.Description(new Item { Description = "Old", ItemType = type, EquipSpot = spot,
                MobileCompatibility = compatibility }));

    [Fact]
    public void A_find_is_compared_with_the_own_copy()
    {
        Entity.myPlayerData = new() { playerInventory = new([new() { ID = 5, ItemPattern = new() { STR = 9, LUK = 10 } }]) };
        var window = Templates.Make("UI/EnhancementCompare")!.Get<EnhCompare>()!;
        window.Init(new() { ID = 5, ItemPattern = new() { STR = 12, LUK = 4 } });
        Assert.Equal(["Strength: 12(+3)", "Endurance: 0(+0)", "Dexterity: 0(+0)", "Intelligence: 0(+0)", "Wisdom: 0(+0)", "Luck: 4(-6)"],
            window.LootStats.Select(static label => label.Text));
        Assert.Equal("Luck: 10", window.ItemStats[5].Text);
    }

    static ItemPreviewNew Page => ItemPreviewNew.current!;

    [Fact]
    public void An_own_item_is_worn_powered_up_and_deleted_from_its_page()
    {
        using var run = new GameRun();
        run.Enter("StaffRowan");
        var sent = new List<string>();
        Tellum.RawRequestSent.Add(sent.Add);
        var bag = Entity.myPlayerData.playerInventory;
        int Sent(string cmd) => sent.Count(line => line.Contains($"\"{cmd}\""));
        void Get(int id)
        {
            run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("item", id.ToString())));
            run.Until(() => bag[id] != null, "the item to come");
        }
        void Open(int id) => run.Do(() => ItemPreviewNew.Open(bag[id]!));
        try
        {
            run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("level", "10")));
            foreach (int id in (int[])[1008, 1025, 1005, 1006, 1027]) Get(id);

            // After a fight the refused press is repeated. A second press must not undo the first.
            Open(1027);
            run.Do(static () => { Entity.mainPlayer!.currentState = Entity.State.Combat; Page.ActionClicked(); });
            Assert.Equal((0, true), (Sent("equipItem"), UIManager.IsDialogOpen));
            run.Do(static () => Entity.mainPlayer!.currentState = Entity.State.Alive);
            run.Do(() => { Page.ActionClicked(); Page.ActionClicked(); });
            run.Until(() => Page.ButtonLabel.Text == "Unequip", "the cape to be worn");
            Assert.Equal((1, 0, false), (Sent("equipItem"), Sent("unequipItem"), Page.DeleteButtonGO.Get<Button>()!.Interactable));
            run.Do(Page.ActionClicked);
            run.Until(() => Page.ButtonLabel.Text == "Equip", "the cape to be taken off");

            // Its page comes back with the gem.
            Open(1008);
            Assert.Equal(("Power Up", true), (Page.ButtonLabel.Text, Page.gemPanel.noEnhance.IsActive));
            run.Do(Page.ActionClicked);
            run.Until(() => bag[1008]!.ItemPattern != null, "the gem to come");
            run.Until(() => Page.gemPanel.enhGO.IsActiveInScene, "the page with the gem");
            run.Frames(20);
            Assert.Equal("Equip", Page.ButtonLabel.Text);

            // "Yes" is about what the question named.
            Open(1005);
            run.Do(Page.DeleteClicked);
            Open(1006);
            run.Do(() => UIConfirmation.instance!.ClickYes());
            run.Until(() => bag[1005] == null, "the item to be deleted");
            run.Frames(5);
            Assert.Equal((true, bag[1006]!.Name), (Page.IsAlive(), Page.itemName.Text));
        }
        finally { Tellum.RawRequestSent.Remove(sent.Add); }
    }

    [Fact]
    public void A_controller_deletes_nothing_with_one_button_alone()
    {
        using var run = new GameRun();
        run.Enter("StaffRowan");
        var bag = Entity.myPlayerData.playerInventory;
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("item", "1061")));
        run.Until(() => bag[1061] != null, "something that nobody can wear");
        Press("dpad/up");
        run.Do(() => ItemPreviewNew.Open(bag[1061]!));
        Press("buttonSouth");
        Assert.False(UIManager.IsDialogOpen);
        Press("dpad/left");
        Press("buttonSouth");
        Assert.True(UIManager.IsDialogOpen);

        void Press(string button)
        {
            run.Frames(3);
            FakeDevices.Press($"<Gamepad>/{button}");
            run.Frames(3);
            FakeDevices.Release($"<Gamepad>/{button}");
            run.Frames(3);
        }
    }

    [Fact]
    public void Loot_leaves_its_bag_although_the_answer_is_lost()
    {
        using var run = new GameRun();
        run.Enter("StaffRowan");
        run.Do(() => Tellum.Instance!.sendRequest(new RequestJoin("loot", "any", "3")));
        run.Until(() => Loot.Bag.getLootCount() == 3, "the loot");
        run.Trouble("lose=getLoot");
        run.Do(() => Loot.MoveToInv(Loot.Bag.getLootList()[0]));
        run.Frames(225);
        run.Trouble("off");
        run.Until(() => Loot.Bag.getLootCount() == 2, "the second question");

        run.Trouble("lose=bulkOperation");
        run.Do(() => Loot.Bag.LootAll());
        run.Frames(270);
        run.Trouble("off");
        Assert.Equal(2, Loot.Bag.getLootCount());
        run.Do(() => Loot.Bag.LootAll());
        run.Until(() => !Loot.Bag.hasLoot(), "the empty bag");
        // The square greets new players meanwhile; nobody tells of a fault.
        Assert.True(!UINotify.Instance!.VisibleGameObject!.IsActive
            || UINotify.messageText!.Text.StartsWith("Marla is waving", StringComparison.Ordinal), UINotify.messageText?.Text);
    }

    [Fact]
    public void A_late_archive_does_not_replace_the_picture_of_the_next_item()
    {
        using var run = new GameRun();
        run.Enter();
        run.Trouble("archives=slow&archivename=suncape");
        var cape = new InventoryItem
        {
            Name = "Cape",
            EquipSpot = EquipSpots.Back,
            ItemType = iType.Cape,
            MobileCompatibility = 2,
            Bundle = new("items/suncape.ostrel3d") { VersionContent = 1 },
        };
        var axe = new InventoryItem
        {
            Name = "Axe",
            EquipSpot = EquipSpots.Weapon,
            ItemType = iType.Axe,
            MobileCompatibility = 2,
            PrefabName = "axe",
            Bundle = new("items/weapons.ostrel3d") { VersionContent = 1 },
        };
        run.Do(() => ItemPreviewNew.Open(cape)!.pSprite.setup(axe));
        var picture = Page.pSprite;
        run.Until(() => picture.img.Sprite?.Name == "axe", "the axe to be seen");
        run.Frames(300);
        Assert.Equal(("axe", 1, false), (picture.img.Sprite?.Name, picture.img.Color.A, picture.rTexture.Object.IsActive));
        run.Do(() => picture.setup(cape));
        run.Until(() => picture.rTexture.Object.IsActive, "the cape to be seen");
        Assert.Equal(0, picture.img.Color.A);
    }
}
