using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Tools;
using Everglow.Ui;

namespace Everglow.Client.Tests.Tools;

/// <summary>The panel with which staff steer clones: what it tells the server, and what it shows of the answers.</summary>
public sealed class ClonePanelTests : OnBareServer
{
    const string Clone = "\"className\":\"Mage\",\"hp\":5,\"hpMax\":9,\"skillSlots\":[0,1,3]";
    static readonly string Three = State(true, $$"""
        {"n":1,"uid":71,"move":"stay","combat":"slot","slots":[1],"target":"mine",{{Clone}},"name":"<b>Rowan</b>"},
        {"n":2,"uid":72,"move":"run","combat":"slot","slots":[1,3],"target":"clone","targetN":5,{{Clone}}},
        {"n":5,"uid":75,"move":"run","combat":"off","target":"clone","targetN":5,"dead":true,{{Clone}}}
        """);

    int heard;

    public ClonePanelTests()
    {
        server.Arrival = server.Arrival.Replace("\"uid\":5,", "\"uid\":5,\"intAccessLevel\":100,");
        game.Enter();
    }

    static string State(bool live, string clones) => $$"""
        {"Cmd":"cloneState","max":10,"live":{{(live ? "true" : "false")}},"clones":[{{clones}}],"classes":[{"id":7,"name":"Mage"}]}
        """;

    static UIDevClonePanel? Panel => GameWindows.Find<UIDevClonePanel>();

    UIDevClonePanel Open(string state)
    {
        game.Do(static () => UIMiniMenu.Instance!.ToggleDevClones());
        game.Frames(3);
        Assert.Equal((true, "My class"), (Panel!.emptyLabel.IsActive, Panel.classDropdown.Caption!.Text));
        TellAndWait(state);
        return Panel!;
    }

    /// <summary>What the server was told of clones since the last time.</summary>
    string Told()
    {
        int marks = server.Times("mark");
        game.Do(static () => Tellum.Instance!.sendRequest(new Request("mark")));
        game.Until(() => server.Times("mark") > marks, "the last request");
        var told = server.Heard.TakeLast(server.Heard.Count - heard).Where(static one => one.Cmd == "cmd" && one.Words[0] == "clone");
        heard = server.Heard.Count;
        return string.Join("; ", told.Select(static one => string.Join(' ', one.Words.Skip(1))));
    }

    void Press(string control)
    {
        FakeDevices.Press(control);
        game.Frames(2);
        FakeDevices.Release(control);
        game.Frames(3);
    }

    [Fact]
    public void Orders_name_the_selected_clones()
    {
        var panel = Open(Three);
        Assert.Equal("open", Told());
        (string Told, Action Act)[] orders =
        [
            ("all move follow", () => panel.MoveClicked("follow")),
            ("all combat slot 3", () => panel.SlotClicked(3)),
            ("1,5 here", () => { panel.SetSelected(2, false); panel.HereClicked(); }),
            ("1,5 target clone 5", () => panel.targetDropdown.Value = 6),
            ("add 7 2 1", () => { panel.classDropdown.Value = 1; panel.rankDropdown.Value = 2; panel.AddClicked(); }),
            ("remove 2", () => panel.RemoveClone(2)),
        ];
        foreach (var (wanted, act) in orders)
        {
            game.Do(act);
            Assert.Equal(wanted, Told());
        }
        game.Do(static () => GameWindows.CloseAll());
        Assert.Equal("", Told());
        game.Do(static () => GameWindows.Close<UIDevClonePanel>());
        Assert.Equal("live off", Told());
    }

    [Fact]
    public void What_the_selected_clones_have_in_common_is_marked()
    {
        var panel = Open(Three);
        string Marks(IEnumerable<Image> images) => string.Concat(images.Select(image => image.Color == panel.activeColor ? 'x' : '.'));
        string Shown() => string.Join(' ', Marks(panel.moveButtons.Select(static one => one.Object.Get<Image>()!)),
            Marks(panel.slots.Where(static one => one.Object.IsActive).Select(static one => one.background)),
            panel.targetDropdown.Value, panel.party.Text);
        Assert.Equal(".... ... -1 Join party", Shown());
        game.Do(() => panel.SetSelected(1, false));
        Assert.Equal("...x ... 6 Join party", Shown());
        game.Do(() => { panel.SetSelected(5, false); panel.SetSelected(1, true); });
        Assert.Equal(".... .x. -1 Join party", Shown());

        TellAndWait(State(false, ""));
        Assert.Equal((true, false), (panel.emptyLabel.IsActive, panel.controls.IsActive));
        TellAndWait("""{"Cmd":"cloneState"}""", """{"Cmd":"cloneState","clones":[{"n":1}]}""");
        Assert.Equal("1 / 0", panel.countLabel.Text);
    }

    [Theory]
    [InlineData("<Mouse>/leftButton")]
    [InlineData("escape")]
    public void A_click_on_the_map_places_clones_and_moves_nobody_else(string control)
    {
        var panel = Open(Three);
        Told();
        game.Do(panel.PlaceClicked);
        var start = Entity.mainPlayer!.eGO!.Transform.WorldPosition;
        var at = Camera.Main!.WorldToScreen(start with { X = start.X - 3 });
        FakeDevices.Move(new(at.X, at.Y));
        game.Frames(2);
        Press(control);
        game.Frames(40);
        Assert.Equal((false, true), (panel.ground.IsActive, Panel.IsAlive()));
        Assert.Equal(control == "escape" ? "" : "all place", string.Join(' ', Told().Split(' ').Take(2)));
        Assert.Equal(start.X, Entity.mainPlayer.eGO.Transform.WorldPosition.X, 0.01f);
    }

    [Fact]
    public void Escape_closes_an_open_list_before_it_ends_placing()
    {
        var panel = Open(Three);
        game.Do(panel.PlaceClicked);
        game.Do(panel.targetDropdown.Open);
        game.Frames(2);
        foreach (var expected in new[] { (false, true, true), (false, false, true), (false, false, false) })
        {
            Press("escape");
            Assert.Equal(expected, (panel.targetDropdown.IsOpen, panel.IsAlive() && panel.ground.IsActive, Panel.IsAlive()));
        }
    }

    [Fact]
    public void All_auras_of_clones_are_shown_while_they_are_watched()
    {
        var guest = new AuraIconData { nam = "Warmth", by = "p:9", remMs = 9000, totalMs = 9000 };
        TellAndWait(BareServer.Guest(71, "Clone", 2, -9));
        var auras = Entity.Nearby("p:71")!.AuraIcons;
        Assert.False(auras.Visible(guest));
        Tell(Three);
        Assert.True(auras.Visible(guest));
        Tell(State(false, "{\"n\":1,\"uid\":71}"));
        Assert.False(auras.Visible(guest));

        Entity.mainPlayer!.AccessLevel = Access.Senior;
        Tell(Three);
        Assert.False(auras.Visible(guest));
    }
}
