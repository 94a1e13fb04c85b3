using Everglow.Assets;
using Everglow.Audio;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Figures;

/// <summary>How figures get their clothes.</summary>
public sealed class AvatarTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    static SpriteRenderer? Worn(Entity it, string part) =>
        ((HumanoidAvatar)it.avt!).CC!.Object.FindDeep(part)?.Transform.Children is [var worn, ..]
            ? worn.Object.Get<SpriteRenderer>() : null;

    void Dressed(Entity it) => game.Until(() => it is { IsDressing: false, avt: HumanoidAvatar { IsShown: true } }, "the clothes");

    [Fact]
    public void All_players_in_the_town_are_dressed_and_equal_clothes_share_one_texture()
    {
        game.Enter();
        var area = Area.currentArea!;
        foreach (var it in area.allEntities.Where(it => it.Frame == "Enter" && it.IsHumanoid())) Assert.NotNull(Worn(it, "chest")?.Sprite);

        var me = Entity.mainPlayer!;
        var twin = new Player(me, me.equips!, Scenes.Find("Entities")!.Transform);
        twin.createAvatar();
        Dressed(twin);
        Assert.Same(Worn(me, "chest")!.Sprite!.Texture, Worn(twin, "chest")!.Sprite!.Texture);
        twin.DestroyGameObject();
        game.Frames(5);
        Assert.False(Worn(me, "chest")!.Sprite!.Texture is { } shared && !shared.IsAlive());
    }

    [Fact]
    public void A_failed_armour_is_replaced_by_the_outfit_of_the_class_and_its_owner_gets_a_message()
    {
        game.Enter();
        ChatLines.Clear();
        var me = Entity.mainPlayer!;
        game.Do(() => me.EquipItem(new EquipItem { EquipSpot = EquipSpots.Armor, Bundle = new("items/nothing.ostrel3d"),
            PrefabName = "ArmorBones" }));
        Dressed(me);
        Assert.NotNull(Worn(me, "chest")?.Sprite);
        Assert.Contains("items/nothing.ostrel3d", Assert.Single(Complaints()));

        // The player gets no message about others.
        var other = Entity.AllPlayers().First(player => !player.isMainPlayer);
        game.Do(() =>
            other.EquipItem(new EquipItem { EquipSpot = EquipSpots.Weapon, Bundle = new("items/nothing.ostrel3d"), PrefabName = "sword" }));
        Dressed(other);
        Assert.Single(Complaints());
        Assert.All(game.TakeErrors(), error => Assert.Contains("items/nothing", error));

        static IEnumerable<string> Complaints() => ChatLines.All.Where(static line => line.Contains("Error Loading"));
    }

    static EquipItem Coat(string name) =>
        new() { EquipSpot = EquipSpots.Armor, Bundle = new($"items/{name}.ostrel3d") { VersionContent = 1 }, PrefabName = "ArmorBones" };

    [Fact]
    public void A_figure_is_never_without_clothes_while_it_changes_them()
    {
        game.Enter();
        var me = Entity.mainPlayer!;
        var aim = Area.currentArea!.allEntities.First(it => !it.isMainPlayer && it.IsHumanoid() && it.eGO.IsAlive());
        me.target = aim;
        aim.eGO!.Get<Targetable>()!.newTarget();
        SceneObject? Mark() => aim.eGO!.FindDeep("TargetShadow(Clone)");
        Assert.True(Mark() is { IsActiveInScene: true });
        var portrait = Scenes.Find("PlayerPanel")!.GetBelow<NPCQuestHead>()!;
        int PartsInPortrait()
        {
            var parts = new List<SpriteRenderer>();
            portrait.Object.GetAllBelow(parts, false);
            return parts.Count(part => part is { Enabled: true, Sprite: not null });
        }
        game.Until(() => PartsInPortrait() > 0, "the portrait");

        foreach (var it in (Entity[])[me, aim])
        {
            var before = Worn(it, "chest")!.Sprite;
            it.EquipItem(Coat("dawnplate"));
            game.Until(() =>
            {
                Assert.True(Worn(it, "chest") is { Sprite: not null, Object.IsActiveInScene: true });
                Assert.Null(Scenes.Find("LoadingFlame(Clone)"));
                Assert.True(PartsInPortrait() > 0);
                return !it.IsDressing;
            }, "the change");
            Assert.NotSame(before, Worn(it, "chest")!.Sprite);
            for (int i = 0; i < 20; i++)
            {
                game.Frames(1);
                Assert.True(PartsInPortrait() > 0);
            }
        }
        Assert.True(Mark() is { IsActiveInScene: true });

        game.Do(() => me.EquipItem(new() { EquipSpot = EquipSpots.Pet, Bundle = new("items/glimfox.ostrel3d") { VersionContent = 1 },
            PrefabName = "glimfox" }));
        me.unequipItem(EquipSpots.Pet);                // while it is still loading
        game.Frames(60);
        Assert.False(me.petGO.IsAlive());

        // Clothes do not wait for a pet that was removed. These are here already.
        using var coat = new AssetBundleLoader(Coat("longcoat").Bundle);
        var load = coat.LoadAsync();
        game.Until(() => load.IsCompleted, "the coat");
        game.Trouble("archives=slow&archivename=glimfox");
        me.equips![EquipSpots.Pet] = new()
        {
            EquipSpot = EquipSpots.Pet,
            Bundle = new("items/glimfox.ostrel3d") { VersionContent = 2 },
            PrefabName = "glimfox",
        };
        game.Do(() => me.EquipItem(Coat("longcoat")));
        game.Frames(60);
        Assert.True(me.IsDressing);
        game.Do(() => me.unequipItem(EquipSpots.Pet));
        game.Frames(10);
        Assert.False(me.IsDressing);
    }

    [Theory]
    [InlineData("items/weapons.ostrel3d")]              // holds no armour
    [InlineData(null)]
    [InlineData("items/nothing.ostrel3d")]
    public void Without_a_usable_armour_or_class_outfit_players_wear_the_starting_outfit(string? file)
    {
        game.Expect("names no file", "404 Not Found", "there is no ArmorBones", "error during cc");
        game.Enter();
        var me = Entity.mainPlayer!;
        me.DestroyGameObject();
        foreach (var spot in (EquipSpots[])[EquipSpots.Armor, EquipSpots.Class])
            me.equips![spot] = new() { EquipSpot = spot, Bundle = new() { Filename = file, VersionContent = 1 } };
        me.init();
        Dressed(me);
        Assert.NotNull(Worn(me, "chest")?.Sprite);
        Assert.Null(Scenes.Find("LoadingFlame(Clone)"));
    }

    [Fact]
    public void A_faulty_armour_keeps_the_old_one_on_and_leaves_nothing_in_the_scene()
    {
        game.Enter();
        using var weapons = new AssetBundleLoader(new("items/weapons.ostrel3d") { VersionContent = 1 });
        weapons.Load();
        game.Until(() => weapons.isDone, "the weapons");
        var me = Entity.mainPlayer!;
        var before = Worn(me, "chest")!.Sprite;
        Assert.Throws<InvalidOperationException>(() => ((HumanoidAvatar)me.avt!).CC!.LoadArmorSlots(weapons.getGameObject("curtainpole")));
        Assert.Same(before, Worn(me, "chest")!.Sprite);
        Assert.Null(Scenes.Find("curtainpole(Clone)"));
    }

    [Fact]
    public void Colour_changes_during_a_build_are_all_reported_and_hide_no_figure()
    {
        game.Enter();
        var me = Entity.mainPlayer!;
        me.DestroyGameObject();
        me.init();
        var figure = (HumanoidAvatar)me.avt!;
        game.Until(() => figure.CC?.Object.Find("ArmorData") != null, "the armour");
        Assert.False(figure.IsShown);
        int told = 0;
        for (int i = 0; i < 2; i++)
        {
            figure.CC!.ArmorColor = figure.CC.ArmorColor with { Base = new(i, 0, 0) };
            figure.RefreshArmorColors(() => told++);
        }
        // A portrait may be disabled while it is drawn.
        me.eGO!.IsActive = false;
        game.Frames(5);
        me.eGO.IsActive = true;
        Dressed(me);
        Assert.Equal(2, told);
    }

    [Fact]
    public void New_colours_replace_the_old_ones_without_a_grey_frame()
    {
        game.Enter();
        var me = (HumanoidAvatar)Entity.mainPlayer!.avt!;
        var grey = me.CC!.Object.Find("ArmorData")!.Get<ItemSlots>()!.slots.Find(part => part.slot == Slot.chest)!.sprite!.Texture;
        var before = Worn(Entity.mainPlayer!, "chest")!.Sprite!.Texture;
        bool isDone = false;
        me.CC.ArmorColor = me.CC.ArmorColor with { Base = new(0.3f, 0.1f, 0.7f) };
        me.RefreshArmorColors(() => isDone = true);
        while (!isDone)
        {
            Assert.NotSame(grey, Worn(Entity.mainPlayer!, "chest")!.Sprite!.Texture);
            game.Frames(1);
        }
        Assert.NotSame(before, Worn(Entity.mainPlayer!, "chest")!.Sprite!.Texture);
    }

    [Fact]
    public void A_copy_keeps_its_clothes_when_its_original_changes_them()
    {
        game.Enter();
        var me = Entity.mainPlayer!;
        var copy = ((HumanoidAvatar)me.avt!).CC!.Clone();
        var picture = Worn(me, "chest")!.Sprite!.Texture;
        me.EquipItem(Coat("dawnplate"));
        Dressed(me);
        game.Frames(5);
        Assert.True(picture.IsAlive());
        copy.DestroyNow();
        me.EquipItem(Coat("longcoat"));
        Dressed(me);
        Assert.False(picture.IsAlive());
    }

    [Fact]
    public void Armours_on_one_atlas_have_their_own_textures_unless_their_parts_are_the_same()
    {
        game.Enter();
        var figure = ((HumanoidAvatar)Entity.mainPlayer!.avt!).CC!;
        var all = figure.Object.Find("ArmorData")!.Get<ItemSlots>()!;
        var fewer = new ItemSlots { slots = [.. all.slots.Skip(1)] };
        CompositedAtlas[] pictures = [CompositedAtlas.Get(all, figure.ArmorColor), CompositedAtlas.Get(fewer, figure.ArmorColor)];
        Assert.Same(figure.destTex, pictures[0].Picture);
        Assert.NotSame(pictures[0], pictures[1]);
        foreach (var picture in pictures) picture.Release();
    }

    [Theory]
    [InlineData(null, "")]
    [InlineData("monsters/nothing.ostrel3d", "")]
    [InlineData("monsters/mirelets.ostrel3d", "no such thing")]
    public void A_monster_that_cannot_be_loaded_shows_its_flame_only_while_loading(string? file, string template)
    {
        game.Expect("names no file", "404 Not Found", "no such t");
        game.Enter();
        var me = Entity.mainPlayer!;
        var monster = new Monster(900,
            new() { ID = 900, Name = "Nobody", strFrame = me.Frame, x = 7, y = 3, Bundle = new() { Filename = file, VersionContent = 1 },
                strLinkage = template }, true);
        monster.spawnMonster();
        if (file != null) Assert.Equal(7, monster.avtGO!.Transform.Position.X);
        game.Until(() => !monster.avtGO.IsAlive(), "the end of the flame");
        Assert.Null(Scenes.Find("LoadingFlame(Clone)"));
        monster.spawnMonster();                          // loads it again
        Assert.True(monster.avtGO.IsAlive());
        game.Frames(30);
    }

    [Fact]
    public void The_server_can_change_the_equipment_of_any_player()
    {
        game.Expect("not in local inventory");     // the player does not own the coat
        game.Enter();
        var other = Entity.AllPlayers().First(player => !player.isMainPlayer);
        const string coat =
            "{\"EquipSpot\":7,\"ItemType\":7,\"PrefabName\":\"ArmorBones\",\"Bundle\":{\"Filename\":\"items/dawnplate.ostrel3d\",\"VersionContent\":1,\"VersionLive\":1}}";
        foreach (var it in (Entity[])[Entity.mainPlayer!, other])
        {
            var before = Worn(it, "chest")!.Sprite;
            game.Trouble("player=Rowan&send="
                + Uri.EscapeDataString($"{{\"Cmd\":\"equipItem\",\"player\":\"{it.TargetString}\",\"equipSpot\":7,\"equippedItem\":{coat}}}"));
            game.Until(() => Worn(it, "chest") is { Sprite: { } now } && now != before, "the new clothes");
        }
    }

    [Fact]
    public void A_failed_texture_does_not_stop_those_after_it()
    {
        game.Expect("Compositor");
        game.Enter();
        var bad = new CompositorRequest(new Texture(8, 8, false));
        bad.tasks.Add(new CompositorTaskColorTint([default], [Texture.White], []));
        var good = new CompositorRequest(new Texture(8, 8, false));
        bad.Composite();
        good.Composite();
        game.Until(() => good.isDone, "the second picture");
        Assert.True(bad.hasFailed);
        Assert.False(good.hasFailed);
    }

    [Fact]
    public void A_hundred_changes_of_clothes_leak_nothing()
    {
        game.Enter();
        game.Until(() => AudioManager.IsPlaying(SoundChannel.Music, Area.currentArea!.SoundtrackID),
            "the music, which takes memory of its own");
        var me = Entity.mainPlayer!;
        EquipItem[] coats = [Coat("wayfarer"), Coat("dawnplate")];
        (int Pictures, int Objects, long Memory) ChangeClothes(int times)
        {
            for (int i = 0; i < times; i++)
            {
                me.customization!.BaseColor = i * 1000;
                me.EquipItem(coats[i % coats.Length]);
                if (i % 3 == 0) Dressed(me);           // the others are changed again before they are dressed
            }
            Dressed(me);
            game.Frames(10);
            return (CompositedAtlas.Count, Below(me.eGO!), GC.GetTotalMemory(true));
        }
        var before = ChangeClothes(20);
        var after = ChangeClothes(100);
        Assert.Equal((before.Pictures, before.Objects), (after.Pictures, after.Objects));
        Assert.InRange(after.Memory - before.Memory, long.MinValue, 3_000_000);   // leftovers of other tests vary by a megabyte
    }

    static int Below(SceneObject it)
    {
        var all = new List<Component>();
        it.GetAllBelow(all, true);
        return all.Count;
    }

    [Fact]
    public void Thirty_players_arrive_at_once_and_all_get_dressed()
    {
        game.Enter();
        int before = Entity.playersByID.Count;
        game.Trouble("crowd=30");
        game.Until(() => Entity.playersByID.Count == before + 30, "the strangers");
        game.Until(() => Scenes.Find("LoadingFlame(Clone)") == null, "their clothes");
        Assert.All(Entity.AllPlayers(), player => Assert.NotNull(Worn(player, "chest")?.Sprite));
        Assert.Empty(game.TakeErrors());
    }

    [Fact]
    public void A_pet_follows_and_is_hidden_with_its_setting()
    {
        game.Enter();
        var me = Entity.mainPlayer!;
        game.Do(() => me.EquipItem(new EquipItem { EquipSpot = EquipSpots.Pet,
            Bundle = new("items/glimfox.ostrel3d") { VersionContent = 1 }, PrefabName = "glimfox" }));
        game.Until(() => me.petGO.IsAlive(), "the pet");
        Assert.Equal("Pet:" + me.TargetString, me.petGO!.Name);
        var pet = me.petGO.Transform;
        me.eGO!.Transform.Position += new System.Numerics.Vector3(12, 0, 0);
        game.Until(() => Math.Abs(pet.WorldPosition.X - me.eGO.Transform.WorldPosition.X) < 4, "the pet's way");
        me.unequipItem(EquipSpots.Pet);
        game.Frames(2);
        Assert.False(pet.Object.IsAlive());
    }

    [Theory]
    [InlineData("p:12", 12)]
    [InlineData("px:12", 12)]
    [InlineData("p:12:7", 12)]
    [InlineData("p:", null)]
    [InlineData("p:abc", null)]
    [InlineData("", null)]
    public void Target_strings_find_players(string target, int? id)
    {
        var player = new Player(new ComUserData { uid = 12, Name = "Wren" });
        Assert.Equal(id == null ? null : player, Entity.getPlayerByTargetString(target));
    }

    [Fact]
    public void A_newer_player_of_the_same_id_replaces_the_older()
    {
        var old = new Player(new ComUserData { uid = 5, Name = "Ash" });
        var next = new Player(new ComUserData { uid = 5, Name = "Birch" });
        Assert.Null(Entity.getPlayer("Ash"));
        Entity.removePlayer(old);
        Assert.Same(next, Entity.getPlayer(5));
        next.currentState = Entity.State.Dead;
        next.currentState = Entity.State.Combat;
        Assert.Equal(Entity.State.Dead, next.currentState);
    }

    [Fact]
    public void Entities_lower_on_the_screen_are_drawn_in_front_of_higher_ones()
    {
        ZOffset.ClearList();
        var updater = new SceneObject("Updater").Add<ZOffsetUpdater>();
        ZOffset Stand(string name, float y, bool isHouseItem = false)
        {
            var it = new SceneObject(name);
            it.Transform.Position = new(0, y, 0);
            it.Add<SortingGroup>();
            var depth = it.Add<ZOffset>();
            depth.isHouseItem = isHouseItem;
            return depth;
        }
        ZOffset high = Stand("high", 5), middle = Stand("middle", 3), low = Stand("low", 1);
        game.Frames(3);
        Assert.Equal([500, 1000, 1500], new[] { high, middle, low }.Select(it => it.currentOffset));
        low.Transform.Position = new(0, 6, 0);
        game.Frames(1);
        Assert.Equal([1000, 1500, 500], new[] { high, middle, low }.Select(it => it.currentOffset));
        low.Transform.Position = new(0, 1, 0);
        var chair = Stand("chair", 2, true);
        game.Frames(3);
        Assert.Equal(1500, chair.currentOffset);
        Assert.Equal(2000, low.currentOffset);
        updater.Object.DestroyNow();
    }

    [Fact]
    public void Colours_are_the_same_after_a_round_trip_to_the_server()
    {
        var look = new AvatarCustomization();
        Assert.Equal(new Color(1, 204 / 255f, 153 / 255f), look.GetArmorColor().Skin);
        var again = new AvatarCustomization([1, 2, 3]);
        again.AlterColors(look.GetArmorColor());
        Assert.Equal((look.SkinColor, look.EyeColor, look.AccessoryColor), (again.SkinColor, again.EyeColor, again.AccessoryColor));
    }
}
