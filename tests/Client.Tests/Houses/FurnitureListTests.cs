using Everglow.Assets;
using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Houses;
using Everglow.Hud;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Houses;

/// <summary>The window "Furniture", in town and beside a room.</summary>
public sealed class FurnitureListTests : IDisposable
{
    const int Cottage = 1081, Tree = 1083, Crates = 1084, Sign = 1086, Rooftop = 1089;

    readonly GameRun game = new();

    public FurnitureListTests() => game.Enter("Staffan");
    public void Dispose() => game.Dispose();

    static UIHouseMenu Menu => Scenes.First<UIHouseMenu>()!;

    /// <summary>What the list shows, row by row.</summary>
    static List<InventoryListItemHouse> Shown()
    {
        var found = new List<InventoryListItemHouse>();
        Menu.il.Object.GetAllBelow(found);
        return found;
    }

    static InventoryListItemHouse Slot(int id) => Shown().Find(slot => slot.thing!.ID == id)!;

    void Own(params (int ID, int Quantity)[] things)
    {
        foreach (var (id, quantity) in things)
            game.Do(() => Tellum.Instance!.sendRequest(new Request("cmd", ["item", $"{id}", $"{quantity}"])));
        game.Until(() => things.All(static thing => Entity.myPlayerData.houseItems.Exists(item => item.ID == thing.ID)), "the things");
    }

    [Fact]
    public void Tabs_and_search_choose_from_all_that_the_player_owns()
    {
        Own((Cottage, 1), (Crates, 3), (Tree, 1), (Sign, 1));
        game.Do(static () => GameWindows.Open<UIHouseMenu>());
        (TabType Tab, string Search, string Names)[] cases =
        [
            // Away from home one looks for a house.
            (TabType.House, "", "Wick Cottage"), (TabType.All, "", "Blossom Tree, Crates, Old Sign"), (TabType.WallItem, "", "Old Sign"),
            (TabType.FloorItem, "CRATE", "Crates"), (TabType.WallItem, "CRATE", ""),
        ];
        foreach (var (tab, search, names) in cases)
        {
            game.Do(() =>
            {
                Menu.tabs.TabClicked(tab);
                Menu.searchField.Text = search;
            });
            Assert.Equal(names, string.Join(", ", Shown().Select(static slot => slot.itemName.Text)));
        }
        Assert.Equal("<color=#B8B8B8>6 / 60</color> House Items", Menu.itemCountText.Text);
    }

    [Fact]
    public void Pictures_that_nobody_waits_for_any_more_keep_no_archive()
    {
        Own((Cottage, 1), (Crates, 1), (Sign, 1));
        string archive = AssetBundleLoader.GetUrl(Entity.myPlayerData.houseItems[1].Bundle)!;
        game.Do(static () => GameWindows.Open<UIHouseMenu>());
        // Each tab shows other things in the same places, before and after the archive is there.
        for (int i = 0; i < 20; i++) game.Do(() => Menu.tabs.TabClicked(i % 2 == 0 ? TabType.WallItem : TabType.FloorItem));
        game.Until(() => AssetBundleManager.IsLoaded(archive), "a picture");
        for (int i = 0; i < 20; i++) game.Do(() => Menu.tabs.TabClicked(i % 2 == 0 ? TabType.WallItem : TabType.FloorItem));
        game.Do(static () => GameWindows.Close<UIHouseMenu>());
        game.Frames(5);
        Assert.False(AssetBundleManager.IsLoaded(archive));
    }

    [Fact]
    public void Who_has_no_house_learns_where_to_buy_one()
    {
        Own((Crates, 1));
        game.Do(static () => Scenes.First<UIMiniMenu>()!.OpenHouseInventory());
        Assert.Equal((null, "No House"), (GameWindows.Find<UIHouseMenu>(), UIMessageBox.instance?.TitleText?.Text));
        game.Do(static () => UIMessageBox.instance!.Object.DestroyNow());
        Own((Cottage, 1));
        game.Do(static () => Scenes.First<UIMiniMenu>()!.OpenHouseInventory());
        Assert.NotNull(GameWindows.Find<UIHouseMenu>());
    }

    [Fact]
    public void The_mark_of_the_house_follows_the_move()
    {
        Own((Cottage, 1), (Rooftop, 1));
        game.Do(static () => GameWindows.Open<UIHouseMenu>());
        Assert.Equal((true, false), (Slot(Cottage).equipped.IsActive, Slot(Rooftop).equipped.IsActive));
        game.Do(static () => Slot(Rooftop).Clicked());
        game.Do(static () => UIConfirmation.instance!.BtnYes.Click());
        game.Until(static () => Slot(Rooftop).equipped.IsActive, "the move");
        Assert.False(Slot(Cottage).equipped.IsActive);
    }

    [Fact]
    public void A_click_puts_furniture_into_the_room_until_none_is_left()
    {
        Own((Cottage, 1), (Crates, 2));
        game.Do(static () => Tellum.Instance!.sendRequest(new RequestHouse()));
        game.Until(static () => HouseUICanvasController.Instance != null, "the house");
        game.Do(static () => HouseUICanvasController.Instance!.EnterEditMode());
        game.Until(static () => Slot(Crates).IsLoaded, "the picture");
        for (int i = 0; i < 3; i++) game.Do(static () => Slot(Crates).Clicked());
        game.Frames(2);
        Assert.Equal((2, "2 / 2"), (HouseItemManager.Instance!.GetPlacedCount(Crates), Slot(Crates).quantity.Text));
        Assert.Contains("You have no more of that item.", Scenes.Find("QuestRewardText(Clone)")!.GetBelow<TextLabel>()!.Text);
        game.Until(static () => Scenes.First<HouseItemInstance>() != null, "the crates");
        game.Do(static () => HouseItemManager.Instance!.RemoveItem(Scenes.First<HouseItemInstance>()!));
        Assert.Equal("1 / 2", Slot(Crates).quantity.Text);
    }
}
