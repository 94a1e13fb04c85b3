using System.Numerics;
using Everglow.Core;
using Everglow.Editing;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Tools;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Tools;

/// <summary>Monsters that staff move, on servers that answer late, never, or not as hoped.</summary>
public sealed class MovingTests : OnBareServer
{
    const string Pads =
        """{"Cmd":"MapPadData","padData":{"1":{"ID":1,"X":-4,"Y":-5.5,"Frame":"Enter","Secret":7,"NPCData":[{"ID":201,"Level":1}]},"2":{"ID":2,"X":4,"Y":-9,"Frame":"Enter","Direction":1}}}""";

    void Enter(int access = 100)
    {
        server.Arrival = server.Arrival.Replace("\"charid\"", $"\"intAccessLevel\":{access},\"charid\"");
        game.Enter();
        game.Do(() => DevMode.Switch(access > 0));
        Wire.IsStrict = false;                 // this server tells more of its pads than the client knows
    }

    static Monster On(int pad) => Area.currentArea!.Monsters[pad];

    void Move(int pad, Action<MonsterPositionEditor> how) => game.Do(() =>
    {
        MonsterPositionEditor.Begin(On(pad));
        how(MonsterPositionEditor.instance!);
        MonsterPositionEditor.instance!.Save();
    });

    static void Drag(MonsterPositionEditor editor) => editor.OnDrag(new PointerEvent { Position = new(300, 300), Delta = new(50, 0) });

    JObject[] Saved => [.. server.Heard.Where(static one => one.Cmd == "SavePad").Select(static one => JObject.Parse(one.Words[1]))];

    [Fact]
    public void All_that_were_moved_are_saved_with_everything_else_that_the_server_knows_of_them()
    {
        Enter();
        Move(1, Drag);
        Move(2, static editor => editor.Flip());
        game.Until(() => server.HasHeard("GetMapSpawns"), "the question for the pads");
        TellAndWait(Pads);
        game.Until(() => Saved.Length == 2, "both changes");
        var (keeper, mirelet) = (Saved[0], Saved[1]);
        Assert.True((float)keeper["X"]! > -4);
        Assert.Equal((-5.5f, 0, 7, 201),
            ((float)keeper["Y"]!, (int)keeper["Direction"]!, (int)keeper["Secret"]!, (int)keeper["NPCData"]![0]!["ID"]!));
        Assert.Equal((4f, -9f, 0), ((float)mirelet["X"]!, (float)mirelet["Y"]!, (int)mirelet["Direction"]!));
    }

    [Fact]
    public void What_a_colleague_has_moved_meanwhile_stays_there_unless_staff_want_their_own_place()
    {
        string theirs = Pads.Replace("\"X\":-4", "\"X\":-6");
        Enter();
        Move(1, Drag);
        game.Until(() => server.HasHeard("GetMapSpawns"), "the question for the pads");
        TellAndWait(theirs);
        Assert.Empty(Saved);
        Assert.Contains("the server's -6, -5.5", UIConfirmation.instance!.textMessage.Text);
        game.Do(UIConfirmation.instance.ClickYes);
        game.Until(() => server.Times("GetMapSpawns") == 2, "the second question for the pads");
        TellAndWait(theirs);
        game.Until(() => Saved.Length == 1, "the change");
        Assert.True((float)Saved[0]["X"]! > -4);
    }

    [Fact]
    public void A_question_that_closes_because_the_map_loads_again_is_asked_anew()
    {
        string theirs = Pads.Replace("\"X\":-4", "\"X\":-6");
        Enter();
        Move(1, Drag);
        for (int times = 1; times <= 2; times++)
        {
            game.Until(() => server.Times("GetMapSpawns") == times, "the question for the pads");
            TellAndWait(theirs);
            game.Until(static () => UIConfirmation.IsAsking, "the question");
            Assert.Contains("the server's -6, -5.5", UIConfirmation.instance!.textMessage.Text);
            Tell($$"""{"Cmd":"reloadmap","mapname":"tallowby","data":{{server.Square}}}""");
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_move_counts_as_saved_once_the_server_has_taken_it(bool isTaken)
    {
        Enter();
        Move(1, Drag);
        game.Until(() => server.HasHeard("GetMapSpawns"), "the question for the pads");
        TellAndWait(Pads);
        Assert.DoesNotContain("Pad 1 moved to", Toasts());
        TellAndWait($$"""{"Cmd":"EditResponse","success":{{(isTaken ? "true" : "false")}},"msg":"The disk is full."}""");
        Assert.Contains(isTaken ? "Pad 1 moved to" : "The disk is full.", Toasts());
        Assert.Equal(isTaken, Toasts().Contains("Pad 1 moved to"));

        static string Toasts()
        {
            var all = new List<Toast>();
            Scenes.All(all);
            return string.Join('\n', all.Select(static toast => toast.messageText.Text));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_move_ends_with_the_map_or_when_no_answer_comes(bool leaves)
    {
        Enter();
        Move(2, Drag);
        if (leaves) Tell(server.Square);
        else game.Frames((int)(PendingRequests.Patience * 50) + 10);
        TellAndWait(Pads);
        Assert.Empty(Saved);
    }

    [Theory]
    [InlineData("escape")]
    [InlineData("<Gamepad>/buttonEast")]
    public void The_menu_that_was_opened_over_a_moved_monster_closes_first_and_the_move_is_not_lost_without_a_question(string cancel)
    {
        Enter();
        game.Do(() => MonsterPositionEditor.Begin(On(2)));
        game.Do(() => Drag(MonsterPositionEditor.instance!));
        game.Do(() => PopupMenu.Open(("Whisper", static () => { })));
        game.Frames(3);
        foreach (bool isAsked in new[] { false, true, false, true })
        {
            FakeDevices.Press(cancel);
            game.Frames(2);
            FakeDevices.Release(cancel);
            game.Frames(2);
            Assert.Equal((false, isAsked, true),
                (PopupMenu.Current != null, UIConfirmation.IsAsking, MonsterPositionEditor.instance!.HasChanges));
        }
        game.Do(UIConfirmation.instance!.ClickYes);
        Assert.Null(MonsterPositionEditor.instance);
    }

    [Fact]
    public void A_copy_shows_each_change_and_goes_with_developer_mode()
    {
        Enter();
        var sign = EditPositionButton.padButtons[2];
        game.Do(() => MonsterPositionEditor.Begin(On(2)));
        var editor = MonsterPositionEditor.instance!;
        var copy = Scenes.Find("m:2 (PositionEditClone)")!.Transform;
        Assert.Equal((false, false), (sign.IsActive, editor.saveButton.IsActive));
        game.Do(() =>
        {
            for (int i = 0; i < 10; i++) editor.Grow();
        });
        Assert.Equal((2f, true), (copy.Scale.Y, editor.saveButton.IsActive));
        game.Do(editor.ResetChanges);
        Assert.Equal((Vector3.One, false), (Vector3.Abs(copy.Scale), editor.HasChanges));

        // Nobody loses a change because he presses the next sign.
        game.Do(editor.Flip);
        game.Do(() => MonsterPositionEditor.Begin(On(1)));
        Assert.Same(editor, MonsterPositionEditor.instance);
        game.Do(() => UIConfirmation.instance!.ClickYes());
        game.Until(() => server.HasHeard("GetMapSpawns"), "the first change");
        Assert.NotSame(editor, MonsterPositionEditor.instance);
        Assert.True(sign.IsActive);

        game.Do(() => DevMode.Switch(false));
        Assert.Equal((null, null), (MonsterPositionEditor.instance, Scenes.Find("m:1 (PositionEditClone)")));
    }

    [Fact]
    public void A_change_outlives_a_reload_of_its_map_but_not_another_map()
    {
        Enter();
        game.Do(() => MonsterPositionEditor.Begin(On(2)));
        var editor = MonsterPositionEditor.instance!;
        game.Do(() => Drag(editor));
        game.Do(editor.Grow);
        var (place, size) = Copy();
        var before = On(2);
        Tell($$"""{"Cmd":"reloadmap","mapname":"tallowby","data":{{server.Square}}}""");
        game.Until(() => Area.currentArea?.CurrentCell != null && On(2) != before && editor.Object.IsActive, "the monster's new body");
        Assert.Equal((place, size, true), (Copy().Place, Copy().Size, editor.saveButton.IsActive));
        Tell(server.Square);
        game.Until(() => MonsterPositionEditor.instance == null, "the end of the change");

        static (Vector3 Place, Vector3 Size) Copy() =>
            Scenes.Find("m:2 (PositionEditClone)")!.Transform is var it ? (it.Position, it.Scale) : default;
    }

    [Fact]
    public void Players_have_none_of_it()
    {
        Enter(0);
        Assert.Equal((null, null), (Scenes.Find("NPCEditPosition(Clone)"), Scenes.Find("NPCAddApop(Clone)")));
        Assert.False(Scenes.Find("AreaLine") is { IsActiveInScene: true });
    }

    [Theory]
    [InlineData("Staff", true)]
    [InlineData("Rowan", false)]
    public void An_NPC_gets_a_new_dialog_if_the_website_makes_one(string login, bool isMade)
    {
        Enter();
        (StaffWeb.Name, _) = (login, StaffWeb.KeepKey(""));
        game.Do(static () => DevMode.Switch(false));
        var sign = On(1).eGO!.GetBelow<AddApopButton>()!;
        game.Do(sign.Clicked);
        Assert.Equal((false, true), (UIConfirmation.IsAsking, ChatHas("Login Required:")));
        StaffWeb.KeepKey("a key");
        game.Do(sign.Clicked);
        game.Do(() => UIConfirmation.instance!.ClickYes());
        game.Until(() => ChatHas(isMade ? "New Apop ID: " : "NPC 201 got no dialog."), "the answer");
        game.Frames(5);
        game.Do(sign.Clicked);
        Assert.Equal(!isMade, UIConfirmation.IsAsking);            // with another login it may work
        bool IsTold() => server.Heard.Exists(static one => one is { Cmd: "cmd", Words: ["dbapop", "201", "1", _, _] });
        if (isMade) game.Until(IsTold, "the request");
        Assert.Equal(isMade, IsTold());
    }

    static bool ChatHas(string text) => ChatLines.All.Any(line => line.Contains(text));
}
