using Everglow.Core;
using Everglow.Core.Comm;
using Everglow.Core.Comm.Messages;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Ui.Settings;
using Everglow.Ui.Windows;
using Everglow.World;
using Screen = Everglow.Engine.Platform.Screen;

namespace Everglow.Client.Tests.Hud;

/// <summary>What lies over the world while somebody plays.</summary>
public sealed class PlayerViewTests : IDisposable
{
    readonly GameRun game = new();
    readonly List<string> sent = [];

    public PlayerViewTests() => Tellum.RawRequestSent.Add(sent.Add);

    public void Dispose()
    {
        Tellum.RawRequestSent.Remove(sent.Add);
        Switch(SettingsManager.ShowNameTags, true);
        Switch(SettingsManager.ShowNameTagHealthBars, false);
        game.Dispose();
    }

    static void Switch(Setting<bool> setting, bool on) => setting.Set(on, false, false, true);

    static Player Me => Entity.mainPlayer!;
    static UIPlayerPanel TargetPanel => Game.Instance!.targetInfoPanel!;
    static Monster Monster(int number) => Area.currentArea!.getMonsterByMonMapID(number)!;
    static bool IsSeen(Entity it) => it.nameTag is { IsActiveInScene: true };
    static bool HasBar(Entity it) => it.nameTag!.GetBelow<NameTagHealthBar>() is { IsRunning: true };

    /// <summary>Whether the panel lies within the picture.</summary>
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
        game.Until(() => Area.currentArea is { CurrentCell: not null } area && area.mapName == map && !UIManager.IsShown("Loader"), "the journey");
        game.Until(() => Area.currentArea!.GetMonstersInFrame().All(static it => it.nameTag.IsAlive()), "everybody there");
    }

    void Choose(Entity it)
    {
        game.Do(() => Me.setTarget(it));
        game.Until(IsTargetShown, "the target's panel");
    }

    [Fact]
    public void NamesFollowTheSettingsTheirOwnersAndTheMap()
    {
        game.Enter();
        var townspeople = Area.currentArea!.GetMonstersInFrame();
        Assert.All(townspeople, it => Assert.True(IsSeen(it)));
        Assert.Equal("Rowan", Me.nameTagView!.nameText.Text);

        game.Do(() => townspeople[0].setActive(false));
        game.Do(() => Switch(SettingsManager.ShowNameTags, false));
        Assert.DoesNotContain(townspeople, IsSeen);
        game.Do(() => Switch(SettingsManager.ShowNameTags, true));
        Assert.Equal(townspeople.Skip(1), townspeople.Where(IsSeen));

        game.Do(() => Switch(SettingsManager.ShowNameTagHealthBars, true));
        Assert.True(HasBar(Me));
        Assert.DoesNotContain(townspeople.Skip(1), HasBar);

        // Nobody of the town comes back with the setting, also who was hidden there.
        var tags = townspeople.Select(static it => it.nameTag!).ToList();
        game.Do(() => Switch(SettingsManager.ShowNameTags, false));
        Travel("mumblewood");
        game.Do(() => Switch(SettingsManager.ShowNameTags, true));
        Assert.DoesNotContain(tags, static tag => tag.IsAlive());
        Assert.All(Area.currentArea!.GetMonstersInFrame().Where(static it => it.isHostile), it => Assert.True(HasBar(it)));
        Assert.True(IsSeen(Me));
    }

    [Fact]
    public void AMonstersNameVanishesWhileItLiesOnAPlayer()
    {
        game.Enter();
        Travel("mumblewood");
        var monster = Monster(2);
        float Alpha() => monster.nameTag!.Get<CanvasGroup>()!.Alpha;
        game.Until(() => Alpha() == 1, "a free name");
        game.Do(() => Me.eGO!.Transform.WorldPosition = monster.eGO!.Transform.WorldPosition);
        game.Frames(2);
        Assert.Equal(0, Alpha());
        Assert.Equal(1, Me.nameTagView!.nameText.Color.A);
    }

    [Fact]
    public void TheTargetsPanelFollowsTheChoiceAndMakesRoomForWindows()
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

        // Two windows lie over it; it comes back with the end of the second.
        UIWIndowFunctions Open() => new SceneObject("Window", Landmarks.WindowArea!.Transform) { IsActive = false }.Add<UIWIndowFunctions>();
        var windows = new[] { Open(), Open() };
        foreach (var window in windows) game.Do(() => (window.hideTargetPanel, window.Object.IsActive) = (true, true));
        game.Until(() => !IsTargetShown(), "room");
        game.Do(() => windows[0].Object.Destroy());
        game.Frames(50);
        Assert.False(IsTargetShown());
        game.Do(() => windows[1].Object.Destroy());
        game.Until(IsTargetShown, "the panel again");

        game.Do(() => Monster(2).Die(0));
        game.Until(() => !IsTargetShown(), "the end of the target");
        Assert.Null(Me.target);
    }

    [Fact]
    public void WhoFallsCountsDownAndStandsUpAgain()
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
    public void HelpEndsTheCountAndSilenceBeginsItAgain()
    {
        game.Enter();
        game.Do(() => Me.Die(0));
        game.Frames(60);
        game.Do(() => new ResponseResPlayer { unm = "Rowan", HP = 5, MaxHP = 265 }.Execute());
        game.Frames(600);
        Assert.Null(Scenes.First<UIRespawn>());
        Assert.DoesNotContain(sent, static request => request.Contains("resPlayerTimed"));

        // The server thinks the player well and says nothing.
        game.Do(() => Me.Die(0));
        game.Until(() => sent.Exists(static request => request.Contains("resPlayerTimed")), "the wish");
        game.Until(() => Scenes.First<UIRespawn>() is { isRepeated: true }, "the second screen");
        game.Frames(3);
        game.Do(() => Scenes.First<UIRespawn>()!.Object.GetBelow<Button>()!.Click());
        Assert.Equal(2, sent.Count(static request => request.Contains("resPlayerTimed")));
    }

    [Fact]
    public void AurasShowTheNewestAndOnOthersOnlyThePlayersOwn()
    {
        game.Enter();
        var row = Game.Instance!.playerInfoPanel!.auraRow!;
        Assert.False(row.Object.IsActive);
        game.Do(() =>
        {
            for (int i = 1; i <= 9; i++) Me.AuraIcons.Apply(new() { nam = $"Aura {i}", totalMs = i == 9 ? 1000 : 0, remMs = 1000, stacks = i });
        });
        Assert.Equal(["Aura 4", "Aura 5", "Aura 6", "Aura 7", "Aura 8", "Aura 9"], row.Slots.Take(row.ShownCount).Select(static slot => slot.Data!.nam));
        Assert.Equal("+3", row.moreSlot.stacksText.Text);
        game.Frames(75);
        Assert.Equal(1, row.Slots[5].SweepFill);               // it has ended, and waits for the server's word
        game.Frames(40);
        Assert.Equal(("+2", 6), (row.moreSlot.stacksText.Text, row.ShownCount));
        game.Do(() => Me.AuraIcons.Clear());
        Assert.False(row.Object.IsActive);

        var other = Entity.playersByID.Values.First(static player => !player.isMainPlayer);
        game.Do(() =>
        {
            other.AuraIcons.Apply(new() { nam = "Mine", by = Me.TargetString });
            other.AuraIcons.Apply(new() { nam = "Theirs", by = other.TargetString });
        });
        var shown = other.nameTag!.GetBelow<AuraIconRow>()!;
        Assert.Equal("Mine", Assert.Single(shown.Slots, static slot => slot.Object.IsActive).Data!.nam);
    }

    [Fact]
    public void AfterATalkOnlyThatComesBackWhichWasThereBefore()
    {
        game.Enter();
        var hud = Landmarks.HudCanvas!;
        SceneObject purse = hud.Find("SafeArea/Purse")!, menu = hud.Find("SafeArea/MiniMenu")!;
        game.Do(() => purse.IsActive = false);
        game.Do(HUDCanvas.HideUIObjects);
        game.Do(HUDCanvas.HideUIObjects);
        Assert.False(menu.IsActive);
        game.Do(HUDCanvas.ShowUIObjects);
        Assert.Equal((true, false), (menu.IsActive, purse.IsActive));
        Assert.Equal(1, hud.Get<Canvas>()!.Distance);
    }

    [Fact]
    public void ThePlayerReadsTheOwnClassExperienceAndMoney()
    {
        game.Enter();
        var panel = Game.Instance!.playerInfoPanel!;
        game.Do(() => Me.className = "Lampwright");
        game.Frames(1);
        Assert.Equal("Lampwright", panel.classText.Text);
        game.Do(() => (Me.RP, Me.Threshold, Me.ThresholdColor, Me.ResourceColor) = (50, 50, 0xFF0000, 0x0000FF));
        game.Frames(1);
        Assert.Equal(new Color(1, 0, 0), panel.sliderRP.Fill!.Object.Get<Graphic>()!.Color);
        game.Do(() => Me.RP = 49);
        game.Frames(1);
        Assert.Equal(new Color(0, 0, 1), panel.sliderRP.Fill!.Object.Get<Graphic>()!.Color);

        game.Do(() => UIXPManager.Instance!.UpdateLevelXPBar(1500, 0));
        Assert.Equal(("1,500 / 0 XP", 0f), (UIXPManager.Instance!.levelString.Text, UIXPManager.Instance.RankFill.FillAmount));
        game.Do(() => Entity.myPlayerData.Info!.SetGold(12345));
        Assert.Equal("12,345<color=#f6bc41>g</color>", Scenes.Find("Purse/Gold")!.Get<TextLabel>()!.Text);
    }

    [Theory]
    [InlineData(80, 30, 100, 0.8f, 1)]
    [InlineData(80, 0, 100, 0, 0)]
    [InlineData(0, 10, 0, 0, 0)]
    [InlineData(int.MaxValue, int.MaxValue, int.MaxValue, 1, 1)]
    public void LostHealthIsPaleUntilItIsSeen(int hp, int pending, int most, float from, float to)
    {
        var bar = new SceneObject("Pending", new SceneObject("Bar").Add<UiRect>()).Add<UiRect>().Object.Add<PendingFillBar>();
        bar.Set(hp, pending, most);
        var rect = (UiRect)bar.Transform;
        Assert.Equal((from, to), (rect.AnchorMin.X, rect.AnchorMax.X));
    }

    [Fact]
    public void NoticesStackWithTheNewestOnTopAndAnswerOnce()
    {
        int answers = 0;
        game.Do(() => Toaster.Toast("First", 3));
        game.Do(() => Toaster.Toast("Second", "", null, () => answers++, 3));
        game.Frames(40);
        var holder = Scenes.Find("ToastContentHolder")!.Transform;
        Assert.Equal(["Second", "First"], holder.Children.Select(static toast => toast.Object.Get<Toast>()!.messageText!.Text));
        Assert.True(holder.Children[0].WorldPosition.Y > holder.Children[1].WorldPosition.Y);
        Assert.Equal(holder.Children[0].WorldPosition.X, holder.Children[1].WorldPosition.X, 0.5f);
        var question = holder.Children[0].Object.Get<Toast>()!;
        Assert.Equal(("Yes", "No"), (question.confirmButton!.Text, question.cancelButton!.Text));
        game.Do(() =>
        {
            question.confirmButton.Click();
            question.confirmButton.Click();
        });
        game.Frames(1);
        Assert.Equal((1, 1), (answers, holder.Children.Count));
        game.Frames(150);
        Assert.Empty(holder.Children);
    }
}
