using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Hud;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Hud;

/// <summary>The HUD: panels, menu, toasts and speech bubbles.</summary>
public sealed class HudTests : IDisposable
{
    readonly GameRun run = new();
    readonly List<string> sent = [];
    readonly Action<string> hear;

    public HudTests()
    {
        hear = sent.Add;
        Tellum.RawRequestSent.Add(hear);
    }

    public void Dispose()
    {
        Tellum.RawRequestSent.Remove(hear);
        run.Dispose();
    }

    static SceneObject Part(string path) => Scenes.Find("HUDCanvas")!.Find("SafeArea/" + path)!;
    static string Text(string path) => Part(path).Get<TextLabel>()!.Text;
    static bool IsTargetSeen => Part("TargetPanel").Transform.WorldPosition.Y < Part("TargetHidden").Transform.WorldPosition.Y - 1;
    int Sent(string command) => sent.Count(line => line.Contains($"\"{command}\""));

    [Fact]
    public void The_targets_panel_is_shown_until_it_dies_and_is_hidden_by_windows()
    {
        run.Enter();
        Player me = Entity.mainPlayer!, tobin = Entity.getPlayer("Tobin")!, wrenna = Entity.getPlayer("Wrenna")!;
        Assert.False(IsTargetSeen);
        run.Do(() => me.setTarget(tobin));
        run.Until(() => IsTargetSeen, "the panel");
        Assert.Equal("Tobin", Text("TargetPanel/Body/Names/Name"));
        run.Do(() => me.setTarget(wrenna));
        run.Do(tobin.Dispose);
        Assert.Equal("Wrenna", Text("TargetPanel/Body/Names/Name"));

        run.Do(() => UIMiniMenu.Instance!.OpenOptions());
        run.Until(() => !IsTargetSeen, "room for the window");
        run.Do(() => HUDCanvas.CloseAllWindows(false));
        run.Until(() => IsTargetSeen, "the panel again");

        run.Do(() => wrenna.Die(0));
        run.Until(() => !IsTargetSeen, "the end of the panel");
        Assert.Null(me.target);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_menu_explains_itself_if_the_player_wants_that(bool isWanted)
    {
        run.Enter();
        var name = Scenes.Find("MiniMenu/Options")!.GetBelow<NameUnderPointer>()!;
        SettingsManager.ShowToolTips.Set(isWanted, false, false, true);
        run.Do(() => UiEvents.Send<IPointerEnter>(name.Object, new()));
        SettingsManager.ShowToolTips.Set(true, false, false, true);
        Assert.Equal(isWanted, name.sign.IsActive);
    }

    [Fact]
    public void A_skill_is_explained_right_above_its_button_and_nothing_of_that_is_cut()
    {
        var usual = Engine.Platform.Screen.Size;
        run.Enter();
        run.Do(static () => SettingsManager.HudScale.Set(1, false, false, true));
        foreach (var (width, height) in new[] { (1024, 768), (1280, 720), (1680, 720) })
        {
            run.Do(() => Engine.Platform.Screen.Request(width, height));
            run.Frames(5);
            foreach (int slot in new[] { 0, SkillSlotButton.ItemSlotNum })
            {
                var button = UISkillSlots.Instance!.GetSlot(slot)!;
                run.Do(() => UiEvents.Send<IPointerEnter>(button.Object, new() { Delta = new(1) }));
                run.Until(static () => Scenes.First<ToolTipData>() != null, "the tooltip");
                var (tip, over) = (((UiRect)Scenes.First<ToolTipData>()!.Transform).AreaOnScreen(), ((UiRect)button.Transform).AreaOnScreen());
                Assert.InRange(tip.Min.Y - over.Max.Y, 0, 30);
                Assert.True(tip.Min.X >= 0 && tip.Min.X < over.Max.X && tip.Max.X > over.Min.X && tip.Max.X <= width && tip.Max.Y <= height);
                run.Do(() => UiEvents.Send<IPointerExit>(button.Object, new()));
            }
        }
        run.Do(() => SettingsManager.HudScale.Set(SettingsManager.DefaultHudScale(), false, false, true));
        run.Do(() => Engine.Platform.Screen.Request((int)usual.X, (int)usual.Y));
    }

    [Fact]
    public void The_panels_show_the_players_present_values()
    {
        run.Enter();
        var me = Entity.mainPlayer!;
        run.Do(() =>
        {
            me.HP = 100;
            Entity.myPlayerData.playerInventory.AddClassPoints(-1, 75);
            me.PendingHP = 50;
            (Entity.myPlayerData.Info!.Exp, Entity.myPlayerData.Info.ExpToLevel) = (1500, 3000);
            Entity.myPlayerData.Info.SetGold(12345);
        });
        run.Frames(1);
        Assert.Equal(("Hearthguard, Rank 2", "100"), (Text("PlayerPanel/Body/Class"), Text("PlayerPanel/Body/Health/Text")));
        Assert.Equal(("Hearthguard, Rank 2 : 25 / 50 (50%)", 0.5f),
            (Text("Experience/RankText"), Part("Experience/Rank/Fill").Get<Image>()!.FillAmount));
        Assert.Equal(("1,500 / 3,000 XP", 0.5f), (Text("Experience/LevelText"), Part("Experience/Level/Fill").Get<Image>()!.FillAmount));
        Assert.Equal("12,345<color=#f6bc41>g</color>", Text("Purse/Gold"));
        var pending = (UiRect)Part("PlayerPanel/Body/Health/Fill Area/Pending").Transform;
        Assert.Equal((100f / me.MaxHP, 150f / me.MaxHP), (pending.AnchorMin.X, pending.AnchorMax.X));
    }

    [Fact]
    public void After_a_cutscene_only_the_parts_that_were_visible_come_back()
    {
        run.Enter();
        run.Do(() => Part("Purse").IsActive = false);
        run.Do(static () => HUDCanvas.instance!.Hold(Held.Hud));
        Assert.False(Part("MiniMenu").IsActive);
        run.Do(static () => HUDCanvas.instance!.Hold(Held.Nothing));
        Assert.Equal((true, false), (Part("MiniMenu").IsActive, Part("Purse").IsActive));
    }

    [Fact]
    public void The_menu_rests_at_most_once_a_second_toggles_the_character_window_and_leads_to_the_house()
    {
        run.Enter();
        var menu = UIMiniMenu.Instance!;
        run.Do(menu.OpenRest);
        run.Do(menu.OpenRest);
        Assert.Equal(1, Sent("rest"));
        run.Do(menu.OpenYourHero);
        Assert.NotNull(UIWindowManager.instance!.newCharacterScreenInstance);
        run.Do(menu.OpenYourHero);
        Assert.Null(UIWindowManager.instance!.newCharacterScreenInstance);
        run.Do(menu.OpenHouse);
        Assert.Equal("No House", UIMessageBox.instance!.TitleText!.Text);
        run.Do(() => UIMessageBox.instance!.ClickOkay());
        run.Frames(2);
        Assert.Equal(1, Sent("tfer"));
    }

    [Fact]
    public void What_only_staff_see_follows_the_access_level_and_developer_mode_in_every_visit()
    {
        static (bool Buttons, bool Page) Seen() => (Part("PlayerPanel/Staff").IsActive, Part("PlayerPanel/Body/Names/WebEdit").IsActive);
        run.Enter();
        Assert.Equal((false, false), Seen());
        run.Do(static () => Entity.mainPlayer!.AccessLevel = Access.Senior);
        Assert.Equal((true, false), Seen());
        run.Do(static () => Game.ToggleDevMode(true));
        Assert.Equal((true, true), Seen());
        run.Do(static () => Entity.mainPlayer!.AccessLevel = Access.Vip);
        Assert.Equal((false, false), Seen());

        run.Do(static () => Game.Instance!.Logout());
        run.Until(static () => GameRun.State == "Login", "the end of the visit");
        run.Enter("Staffa");
        Assert.Equal((true, false), Seen());
    }

    [Fact]
    public void Speech_bubbles_of_neighbours_do_not_cover_each_other()
    {
        run.Enter();
        run.Until(static () => Entity.getPlayer("Tobin")?.popup.OrNull() != null && Entity.getPlayer("Wrenna")?.popup.OrNull() != null,
            "neighbours");
        run.Do(static () =>
        {
            Entity.getPlayer("Tobin")!.setLocalPosition(-6, -11);
            foreach (string name in (string[])["Rowan", "Wrenna", "Tobin"])
                UIChatActions.SpawnBubble(name, "Some words that need a line or two over the head.");
        });
        run.Frames(60);
        var bubbles = new List<UIBubbleTrack>();
        Scenes.All(bubbles);
        var edges = bubbles.Select(static bubble => (UiRect)bubble.textfield.Transform.Parent!)
            .Select(static body => (Low: body.ToWorld(body.Area.Min).Y, High: body.ToWorld(body.Area.Max).Y)).Order().ToList();
        Assert.Equal(3, edges.Count);
        Assert.True(edges[0].High < edges[1].Low && edges[1].High < edges[2].Low, string.Join(" ", edges));
    }

    static UIRespawn? Screen => Scenes.First<UIRespawn>();

    [Fact]
    public void A_dead_player_counts_down_unless_revived_and_can_ask_again_without_an_answer()
    {
        run.Enter();
        var me = Entity.mainPlayer!;
        run.Do(() => me.Die(0));
        run.Frames(120);
        Assert.Equal("8", Screen!.message.Text);
        run.Do(me.resPlayer);
        run.Frames(2);
        Assert.Null(Screen);
        run.Frames(600);
        Assert.Equal(0, Sent("resPlayerTimed"));

        run.Trouble("silent=1");
        run.Do(() => me.Die(0));
        run.Frames(520);
        Assert.Equal((1, false), (Sent("resPlayerTimed"), Screen!.respawnButton!.Object.IsActive));
        run.Frames(220);                        // no answer: the player may ask again
        Assert.True(Screen.respawnButton.Object.IsActive);
        run.Do(Screen.respawnButton.Click);
        Assert.Equal(2, Sent("resPlayerTimed"));
        run.Trouble("off");
        run.Do(me.resPlayer);
    }

    static List<Toast> Toasts()
    {
        var all = new List<Toast>();
        Scenes.All(all);
        return [.. all.OrderBy(static toast => toast.Transform.Index)];
    }

    [Fact]
    public void Toasts_stack_with_the_newest_on_top_answer_once_and_go_by_themselves()
    {
        int confirmed = 0;
        run.Do(() =>
        {
            Toaster.Toast("first");
            Toaster.Toast("second", "", "", () => confirmed++, 60);
        });
        run.Frames(50);
        Assert.Equal(["second", "first"], Toasts().Select(static toast => toast.messageText.Text));
        Assert.True(Toasts()[0].Transform.WorldPosition.Y > Toasts()[1].Transform.WorldPosition.Y);
        Assert.Equal(("Yes", "No"), (Toasts()[0].confirmButton!.Text, Toasts()[0].cancelButton!.Text));
        run.Do(() =>
        {
            Toasts()[0].confirmButton!.Click();
            Toasts()[0].confirmButton!.Click();
        });
        run.Frames(2);
        Assert.Equal((1, 1), (confirmed, Toasts().Count));
        run.Frames(160);
        Assert.Empty(Toasts());
    }

    [Fact]
    public void A_progress_bar_is_cancelled_by_walking_and_by_a_newer_one()
    {
        run.Enter();
        var done = new List<string>();
        var chest = new SceneObject("chest");
        run.Do(() => TimerSlider.Spawn(() => done.Add("replaced"), 1, chest));
        run.Do(() => TimerSlider.Spawn(() => done.Add("whole"), 1, chest));
        run.Frames(25);
        Assert.InRange(TimerSlider.Instance!.slider.Value, 0.4f, 0.6f);
        run.Frames(30);
        Assert.Equal(["whole"], done);
        run.Do(() => TimerSlider.Spawn(() => done.Add("gone"), 1, chest));
        run.Do(chest.DestroyNow);
        run.Frames(60);
        Assert.Equal((1, null), (done.Count, TimerSlider.Instance));
    }
}
