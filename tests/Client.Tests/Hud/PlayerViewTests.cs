using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.SignIn;
using Everglow.Ui;
using Everglow.World;
using Screen = Everglow.Engine.Platform.Screen;

namespace Everglow.Client.Tests.Hud;

/// <summary>What is drawn over the world during the game.</summary>
public sealed class PlayerViewTests : IDisposable
{
    readonly GameRun game = new();
    readonly List<string> sent = [];

    public PlayerViewTests() => Tellum.RawRequestSent.Add(sent.Add);

    public void Dispose()
    {
        Tellum.RawRequestSent.Remove(sent.Add);
        game.Dispose();
    }

    static Player Me => Entity.mainPlayer!;
    static UIPlayerPanel TargetPanel => HUDCanvas.instance!.targetInfoPanel;
    static Monster Monster(int number) => Area.currentArea!.getMonsterByMonMapID(number)!;

    /// <summary>Whether the panel is inside the screen.</summary>
    static bool IsTargetShown()
    {
        Span<System.Numerics.Vector3> corners = stackalloc System.Numerics.Vector3[4];
        var rect = (UiRect)TargetPanel.Transform;
        rect.Corners(corners);
        return rect.RootCanvas!.WorldToScreen(new(corners[0].X, corners[0].Y)).Y < Screen.Height;
    }

    void Travel(string map)
    {
        game.Do(() => Area.moveToArea(map));
        game.Until(() => Area.currentArea is { CurrentCell: not null } area && area.mapName == map && !UIManager.IsShown("Loader"),
            "the journey");
        game.Until(() => Area.currentArea!.GetMonstersInFrame().All(static it => it.nameTag.IsAlive()), "everybody there");
    }

    void Choose(Entity it)
    {
        game.Do(() => Me.setTarget(it));
        game.Until(IsTargetShown, "the target's panel");
    }

    [Fact]
    public void The_targets_panel_follows_the_target_and_is_hidden_by_windows()
    {
        game.Enter();
        Travel("mumblewood");
        Assert.False(IsTargetShown());
        Choose(Monster(1));
        Choose(Monster(2));
        game.Do(() => Monster(1).Die(0));
        game.Frames(50);
        Assert.True(IsTargetShown());
        Assert.Equal("Enemy", TargetPanel.classText.Text);
        Assert.Equal("Everglow/MonsterEdit?monID=" + Monster(2).ID, TargetPanel._webEd!.AddURL + TargetPanel._webEd.AddParam);

        // Two windows cover it; it comes back when the second one closes.
        UIWIndowFunctions Open() =>
            new SceneObject("Window", Landmarks.WindowArea!.Transform) { IsActive = false }.Add<UIWIndowFunctions>();
        var windows = new[] { Open(), Open() };
        foreach (var window in windows) game.Do(() => (window.hideTargetPanel, window.Object.IsActive) = (true, true));
        game.Until(() => !IsTargetShown(), "room");
        game.Do(() => windows[0].Object.Destroy());
        game.Frames(50);
        Assert.False(IsTargetShown());
        game.Do(() => windows[1].Object.Destroy());
        game.Until(IsTargetShown, "the panel again");

        // A controller can aim at a monster as soon as it appears.
        game.Do(static () =>
        {
            Monster(2).DestroyGameObject();
            Monster(2).OnGameObjectLoaded.Add(static _ => Me.setTarget(Monster(2)));
            Monster(2).spawnMonster();
        });
        game.Until(IsTargetShown, "the panel of who has just appeared");

        game.Do(TargetPanel.OpenMenu);
        Assert.NotNull(PopupMenu.Current);
        game.Do(() => Monster(2).Die(0));
        game.Until(() => !IsTargetShown(), "the end of the target");
        Assert.Null(Me.target);
        Assert.Null(PopupMenu.Current);
    }

    [Fact]
    public void The_game_stays_dark_when_a_window_replaces_another()
    {
        game.Enter();
        var fader = Scenes.First<UIFader>()!;
        foreach (string window in new[] { "UI/Map 2023", "UI/Options" })
        {
            game.Do(() => GameWindows.Show(Library.Load<Template>(window)!, true));
            game.Frames(30);
            Assert.Equal("FadeIn", fader.lastFadeWas[0]);
        }
        game.Do(() => GameWindows.CloseAll());
        game.Frames(2);
        Assert.Equal("FadeOut", fader.lastFadeWas[0]);
    }

    [Fact]
    public void A_dead_player_counts_down_and_respawns()
    {
        game.Enter();
        game.Do(() => Tellum.Instance!.sendRequest(new RequestKillTarget(Me.TargetString)));
        game.Until(() => Scenes.First<UIRespawn>() != null, "the fall");
        Assert.Equal("10", Scenes.First<UIRespawn>()!.message.Text);
        game.Until(() => Me.currentState == Entity.State.Alive, "the light");
        game.Frames(2);
        Assert.Null(Scenes.First<UIRespawn>());
        Assert.Single(sent, static request => request.Contains("resPlayerTimed"));
    }

    [Fact]
    public void A_player_who_left_the_game_dead_is_alive_in_the_next_visit()
    {
        game.Trouble("change=" + Uri.EscapeDataString("""{"initPlayer":{"user":{"intState":0,"intHP":0}}}"""));
        game.Until(() => Scenes.First<UILoginActions>() != null, "the login");
        game.Do(() => Scenes.First<UILoginActions>()!.Login("Rowan", "lantern"));
        game.Until(() => GameRun.State == "CharSelect", "the character");
        game.Do(() => Scenes.First<CharacterSelect>()!.GoPlay());
        game.Until(() => Scenes.First<UIRespawn>() != null, "the way back to life");
        game.Until(() => sent.Exists(static request => request.Contains("resPlayerTimed")), "the request to respawn");
    }

    [Fact]
    public void Energy_changes_its_colour_at_the_threshold()
    {
        game.Enter();
        var panel = HUDCanvas.instance!.playerInfoPanel;
        game.Do(() => (Me.RP, Me.Threshold, Me.ThresholdColor, Me.ResourceColor) = (50, 50, 0xFF0000, 0x0000FF));
        game.Frames(1);
        Assert.Equal(new Color(1, 0, 0), panel.sliderRP.Fill!.Object.Get<Graphic>()!.Color);
        game.Do(() => Me.RP = 49);
        game.Frames(1);
        Assert.Equal(new Color(0, 0, 1), panel.sliderRP.Fill!.Object.Get<Graphic>()!.Color);
    }

    [Theory]
    [InlineData(80, 30, 100, 0.8f, 1)]
    [InlineData(80, 0, 100, 0, 0)]
    [InlineData(0, 10, 0, 0, 0)]
    [InlineData(int.MaxValue, int.MaxValue, int.MaxValue, 1, 1)]
    public void Lost_health_is_pale_until_its_hit_is_shown(int hp, int pending, int most, float from, float to)
    {
        var bar = new SceneObject("Pending", new SceneObject("Bar").Add<UiRect>()).Add<UiRect>().Object.Add<PendingFillBar>();
        bar.Set(hp, pending, most);
        var rect = (UiRect)bar.Transform;
        Assert.Equal((from, to), (rect.AnchorMin.X, rect.AnchorMax.X));
    }
}
