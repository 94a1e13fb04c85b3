using System.Text.RegularExpressions;
using Everglow.Core;
using Everglow.Editing;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Forge;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Skills;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Forge;

/// <summary>The window of the skill forge: what it shows, saves and keeps, whatever the server answers.</summary>
public sealed class SkillForgeTests : OnBareServer
{
    const string Tables = """
        {"Cmd":"sfInit","headers":{"KeyDown":[]},"nodes":{"Hit":[]},"classes":{"Hearthguard":{"ID":1,"Skills":{"0":11,"1":12,"3":13,"4":99}},"Farlight":{"ID":"3","Skills":{}},"Nobody":null},
         "skills":{"11":{"ID":11,"Name":"Cut","Icon":"broom"},"12":{"ID":12,"Name":"Opinion","Data":[{"0":{"Name":"KeyDown"}},{"1":{"Name":"Hit"}}],"ForgeData":[{},{"0":{"Next":{"id":"1"}}}]},"13":{"ID":13,"Name":"Door"},"14":{"ID":14,"Name":"Soup"}}}
        """;

    public SkillForgeTests()
    {
        server.Arrival = server.Arrival.Replace("\"uid\":5,", "\"uid\":5,\"intAccessLevel\":100,");
        server.Answer("sfInit", Tables);
        game.Enter();
    }

    static SkillForge Window => GameWindows.Find<SkillForge>()!;
    static string Title => Window.skillTitle.Text + (Window.HasUnsavedChanges() ? "*" : "");

    SkillForge Open()
    {
        game.Do(static () => UIMiniMenu.Instance!.ToggleSkillForge());
        game.Until(static () => Window.libraryButton.IsActive || Window.askAgain.IsActive, "an answer");
        return Window;
    }

    void Heard(string cmd, int times = 1) => game.Until(() => server.Times(cmd) >= times, cmd);

    /// <summary>Opens a skill of the player's class.</summary>
    SkillForge Open(int index)
    {
        var forge = Open();
        game.Do(() => forge.WC_Content.Press(index));
        game.Frames(30);
        return forge;
    }

    void Press(string control)
    {
        FakeDevices.Press(control);
        game.Frames(2);
        FakeDevices.Release(control);
        game.Frames(2);
    }

    void Answer(bool isYes)
    {
        game.Frames(2);
        game.Do(isYes ? UIConfirmation.instance!.ClickYes : UIConfirmation.instance!.ClickNo);
        game.Frames(2);
    }

    [Fact]
    public void Only_developers_see_the_forge_and_no_key_reaches_the_game_below_it()
    {
        Entity.mainPlayer!.AccessLevel = Access.Senior;
        game.Do(static () => UIMiniMenu.Instance!.ToggleSkillForge());
        Assert.Null(GameWindows.Find<SkillForge>());

        Entity.mainPlayer.AccessLevel = Access.Developer;
        var forge = Open();
        foreach (string key in (string[])["i", "c", "m", "o", "x", "enter"]) Press("<Keyboard>/" + key);
        Assert.Equal((true, 1),
            (forge.IsRunning, Landmarks.WindowArea!.Transform.Children.Count(static it => it.Object.Get<UIWindow>() != null)));

        game.Do(static () => GameWindows.CloseAll());
        Assert.Equal((false, false), (forge.IsRunning, GameWindows.IsAnyAlone));
        Assert.Same(forge, Open());
        Assert.True(forge.IsRunning);
    }

    [Theory, InlineData("<Keyboard>/escape"), InlineData("<Gamepad>/buttonEast")]
    public void Cancel_leads_back_page_by_page_and_asks_before_changes_are_lost(string cancel)
    {
        var forge = Open(1);
        game.Do(forge.SetupNodes);
        game.Do(() => forge.graph.Selection.Select(forge.graph.Create(NodeKind.Find(NodeType.Header, "KeyDown")!, default)));
        Press(cancel);
        Assert.Equal((true, 0), (forge.WN.IsActive, forge.graph.Selection.Things.Count));
        Press(cancel);
        Assert.True(forge.WS.IsActive);
        Press(cancel);
        Answer(false);
        Assert.True(forge.WS.IsActive);
        Press(cancel);
        Answer(true);
        Assert.True(forge.WC.IsActive);
        Press(cancel);
        Assert.Equal((false, false), (forge.IsRunning, GameWindows.IsAnyAlone));
    }

    [Fact]
    public void A_class_without_skills_can_get_its_first_one()
    {
        var forge = Open();
        game.Do(() => forge.WC_Sidebar.Press(2));
        Assert.Equal("Class ID #0", forge.classID.Text);
        game.Do(() => forge.WC_Sidebar.Press(1));
        Assert.Equal("Class ID #3", forge.classID.Text);
        game.Do(() => forge.WC_Content.Press(0));
        game.Do(forge.AddNewSkill);
        game.Do(() => forge.nameField.Text = "Sneeze");
        game.Frames(30);
        game.Do(forge.saveSkill.Click);
        Heard("sfNew");
        Assert.Equal(["3", "0", "Sneeze", "", "", "0", "[]", "[]"], server.Heard[^1].Words);
        TellAndWait("""{"Cmd":"sfNew","Name":"Farlight","Slot":0,"Skill":20,"Data":{"ID":20,"Name":"Sneeze"}}""");
        Assert.Equal(("Sneeze", 20, 20), (Title, forge.SelectedSkill, (int?)SfClassSlots.Slots("Farlight")?["0"]));
    }

    [Fact]
    public void A_controller_picks_from_a_list_and_goes_on_at_the_same_field()
    {
        var (forge, nav) = (Open(0), Window.Object.Get<UIGamepadNav>()!);
        void Pad(string buttons)
        {
            foreach (string button in buttons.Split(' ')) Press("<Gamepad>/" + button);
        }

        Pad("dpad/right dpad/right dpad/right");
        for (int i = 0; i < 9 && nav.SpatialSelection != forge.action; i++) Pad("dpad/down");
        Pad("buttonSouth dpad/down dpad/down buttonSouth");
        Assert.Equal((2, false, forge.action), (forge.action.Value, forge.action.IsOpen, nav.SpatialSelection));
        Pad("buttonSouth buttonEast");
        Assert.Equal((2, false, true), (forge.action.Value, forge.action.IsOpen, forge.WS.IsActive));
    }

    [Fact]
    public void Without_an_answer_the_forge_says_so_and_asks_again()
    {
        server.Answer("sfInit");
        var forge = Open();
        Assert.Equal((true, true), (forge.waiting.IsActive, forge.askAgain.IsActive));
        game.Do(forge.closeClick);
        Assert.True(InputManager.InputEnabled);
        Tell(Tables);                       // too late: the window is hidden, and its lists have never been seen
        game.Frames(5);
        Open();
        Assert.Equal((false, "Hearthguard", true), (forge.waiting.IsActive, forge.classTitle.Text, forge.WC_Content.Count > 0));
    }

    [Fact]
    public void What_is_edited_while_the_server_saves_stays_unsaved()
    {
        var forge = Open(0);
        game.Do(() => forge.nameField.Text = "Slice");
        game.Do(forge.saveSkill.Click);
        game.Do(forge.saveSkill.Click);
        game.Do(() => forge.nameField.Text = "Slash");
        Heard("sfSave");
        TellAndWait("""{"Cmd":"sfUpdate","Name":"Hearthguard","Skill":11,"Data":{"ID":11,"Name":"Slice"}}""");
        Assert.Equal((1, "Slice*", "Slash"), (server.Times("sfSave"), Title, forge.nameField.Text));
        game.Do(forge.saveSkill.Click);
        Heard("sfSave", 2);
        TellAndWait("""{"Cmd":"sfUpdate","Name":"Hearthguard","Skill":11,"Data":{"ID":11,"Name":"Slash"}}""");
        Assert.Equal((2, "Slash"), (server.Times("sfSave"), Title));
        Assert.Equal(["1", "0", "0", "11", "0", "Slash", "", "broom", "[]", "[]"],
            server.Heard.Last(static one => one.Cmd == "sfSave").Words);
    }

    [Fact]
    public void Keys_typed_into_the_form_do_not_lead_through_the_list()
    {
        var forge = Open(0);
        game.Do(forge.descriptionField.Activate);
        foreach (string key in (string[])["downArrow", "enter"]) Press("<Keyboard>/" + key);
        Assert.Equal((11, 0, "\n"), (forge.SelectedSkill, forge.WS_Sidebar.Selected, forge.descriptionField.Text));
    }

    [Theory]
    [InlineData("""{"Cmd":"sfError","msg":"No."}""", "No.")]
    [InlineData("""{"Cmd":"sfUpdate","Skill":-1}""", "The server has not saved this skill.")]
    [InlineData(null, PendingRequests.TryAgain)]
    public void A_skill_that_the_server_does_not_save_can_be_saved_again(string? answer, string told)
    {
        var forge = Open(0);
        game.Do(() => forge.nameField.Text = "Slice");
        game.Do(forge.saveSkill.Click);
        if (answer != null) TellAndWait(answer);
        else WaitForExcuse();
        Assert.Equal((told, "Cut*", true), (UIMessageBox.instance!.TextMessage.Text, Title, forge.saveSkill.IsUsable));
    }

    /// <summary>Waits until no answer has come, nor any sign of it in all skills, which the server tells then.</summary>
    void WaitForExcuse() => game.Until(static () => UIMessageBox.instance.IsAlive(), "the excuse");

    [Fact]
    public void A_late_answer_to_an_earlier_save_does_not_count_for_the_next_one()
    {
        var forge = Open(0);
        game.Do(() => forge.nameField.Text = "Slice");
        game.Do(forge.saveSkill.Click);
        WaitForExcuse();
        game.Do(() => UIMessageBox.instance!.ClickOkay());
        game.Do(() => forge.nameField.Text = "Slash");
        game.Do(forge.saveSkill.Click);
        const string First = """{"Cmd":"sfUpdate","Name":"Hearthguard","Skill":11,"Data":{"ID":11,"Name":"Slice","Icon":"broom"}}""";
        TellAndWait(First);
        Assert.Equal((2, "Slice*"), (server.Times("sfSave"), Title));

        // A server may also store something else than it was told.
        TellAndWait(First);
        Assert.Equal("Slash", Title);
    }

    [Theory]
    [InlineData("""{"Cmd":"sfUpdate","Name":"Hearthguard","Skill":11,"Data":{"ID":11,"Name":"Slice"}}""", "Slice", null)]
    [InlineData("""{"Cmd":"sfError","msg":"No."}""", "Cut*", "No.")]
    public void The_answer_of_a_slow_server_is_the_last_word(string answer, string title, string? told)
    {
        var forge = Open(0);
        server.Answer("sfInit");
        game.Do(() => forge.nameField.Text = "Slice");
        game.Do(forge.saveSkill.Click);
        game.Frames(6 * 50);
        TellAndWait(answer);
        game.Frames(6 * 50);
        Assert.Equal((title, told), (Title, UIMessageBox.instance.OrNull()?.TextMessage.Text));
    }

    [Theory, InlineData("""{"Cmd":"sfUpdate","Name":"Hearthguard","Skill":11,"Data":{"ID":11,"Name":"Slice"}}""", "Slice")]
    [InlineData("""{"Cmd":"sfError","msg":"No."}""", "Cut*")]
    public void Staff_may_go_on_while_the_server_saves(string answer, string title)
    {
        var forge = Open(0);
        game.Do(() => forge.nameField.Text = "Slice");
        game.Do(forge.saveSkill.Click);
        game.Do(forge.ReturnClasses);
        Assert.True(forge.WC.IsActive);
        game.Do(() => forge.WC_Sidebar.Press(1));
        Heard("sfSave");
        TellAndWait(answer);
        Assert.Null(Scenes.Find("ToasterCanvas")?.GetBelow<Toast>());
        game.Do(() => forge.WC_Sidebar.Press(0));
        game.Do(() => forge.WC_Content.Press(0));
        Assert.Equal((title, "Slice"), (Title, forge.nameField.Text));
    }

    [Fact]
    public void The_form_says_whose_slot_a_skill_takes()
    {
        var forge = Open(0);
        Assert.Equal("Slot", forge.slotLabel.Text);
        game.Do(() => forge.slotField.Text = "2");
        Assert.Contains("Opinion is there now", forge.slotLabel.Text);
        game.Do(() => forge.slotField.Text = "0");
        Assert.Contains("The first slot is 1", forge.slotLabel.Text);
    }

    [Fact]
    public void A_new_skill_takes_the_first_free_slot_and_gets_its_graph_once_it_is_saved()
    {
        var forge = Open(0);
        game.Do(() => forge.WS_Sidebar.Press(3));
        game.Do(forge.AddNewSkill);
        game.Do(() => forge.nameField.Text = "Sneeze");
        Assert.Equal(("New Skill*", "3", false), (Title, forge.slotField.Text, forge.openGraph.IsActive));
        game.Frames(30);
        game.Do(forge.saveSkill.Click);
        TellAndWait("""{"Cmd":"sfNew","Name":"Hearthguard","Slot":2,"Skill":20,"Data":{"ID":20,"Name":"Sneeze"}}""");
        Assert.Equal(("Sneeze", 20, true), (Title, forge.SelectedSkill, forge.openGraph.IsActive));
        game.Do(forge.SetupNodes);
        Assert.True(forge.graphHint.IsActiveInScene);
    }

    [Fact]
    public void After_a_new_skill_that_changed_while_it_was_saved_the_next_one_begins_empty()
    {
        var forge = Open(0);
        game.Do(() => forge.WS_Sidebar.Press(3));
        game.Do(forge.AddNewSkill);
        game.Do(() => forge.nameField.Text = "Sneeze");
        game.Do(forge.saveSkill.Click);
        game.Do(() => forge.descriptionField.Text = "Loud.");
        TellAndWait("""{"Cmd":"sfNew","Name":"Hearthguard","Slot":2,"Skill":20,"Data":{"ID":20,"Name":"Sneeze"}}""");
        Assert.Equal(("Sneeze*", 20), (Title, forge.SelectedSkill));
        game.Do(() => forge.WS_Sidebar.Press(4));
        Answer(true);
        game.Do(forge.AddNewSkill);
        Assert.Equal(("", ""), (forge.nameField.Text, forge.descriptionField.Text));
    }

    [Fact]
    public void A_new_skill_whose_answer_got_lost_does_not_become_two()
    {
        var forge = Open(0);
        game.Do(() => forge.WS_Sidebar.Press(3));
        game.Do(forge.AddNewSkill);
        game.Do(() => forge.nameField.Text = "Sneeze");
        var tables = JObject.Parse(Tables);
        tables["skills"]!["20"] = new JObject { ["ID"] = 20, ["Name"] = "Sneeze" };
        tables["classes"]!["Hearthguard"]!["Skills"]!["2"] = 20;
        server.Answer("sfInit", tables.ToString());
        game.Do(forge.saveSkill.Click);
        game.Until(static () => Title == "Sneeze", "the skill");
        Assert.Equal(("Sneeze", 20, 1), (Title, forge.SelectedSkill, server.Times("sfNew")));

        // Nor on the next day.
        new Drafts("skill", hero: "Rowan").Keep(-1, new("""{"Form":{"Name":"Sneeze","Icon":"","Description":"","Action":0},"Graph":null}"""));
        game.Do(() => forge.WS_Sidebar.Press(3));
        game.Do(forge.AddNewSkill);
        Assert.Equal(("New Skill*", ""), (Title, forge.nameField.Text));
    }

    [Fact]
    public void A_lost_answer_to_a_copy_or_a_removal_is_made_up_for()
    {
        var forge = Open(0);
        game.Do(() => forge.WS_Sidebar.Press(3));
        game.Do(forge.AddExistingSkill);
        game.Do(() => forge.WS_AddContent_List.Press(3));
        var tables = JObject.Parse(Tables);
        tables["skills"]!["20"] = new JObject { ["ID"] = 20, ["Name"] = "Soup" };
        tables["classes"]!["Hearthguard"]!["Skills"]!["2"] = 20;
        server.Answer("sfInit", tables.ToString());
        Answer(true);
        game.Until(static () => Title == "Soup", "the copy");
        Assert.Equal((20, 1), (forge.SelectedSkill, server.Times("sfClone")));

        server.Answer("sfInit", Tables);
        game.Do(forge.DeleteSkill);
        Answer(true);
        game.Until(static () => Title == "Cut", "the removal");
        Assert.Equal((1, false), (server.Times("sfDel"), UIMessageBox.instance.IsAlive()));
    }

    [Fact]
    public void A_double_click_removes_one_skill_only()
    {
        var forge = Open(1);
        var button = forge.removeSkill.Get<Button>()!;
        game.Do(button.Click);
        game.Do(button.Click);
        Assert.Contains("Remove \"Opinion\" from Hearthguard?", UIConfirmation.instance!.textMessage.Text);
        Answer(true);
        Heard("sfDel");
        TellAndWait("""{"Cmd":"sfRemove","Name":"Hearthguard","Slot":1}""");
        Assert.Equal((1, "Cut"), (server.Times("sfDel"), Title));
        Assert.Equal(["0", "3", "4"], SfClassSlots.Slots("Hearthguard")!.Properties().Select(static it => it.Name));
    }

    [Fact]
    public void Unsaved_work_is_found_again_until_staff_discard_it()
    {
        var forge = Open(1);
        game.Do(() => forge.descriptionField.Text = "Loud.");
        game.Do(forge.SetupNodes);
        game.Do(() => forge.graph.Create(NodeKind.Find(NodeType.Header, "KeyDown")!, default));
        game.Do(() => forge.Object.DestroyNow());

        forge = Open(1);
        Assert.Equal(("Opinion*", "Loud.", 3), (Title, forge.descriptionField.Text, forge.graph.Nodes.Count));
        game.Do(forge.Undo);
        Assert.Equal(2, forge.graph.Nodes.Count);
        game.Do(forge.Redo);

        game.Do(() => forge.WS_Sidebar.Press(0));
        Answer(false);
        Assert.Equal((12, 1), (forge.SelectedSkill, forge.WS_Sidebar.Selected));
        game.Do(() => forge.WS_Sidebar.Press(0));
        Answer(true);
        Assert.Equal("Cut", Title);
        game.Do(() => forge.WS_Sidebar.Press(1));
        Assert.Equal(("Opinion", "", 0), (Title, forge.descriptionField.Text, forge.graph.Nodes.Count));

        game.Do(forge.SetupNodes);
        game.Do(() => forge.graph.Create(NodeKind.Find(NodeType.Header, "KeyDown")!, default));
        game.Do(forge.closeClick);
        Answer(true);
        Open();
        Assert.Equal(("Opinion", true), (Title, forge.WS.IsActive));
    }

    /// <summary>Leaves a change of the skill "Opinion" unsaved, until the game starts again and the server tells all skills.</summary>
    SkillForge LeaveAndReturn(string tables)
    {
        var forge = Open(1);
        game.Do(() => forge.nameField.Text = "View");
        game.Do(forge.SetupNodes);
        game.Do(() => forge.graph.Create(NodeKind.Find(NodeType.Header, "KeyDown")!, default));
        game.Do(() => forge.Object.DestroyNow());
        TellAndWait(tables);
        return Open(1);
    }

    static readonly string TablesOfAColleague = Tables.Replace("\"Name\":\"Opinion\"", "\"Name\":\"Judgement\"");

    [Fact]
    public void Staff_go_on_with_their_version_or_with_that_of_a_colleague()
    {
        var forge = LeaveAndReturn(TablesOfAColleague);
        string question = UIConfirmation.instance!.textMessage.Text;
        Assert.Matches("""Yours, changed .+ \d\d:\d\d:\s"View"\s+The server's, saved after .+ \d\d:\d\d:\s"Judgement"\s""", question);

        // Whoever decides nothing is asked again.
        Answer(false);
        Answer(false);
        Assert.Equal(("Judgement*", "View"), (Title, forge.nameField.Text));
        game.Do(() => forge.Object.DestroyNow());
        forge = Open(1);
        Assert.Equal(question, UIConfirmation.instance!.textMessage.Text);
        Answer(true);
        Assert.Equal(("Judgement*", "View", 3), (Title, forge.nameField.Text, forge.graph.Nodes.Count));
        game.Do(() => forge.Object.DestroyNow());
        forge = Open(1);
        Assert.Equal((false, "Judgement*"), (UIConfirmation.IsAsking, Title));

        TellAndWait(Tables);
        game.Do(forge.saveSkill.Click);
        Assert.False(server.HasHeard("sfSave"));
        Answer(false);
        Answer(true);
        Assert.Equal(("Opinion", "Opinion", 0), (Title, forge.nameField.Text, forge.graph.Nodes.Count));
    }

    [Fact]
    public void What_a_colleague_saves_in_the_same_moment_is_no_answer()
    {
        var forge = Open(1);
        server.Answer("sfInit", TablesOfAColleague);
        game.Do(() => forge.descriptionField.Text = "Loud.");
        game.Do(forge.saveSkill.Click);
        TellAndWait("""{"Cmd":"sfUpdate","By":"Nora","Name":"Hearthguard","OldSlot":1,"Slot":1,"Skill":12,"Data":{"ID":12,"Name":"Judgement"}}""",
            """{"Cmd":"sfError","msg":"Somebody was faster."}""");
        Assert.Equal(("Opinion*", "Loud."), (Title, forge.descriptionField.Text));
        game.Do(static () => UIMessageBox.instance!.Object.DestroyNow());
        game.Do(forge.saveSkill.Click);
        Assert.Contains("\"Judgement\"", UIConfirmation.instance!.textMessage.Text);
    }

    [Fact]
    public void What_a_colleague_saves_meanwhile_is_shown_and_not_replaced_without_a_question()
    {
        const string First = """{"Cmd":"sfEdit","Skill":12,"Data":{"ID":12,"Name":"Judgement"}}""";
        game.Frames(10);
        TellAndWait(First);                         // before the forge has heard of any skill
        var forge = Open(1);
        Assert.Equal(("Opinion", 4), (Title, CharacterClass.AllSkills!.Count));
        TellAndWait(First);
        Assert.Equal(("Judgement", "Judgement"), (Title, forge.nameField.Text));
        game.Do(forge.SetupNodes);
        TellAndWait(First.Replace("}}", ",\"Data\":[{\"0\":{\"Name\":\"KeyDown\"}},{}],\"ForgeData\":[{},{}]}}"));
        Assert.Equal((true, 1), (forge.WN.IsActive, forge.graph.Nodes.Count));
        bool isTyping = true;
        forge.graph.HoldHistoryWhile(() => isTyping);
        TellAndWait(First);
        Assert.Single(forge.graph.Nodes);
        isTyping = false;
        game.Frames(2);
        Assert.Empty(forge.graph.Nodes);
        game.Do(forge.ReturnSkills);
        game.Do(() => forge.descriptionField.Text = "Loud.");
        TellAndWait(First.Replace("Judgement", "Verdict"));
        game.Do(forge.saveSkill.Click);
        Assert.Contains("\"Verdict\"\n\nDescription: yours \"Loud.\", the server's none\n\n", UIConfirmation.instance!.textMessage.Text);

        // Nor while staff read another question.
        Answer(true);
        game.Do(forge.SetupNodes);
        game.Do(() => forge.graph.Create(NodeKind.Find(NodeType.Node, "Hit")!, default));
        game.Do(forge.EditSave);
        Assert.Contains("1 disconnected", UIConfirmation.instance!.textMessage.Text);
        TellAndWait(First.Replace("Judgement", "Sentence"));
        Answer(true);
        Assert.Contains("\"Sentence\"", UIConfirmation.instance!.textMessage.Text);
        Assert.Equal(1, server.Times("sfSave"));
    }

    [Theory, InlineData(true), InlineData(false), InlineData(false, true)]
    public void A_skill_that_a_colleague_takes_out_of_the_class_can_still_be_edited_and_saved(bool isInGraph, bool isNewsLost = false)
    {
        var forge = Open(1);
        game.Do(() => forge.descriptionField.Text = "Loud.");
        if (isInGraph) game.Do(forge.SetupNodes);
        if (isNewsLost)
        {
            server.Answer("sfInit", Tables.Replace("\"1\":12,", ""));
            game.Do(forge.SaveSkill);
            TellAndWait("""{"Cmd":"sfError","msg":"Hearthguard does not have that skill any more."}""");
            Heard("sfInit", 2);
            TellAndWait();
            game.Do(() => UIMessageBox.instance!.ClickOkay());
        }
        else TellAndWait("""{"Cmd":"sfRemove","Name":"Hearthguard","Slot":1}""");
        Assert.Equal((isInGraph, 12, "Loud."), (forge.WN.IsActive, forge.SelectedSkill, forge.descriptionField.Text));
        game.Do(isInGraph ? forge.EditSave : forge.SaveSkill);
        Heard("sfEdit");
        Assert.Equal(["12", "0", "Opinion", "Loud."], server.Heard[^1].Words[..4]);
        TellAndWait("""{"Cmd":"sfEdit","Skill":12,"Data":{"ID":12,"Name":"Opinion","Description":"Loud."}}""");
        Assert.Equal(("Opinion", 12), (Title, forge.SelectedSkill));
    }

    const string Moved = """{"Cmd":"sfUpdate","Name":"Hearthguard","OldSlot":1,"Slot":5,"Skill":12,"Data":{"ID":12,"Name":"Opinion"}}""";

    [Theory, InlineData(true), InlineData(false)]
    public void A_skill_stays_where_a_colleague_has_put_it_meanwhile(bool isNextDay)
    {
        server.Answer("sfInit", Regex.Replace(Tables, ",\"Data\".+?}}}]", ""));
        var forge = Open(1);
        game.Do(() => forge.descriptionField.Text = "Loud.");
        if (isNextDay) game.Do(() => forge.Object.DestroyNow());
        TellAndWait(Moved);
        if (isNextDay) forge = Open(2);
        Assert.Equal(("6", "Opinion*", "Loud."), (forge.slotField.Text, Title, forge.descriptionField.Text));
        game.Do(forge.saveSkill.Click);
        Heard("sfSave");
        Assert.Equal(["1", "5", "5", "12"], server.Heard[^1].Words[..4]);
    }

    [Fact]
    public void Staff_who_move_a_skill_that_a_colleague_has_moved_are_asked()
    {
        var forge = Open(1);
        game.Do(() => forge.slotField.Text = "3");
        TellAndWait(Moved);
        game.Do(forge.saveSkill.Click);
        string question = UIConfirmation.instance!.textMessage.Text;
        Assert.Matches("\"Opinion \\(slot 3\\)\"(.|\n)+\"Opinion \\(slot 6\\)\"", question);
        Answer(true);
        Heard("sfSave");
        Assert.Equal(["1", "5", "2", "12"], server.Heard[^1].Words[..4]);
    }

    [Fact]
    public void A_new_skill_gives_way_to_that_of_a_colleague_unless_staff_want_its_slot()
    {
        var forge = Open(0);
        game.Do(() => forge.WS_Sidebar.Press(3));
        game.Do(forge.AddNewSkill);
        game.Do(() => forge.nameField.Text = "Sneeze");
        TellAndWait("""{"Cmd":"sfUpdate","Name":"Hearthguard","OldSlot":2,"Slot":2,"Skill":14,"Data":{"ID":14,"Name":"Soup"}}""");
        Assert.Equal("6", forge.slotField.Text);
        game.Do(() => forge.slotField.Text = "3");
        game.Do(forge.saveSkill.Click);
        Answer(false);
        Assert.False(server.HasHeard("sfNew"));
        game.Do(forge.saveSkill.Click);
        game.Frames(2);
        Assert.Contains("\"Soup\" is in slot 3 now", UIConfirmation.instance!.textMessage.Text);
        Answer(true);
        Heard("sfNew");
        Assert.Equal("2", server.Heard[^1].Words[5]);
    }

    [Fact]
    public void A_map_that_loads_again_lets_staff_type_on()
    {
        var forge = Open(1);
        game.Do(forge.descriptionField.Activate);
        TellAndWait(server.Square);
        game.Until(static () => !UIManager.IsAnyShown, "the map");
        game.Frames(10);
        Assert.Equal((true, true), (forge.IsRunning, forge.descriptionField.IsEditing));
    }

    [Fact]
    public void Nodes_that_cannot_be_read_are_never_replaced()
    {
        game.Expect("the graph of skill 12 cannot be read");
        server.Answer("sfInit", Tables.Replace("{\"1\":{\"Name\":\"Hit\"}}", "5"));
        var forge = Open(1);
        game.Do(forge.SetupNodes);
        Assert.Equal((true, "This skill's graph cannot be read."), (forge.WS.IsActive, UIMessageBox.instance!.TextMessage.Text));
        game.Do(() => UIMessageBox.instance!.ClickOkay());
        game.Do(() => forge.descriptionField.Text = "Loud.");
        game.Do(forge.saveSkill.Click);
        Heard("sfSave");
        Assert.Equal("[{\"0\":{\"Name\":\"KeyDown\"}},5]", server.Heard[^1].Words[^2]);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_click_gives_up_what_fits_a_plug(bool isOnNode)
    {
        var forge = Open(1);
        game.Do(forge.SetupNodes);
        var (palette, node) = (forge.Object.GetBelow<NodePalette>()!, forge.graph.Nodes[1]);
        game.Do(() => forge.graph.Selection.Select(node));
        game.Do(() => forge.graph.FitRequested.Raise(node.Output!));
        Assert.True(palette.WN_FitChip.IsActive);
        game.Do(() =>
        {
            if (isOnNode) forge.graph.Signals.OnNodePointerClickEvent.Raise((node, new PointerEvent()));
            else forge.graph.Signals.OnGraphPointerClickEvent.Raise(new PointerEvent());
        });
        Assert.False(palette.WN_FitChip.IsActive);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_new_description_leaves_what_a_colleague_has_changed_as_it_is(bool isNextDay)
    {
        const string Nodes = """[{"0":{"Name":"KeyDown"}},{}]""";
        const string Theirs = $$"""{"ID":12,"Name":"Opinion","Icon":"broom","Data":{{Nodes}},"ForgeData":[{},{}]}""";
        var forge = Open(1);
        game.Do(forge.SetupNodes);
        game.Do(forge.ReturnSkills);
        game.Do(() => forge.descriptionField.Text = "Loud.");
        if (isNextDay) game.Do(() => forge.Object.DestroyNow());
        TellAndWait($$"""{"Cmd":"sfEdit","Skill":12,"Data":{{Theirs}}}""");
        if (isNextDay) forge = Open(1);
        else game.Do(forge.saveSkill.Click);
        Answer(true);
        if (isNextDay) game.Do(forge.saveSkill.Click);
        Heard("sfSave");
        Assert.Equal(["Loud.", "broom", Nodes], server.Heard[^1].Words[^4..^1]);
        game.Do(forge.SetupNodes);
        Assert.Single(forge.graph.Nodes);
    }

    [Fact]
    public void A_version_that_the_server_has_taken_without_an_answer_is_not_asked_about()
    {
        var forge = Open(1);
        game.Do(() => forge.nameField.Text = "Judgement");
        game.Do(forge.saveSkill.Click);
        game.Do(() => forge.Object.DestroyNow());
        TellAndWait(TablesOfAColleague);
        Open(1);
        Assert.Equal(("Judgement", false), (Title, UIConfirmation.IsAsking));
    }

    [Fact]
    public void Drafts_of_earlier_games_are_found_and_asked_about()
    {
        var forge = Open(1);
        game.Do(forge.SetupNodes);
        string graph = forge.graph.Snapshot();
        game.Do(() => forge.Object.DestroyNow());
        new Drafts("skill").Keep(12, new("""{"Name":"View","Icon":"","Description":"","Action":0,"Class":"Hearthguard","Slot":"2"}"""));
        new Drafts("skill-graph").Keep(12, new(Regex.Replace(graph, "\"X\":-?\\d+", "\"X\":1")));
        Open(1);
        Assert.Contains("Yours, from an earlier game:\n\"View\"\n\nThe server's, seen ", UIConfirmation.instance!.textMessage.Text);
        Answer(true);
        Assert.Equal(("Opinion*", 2, null), (Title, Window.graph.Nodes.Count, new Drafts("skill-graph").Find(12)));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_number_that_was_just_given_out_has_no_draft(bool isCopy)
    {
        new Drafts("skill").Keep(20, new("""{"Form":{"Name":"Old"},"Graph":null}"""));
        new Drafts("skill-graph").Keep(20, new("""{"nodes":[{"ID":"0","Type":4,"Name":"KeyDown","X":0,"Y":0,"Data":{}}],"links":[]}"""));
        var forge = Open(0);
        game.Do(() => forge.WS_Sidebar.Press(3));
        if (isCopy)
        {
            game.Do(forge.AddExistingSkill);
            game.Do(() => forge.WS_AddContent_List.Press(3));
            Answer(true);
            TellAndWait("""{"Cmd":"sfClone","Name":"Hearthguard","Slot":2,"Skill":20,"Copy":14}""");
        }
        else
        {
            game.Do(forge.AddNewSkill);
            game.Do(() => forge.nameField.Text = "Soup");
            game.Do(forge.saveSkill.Click);
            TellAndWait("""{"Cmd":"sfNew","Name":"Hearthguard","Slot":2,"Skill":20,"Data":{"ID":20,"Name":"Soup"}}""");
            game.Do(() => forge.WS_Sidebar.Press(0));
            game.Do(() => forge.WS_Sidebar.Press(2));
        }
        game.Do(forge.SetupNodes);
        Assert.Equal(("Soup", 20, 0, false), (Title, forge.SelectedSkill, forge.graph.Nodes.Count, UIConfirmation.IsAsking));
    }

    [Fact]
    public void A_value_that_is_being_typed_is_not_lost_with_the_connection()
    {
        server.Answer("sfInit", Tables.Replace("\"KeyDown\":[]", "\"KeyDown\":[{\"Name\":\"Cost\",\"ComponentType\":1,\"ReturnType\":2}]"));
        var (forge, place) = (Open(1), Game.serverName);
        game.Do(forge.SetupNodes);
        var cost = (ValueComponent)forge.graph.Nodes[0].GetField("Cost")!;
        game.Do(() => forge.graph.Editors!.BeginEdit(cost, (UiRect)forge.graph.Transform, false));
        game.Do(() => forge.graph.Editors!.input.Text = "7");
        game.Do(static () => Game.Instance!.Logout());
        game.Until(static () => GameRun.State == "Login", "the login screen");
        Game.serverName = place;
        Assert.Contains("Cost\\\":7", new Drafts("skill", hero: "Rowan").Find(12)!.Work);
    }

    [Fact]
    public void Saving_the_form_never_sends_the_graph_of_another_skill()
    {
        var forge = Open(1);
        game.Do(forge.SetupNodes);
        game.Do(forge.ReturnSkills);
        game.Do(() => forge.WS_Sidebar.Press(0));
        game.Do(() => forge.nameField.Text = "Slice");
        game.Frames(30);
        game.Do(forge.saveSkill.Click);
        Heard("sfSave");
        Assert.Equal(["[]", "[]"], server.Heard[^1].Words[^2..]);
    }

    [Fact]
    public void A_graph_stays_unsaved_until_the_server_has_just_that_one()
    {
        const string Saved =
            """{"Cmd":"sfUpdate","Name":"Hearthguard","OldSlot":1,"Slot":1,"Skill":12,"Data":{"ID":12,"Name":"Opinion"}}""";
        var forge = Open(1);
        void Edit()
        {
            game.Do(forge.SetupNodes);
            game.Do(() => forge.graph.Create(NodeKind.Find(NodeType.Header, "KeyDown")!, default));
        }

        Edit();
        game.Do(forge.EditSave);
        TellAndWait("""{"Cmd":"sfError","msg":"No."}""");
        game.Do(() => UIMessageBox.instance!.ClickOkay());
        Assert.Equal(("Opinion*", 3), (Title, forge.graph.Nodes.Count));

        game.Do(forge.EditSave);
        Edit();
        Heard("sfSave", 2);
        TellAndWait(Saved);
        Assert.Equal(("Opinion*", 4), (Title, forge.graph.Nodes.Count));
        game.Do(forge.Undo);
        Assert.Equal(("Opinion", 3), (Title, forge.graph.Nodes.Count));
        Assert.Equal(2, Newtonsoft.Json.Linq.JArray.Parse(server.Heard[^1].Words[^2])[0].Count());
    }
}
