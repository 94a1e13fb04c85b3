using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Items;
using Everglow.Photos;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Photos;

/// <summary>Photo mode in the town.</summary>
public sealed class PhotoTests : IDisposable
{
    readonly GameRun run = new();

    public PhotoTests() => run.Enter();
    public void Dispose() => run.Dispose();

    static ScreenshotModeManager Mode => ScreenshotModeManager.Instance!;
    static T Part<T>() where T : Component => Mode.Object.Get<T>()!;

    void Begin()
    {
        Press("minus");
        run.Until(static () => Part<PhotoStandIns>().hideRealPlayer, "the copy");
    }

    void Press(string key)
    {
        FakeDevices.Press(key);
        run.Frames(2);
        FakeDevices.Release(key);
        run.Frames(2);
    }

    /// <summary>Whether each object is there and seen, its layer, and what cameras see. Those with the same path count together.</summary>
    static Dictionary<string, string> Look()
    {
        var all = new List<Transform>();
        Scenes.All(all, true);
        var states = new Dictionary<string, string>();
        foreach (var at in all)
        {
            var it = at.Object;
            string state = $"{it.IsActive} {it.IsHidden} {it.Layer}";
            foreach (var part in it.Components)
                state += part switch
                {
                    Renderer look => $" {look.Enabled}",
                    // The others draw when they are asked, each time something else.
                    Camera { Enabled: true } eye => $" {eye.Mask} {eye.Size:0.##} {eye.IsCovered} {eye.Transform.WorldPosition:0.#}",
                    _ => "",
                };
            states[it.Path] = states.GetValueOrDefault(it.Path) + state + ";";
        }
        return states;
    }

    [Fact]
    public void Whatever_ends_it_leaves_everything_as_it_was()
    {
        const string FirstNotice = "The first notice finds its place.";
        run.Do(static () => UINotify.Show(FirstNotice));
        // What changes by itself, such as eyes that blink, says nothing.
        run.Frames(300);
        var before = Look();
        for (int i = 0; i < 60; i++)
        {
            run.Frames(7);
            var now = Look();
            foreach (var (path, state) in before)
                if (now.GetValueOrDefault(path) != state) before.Remove(path);
        }
        Assert.True(before.Count > 1000);

        // What has a life of its own may be as before a little later.
        List<string> Changes(int looks)
        {
            var changed = before.Keys.ToList();
            for (; looks > 0 && changed.Count > 0; looks--)
            {
                run.Frames(20);
                var now = Look();
                changed.RemoveAll(path => now.GetValueOrDefault(path) == before[path]);
            }
            return changed;
        }

        foreach (var (way, end) in ((string, Action)[])
        [
            ("Escape", () => Press("escape")),
            ("a blow", () => run.Do(static () =>
                new ResponseDot { targetString = Entity.mainPlayer!.TargetString, HP = 1, tHP = Entity.mainPlayer.HP }.Execute())),
            ("a film", () =>
            {
                run.Do(static () => Cutscenes.Play(1));
                run.Until(static () => CutscenePlayer.Instance is { Page: > 0 }, "the film");
                Assert.Equal((false, true), (ScreenshotModeManager.IsActive, GameHold.Has(Held.Hud)));
                run.Do(Cutscenes.End);
            }),
            ("another map", () =>
            {
                foreach (string map in (string[])["mumblewood", "tallowby"])
                {
                    run.Do(() => Tellum.Instance!.sendRequest(new RequestMoveToArea("Rowan", map, "", "Enter", "Spawn")));
                    run.Until(() => Scenes.Find(map + "(Clone)") != null && !UIManager.IsShown("Loader") && !GameHold.Has(Held.Keys), map);
                }
            }),
            ("a lost connection", () =>
            {
                run.Do(static () => Game.HandleDisconnect("The line broke.", false));
                run.Until(static () => UIMessageBox.instance.IsAlive(), "the login");
                run.Do(static () => UIMessageBox.instance!.Object.DestroyNow());
                run.Enter();
                run.Do(static () => UINotify.Show(FirstNotice));
            }),
        ])
        {
            Begin();
            run.Do(static () =>
            {
                Part<PhotoLayers>().HideCharactersLayer();
                Part<PhotoCamera>().SetZoom(8);
            });
            Assert.True(Changes(5).Count > 20);
            end();
            run.Until(static () => !ScreenshotModeManager.IsActive, way);
            if (Changes(200) is { Count: > 0 } left) Assert.Fail($"after {way} these are different: {string.Join(", ", left)}");
        }
    }

    [Fact]
    public void What_was_asked_for_before_does_not_open_over_it()
    {
        var sword = Entity.myPlayerData.playerInventory.getItem(EquipSpots.Weapon)!;
        var gem = sword.ItemPattern;
        run.Trouble("delay=400");
        run.Do(static () => PendingRequests.Send(new RequestLoadShop(10)));
        run.Do(UIBank.OpenBank);
        run.Do(() => PendingRequests.Send(new RequestItemDefaultPattern(sword.ID)));
        Press("minus");
        Assert.True(PendingRequests.IsPending("loadShop"));
        run.Until(() => !PendingRequests.IsPending("loadShop") && Entity.myPlayerData.playerInventory.BankLoaded && sword.ItemPattern != gem,
            "all answers");
        run.Frames(2);
        Assert.Equal((true, false), (ScreenshotModeManager.IsActive, UIWindow.AnyOpen));
    }

    [Fact]
    public void A_pose_stops_at_any_frame()
    {
        Begin();
        var poses = Part<PhotoPoses>();
        void Do(Action act)
        {
            run.Do(act);
            run.Frames(6);                         // two steps need a tenth of a second
        }
        void Select(string name) => Do(() => poses.SelectPose(poses.PosesDatabase.poses.Find(pose => pose.displayName == name)!));
        Select("Wave");
        run.Frames(200);
        Assert.Equal("Em_Wave", Part<PhotoStandIns>().PlayerAnimator!.Current.Name);
        Do(poses.LoopPose);
        Do(poses.StopPose);
        while (!poses.CurrentFrameText.Text.StartsWith("1 ")) Do(poses.BackwardPose);
        Do(poses.BackwardPose);
        Assert.Equal("16 / 16", poses.CurrentFrameText.Text);
        Do(poses.ForwardPose);
        Assert.Equal("1 / 16", poses.CurrentFrameText.Text);
        run.Frames(100);
        Assert.Equal("1 / 16", poses.CurrentFrameText.Text);
        Select("Fallen");
        run.Frames(100);
        var animator = Part<PhotoStandIns>().PlayerAnimator!;
        Assert.Equal(("Die", "", false), (animator.Current.Name, poses.CurrentFrameText.Text, poses.ForwardPoseButton.Interactable));
        Select("Idle");
        Assert.Equal(("Idle", false), (animator.Current.Name, poses.PoseController.IsActive));
    }

    [Fact]
    public void The_copy_keeps_its_side_when_it_grows_and_goes_back_to_where_the_hero_stands()
    {
        Begin();
        var (handle, hero) = (Part<PhotoStandIns>().CloneControllerObject, Entity.mainPlayer!.eGO!.Transform);
        var copy = Part<PhotoStandIns>().PlayerAnimationControl!.Transform;
        run.Do(handle.Flip);
        for (int i = 0; i < 100; i++) run.Do(handle.IncreaseSize);
        run.Do(handle.RotateLeft);
        run.Do(() => handle.OnDrag(new() { Position = new(300, 300), Delta = new(50, 0) }));
        Assert.Equal(hero.Scale * new Vector3(-2, 2, 1), copy.Scale);
        Assert.True(copy.WorldPosition.X > hero.WorldPosition.X + 1);
        run.Do(handle.ResetClone);
        Assert.Equal((hero.WorldPosition, hero.Scale, hero.WorldTurn), (copy.WorldPosition, copy.Scale, copy.WorldTurn));
    }

    /// <summary>Holds a button of the interface for a second.</summary>
    void Hold(SceneObject button)
    {
        var rect = (UiRect)button.Transform;
        FakeDevices.Move(rect.AreaOnScreen().Center);
        run.Frames(2);
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(50);
        FakeDevices.Release("<Mouse>/leftButton");
        run.Frames(2);
    }

    [Fact]
    public void A_held_button_works_until_it_is_released()
    {
        Begin();
        run.Frames(5);
        var copy = Part<PhotoStandIns>().PlayerAnimationControl!.Transform;
        SceneObject Button(string name) => Scenes.Find("PlayerHandle/Tools/" + name)!;
        Hold(Button("TurnLeft"));
        Assert.InRange(copy.Angles.Z, 150, 190);
        Hold(Button("Larger"));
        Assert.Equal(2, copy.Scale.Y / Entity.mainPlayer!.eGO!.Transform.Scale.Y, 0.01f);

        run.Do(static () => Mode.SpawnSticker(new() { sticker = new(new Texture(500, 500, false), new(0, 0, 500, 500), new(0.5f)) }));
        run.Frames(5);
        var sticker = ScreenshotSticker.Selected!;
        float size = sticker.stickerRect.Size.X;
        Hold(sticker.buttonsPanel.Object.Find("Larger")!);
        Assert.InRange(sticker.stickerRect.Size.X - size, 100, 130);

        // So does that of a controller.
        run.Do(() => UiEvents.Selected = sticker.buttonsPanel.Object.Find("Smaller"));
        FakeDevices.Press("<Gamepad>/buttonSouth");
        run.Frames(50);
        FakeDevices.Release("<Gamepad>/buttonSouth");
        run.Frames(10);
        Assert.InRange(sticker.stickerRect.Size.X - size, -20, 20);
    }

    [Fact]
    public void The_wheel_brings_the_camera_nearer_and_keys_move_it_as_far_as_the_cell_goes()
    {
        Begin();
        var camera = Camera.Main!;
        float size = camera.Size;
        FakeDevices.Scroll(1);
        run.Frames(2);
        Assert.Equal(size - 1, camera.Size, 0.01f);
        var (start, arrow) = (camera.Transform.WorldPosition, Part<PhotoCamera>().MoveRightButton);
        FakeDevices.Press("d");
        run.Until(() => !arrow.Interactable, "the edge of the cell");
        var edge = camera.Transform.WorldPosition;
        run.Frames(20);
        FakeDevices.Release("d");
        Assert.True(edge.X > start.X);
        Assert.Equal(edge, camera.Transform.WorldPosition);
    }

    [Fact]
    public void Stickers_have_bounds_and_only_one_is_selected()
    {
        Begin();
        var made = new List<ScreenshotSticker>();
        foreach (var (width, height, wanted, size) in ((int, int, float, Vector2)[])
        [
            (64, 64, 100, new(64)), (4000, 1000, 100, new(100, 25)), (4000, 1000, 9000, new(2024, 506)),
            (300, 5, 100, new(600, 10)), (300, 5, 600, new(300, 5)),
        ])
            run.Do(() =>
            {
                var it = Mode.stickerPrefab.Instantiate(Mode.StickersParent).GetBelow<ScreenshotSticker>()!;
                it.Setup(new(new Texture(width, height, false), new(0, 0, width, height), new(0.5f)), wanted, false);
                Assert.Equal(size, new(MathF.Round(it.stickerRect.Size.X), MathF.Round(it.stickerRect.Size.Y)));
                it.Select();
                made.Add(it);
            });
        Assert.Equal(made[^1], Assert.Single(made, static it => it.selectionBorder.IsActive));
        run.Do(() => made[0].OnDrag(new() { Delta = new(9000, 0) }));
        Assert.Equal(((UiRect)made[0].rootRect.Parent!).Size.X / 2 - 20, made[0].rootRect.Place.X, 0.1f);
        run.Do(made[^1].Select);
        Assert.Null(ScreenshotSticker.Selected);
    }
}

/// <summary>Who comes while somebody takes pictures.</summary>
public sealed class PhotoGuestTests : OnBareServer
{
    const string Glimfox = """
        "5":{"Bundle":{"ID":24,"Filename":"items/glimfox.ostrel3d","VersionContent":1},"ID":1030,"PrefabName":"glimfox","EquipSpot":5,"ItemType":18},
        """;

    [Fact]
    public void Who_comes_later_follows_the_chosen_layers()
    {
        game.Enter();
        game.Do(ScreenshotModeManager.EnterScreenshotMode);
        game.Do(static () => ScreenshotModeManager.Instance!.Object.Get<PhotoLayers>()!.ToggleMode());
        TellAndWait(BareServer.Guest(7, "Marla", -2, -12).Replace("\"eqp\":{", "\"eqp\":{" + Glimfox));
        game.Until(static () => Entity.getPlayer("Marla") is { IsDressing: false, eGO: not null, petGO: not null }, "her clothes and her pet");
        var (marla, pet) = (Entity.getPlayer("Marla")!.eGO!, Entity.getPlayer("Marla")!.petGO!);
        Assert.True(marla.IsHidden);
        game.Do(static () =>
        {
            var layers = ScreenshotModeManager.Instance!.Object.Get<PhotoLayers>()!;
            layers.SetMode(PhotoLayers.Modes.HideUiOnly);
            layers.SetPetMode(PhotoLayers.PetModes.HideOthersPets);
        });
        Assert.Equal((false, true), (marla.IsHidden, pet.IsHidden));
        game.Do(static () => ScreenshotModeManager.Instance!.QuitScreenshotMode());
        Assert.False(marla.IsHidden);
    }

    [Fact]
    public void Who_has_fallen_takes_no_pictures()
    {
        game.Enter();
        game.Do(ScreenshotModeManager.EnterScreenshotMode);
        Assert.True(ScreenshotModeManager.IsActive);
        game.Do(static () => Entity.mainPlayer!.changeState(Entity.State.Dead));
        game.Frames(2);
        Assert.False(ScreenshotModeManager.IsActive);
        game.Do(ScreenshotModeManager.EnterScreenshotMode);
        Assert.False(ScreenshotModeManager.IsActive);
    }
}
