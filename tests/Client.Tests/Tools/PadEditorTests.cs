using Everglow.Core;
using Everglow.Editing;
using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Staff;
using Everglow.Story;
using Everglow.Tools;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Tools;

/// <summary>The editor for pads: what it tells the server, and what it leaves as it is, whatever the server says.</summary>
public sealed class PadEditorTests : OnBareServer
{
    const string Wants =
        """[{"Operator":0,"Type":"Level","Level":3,"FailMessage":"","Note":"2026-01-02T03:04:05Z"},{"Type":"Moon","Phase":[2]}]""";
    static readonly string Pads = """
        {"Cmd":"MapPadData","padData":{
         "7":{"ID":7,"X":1.5,"Y":-9,"MapID":1,"Glow":{"Hue":4},"RequirementData":"WANTS",
              "NPCData":[{"ID":101,"Name":"<b>Mirelet","Level":3,"scaleMin":0.9,"scaleMax":1.1,"Agro":2,"Behavior":3,"Mood":"mild"},{"ID":102,"Name":"Wolf"}]},
         "3":{"ID":3,"Frame":"Enter","RequirementData":"[{]"}}}
        """.ReplaceLineEndings("").Replace("WANTS", InJson(Wants));

    static string InJson(string text) => text.Replace("\"", "\\\"");

    public PadEditorTests() => server.Arrival = server.Arrival.Replace("\"uid\":5,", "\"uid\":5,\"intAccessLevel\":60,");

    /// <summary>What the server has.</summary>
    string now = Pads;

    static NPCEdit? Window => GameWindows.Find<NPCEdit>() is { IsRunning: true } window ? window : null;

    NPCEdit Open(int pad)
    {
        server.Answer("GetMapSpawns", _ => [now]);
        game.Enter();
        NPCEdit.PadToSelectOnOpen = pad;
        TellAndWait(Pads);
        return Window!;
    }

    void Type(PropertyRow row, string text, int field = 0) => game.Do(() => row.fields[field].Text = text);

    /// <summary>The changes that the server has been told, each with its words.</summary>
    List<string> Save()
    {
        int before = server.Heard.Count;
        game.Do(Window!.SaveNPC);
        game.Until(static () => !PendingRequests.IsPending("GetMapSpawns"), "the pads");
        game.Do(static () => Tellum.Instance!.sendRequest(new Request("mark")));
        game.Until(() => server.Heard.Skip(before).Any(static one => one.Cmd == "mark"), "the last request");
        return [.. server.Heard.Skip(before).Where(static one => one.Cmd is "SavePad" or "cmd" or "AddNewPad")
            .Select(static one => one.Cmd + " " + string.Join('|', one.Words))];
    }

    [Fact]
    public void Players_never_meet_it()
    {
        server.Arrival = server.Arrival.Replace("\"intAccessLevel\":60,", "");
        game.Enter();
        var before = Toasts();
        TellAndWait(Pads, """{"Cmd":"EditResponse","success":true}""", """{"Cmd":"EditResponse"}""");
        game.Do(static () =>
        {
            DevMode.Switch(true);
            HUDCanvas.SpawnContextMenu(Area.currentArea!.Monsters[1]);
        });
        Assert.True(Window == null && PopupMenu.Current == null);
        Assert.True(InputManager.InputEnabled);
        Assert.False(server.HasHeard("reloadmap"));
        Assert.Empty(Toasts().Except(before));

        static List<string> Toasts()
        {
            var all = new List<Toast>();
            Scenes.Find("ToasterCanvas")?.GetAllBelow(all, false);
            return [.. all.Select(static it => it.messageText.Text)];
        }
    }

    [Fact]
    public void A_moved_pad_keeps_all_that_staff_have_not_touched()
    {
        var window = Open(7);
        Assert.False(InputManager.InputEnabled);
        Assert.Equal(("Edit Pad: 7", -1, 2), (window.WindowTitle.Text, window.frameDropdown.Value, window.requirementList.Children.Count));
        Type(window.xText, "-");
        Assert.Equal("", string.Join(' ', Save()));
        game.Do(window.IncreaseXPosition);
        Assert.StartsWith($$"""SavePad 7|{"ID":7,"X":1.75,"Y":-9.0,"MapID":1,"Frame":null,"Direction":0,"RequirementData":"{{InJson(Wants)}}",""", Save()[0]);
        string sent = server.Heard.Last(static one => one.Cmd == "SavePad").Words[1];
        Assert.Contains("\"Glow\":{\"Hue\":4}", sent);
        Assert.Contains("\"Mood\":\"mild\"", sent);
    }

    [Fact]
    public void A_pad_comes_to_where_staff_stand_and_goes_back_to_where_it_was()
    {
        var window = Open(7);
        game.Do(window.MoveToMeClick);
        Assert.Equal(("-8", "-11"), (window.xText.Text, window.yText.Text));
        game.Do(() => window.dirDropdown.Value = 1);
        game.Do(window.ResetFrameDirectionPosition);
        Assert.Equal(("1.5", "-9", 0, false), (window.xText.Text, window.yText.Text, window.dirDropdown.Value, window.KeepsWork));
    }

    [Fact]
    public void One_save_brings_everything_that_has_a_dot()
    {
        var window = Open(3);
        game.Do(window.DecreaseYPosition);
        game.Do(() => window.padList.RowOf(2)!.Get<PadListRow>()!.row.Clicked.Raise());
        Assert.Equal("Editing <\u200Bb\u200B>Mirelet(101)", window.WindowTitle.Text);
        Assert.Equal("Behavior 3", window.behaviorDropdown.Caption!.Text);
        Type(window.monSpawnChanceInput, "150");
        Type(window.monLevelInput, "x");
        Type(window.monSizeInput, "2.5", 1);
        game.Do(() => window.behaviorDropdown.Value = 2);
        var sent = Save();
        Assert.Contains("\"RequirementData\":\"[{]\"", sent[0]);
        Assert.Equal(["cmd dbsize|101|7|1|0.9|2.5", "cmd dbreaction|101|7|1|1"], sent.Skip(1));
    }

    [Fact]
    public void Requirements_of_unknown_kinds_stay_when_others_change()
    {
        var window = Open(7);
        var level = window.requirementList.Object.GetBelow<RequirementListItem>()!;
        Type(level.requirementQuantity, "12");
        Assert.True(level.hasChanges.IsActive);
        Assert.Contains(InJson(Wants.Replace("3,\"Fail", "12,\"Fail")), Save()[0]);
        Type(level.requirementQuantity, "3");
        Assert.False(level.hasChanges.IsActive);
        Assert.Empty(Save());
        TellAndWait("""{"Cmd":"EditResponse","msg":"No."}""");
        game.Do(level.delete.Click);
        Assert.Equal((1, true), (window.requirementList.Children.Count, window.KeepsWork));
    }

    [Fact]
    public void Every_kind_of_requirement_is_saved_as_the_game_reads_it()
    {
        var window = Open(7);
        game.Do(() =>
        {
            for (int kind = 0; kind < ReqOption.All.Length; kind++)
            {
                window.requirementType.Value = kind;
                window.AddRequirementClick();
                var row = window.requirementList.Children[^1].Object.Get<RequirementListItem>()!;
                row.requirementID.fields[0].Text = "12";
                row.requirementIndex.fields[0].Text = "3";
                row.requirementQuantity.fields[0].Text = "45";
                row.requirementNotMessage.fields[0].Text = "Not yet.";
                (row.requirementFlag.IsOn, row.requirementGenderDropdown.Value) = (true, 1);
                if (ReqOption.All[kind].Compares) row.comparisonDropdown.Value = 2;
            }
        });
        Save();
        var pad = JObject.Parse(server.Heard.Last(static one => one.Cmd == "SavePad").Words[1]);
        var saved = JArray.Parse((string)pad["RequirementData"]!).Skip(2).Cast<JObject>().ToList();
        Assert.Equal(ReqOption.All.Select(static kind => kind.Type), saved.Select(static one => (string?)one["Type"]));
        Assert.All(saved, static one => Assert.Equal(Sorted(one), Sorted(RequirementBase.CreateRequirement(one)!.Serialize())));
        Assert.All(saved, static one => Assert.Equal("Not yet.", (string?)one["FailMessage"]));
    }

    static string Sorted(JObject one) => string.Join(' ', one.Properties().Select(static it => it.ToString(Formatting.None)).Order());

    [Theory]
    [InlineData(QuestReq.QuestReqMode.QuestAccepted, "7", "", "QIP")]
    [InlineData(QuestReq.QuestReqMode.QuestObjectiveNotComplete, "7", "2", "QNO")]
    [InlineData(QuestReq.QuestReqMode.QuestObjectiveComplete, "7", "", null)]
    [InlineData(QuestReq.QuestReqMode.Level, "0", "", null)]
    public void A_form_adds_a_requirement_once_it_is_complete(QuestReq.QuestReqMode mode, string id, string objective, string? type)
    {
        static TextInput Field(string text)
        {
            var field = Library.Load<Template>("UI/Tools/Field")!.Instantiate(null).Get<TextInput>()!;
            field.Text = text;
            return field;
        }
        var form = new SceneObject("form").Add<QuestReq>();
        (form.mode, form.questID, form.objectiveID, form.failMessage) = (mode, Field(id), Field(objective), Field("No."));
        var pad = new PadData();
        form.AddRequirement(pad);
        Assert.Equal(type, (string?)pad.requirements?.All.Single()["Type"]);
    }

    [Fact]
    public void Changes_stay_until_the_server_has_taken_them()
    {
        var window = Open(7);
        game.Do(window.IncreaseXPosition);
        Save();
        TellAndWait("""{"Cmd":"EditResponse","msg":"No."}""");
        Assert.True(window.KeepsWork);
        Save();
        game.Frames(300);                                          // no answer
        Assert.True(Window == window && window.KeepsWork);
        TellAndWait(Pads);
        Assert.True(Window == window && window.KeepsWork);
        Save();
        TellAndWait("""{"Cmd":"EditResponse","success":true}""", """{"Cmd":"EditResponse","success":true}""");
        Assert.Null(Window);
        Assert.True(server.HasHeard("reloadmap"));
    }

    [Theory]
    [InlineData("""{"Cmd":"EditResponse","success":true}""", """{"Cmd":"EditResponse","msg":"No."}""")]
    [InlineData("""{"Cmd":"EditResponse","msg":"No."}""", """{"Cmd":"EditResponse","success":true}""")]
    public void Typed_commands_wait_for_no_answer_but_come_back_when_one_is_refused(params string[] answers)
    {
        var window = Open(7);
        game.Do(() => window.padList.RowOf(3)!.Get<PadListRow>()!.row.Clicked.Raise());
        Type(window.monLevelInput, "9");
        Type(window.monNameInput, "Bog");
        Assert.Equal(2, Save().Count);
        Assert.Null(Window);
        TellAndWait(answers);
        Assert.Equal((window, true, "9"), (Window, window.KeepsWork, window.monLevelInput.Text));
        Assert.Equal(2, Save().Count);
        Assert.Null(Window);
        TellAndWait(Pads.Replace("\"Wolf\"", "\"Bog\",\"Level\":9"));
        Assert.False(Window!.KeepsWork);
    }

    [Fact]
    public void Refused_changes_stay_when_the_editor_is_asked_for_again()
    {
        var window = Open(7);
        game.Do(() => window.padList.RowOf(3)!.Get<PadListRow>()!.row.Clicked.Raise());
        Type(window.monLevelInput, "9");
        Save();
        TellAndWait("""{"Cmd":"EditResponse","msg":"No."}""");
        TellAndWait(Pads);
        Assert.Equal((window, true, "9"), (Window, Window!.KeepsWork, window.monLevelInput.Text));
    }

    [Fact]
    public void The_cross_and_Escape_ask_before_changes_are_lost()
    {
        var window = Open(7);
        game.Do(window.IncreaseXPosition);
        FakeDevices.Press("escape");
        game.Frames(2);
        FakeDevices.Release("escape");
        game.Do(UIConfirmation.instance!.ClickNo);
        Assert.Same(window, Window);
        game.Do(() => window.padList.RowOf(5)!.Get<PadListRow>()!.row.Clicked.Raise());
        game.Do(window.DeletePad);
        Assert.Contains("losing all unsaved changes", UIConfirmation.instance!.textMessage.Text);
        game.Do(UIConfirmation.instance.ClickNo);
        game.Frames(10);
        game.Do(window.closeClick);
        game.Do(UIConfirmation.instance!.ClickYes);
        game.Frames(2);
        Assert.False(window.IsAlive());
    }

    [Theory, InlineData(false), InlineData(true)]
    public void The_editor_stays_when_the_map_loads_again_for_other_staff_or_a_removed_monster(bool removes)
    {
        var window = Open(7);
        if (removes)
        {
            game.Do(() => window.padList.RowOf(3)!.Get<PadListRow>()!.delete.Clicked.Raise());
            game.Do(UIConfirmation.instance!.ClickYes);
            TellAndWait("""{"Cmd":"EditResponse","success":true}""");
            Assert.Equal(5, window.padList.Count);
        }
        else game.Do(window.IncreaseXPosition);
        game.Do(window.yText.fields[0].Activate);
        var former = Area.currentArea;
        Tell($$"""{"Cmd":"reloadmap","mapname":"tallowby","data":{{server.Square}}}""");
        game.Until(() => Area.currentArea is { CurrentCell: not null } area && area != former, "the reload");
        game.Frames(5);
        Assert.Equal((window, !removes), (Window, window.KeepsWork));
        if (removes) return;
        Assert.True(window.yText.fields[0].IsEditing);

        // Who goes on with his changes hears which of them others have changed too.
        game.Until(() => server.HasHeard("GetMapSpawns"), "the question for the pads");
        TellAndWait(Pads.Replace("\"ID\":3,", "\"ID\":3,\"X\":1,"));
        Assert.Null(Scenes.Find("ToasterCanvas")?.GetBelow<Toast>());
        TellAndWait(Pads.Replace("\"X\":1.5", "\"X\":3"));
        Assert.Contains("changed pad 7.", Scenes.Find("ToasterCanvas")!.GetBelow<Toast>()!.Object.GetBelow<Engine.Text.TextLabel>()!.Text);
        Assert.Equal((window, true), (Window, window.KeepsWork));
    }

    [Fact]
    public void A_save_keeps_what_others_have_saved_meanwhile()
    {
        var window = Open(7);
        game.Do(window.IncreaseXPosition);
        now = Pads.Replace("Wolf", "Bear").Replace("\"Y\":-9", "\"Y\":-8");
        string sent = Assert.Single(Save());
        Assert.StartsWith("""SavePad 7|{"ID":7,"X":1.75,"Y":-8.0,""", sent);
        Assert.Contains("Bear", sent);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Staff_choose_between_their_values_and_those_of_others(bool mine)
    {
        var window = Open(7);
        game.Do(window.IncreaseXPosition);
        game.Do(window.IncreaseYPosition);
        now = Pads.Replace("\"X\":1.5", "\"X\":3");
        Assert.Empty(Save());
        Assert.Contains("Pad 7, X: yours 1.75, the server's 3", UIConfirmation.instance!.textMessage.Text);
        game.Do(UIConfirmation.instance.ClickNo);
        game.Frames(5);
        game.Do(UIConfirmation.instance!.ClickNo);         // no, they do not want to discard theirs
        game.Frames(5);
        Assert.Equal(("1.75", true), (window.xText.Text, window.KeepsWork));

        Assert.Empty(Save());
        game.Do(mine ? UIConfirmation.instance!.ClickYes : UIConfirmation.instance!.ClickNo);
        game.Frames(5);
        if (!mine)
        {
            game.Do(UIConfirmation.instance!.ClickYes);
            game.Frames(5);
            Assert.Equal((false, true), (server.HasHeard("SavePad"), window.KeepsWork));
            game.Do(window.SaveNPC);
        }
        game.Until(() => server.HasHeard("SavePad"), "the save");
        string sent = server.Heard.Last(static one => one.Cmd == "SavePad").Words[1];
        Assert.StartsWith($$"""{"ID":7,"X":{{(mine ? "1.75" : "3.0")}},"Y":-8.75,""", sent);
        if (!mine) return;

        // The answer gets lost, and they go on.
        game.Frames(300);
        now = Pads.Replace("\"X\":1.5", "\"X\":1.75").Replace("\"Y\":-9", "\"Y\":-8.75");
        game.Do(window.IncreaseXPosition);
        Assert.Contains("\"X\":2.0", Assert.Single(Save()));
    }

    [Fact]
    public void What_was_not_saved_is_there_again_also_beside_what_others_have_saved()
    {
        var window = Open(7);
        game.Do(window.IncreaseXPosition);
        game.Do(window.AddNewPad);
        game.Do(static () => Area.OnChangeAreaStart.Raise());
        game.Frames(2);
        Assert.Null(Window);
        NPCEdit.PadToSelectOnOpen = 7;
        TellAndWait(Pads.Replace("\"Y\":-9", "\"Y\":-8"));
        Assert.Equal(("1.75", "-8", true), (Window!.xText.Text, Window.yText.Text, Window.KeepsWork));
        Assert.Equal(["AddNewPad", "SavePad"], Save().Select(static one => one.Split(' ')[0]).Order());

        game.Do(Window.closeClick);
        game.Do(UIConfirmation.instance!.ClickYes);
        TellAndWait(Pads);
        Assert.False(Window!.KeepsWork);
    }

    [Fact]
    public void A_server_that_does_not_tell_its_pads_gets_the_changes_all_the_same()
    {
        var window = Open(7);
        server.Answer("GetMapSpawns");
        game.Do(window.IncreaseXPosition);
        Assert.StartsWith("SavePad 7|", Assert.Single(Save()));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_new_pad_stays_in_the_list_until_the_server_has_it(bool isMoved)
    {
        var window = Open(7);
        game.Do(window.AddNewPad);
        game.Do(() => window.padList.RowOf(5)!.Get<PadListRow>()!.row.Clicked.Raise());
        Assert.Equal(("Edit Pad: 3", true), (window.WindowTitle.Text, window.KeepsWork));
        string With(int id, string pad) =>
            now.Replace("\"padData\":{", $"\"padData\":{{\"{id}\":{pad.Replace("AddNewPad ", "").Replace("\"ID\":0", $"\"ID\":{id}")},");
        // A colleague has made one in the same place.
        now = With(8, $"{{\"ID\":0,\"X\":-8,\"Y\":-11,\"Frame\":\"Enter\",\"Direction\":{(int)Entity.mainPlayer!.direction}}}");
        string sent = Assert.Single(Save());
        game.Frames(300);                                          // the answer gets lost
        now = With(9, sent);
        if (isMoved)
        {
            game.Do(() => window.padList.RowOf(window.padList.Count - 1)!.Get<PadListRow>()!.row.Clicked.Raise());
            game.Do(window.IncreaseXPosition);
            Assert.StartsWith("SavePad 9|", Assert.Single(Save()));
            return;
        }
        Assert.Empty(Save());
        Assert.Null(Window);
        Assert.True(server.HasHeard("reloadmap"));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Pads_of_another_map_are_never_saved_to_this_one(bool isHidden)
    {
        var window = Open(7);
        game.Do(window.IncreaseXPosition);
        if (isHidden) game.Do(static () => GameWindows.CloseAll());
        game.Do(static () => Area.OnChangeAreaStart.Raise());
        game.Frames(2);
        Assert.False(window.IsAlive());
        Assert.True(InputManager.InputEnabled);
    }
}
