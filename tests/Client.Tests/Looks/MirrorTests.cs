using Everglow.Assets;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Looks;
using Everglow.Ui;

namespace Everglow.Client.Tests.Looks;

/// <summary>A player at the mirror, with a server that answers as a test wants.</summary>
public sealed class MirrorTests : OnBareServer
{
    const string Shop = """
        {"Cmd":"loadHairShop","HairShopID":1,"hair":[
         {"HairID":2,"sName":"Swept","sGen":"M","bundle":{"ID":42,"Filename":"hair/swept.ostrel3d","VersionContent":1}},
         {"HairID":77,"sName":"Lost","sGen":"M","bundle":{"ID":99,"Filename":"hair/lost.ostrel3d","VersionContent":1}},
         {"HairID":1,"sName":"Tousled","sGen":"M","bundle":{"ID":41,"Filename":"hair/tousled.ostrel3d","VersionContent":1}},
         {"HairID":3,"sName":"Curls","sGen":"M","bundle":{"ID":43,"Filename":"hair/curls.ostrel3d","VersionContent":1}}]}
        """;

    static CharacterCustomizationController? Mirror => GameWindows.Find<CharacterCustomizationController>();
    static string Hair => Mirror!.hairNameText.Text;
    static SceneObject? Copy => Scenes.Find("PlayerHolderWorld");

    static string Changed(int player, int hair = 2) => $$$"""
        {"Cmd":"changeColor","ID":{{{player}}},"SkinColor":1,"HairColor":2,"EyeColor":3,"BaseColor":4,"TrimColor":5,"AccessoryColor":6,"hairID":{{{hair}}},
         "hairBundle":{"ID":42,"Name":"archive 42","Filename":"hair/swept.ostrel3d","VersionContent":1}}
        """;

    public MirrorTests() => game.Expect("404");

    void Open()
    {
        game.Enter();
        LookIn();
    }

    void LookIn()
    {
        Tell(Shop);
        game.Until(static () => Copy?.Find("Camera") != null, "the figure");
        // That for new heroes comes later than the shop's, and one is lost.
        var hairs = Mirror!.hairs;
        game.Until(() => hairs.All.Count() > 4 && hairs.All.Count(hair => hairs.LookOf(hair) == null) == 1, "the hair");
    }

    void Apply()
    {
        game.Do(static () => Mirror!.SaveCustomization());
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(() => server.HasHeard("changeColor"), "the request");
    }

    [Fact]
    public void The_own_hair_comes_first_whatever_it_is_called_and_what_does_not_load_is_skipped()
    {
        Open();
        var seen = new List<string> { Hair };
        for (int i = 0; i < 3; i++)
        {
            game.Do(static () => Mirror!.IncHair());
            seen.Add(Hair);
        }
        // After it come those that new heroes may have.
        Assert.Equal(["Original Hair", "Swept", "Curls"], seen[..3]);
        Assert.DoesNotContain(seen[3], seen[..3]);
        var sprites = new List<SpriteRenderer>();
        Copy!.GetBelow<CustomizableCharacter>()!.Object.GetAllBelow(sprites, true);
        Assert.All(sprites, static it => Assert.Equal(Layers.Find("RenderTextures"), it.Object.Layer));

        // The server's answer leaves only the name of an archive.
        Tell(Changed(5));
        game.Do(static () => GameWindows.CloseAll());
        LookIn();
        Assert.Equal("Original Hair", Hair);
        Apply();
        Assert.Equal(["1", "3", "2", "4", "5", "6", "2"], server.Heard.FindLast(static one => one.Cmd == "changeColor").Words);
    }

    [Fact]
    public void New_colours_alone_leave_the_hair_where_it_is()
    {
        game.Enter();
        Tell("""{"Cmd":"changeColor","ID":5,"HairColor":2,"hairID":1}""");
        var look = Entity.mainPlayer!.customization!;
        Assert.Equal((2, "hair/tousled.ostrel3d"), (look.HairColor, look.HairBundle?.Filename));
    }

    [Fact]
    public void Hair_that_loads_slowly_is_not_passed_over()
    {
        game.Enter();
        game.Trouble("archives=slow&archivename=hair/curls");
        Tell(Shop);
        game.Until(static () => Copy?.Find("Camera") != null && Hair == "Original Hair", "the figure");
        game.Until(static () => Mirror!.hairs.All.First() is var own && Mirror.hairs.LookOf(own) != null, "the own hair");
        game.Do(static () => Mirror!.IncHair());
        game.Do(static () => Mirror!.IncHair());
        // One is lost, which may not be known yet, or only from this frame on.
        game.Do(static () =>
        {
            if (Hair != "Curls") Mirror!.IncHair();
        });
        Assert.Equal("Curls", Hair);
        var curls = Mirror!.hairs.Selected("M");
        Assert.Null(Mirror.hairs.LookOf(curls));
        game.Until(() => Mirror.hairs.LookOf(curls) != null, "the hair");
        Assert.Equal(("Curls", 3), (Hair, Mirror.figure.HairID));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void The_other_gender_gets_hair_that_there_is_whether_it_comes_before_or_afterwards(bool isBefore)
    {
        game.Enter();
        game.Trouble("delay=2000");
        game.Do(() =>
        {
            var mirror = GameWindows.Open<CharacterCustomizationController>()!;
            if (!isBefore) mirror.SetGender(1);
            var lost = new AssetBundleData("hair/lost.ostrel3d") { VersionContent = 1 };
            mirror.InjectShopHairs([new() { ID = 78, Name = "Lost", Gender = "F", Bundle = lost }]);
        });
        if (isBefore)
        {
            game.Until(static () => Mirror!.hairs.All.Count(static hair => Mirror.hairs.LookOf(hair) != null) > 3, "all hair");
            game.Do(static () => Mirror!.SetGender(1));
        }
        game.Until(static () => Mirror!.hairs is var hairs && hairs.LookOf(hairs.Selected("F")) != null, "hair");
        var hair = Mirror!.hairs.Selected("F")!;
        var look = Mirror.hairs.LookOf(hair)!.Instantiate();
        game.Until(() => Parts(Copy!.GetBelow<CustomizableCharacter>()?.Object.Find("HelmData")).SequenceEqual(Parts(look)),
            "the hair on the figure");
        Assert.Equal(hair.ID, Mirror.figure.HairID);

        static IEnumerable<Sprite?> Parts(SceneObject? hair) => hair?.Get<ItemSlots>()?.slots.Select(static part => part.sprite) ?? [];
    }

    [Fact]
    public void The_mirror_closes_when_the_server_has_answered_and_also_when_it_does_not()
    {
        Open();
        Apply();
        Tell(Changed(6), Changed(7));
        Assert.False(Mirror!.canvasGroup.Interactable);
        Tell(Changed(5));
        game.Frames(3);
        Assert.Null(Mirror);

        LookIn();
        game.Do(static () => Mirror!.IncHair());
        Apply();
        game.Until(static () => Mirror == null, "the end of the patience");
        game.Frames(3);
        Assert.True(InputManager.InputEnabled);
    }

    [Fact]
    public void A_mirror_that_cannot_show_the_player_closes_and_says_so()
    {
        game.Expect("cannot be shown");
        game.Enter();
        game.Do(static () => SessionState.LoginData!.bundles!["Characters"] = new("lost.ostrel3d"));
        Tell(Shop);
        game.Until(static () => UIMessageBox.instance is { IsOpen: true }, "the message");
        game.Frames(3);
        Assert.Null(Mirror);
        game.Do(static () => UIMessageBox.instance!.ClickOkay());
        game.Until(static () => InputManager.InputEnabled, "the keys");
    }

    [Fact]
    public void Hair_whose_archive_names_no_version_is_looked_up_among_the_archives_of_the_sign_in()
    {
        game.Enter();
        game.Do(static () => SessionState.LoginData!.bundles!["Swept"] = new("hair/swept.ostrel3d") { VersionContent = 7 });
        Tell(Shop.Replace("swept.ostrel3d\",\"VersionContent\":1", "swept.ostrel3d\"")
            .Replace("lost.ostrel3d\",\"VersionContent\":1", "lost.ostrel3d\""));
        game.Until(static () => Mirror?.hairs.All.Any(static hair => hair.Name == "Curls") == true, "the shop's hair");
        int? Version(string name) => Mirror!.hairs.All.First(hair => hair.Name == name).Bundle?.version;
        Assert.Equal((7, 0, 1), (Version("Swept"), Version("Lost"), Version("Curls")));
    }

    [Fact]
    public void Who_dies_at_the_mirror_has_the_world_back()
    {
        game.Enter();
        var (stack, worn) = (Camera.Main!.Stack.ToList(), Entity.mainPlayer!.equips!.ToList());
        uint seen = Camera.Main.Mask;
        LookIn();
        game.Do(static () => Mirror!.SetGender(1));
        game.Do(static () => Mirror!.ShowArmorTab());
        game.Do(static () => Entity.mainPlayer!.changeState(Entity.State.Dead));
        game.Frames(3);
        Assert.Null(Mirror);
        Assert.Null(Copy);
        Assert.Equal(stack, Camera.Main.Stack);
        Assert.Equal(seen, Camera.Main.Mask);
        Assert.Equal(worn, Entity.mainPlayer.equips);
        Assert.Equal("M", Entity.mainPlayer.GetGenderString());
        // What comes now comes too late.
        TellAndWait(Shop);
        Assert.Null(Mirror);
    }
}
