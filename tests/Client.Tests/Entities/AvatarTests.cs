using Everglow.Assets;
using Everglow.Core.Comm;
using Everglow.Core.Comm.Messages;
using Everglow.Core.Util;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Entities.Avatars;
using Everglow.Items;
using Everglow.Social;
using Everglow.World;
using Everglow.World.Depth;

namespace Everglow.Client.Tests.Entities;

/// <summary>How people come to their clothes.</summary>
public sealed class AvatarTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    static SpriteRenderer? Worn(Entity it, string part) =>
        ((HumanoidAvatar)it.avt!).CC!.Object.FindDeep(part)?.Transform.Children is [var worn, ..] ? worn.Object.Get<SpriteRenderer>() : null;

    void Dressed(Entity it) => game.Until(() => it.avt is HumanoidAvatar { isLoading: false, CC: not null }, "the clothes");

    [Fact]
    public void EverybodyInTheTownIsDressedAndOneAtlasServesTheSameLook()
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
    public void AFailingArmourFallsBackToTheOutfitOfTheClassAndIsToldToItsOwner()
    {
        game.Enter();
        ChatLines.Clear();
        var me = Entity.mainPlayer!;
        me.EquipItem(new EquipItem { EquipSpot = EquipSpots.Armor, Bundle = new("items/nothing.ostrel3d"), PrefabName = "ArmorBones" });
        Dressed(me);
        Assert.NotNull(Worn(me, "chest")?.Sprite);
        Assert.Contains("Error Loading Armor", Assert.Single(ChatLines.All));
        Assert.Contains("items/nothing.ostrel3d", ChatLines.All.Single());

        // Somebody else's trouble is not this player's.
        var other = Entity.AllPlayers().First(player => !player.isMainPlayer);
        other.EquipItem(new EquipItem { EquipSpot = EquipSpots.Weapon, Bundle = new("items/nothing.ostrel3d"), PrefabName = "sword" });
        Dressed(other);
        Assert.Single(ChatLines.All);
        Assert.All(game.TakeErrors(), error => Assert.Contains("items/nothing", error));
    }

    [Fact]
    public void AHundredChangesOfClothesLeaveNothingBehind()
    {
        game.Enter();
        var me = Entity.mainPlayer!;
        var coats = ((string[])["wayfarer", "dawnplate"]).Select(name => new EquipItem { EquipSpot = EquipSpots.Armor, Bundle = new($"items/{name}.ostrel3d") { VersionContent = 1 }, PrefabName = "ArmorBones" }).ToList();
        (int Pictures, int Objects, long Memory) ChangeClothes(int times)
        {
            for (int i = 0; i < times; i++)
            {
                me.customization!.BaseColor = i * 1000;
                me.EquipItem(coats[i % coats.Count]);
                if (i % 3 == 0) Dressed(me);           // the others are changed again before they are on
            }
            Dressed(me);
            game.Frames(10);
            return (Everglow.Assets.Compositing.CompositedAtlas.Count, Below(me.eGO!), GC.GetTotalMemory(true));
        }
        var before = ChangeClothes(20);
        var after = ChangeClothes(100);
        Assert.Equal((before.Pictures, before.Objects), (after.Pictures, after.Objects));
        Assert.InRange(after.Memory - before.Memory, long.MinValue, 1_000_000);
    }

    static int Below(SceneObject it)
    {
        var all = new List<Component>();
        it.GetAllBelow(all, true);
        return all.Count;
    }

    [Fact]
    public void ThirtyStrangersComeAtOnceAndAllGetDressed()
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
    public void APetFollowsAndIsHiddenWithItsSetting()
    {
        game.Enter();
        var me = Entity.mainPlayer!;
        me.EquipItem(new EquipItem { EquipSpot = EquipSpots.Pet, Bundle = new("items/glimfox.ostrel3d") { VersionContent = 1 }, PrefabName = "glimfox" });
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
    public void TargetStringsFindPlayers(string target, int? id)
    {
        var player = new Player(new ComUserData { uid = 12, Name = "Wren" });
        Assert.Equal(id == null ? null : player, Entity.getPlayerByTargetString(target));
    }

    [Fact]
    public void ANewerPlayerOfTheSameNumberReplacesTheOlder()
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
    public void WhoStandsLowerIsDrawnOverWhoStandsHigher()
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
    public void HairChoicesWrapAroundForEachBody()
    {
        var options = new EquipOptions();
        options.Prev("M");
        foreach (string name in (string[])["bob", "braid", "curls"]) options.AddOption(name, new ItemSlots(), "M");
        options.AddOption("tied", new ItemSlots(), "F");
        options.Prev("M");
        Assert.Equal("curls", options.GetCurrentName("M"));
        options.Next("M");
        options.SetCurrent("unknown", "M");
        Assert.Equal("bob", options.GetCurrentName("M"));
        Assert.Equal("tied", options.GetCurrentName("F"));
    }

    [Fact]
    public void ColoursSurviveTheWayToTheServerAndBack()
    {
        var look = new AvatarCustomization();
        Assert.Equal(new Color(1, 204 / 255f, 153 / 255f), look.GetArmorColor().Skin);
        var again = new AvatarCustomization([1, 2, 3]);
        again.AlterColors(look.GetArmorColor());
        Assert.Equal((look.SkinColor, look.EyeColor, look.AccessoryColor), (again.SkinColor, again.EyeColor, again.AccessoryColor));
    }
}
