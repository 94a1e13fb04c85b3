using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Houses;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Houses;

/// <summary>A player at home, with a server that stores what a test says.</summary>
public sealed class FurnishingTests : OnBareServer
{
    const int Crates = 1084;
    const string Saved = """{"Cmd":"houseSave","success":true}""";

    static HouseItemManager House => HouseItemManager.Instance!;
    static HouseUICanvasController Controls => HouseUICanvasController.Instance!;
    static List<HouseItemInstance> Pieces
    {
        get
        {
            var all = new List<HouseItemInstance>();
            Scenes.All(all);
            return all;
        }
    }

    string[] LastSaved => server.Heard.FindLast(static one => one.Cmd == "housesave").Words;

    static string LastNotice => Controls.notices.Transform.Children[^1].Object.GetBelow<TextLabel>()!.Text;

    void ComeHome(string plan, bool livesElsewhere = false)
    {
        server.Square = $$"""
            {"Cmd":"AreaJoin","areaName":"cottage-5","strMapName":"cottage","DisplayName":"Wick Cottage","Bundle":{"ID":4,"Filename":"maps/cottage.ostrel3d","VersionContent":1},
             "PrefabName":"cottage","intType":2,"areaId":4,"Frame":"Enter","Pad":"Spawn","houseData":{"unm":"Rowan","sHouseInfo":{{Newtonsoft.Json.JsonConvert.ToString(plan)}},"items":[
              {"ID":1090,"Name":"Another House","ItemType":23,"EquipSpot":8,"Equipped":{{(livesElsewhere ? "true" : "false")}},"Quantity":1,"CharItemID":2,"PrefabName":"another"},
              {"ID":1081,"Name":"Wick Cottage","ItemType":23,"EquipSpot":8,"Equipped":{{(livesElsewhere ? "false" : "true")}},"Quantity":1,"CharItemID":1,"PrefabName":"cottage"},
              {"ID":1084,"Name":"Crates","ItemType":25,"EquipSpot":9,"Quantity":9,"CharItemID":3,"PrefabName":"crates","Bundle":{"ID":26,"Filename":"items/furniture.ostrel3d","VersionContent":1} }]} }
            """;
        server.Answer("moveToCell", static words => [$$"""{"Cmd":"CellJoin","Frame":"{{words[0]}}","Pad":"{{words[1]}}","entities":[]}"""]);
        game.Enter();
        game.Until(static () => HouseUICanvasController.Instance != null, "the house");
    }

    void Furnish()
    {
        game.Do(static () => Controls.EnterEditMode());
        Assert.True(HouseItemManager.IsEditMode);
    }

    void Place()
    {
        int before = Pieces.Count;
        game.Do(static () => House.PlaceNewItem(Entity.myPlayerData.houseItems.Find(static item => item.ID == Crates)!));
        game.Until(() => Pieces.Count > before, "the crates");
    }

    [Fact]
    public void One_bad_piece_neither_empties_the_room_nor_gets_lost()
    {
        ComeHome("""{"Enter":[{"ItemID":1084,"x":1.5,"scaleX":-1,"scaleY":1,"zOrder":0,"layerName":"BGMid"},{"ItemID":"?","x":3},{"ItemID":77},null],"Garden":null}""");
        game.Until(static () => Pieces.Count == 1, "the crates");
        Assert.Equal("HouseItem_1084_0", Pieces[0].Object.Name);
        Furnish();
        Assert.False(House.IsDirty);
        game.Do(static () => Controls.OnSaveClicked());
        game.Until(() => server.HasHeard("housesave"), "the plan");
        Assert.Equal(["1081", "Enter",
            """[{"ItemID":1084,"x":1.5,"scaleX":-1.0,"scaleY":1.0,"zOrder":0,"layerName":"BGMid"},{"ItemID":"?","x":3},null]"""],
            LastSaved);
    }

    [Fact]
    public void A_guest_who_is_still_on_the_way_finds_what_was_saved_meanwhile()
    {
        ComeHome("");
        var house = JObject.Parse(server.Square)["houseData"]!;
        house["sHouseInfo"] = """{"Enter":[{"ItemID":1084,"x":1.5}]}""";
        Tell(server.Square, $$"""{"Cmd":"houseSave","success":true,"houseData":{{house}}}""");
        game.Until(static () => Pieces.Count == 1, "the crates");
    }

    [Fact]
    public void Another_players_game_cannot_cover_the_screen_with_furniture()
    {
        game.Expect("too much covers the screen");
        string piece = """{"ItemID":1084,"x":2,"scaleX":-25,"scaleY":1e9,"zOrder":2000000000}""";
        ComeHome($$"""{"Enter":[{{string.Join(',', Enumerable.Repeat(piece, HouseItemManager.MaxItemsPerFrame + 20))}}]}""");
        game.Until(static () => Pieces.Count == HouseItemManager.MaxItemsPerFrame, "the crates");
        game.Frames(20);
        Assert.Equal(HouseItemManager.MaxItemsPerFrame, Pieces.Count);
        Assert.All(Pieces, static it => Assert.Equal((-10, 10, 99), (it.data.scaleX, it.data.scaleY, it.data.zOrder)));
    }

    [Fact]
    public void A_plan_that_makes_no_sense_is_replaced_only_by_clearing_the_house()
    {
        ComeHome("{nonsense");
        game.Do(static () => Controls.EnterEditMode());
        Assert.False(HouseItemManager.IsEditMode);
        server.Answer("housesave", Saved);
        game.Do(static () => Controls.OnClearHouseClicked());
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(static () => House.IsReadable, "the empty house");
        Assert.Equal(["1081", "*", "[]"], LastSaved);
        Furnish();
    }

    [Fact]
    public void An_answer_counts_for_what_was_sent_and_for_the_house_that_it_is()
    {
        ComeHome("");
        Furnish();
        Place();
        TellAndWait("""{"Cmd":"equipHouse","ItemID":1090,"Msg":"You live elsewhere now."}""");
        game.Do(static () => UIMessageBox.instance?.Object.DestroyNow());
        game.Do(static () => Controls.OnSaveClicked());
        game.Until(() => server.HasHeard("housesave"), "the plan");
        Assert.Equal("1081", LastSaved[0]);

        // Moved before the answer comes.
        game.Do(static () => Pieces[0].Object.GetBelow<HouseItemInputRelay>()!.OnWorldDrag(new(3, -4)));
        TellAndWait(Saved);
        Assert.True(HouseItemManager.IsEditMode && House.IsDirty);

        // What is not saved goes back to what is.
        game.Do(static () => Controls.ExitEditMode());
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(static () => Pieces.Count == 1, "the crates");
        Assert.Equal((0f, false), (Pieces[0].Transform.Position.X, HouseItemManager.IsEditMode));
    }

    [Fact]
    public void Who_visits_a_house_of_his_own_saves_that_one_and_not_the_one_he_lives_in()
    {
        ComeHome("", livesElsewhere: true);
        Furnish();
        game.Do(static () => Controls.OnSaveClicked());
        game.Until(() => server.HasHeard("housesave"), "the plan");
        Assert.Equal("1081", LastSaved[0]);
    }

    [Theory, InlineData(true), InlineData(false), InlineData(true, true)]
    public void Whoever_follows_a_summons_is_asked_about_furniture_that_is_not_saved(bool goes, bool isRefused = false)
    {
        string town = server.Square;
        ComeHome("");
        Furnish();
        Place();
        Tell("""{"Cmd":"summonInvite","summonerName":"Marla","summonerID":8}""");
        game.Until(static () => UIConfirmation.IsAsking, "the summons");
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Frames(5);
        Assert.Equal(("Leave House", false), (UIConfirmation.instance!.textHeader.Text, server.HasHeard("sa")));
        game.Do(goes ? UIConfirmation.instance.ClickYes : UIConfirmation.instance.ClickNo);
        if (goes) game.Until(() => server.HasHeard("sa"), "the journey");
        else game.Frames(20);
        Assert.Equal((goes, !goes, true, 1),
            (server.HasHeard("sa"), server.HasHeard("sd"), Controls.houseEditControls.IsActive, Pieces.Count));

        // Then he comes to the town, perhaps because somebody sends him away.
        if (isRefused) Tell("""{"Cmd":"chatm","channel":"warning","msg":"Marla has left."}""");
        Tell(town);
        game.Until(static () => HouseItemManager.Instance == null, "another place");
        Assert.Equal(!goes || isRefused, Scenes.First<Toast>() != null);
    }

    [Fact]
    public void The_late_answer_to_one_plan_does_not_vouch_for_the_next()
    {
        ComeHome("");
        Furnish();
        Place();
        game.Do(static () => Controls.OnSaveClicked());
        game.Until(static () => !PendingRequests.IsPending("housesave"), "the end of patience");
        game.Do(static () => Pieces[0].Object.GetBelow<HouseItemInputRelay>()!.OnWorldDrag(new(3, -4)));
        game.Do(static () => Controls.OnSaveClicked());
        TellAndWait(Saved);
        Assert.False(House.IsDirty);
        TellAndWait("""{"Cmd":"houseSave","success":false,"reason":"The floor is wet."}""");
        Assert.Contains("The floor is wet.", LastNotice);
        Assert.True(House.IsDirty);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_room_that_is_saved_after_the_player_has_stopped_furnishing_shows_what_is_stored(bool isLate)
    {
        ComeHome("");
        Furnish();
        Place();
        game.Do(static () => Controls.OnSaveClicked());
        if (isLate) game.Until(static () => !PendingRequests.IsPending("housesave"), "the end of patience");
        game.Do(static () => Controls.ExitEditMode());
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(static () => Pieces.Count == 0, "the former room");
        TellAndWait(Saved);
        game.Until(static () => Pieces.Count == 1, "the crates");
        Assert.Equal((false, false), (House.IsDirty, HouseItemManager.IsEditMode));
    }

    [Fact]
    public void Who_has_left_his_house_still_hears_that_it_was_cleared()
    {
        string town = server.Square;
        ComeHome("""{"Enter":[{"ItemID":1084}]}""");
        game.Do(static () => Controls.OnClearHouseClicked());
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(static () => !PendingRequests.IsPending("housesave"), "the end of patience");
        Tell(town);
        game.Until(static () => HouseItemManager.Instance == null, "another place");
        TellAndWait(Saved);
        Assert.Contains(ChatLines.All, static line => line.Contains("House saved successfully!", StringComparison.Ordinal));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_house_that_is_cleared_late_is_empty_but_for_what_has_been_placed_since(bool isTouched)
    {
        ComeHome("""{"Enter":[{"ItemID":1084}],"Garden":[{"ItemID":1084}]}""");
        game.Until(static () => Pieces.Count == 1, "the crates");
        Furnish();
        game.Do(static () => Controls.OnClearHouseClicked());
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(static () => !PendingRequests.IsPending("housesave"), "the end of patience");
        Assert.Equal((1, 2), (Pieces.Count, House.GetPlacedCount(Crates)));
        if (isTouched) Place();
        TellAndWait(Saved, Saved);
        Assert.Equal((isTouched ? 2 : 0, isTouched, isTouched), (House.GetPlacedCount(Crates), House.IsDirty, HouseItemManager.IsEditMode));
        Assert.Contains("House saved successfully!", isTouched ? LastNotice : ChatLines.All.Last());
    }

    [Fact]
    public void A_controller_resizes_furniture_as_long_as_its_button_is_held()
    {
        ComeHome("");
        Furnish();
        Place();
        FakeDevices.Press("<Gamepad>/buttonWest");        // from now on the player uses a controller
        game.Frames(2);
        FakeDevices.Release("<Gamepad>/buttonWest");
        game.Frames(2);
        game.Do(static () => Controls.nav.SelectButtonOf(Scenes.Find("ItemControlsLeft/Larger")));
        FakeDevices.Press("<Gamepad>/buttonSouth");
        game.Frames(50);
        FakeDevices.Release("<Gamepad>/buttonSouth");
        game.Frames(5);
        float grown = Pieces[0].data.scaleX;
        Assert.InRange(grown, 1.4f, 1.7f);
        game.Frames(50);
        Assert.Equal(grown, Pieces[0].data.scaleX);
    }

    [Fact]
    public void A_controller_goes_from_one_of_the_owners_buttons_to_the_other_also_after_furnishing()
    {
        ComeHome("");
        for (int i = 0; i < 2; i++)
        {
            game.Until(static () => InputManager.InputEnabled, "the keys");
            Press("<Gamepad>/select");
            game.Do(static () => Controls.nav.SelectButtonOf(Scenes.Find("OwnerControls/Edit")));
            Press("<Gamepad>/dpad/right");
            Assert.Equal((i, "Clear"), (i, Controls.nav.SpatialSelection?.Object.Name));
            Press("<Gamepad>/dpad/left");
            Assert.Equal((i, "Edit"), (i, Controls.nav.SpatialSelection?.Object.Name));
            Press("<Gamepad>/buttonEast");
            Furnish();
            game.Frames(5);
            game.Do(static () => Controls.ExitEditMode());
        }
    }

    void Press(string button)
    {
        FakeDevices.Press(button);
        game.Frames(2);
        FakeDevices.Release(button);
        game.Frames(2);
    }

    [Fact]
    public void Furniture_turns_round_and_changes_its_layer_where_it_stands()
    {
        ComeHome("""{"Enter":[{"ItemID":1084,"x":1.5,"scaleX":1,"scaleY":1,"zOrder":3,"layerName":"BGMid"}]}""");
        game.Until(static () => Pieces.Count == 1, "the crates");
        Furnish();
        var (crates, place) = (Pieces[0], Pieces[0].Place);
        game.Do(() => House.SelectItem(crates));
        game.Do(Controls.toolbar.Flip);
        Assert.Equal(-1, crates.Transform.WorldScale.X, 0.01f);
        game.Do(static () => Controls.toolbar.SetLayer(2));
        Assert.Equal((place, -1), (crates.Place, MathF.Round(crates.Transform.WorldScale.X)));
        game.Do(static () => Controls.toolbar.HoldZOrder(1));
        game.Do(Controls.toolbar.StopHoldRepeat);
        Assert.Equal((4, "BGFront"), (crates.data.zOrder, crates.data.layerName));
    }

    [Fact]
    public void A_full_room_takes_no_more()
    {
        const string One = """{"ItemID":1084,"scaleX":1,"scaleY":1}""";
        ComeHome($$"""{"Enter":[{{string.Join(',', Enumerable.Repeat(One, HouseItemManager.MaxItemsPerFrame))}}]}""");
        Furnish();
        game.Do(static () => House.PlaceNewItem(Entity.myPlayerData.houseItems.Find(static item => item.ID == Crates)!));
        Assert.Equal((100, false), (House.GetPlacedCount(Crates), House.IsDirty));
    }

    [Fact]
    public void Another_room_ends_furnishing_and_no_ghost_comes_along_and_another_place_tells_what_is_lost()
    {
        string town = server.Square;
        ComeHome("");
        Furnish();
        game.Do(static () => House.PlaceNewItem(Entity.myPlayerData.houseItems.Find(static item => item.ID == Crates)!));
        TellAndWait("""{"Cmd":"CellJoin","Frame":"Garden","Pad":"Spawn","entities":[]}""");
        game.Until(static () => MapCell.CurrentCell == "Garden", "the garden");
        game.Frames(100);
        Assert.Equal((false, 0, false), (HouseItemManager.IsEditMode, Pieces.Count, GameHold.Has(Held.Hud | Held.People)));
        Tell(town);
        game.Until(static () => HouseItemManager.Instance == null, "another place");
        Assert.Contains("not saved", Scenes.First<Toast>()!.Object.GetBelow<TextLabel>(true)!.Text);
    }
}

public sealed class FurnitureOutlineTests
{
    [Theory]
    [InlineData("two shapes", 2, ".......|.##.##.|.##.##.|.##.##.|.......")]
    [InlineData("a ring is filled", 1, "#######|#.....#|#.....#|#.....#|#######")]
    [InlineData("what is in a hole cuts none", 1, "#########|#.......#|#..###..#|#..###..#|#..###..#|#.......#|#########")]
    [InlineData("nothing", 0, ".....|.....|.....")]
    [InlineData("too narrow", 0, "##|##|##")]
    public void The_pointer_finds_furniture_by_its_outline(string what, int outlines, string picture)
    {
        string[] rows = picture.Split('|');
        var texture = new Texture(rows[0].Length, rows.Length, false);
        byte[] opacity = [.. rows.SelectMany(static row => row.Select(static it => it == '#' ? (byte)255 : (byte)0))];
        var sprite = new Sprite(texture, new RectInt(0, 0, texture.Width, texture.Height), new Vector2(0.5f, 0), 1);
        Assert.Equal((what, outlines), (what, HouseItemInstance.TraceSpriteOutline(sprite, opacity).Length));
    }
}
