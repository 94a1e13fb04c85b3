using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.SignIn;
using Everglow.World;

namespace Everglow.Client.Tests.Hud;

/// <summary>What is shown over the heads of entities.</summary>
public sealed class NameTagTests : IDisposable
{
    readonly GameRun run = new();

    public void Dispose()
    {
        SettingsManager.ShowNameTags.Set(true, false, false, true);
        SettingsManager.ShowNameTagHealthBars.Set(false, false, false, true);
        SettingsManager.UnIgnore("Wrenna");
        run.Dispose();
    }

    Monster Bring(int id, Entity.ReactionType kind, float x, float y)
    {
        var wolf = Area.currentArea!.addNewMonster(new()
        {
            MonID = 103, MonMapID = id, strMonName = "Wolf", strLinkage = "Biscuit",
            Bundle = Area.currentArea.Monsters.Values.First(it => it.Name == "Biscuit").Bundle, intHPMax = 100, intState = 1,
            reactionType = kind, strFrame = Entity.mainPlayer!.Frame, x = x, y = y, Scale = 1,
        });
        run.Do(wolf.spawnMonster);
        run.Until(() => wolf.nameTag.IsAlive(), "the wolf");
        run.Frames(3);
        return wolf;
    }

    static List<string> Texts(SceneObject tag)
    {
        var labels = new List<TextLabel>();
        tag.GetAllBelow(labels);
        return [.. labels.Where(static label => label.Text != "").Select(static label => label.Text)];
    }

    static bool HasBar(Entity it) => it.nameTag!.GetBelow<NameTagHealthBar>() != null;

    [Fact]
    public void Name_tags_and_health_bars_follow_the_entity_and_the_settings()
    {
        run.Enter();
        Player me = Entity.mainPlayer!, tobin = Entity.getPlayer("Tobin")!;
        var far = me.eGO!.Transform.Position;
        var wolf = Bring(900, Entity.ReactionType.Hostile, far.X + 14, far.Y);
        var marla = Area.currentArea!.Monsters.Values.First(it => it.Name == "Marla");
        Assert.Equal(["Carries Snacks", "Tobin"], Texts(tobin.nameTag!));
        Assert.Equal(["Rowan"], Texts(me.nameTag!));

        Assert.All((Entity[])[me, tobin, wolf, marla], it => Assert.False(HasBar(it)));
        run.Do(() => SettingsManager.ShowNameTagHealthBars.Set(true, false, false, true));
        Assert.Equal((true, true, true, false), (HasBar(me), HasBar(tobin), HasBar(wolf), HasBar(marla)));

        // A hidden name stays hidden when all names are shown again, and appears when it is enabled.
        run.Do(() => tobin.setActive(false));
        run.Do(() => SettingsManager.ShowNameTags.Set(false, false, false, true));
        Assert.All((Entity[])[me, tobin, wolf, marla], it => Assert.False(it.nameTag!.IsActive));
        run.Do(() => SettingsManager.ShowNameTags.Set(true, false, false, true));
        Assert.Equal((true, false, true), (me.nameTag!.IsActive, tobin.nameTag!.IsActive, wolf.nameTag!.IsActive));

        run.Do(() => SettingsManager.Ignore("Wrenna"));
        Assert.Equal("(IGNORED) Wrenna", Texts(Entity.getPlayer("Wrenna")!.nameTag!).Last());

        var text = wolf.nameTag!.Get<TextLabel>()!;
        Assert.Equal(new Color(1, 0, 0), text.Color);
        run.Do(() => wolf.SetLeashState(true));
        Assert.Equal(new Color(1, 0.93f, 0), text.Color);
        run.Do(() => wolf.currentState = Entity.State.Dead);
        Assert.Equal(new Color(0.5f, 0.5f, 0.5f), text.Color);
        run.Do(wolf.Respawn);
        Assert.Equal(new Color(1, 0, 0), text.Color);

        // Only the names of monsters are hidden behind players, the own one too, and at once.
        Assert.Equal(1, wolf.nameTag!.Get<CanvasGroup>()!.Alpha);
        run.Do(() => wolf.eGO!.Transform.WorldPosition = me.eGO!.Transform.WorldPosition);
        run.Frames(1);
        Assert.Equal(0, wolf.nameTag!.Get<CanvasGroup>()!.Alpha);

        // Another map has none of this map's names, not even hidden ones.
        run.Do(() => Area.SendTransfer("mumblewood", "0", "", ""));
        run.Until(() => Area.currentArea is { mapName: "mumblewood", CurrentCell: not null }, "the forest");
        run.Frames(3);
        var names = NameLabelManager.Instance!.Transform.Children.Select(static tag => tag.Object.Name).ToList();
        Assert.Contains("Rowan", names);
        Assert.DoesNotContain("Tobin", names);
        Assert.DoesNotContain("Wolf900", names);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(7, 7, 0)]
    [InlineData(8, 6, 2)]
    [InlineData(9, 6, 3)]
    public void A_row_of_auras_counts_those_that_do_not_fit(int auras, int icons, int more)
    {
        run.Until(() => Scenes.First<UILoginActions>() != null, "the login");
        var wolf = new Monster(900, new() { strMonName = "Wolf" }, false);
        AuraIconRow row = null!;
        run.Do(() =>
        {
            row = AuraIconRow.Attach(wolf, new SceneObject("ground").Transform, -1)!;
            for (int i = 0; i < auras; i++) wolf.AuraIcons.Apply(new() { nam = "a" + i, casterTS = "m:1" });
        });
        Assert.Equal((auras > 0, icons), (row.Object.IsActive, row.ShownCount));
        Assert.Equal(more > 0 ? ["+" + more] : [], Texts(row.Object));
        if (icons > 0) Assert.Equal("a" + (auras - icons), row.Slots[0].Data!.nam);
    }

    [Theory]
    [InlineData("Bo", "Hatter", 460, true)]
    [InlineData("Isolde of the Nine Wicks and of the Long Road", "Hatter", 580, false)]
    public void A_name_plate_is_as_wide_as_its_longest_line(string name, string below, float width, bool hasOrnament)
    {
        run.Do(() =>
        {
            var rect = new SceneObject("plate").Add<UiRect>();
            rect.SizeDelta = new(460, 80);
            TextLabel Line(string text)
            {
                var label = new SceneObject("line", rect).Add<TextLabel>();
                (label.Rect.AnchorMin, label.Rect.AnchorMax, label.Rect.SizeDelta) = (default, new(1, 1), new(-40, 0));
                (label.Text, label.Size) = (text, 40);
                return label;
            }
            var plate = rect.Object.Add<UINameplateAutoWidth>();
            (plate.title, plate.subtitle, plate.hideWhenWidened) = (Line(name), Line(below), new SceneObject("ornament", rect));
        });
        run.Frames(2);
        var made = Scenes.First<UINameplateAutoWidth>()!;
        Assert.Equal((width, hasOrnament), (((UiRect)made.Transform).Size.X, made.hideWhenWidened!.IsActive));
    }

    [Fact]
    public void Auras_expire_return_and_are_shown_only_to_the_player_who_gave_them()
    {
        run.Enter();
        var tobin = Entity.getPlayer("Tobin")!;
        AuraIconRow? Row() => tobin.nameTag!.GetBelow<AuraIconRow>();
        void Tell(string by, int total, int left) => run.Trouble("player=Rowan&send=" + Uri.EscapeDataString(
            $$"""{"Cmd":"AuraIcon","Target":"{{tobin.TargetString}}","clear":false,"entries":[{"nam":"Shield","casterTS":"{{by}}","by":"{{by}}","icon":"broom","stacks":2,"totalMs":{{total}},"remMs":{{left}}}]}"""));
        Tell("p:999", 0, 0);
        run.Until(() => tobin.AuraIcons.Items.Count == 1, "another one's shield");
        Assert.Null(Row());
        string me = Entity.mainPlayer!.TargetString;
        Tell(me, 2000, 1000);
        run.Until(() => Row() != null, "my shield");
        var row = Row()!;
        Assert.InRange(row.Slots[0].SweepFill, 0.49f, 0.6f);
        Assert.Equal(["2"], Texts(row.Object));
        run.Frames(125);                        // a second until its end, and one of tolerance
        Assert.False(row.Object.IsActive);
        Tell(me, 2000, 2000);
        run.Until(() => row.Object.IsActive, "the next shield");
    }
}
