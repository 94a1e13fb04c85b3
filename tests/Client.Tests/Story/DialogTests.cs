/*
 * Checks talks with people by running the client and driving it frame by frame. Most tests write a
 * dialog as JSON, turn it into ApopData, open it through Apop, press its answers and then look at
 * the labels, windows and recorded requests that result. Changes to the game go through run.Do,
 * and the effects that take time are awaited with run.Frames or run.Until before they are checked.
 * Other tests cover the marks over people, who is present in an area, and how dialogs arrive from
 * the server.
 */
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Social;
using Everglow.Staff;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Client.Tests.Story;

/// <summary>
/// xUnit makes a new instance for each test method and each InlineData row, so these start with
/// their own run and an empty list of requests. The rows of a foreach inside a test share one run,
/// and there each row begins in the state that the one before has left.
/// </summary>
public sealed class DialogTests : IDisposable
{
    readonly GameRun run = new();
    readonly List<string> sent = [];

    public DialogTests()
    {
        run.Enter();
        Tellum.RawRequestSent.Add(sent.Add);
    }

    public void Dispose()
    {
        // This sent.Add is a new delegate, but it equals the one added in the constructor because
        // target and method are the same. The list must therefore stay the same object for the
        // whole test.
        Tellum.RawRequestSent.Remove(sent.Add);
        run.Dispose();
    }

    /// <summary>
    /// The result is keyed by the number given here and not by the ID inside the text, so a dialog
    /// that calls itself 901 still comes back under 900.
    /// </summary>
    static Dictionary<int, ApopData> Read(string dialog) => ApopData.Read(new Dictionary<int, string> { [900] = dialog });

    /// <summary>
    /// One panel in column 1, with Odo as the speaker. The text in more lands directly behind that
    /// panel inside the array, so it must begin with a comma. Only panel 1 is a starting panel;
    /// others need an answer to open them.
    /// </summary>
    static string Dialog(string elements, string more = "") =>
        $$"""{"ID":900,"startingPanels":[1],"actors":[{"npcid":202,"name":"Odo"}],"panels":[{"PID":1,"panelPosition":1,"elements":[{{elements}}]}{{more}}]}""";

    /// <summary>Opens a dialog with these entries.</summary>
    void Talk(string elements, string more = "")
    {
        // Every talk is stored under 900 again, so a test that talks several times relies on the
        // newest text replacing the older one.
        ApopData.AddApopData(Read(Dialog(elements, more)));
        run.Do(() => Apop.LoadApop(ApopData.GetApopData(900)!, null));
        run.Frames(3);
    }

    /// <summary>
    /// Tests pick answers by their place in this list. It is collected anew at each call because
    /// panels that open or close shift the places: in the test with columns, index 2 is first Next
    /// and later Back.
    /// </summary>
    static List<ApopButton> Answers(bool alsoHidden = false)
    {
        var all = new List<ApopButton>();
        Apop.Current!.Object.GetAllBelow(all, alsoHidden);
        return all;
    }

    static string Labels => string.Join(", ", Answers().Select(static answer => answer.label.Text));

    [Fact]
    public void Every_answer_sends_its_request_and_only_those_that_lead_away_end_the_talk()
    {
        run.Trouble("lose=getDialog");         // a film would hide the talk
        // Each row holds the button's fields, the request expected from it and whether the talk is
        // still open afterwards. An empty request means that nothing may be sent. Action 4 with
        // intMin 10 and intMax 3, for example, must give "loadShop 10 3".
        foreach (var (button, request, staysOpen) in ((string, string, bool)[])
        [
            ("'action':0", "", true), ("'action':10", "", true), ("'action':16,'targets':[161]", "", true), ("'action':999", "", true),
            ("'action':3", "", false), ("'action':23", "", false), ("'action':4,'intMin':10,'intMax':3", "loadShop 10 3", true),
            ("'action':6,'intMin':13", "loadShop 13", true), ("'action':5,'intMin':1", "loadHairShop 1", false),
            ("'action':17,'intMin':2", "getDialog 2", true), ("'action':20,'intMin':900", "getCutscene 900", true),
            ("'action':25", "", true), ("'action':26", "loadBank", true),
            ("'action':13,'link':'file:///etc/passwd'", "", true), ("'action':14", "", false), ("'action':24", "", false),
            ("'action':27,'intMin':161", "getApop 161", true), ("'action':19,'strData':'/hear 11'", "cmd hear 11", true),
            ("'action':21,'strData':'Fair'", "moveToCell Fair Spawn tallowby", false),
        ])
        {
            // The rows are written with single quotes to stay readable, and become valid JSON
            // here. No value in a row may therefore contain an apostrophe.
            Talk($"{{'type':'Button',{button}}}".Replace('\'', '"'));
            // Whatever opening the talk has sent must not count as the answer's request.
            sent.Clear();
            // Those whose window is still to come are hidden.
            run.Do(() => Answers(true)[0].ClickAction());
            run.Frames(3);
            // Those three the game sends by itself.
            string told = string.Join("; ",
                sent.Where(static line => !line.Contains("\"mv\"") && !line.Contains("MoveOK") && !line.Contains("getItemSponsors"))
                    .Select(static line => JsonConvert.DeserializeObject<Request>(line)!)
                    .Select(static it => string.Join(' ', [it.Cmd!, .. it.Params ?? []])));
            // Several requests would be joined with "; " and so fail the comparison. The button
            // stands on both sides only so that a failure shows which row it was.
            Assert.Equal((button, request, staysOpen), (button, told, Apop.IsActive));
            run.Until(() => !PendingRequests.IsPending(request.Split(' ')[0]), "the answer");      // else its window covers the next talk
            run.Do(() => GameWindows.CloseAll());
            run.Frames(3);
        }
    }

    [Theory]
    [InlineData("getApop", 20)]
    [InlineData("getQuests", 20)]
    [InlineData("getQuests", 620)]         // the map opens meanwhile
    public void People_can_be_talked_to_although_the_first_answers_about_them_were_lost(string answer, int frames)
    {
        // The loss has to be arranged before the transfer, since entering the area is what makes
        // the client ask.
        run.Trouble("lose=" + answer);
        run.Do(() => Area.SendTransfer("mumblewood", "", "Enter", "Spawn"));
        run.Until(() => PendingRequests.IsPending(answer), "the question");
        // The test asks for nothing itself after this, so the data can only arrive if the client
        // recovers from the lost answer on its own.
        run.Frames(frames);
        run.Trouble("off");
        run.Until(() => Area.currentArea is { mapName: "mumblewood", CurrentCell: not null } && StoryOfArea.IsLoaded,
            "the wood and what people there say");
        var talkers = Area.currentArea!.Monsters.Values.Where(static it => it.apopID > 0).ToList();
        // Assert.All passes on an empty list, so without this line an area without talkers would
        // count as a success.
        Assert.NotEmpty(talkers);
        Assert.All(talkers, static it => Assert.NotNull(ApopData.GetApopData(it.apopID)));
        Assert.All(Area.currentArea.GetAreaQuestIDs(), static id => Assert.NotNull(Quest.Get(id)));
    }

    [Fact]
    public void A_locked_answer_says_why_and_opens_when_the_requirement_is_met()
    {
        // These are the fields of a button without its braces, so that each entry below can add
        // its own label and way of being locked.
        const string locked = "\"type\":\"Button\",\"action\":3,\"requirements\":[{\"Type\":\"Equipped\",\"ItemID\":77}]";
        Talk($$"""
            {{{locked}},"label":"Go"}, {{{locked}},"label":"Go","lockedLabel":"Shut","lockedMsg":"Not without a hat."}, {{{locked}},"label":"Gray","lockedMode":2},
            {{{locked}},"label":"Hidden","lockedMode":1}, {"type":"Button","label":"Staff","staffed":true}, {"type":"Button","label":"Bye","action":3}, {"type":"button"}
            """);
        // Of the seven entries four are shown. A lockedLabel replaces the label, lockedMode 2
        // keeps the answer visible, and lockedMode 1 leaves it out, as does staffed for this
        // player. The entry whose type is in lower case gives no answer.
        Assert.Equal("Go, Shut, Gray, Bye", Labels);
        run.Do(() => Answers()[1].button.Click());
        run.Frames(2);
        // Action 3 would end the talk, so a talk that is still active shows that the click on a
        // locked answer gave the message instead of the action.
        Assert.Equal((true, "Not without a hat."), (Apop.IsActive, UIMessageBox.instance?.TextMessage.Text));

        run.Do(() =>
            Entity.myPlayerData.playerInventory.addItem(new() { ID = 77, Quantity = 1, Equipped = true, EquipSpot = EquipSpots.Head }));
        // The item was put straight into the inventory, and the labels are compared after this
        // event. Only the second changes, from Shut to Go; the entry with lockedMode 1 is not
        // expected to join the list.
        run.Do(() => Game.Instance!.RefreshQuests.Raise());
        Assert.Equal("Go, Go, Gray, Bye", Labels);
    }

    [Fact]
    public void A_notice_about_the_world_does_not_stay_over_a_talk_that_begins()
    {
        // The notice must really be showing first, or the check at the end would prove nothing.
        run.Until(static () => UINotify.Instance!.VisibleGameObject!.IsActive, "the greeting");
        Talk("""{"type":"Button","label":"Bye","action":3}""");
        Assert.False(UINotify.Instance!.VisibleGameObject!.IsActive);
    }

    [Fact]
    public void A_panel_takes_the_place_of_the_one_in_its_column_and_closes_before_the_talk()
    {
        // More opens panel 2 in the second column. Next names panel 3, which takes that column,
        // and 99, which does not exist and must do no harm. Panel 3 presses its button 8 by
        // itself; that one is staffed and so not among the labels, yet its request must go out.
        Talk("""{"type":"Button","label":"More","action":12,"targets":[2]}, {"type":"Button","label":"Bye","action":3}""", """
            ,{"PID":2,"panelPosition":2,"elements":[{"type":"Header","text":"On chairs"},{"type":"Button","label":"Next","action":12,"targets":[3,99]}]},
            {"PID":3,"panelPosition":2,"autoButton":8,"elements":[{"ID":8,"type":"Button","label":"Noted","action":19,"strData":"/hear 11","staffed":true},{"type":"Button","label":"Back","action":3}]}
            """);
        run.Do(() => Answers()[0].button.Click());
        Assert.Equal("More, Bye, Next", Labels);
        // Guests cannot chat, but they can listen.
        Entity.myPlayerData.Info!.IsGuest = true;
        run.Do(() => Answers()[2].button.Click());
        Assert.Equal("More, Bye, Back", Labels);
        Assert.Contains(sent, static line => line.Contains("hear"));
        // Back and Bye both have action 3. In the second column it closes just that panel, while
        // in the first, pressed below, it ends the talk.
        run.Do(() => Answers()[2].button.Click());
        run.Frames(2);
        Assert.Equal("More, Bye", Labels);
        run.Do(() => Answers()[1].button.Click());
        run.Frames(2);
        Assert.False(Apop.IsActive);
    }

    [Fact]
    public void The_first_panel_of_a_column_that_has_something_to_say_opens()
    {
        // All three panels want column 1. Panel 1 has only a bubble that needs item 77, which is
        // not worn, so it has nothing to say. Panel 2 gets the column, and panel 3 finds it taken.
        ApopData.AddApopData(Read("""
            {"ID":900,"startingPanels":[1,2,3],"panels":[
            {"PID":1,"panelPosition":1,"elements":[{"type":"Bubble","text":"A hat!","requirements":[{"Type":"Equipped","ItemID":77}]}]},
            {"PID":2,"panelPosition":1,"elements":[{"type":"Button","label":"No hat"}]},
            {"PID":3,"panelPosition":1,"elements":[{"type":"Button","label":"Too late"}]}]}
            """));
        run.Do(() => Apop.LoadApop(ApopData.GetApopData(900)!, null));
        Assert.Equal("No hat", Labels);
    }

    [Fact]
    public void A_dialog_that_leads_on_by_itself_leaves_nothing_behind()
    {
        // This second starting panel is what could be left behind: button 5 of the first panel is
        // pressed by itself and leads away while the dialog is still being opened. Its label Old
        // must never turn up.
        const string More = """,{"PID":2,"panelPosition":2,"elements":[{"type":"Button","label":"Old","action":3}]}""";
        void Begin(string answer)
        {
            ApopData.AddApopData(Read($$"""
                {"ID":900,"startingPanels":[1,2],"panels":[{"PID":1,"panelPosition":1,"autoButton":5,"elements":[{"ID":5,"type":"Button",{{answer}}}]}
                {{More}}]}
                """));
            run.Do(() => Apop.LoadApop(ApopData.GetApopData(900)!, null));
            run.Frames(3);
        }
        // Dialog 901 is stored beforehand so that action 27 finds it at hand. Read has filed it
        // under 900, hence the index at the end, and the key 901 is given here.
        ApopData.AddApopData(new Dictionary<int, ApopData>
        {
            [901] = Read("""{"ID":901,"startingPanels":[1],"panels":[{"PID":1,"panelPosition":1,"elements":[{"type":"Button","label":"New"}]}]}""")[900],
        });
        Begin("\"action\":27,\"intMin\":901");
        Assert.Equal((901, "New"), (Apop.Current!.apopData!.ID, Labels));
        // Others end the talk.
        Begin("\"action\":21,\"strData\":\"Fair\"");
        Assert.False(Apop.IsActive);
    }

    [Fact]
    public void A_speaker_of_any_size_stands_on_the_same_ground_in_each_dialog()
    {
        // Gives the speaker's place and scale as text, with the offset taken off again, so that
        // two speakers on the same ground differ in the last number at most.
        string Speaker(float scale, int offset)
        {
            var dialog = Read(Dialog("""{"type":"Button","label":"Bye"}"""))[900];
            (dialog.Speaker!.scale, dialog.Speaker.xOffset) = (scale, offset);
            // The first call opens a talk, and the later ones put their dialog into the talk that
            // is still open, so both ways of setting up a speaker are covered.
            run.Do(() => { if (Apop.Current is { } talk) talk.InitData(dialog, null); else Apop.LoadApop(dialog, null); });
            run.Until(() => Apop.Current!.NPCHolder!.Transform.Children.Count > 0, "Odo");
            var place = Apop.Current!.NPCHolder!.Transform.Children[0];
            return $"{place.Position.X - offset:0.00} {place.Position.Y:0.00} {place.Scale.X}";
        }
        string usual = Speaker(1, 0);
        // Cutting the last character and adding 2 swaps the scale from 1 to 2, which works because
        // the scale is a single digit. The position must be unchanged. Below, a scale of 0 must
        // count as 1.
        Assert.Equal(usual[..^1] + "2", Speaker(2, 5));
        Assert.Equal(usual, Speaker(0, 0));
    }

    [Fact]
    public void A_dialog_that_answers_itself_without_end_is_stopped()
    {
        run.Expect("answers itself without end");
        // Panel 2 presses its button 8 by itself, and that button opens panel 2 again, which would
        // go round for ever. Once stopped, the panel is still there with its answer.
        Talk("""{"type":"Button","label":"More","action":12,"targets":[2]}""",
            """,{"PID":2,"panelPosition":2,"autoButton":8,"elements":[{"ID":8,"type":"Button","label":"Again","action":12,"targets":[2]}]}""");
        run.Do(() => Answers()[0].button.Click());
        run.Frames(2);
        Assert.Equal("More, Again", Labels);
    }

    [Fact]
    public void Whatever_ends_a_talk_gives_the_game_back()
    {
        run.Expect("a dialog does not open");
        // The game is free when the talk is over, input is on, the chat is visible and the small
        // menu is back. All four are needed, as each is taken away or switched when a talk begins.
        bool IsFree() => !Apop.IsActive && InputManager.InputEnabled && UIChat.Instance!.guts.IsActiveInScene
            && Scenes.Find("MiniMenu") != null;
        // The ways run one after another in the same game, so their order matters: after "another
        // map" the next talk begins in the other area, and death comes last. The dialog without
        // anything to say is loaded over an open talk and must end that one too.
        foreach (var (way, end) in ((string, Action)[])
        [
            ("an answer", static () => Answers()[0].button.Click()),
            ("Escape", static () => FakeDevices.Press("escape")),
            ("a dialog without anything to say", static () => Apop.LoadApop(Read(Dialog(""))[900], null)),
            ("another cell", static () => Area.currentArea!.GoToCell("Lane", "Spawn")),
            ("another map", static () => Area.SendTransfer("mumblewood", "", "Enter", "Spawn")),
            ("death", static () => UIChat.sendCommand("/die")),
        ])
        {
            Talk("""{"type":"Button","label":"Bye","action":3}""");
            // Makes sure that the talk has really taken input and chat away, since otherwise the
            // wait for their return would succeed at once.
            Assert.Equal((way, true, false, false), (way, Apop.IsActive, InputManager.InputEnabled, UIChat.Instance!.guts.IsActiveInScene));
            run.Do(end);
            run.Frames(60);                    // the server takes its time to let the player leave
            // The key would otherwise stay down and reach into the next talk.
            FakeDevices.Release("escape");
            // A message box that one of the ways brings up has to be answered before the game can
            // be expected back.
            if (UIMessageBox.instance.IsAlive()) run.Do(() => UIMessageBox.instance!.ClickOkay());
            run.Until(IsFree, "the game after " + way);
        }
    }

    [Fact]
    public void A_window_over_the_talk_hides_it_and_an_answer_that_comes_twice_does_not_start_it_again()
    {
        Talk("""{"type":"Button","label":"Bye","action":3}""");
        // Kept to compare by reference at the end: the talk must be the very same object, not a
        // new one that looks alike.
        var popup = Apop.Current!;
        run.Do(() => GameWindows.Show(Library("UI/Inventory"), true));
        run.Frames(3);
        // The talk is made transparent but stays in existence, and the small menu stays away
        // because the talk still goes on beneath the window.
        Assert.Equal((0f, false), (popup.Object.Get<CanvasGroup>()!.Alpha, Scenes.Find("MiniMenu") != null));
        run.Do(() => GameWindows.Close(GameWindows.Find(Library("UI/Inventory"))));
        run.Frames(30);
        Assert.Equal(1, popup.Object.Get<CanvasGroup>()!.Alpha);
        // This is the answer that comes twice: it names the dialog that is already open.
        run.Do(() => new ResponseOpenApop { ApopID = 900 }.Execute());
        Assert.Same(popup, Apop.Current);
    }

    [Fact]
    public void A_talk_closes_the_windows_that_were_open_before_it()
    {
        run.Do(static () => UIQuestDetail.Open(Quests.Get(1)!, QuestMode.Quest));
        run.Frames(3);
        Talk("""{"type":"Button","label":"Bye","action":3}""");
        Assert.Null(UIQuestDetail.Instance);
        run.Do(() => Answers()[0].button.Click());
        run.Do(() => GameWindows.Show(Library("UI/Inventory"), true));
        run.Frames(3);
        Talk("""{"type":"Button","label":"Bye","action":3}""");
        // The small menu must be absent as well, so closing the inventory must not give the game
        // back while the talk is running.
        Assert.Equal((null, false), (GameWindows.Find(Library("UI/Inventory")), Scenes.Find("MiniMenu") != null));
        run.Do(() => Answers()[0].button.Click());
        run.Frames(30);
        Assert.Equal((true, true), (InputManager.InputEnabled, Scenes.Find("MiniMenu") != null));
    }

    /// <summary>
    /// The full name is needed because inside this class plain Library means this method.
    /// </summary>
    static Engine.Resources.Template Library(string path) => Engine.Resources.Library.Load<Engine.Resources.Template>(path)!;

    [Fact]
    public void Marks_over_people_follow_the_players_quests()
    {
        // Gives the name of the state that the mark shows, or an empty text when there is no mark
        // to show. All joins those of people 1, 3, 4 and 5 in that order, so the first word is the
        // one that quest 1 changes.
        string Mark(int npc)
        {
            var mark = Area.currentArea!.getMonsterByMonMapID(npc)!.eGO!.GetBelow<NPCButton>(true)!;
            return mark.IsAvailable ? mark.stateMachine!.Current!.Name : "";
        }
        string All() => string.Join(' ', new[] { 1, 3, 4, 5 }.Select(Mark));

        run.Until(() => Area.currentArea!.getMonsterByMonMapID(5)?.eGO?.GetBelow<NPCButton>(true) != null, "the fox");
        run.Frames(5);
        Assert.Equal("SagaStart ChatBubble Exclamation ChatBubble", All());
        run.Do(() => PlayerQuestData.Mine.acceptQuest(Quests.Get(1)));
        run.Until(() => PlayerQuestData.Mine.isQuestAccepted(1), "the quest");
        Assert.Equal("QuestionMarkGray ChatBubble Exclamation ChatBubble", All());
        run.Do(() =>
        {
            // Fills each turn-in to its full quantity, which takes the quest from accepted to
            // ready and the mark from gray to QuestionMark.
            foreach (var objective in Quests.Get(1)!.Turnins)
                PlayerQuestData.Mine.updateObjective(new() { ID = objective.QOID, QuestID = 1, Quantity = objective.Quantity });
        });
        Assert.Equal("QuestionMark ChatBubble Exclamation ChatBubble", All());

        // Staff has changed the dialogs, or the quests.
        foreach (string kind in new[] { "apop", "quest" })
        {
            run.Do(() => new ResponseCacheReloaded { rType = kind }.Execute());
            // Dialogs and quests are fetched anew, so the marks can be compared only once both are
            // back. They must come out as before, which shows that the player's progress has
            // outlived the reload.
            run.Until(() => ApopData.GetApopData(201) != null && Quests.Get(8) != null, "the new " + kind);
            Assert.Equal("QuestionMark ChatBubble Exclamation ChatBubble", All());
        }
    }

    /// <summary>
    /// Quest 1 can be offered to this player and quest 13 cannot. The dialog's availability and the
    /// quest window must agree in both cases.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(13, false)]
    public void A_dialog_of_one_action_does_it_when_it_can(int quest, bool isOffered)
    {
        var dialog =
            Read($$"""{"ID":900,"IsSingleAction":true,"startingPanels":[0],"panels":[{"PID":1,"elements":[{"type":"Button","action":7,"targets":[{{quest}}]}]}]}""")[900];
        var marla = Area.currentArea!.getMonsterByMonMapID(1)!;
        // Without the quest's data a refusal would say nothing about its requirements.
        run.Until(() => Quests.Get(quest) != null, "the quest");
        run.Do(() => Apop.LoadApop(dialog, marla));
        run.Frames(3);
        Assert.Equal((isOffered, isOffered), (dialog.IsAvailable(marla.ID), UIQuestDetail.Instance != null));
    }

    [Fact]
    public void The_server_opens_dialogs_that_a_quest_asks_for_and_those_of_players()
    {
        NPCButton MarkOf(Entity it) => it.eGO!.GetBelow<NPCButton>(true)!;
        // Presses a mark and expects a request to the server with these parameters, then waits for
        // the dialog that comes back and closes it for the next press.
        void Press(NPCButton mark, string request)
        {
            sent.Clear();
            run.Frames(30);
            run.Do(mark.Interact);
            Assert.Contains(sent, line => line.Contains("openApopQO") && line.Contains(request));
            run.Until(() => Apop.IsActive, "the dialog");
            run.Do(() => GameWindows.CloseAll());
            run.Frames(2);
        }

        var nettie = Area.currentArea!.getMonsterByMonMapID(3)!;
        // Quest 950 is handed to the client as if the server had accepted it. Its objective is of
        // type Apop and names dialog 203 in RefIDs, which is why the press below must send 203
        // together with Nettie's map ID 3.
        run.Do(() => new ResponseQuestAccept { QuestID = 950,
            quest = new() { QuestID = 950,
                turnin = [new() { QOID = 951, Quantity = 1, QOType = QuestObjectiveType.Apop, RefIDs = "203" }] } }.Execute());
        // The first answer is lost.
        run.Trouble("lose=OpenApop");
        run.Frames(30);
        run.Do(MarkOf(nettie).Interact);
        run.Frames(10);
        run.Trouble("off=1");
        // The press before has lost its answer, so this one shows that the mark can still be used
        // afterwards and asks again.
        Press(MarkOf(nettie), "[\"203\",\"3\"]");

        var friend = Entity.getPlayer("Wrenna")!;
        // The icon does not exist on purpose: the mark must fall back to Exclamation. For a player
        // the request carries 0 where a map ID would stand, and the player's ID behind it.
        run.Do(() => Library("Prefab/NPCButton").Instantiate(friend.eGO!.Transform).Get<NPCButton>()!.InitForPlayer(211, friend,
            "no such icon"));
        run.Until(() => MarkOf(friend).IsAvailable, "the mark");
        Assert.Equal("Exclamation", MarkOf(friend).stateMachine!.Current!.Name);
        Press(MarkOf(friend), $"[\"211\",\"0\",\"{friend.ID}\"]");
    }

    [Fact]
    public void People_come_and_go_with_their_requirements()
    {
        // Somebody who is missing from the area and somebody whose object is gone both count as
        // away.
        bool IsHere() => Area.currentArea!.getMonsterByMonMapID(8)?.eGO.IsAlive() == true;

        run.Do(() => Area.currentArea!.GoToCell("Lamp", "Spawn"));
        run.Until(() => Area.currentArea?.CurrentCell?.Object.Name == "Lamp" && InputManager.InputEnabled, "the lamp room");
        // Gives the person time to turn up, so that the absence checked next is not just a matter
        // of being early.
        run.Frames(100);
        Assert.False(IsHere());
        run.Do(() => PlayerQuestData.Mine.setQuestComplete(7));
        run.Until(IsHere, "somebody who waits for a quest");
        // A single zero has no bit set, so quest 7 is no longer complete and the person must leave
        // again.
        run.Do(() => PlayerQuestData.Mine.UpdateQuestBits(new() { qComplete = [0] }));
        run.Frames(60);
        Assert.False(IsHere());
    }

    [Fact]
    public void Somebody_who_is_away_leaves_no_name_behind()
    {
        run.Do(() => Area.moveToArea("mumblewood", "Ring", "Spawn"));
        run.Until(() => Area.currentArea is { mapName: "mumblewood", CurrentCell.Object.Name: "Ring" } && InputManager.InputEnabled,
            "the ring of stones");
        run.Frames(100);
        var shadow = Area.currentArea!.getMonsterByMonMapID(17)!;
        // The shadow exists in the area with an object and a name tag, but both are switched off.
        // The name tag is checked apart from the object, since it could stay visible alone.
        Assert.Equal((false, false), (shadow.eGO!.IsActive, shadow.nameTag!.IsActive));
        // Quest 3 is accepted directly in the player's data, and Refresh lets the requirements be
        // looked at again. Both must be switched on right after that.
        run.Do(() =>
        {
            PlayerQuestData.Mine.ConfirmedQuestAccept(new() { QuestID = 3 });
            PlayerQuestData.Refresh();
        });
        Assert.Equal((true, true), (shadow.eGO.IsActive, shadow.nameTag.IsActive));
    }

    [Fact]
    public void A_broken_dialog_is_left_out_and_the_others_arrive()
    {
        run.Expect("dialog 901 cannot be read");
        int updates = 0;
        ApopData.OnApopDataUpdated.Add(() => updates++);
        // The answer carries two dialogs, each as a text inside the JSON. Number 901 cannot be
        // parsed, while 902 calls itself 5 and must still be found under its key.
        string text = JsonConvert.SerializeObject(new { Cmd = "getApop",
            apopData = new Dictionary<int, string> { [901] = "{", [902] = """{"ID":5,"panels":[{"elements":[{"type":"Button"}]}]}""" } });
        run.Trouble("send=" + Uri.EscapeDataString(text));
        run.Until(() => ApopData.GetApopData(902) != null, "the whole one");
        var panel = ApopData.GetApopData(902)!.panels![0];
        // Listeners are told once for the whole answer. The other numbers are the defaults for
        // fields the text leaves out, such as -1 for autoButton.
        Assert.Equal((1, 1, -1, "none", -1),
            (updates, ApopData.GetApopData(902)!.freezeClient, panel.autoButton, ((ApopButtonData)panel.elements![0]).iconOverride,
                ((ApopButtonData)panel.elements[0]).musicID));
        Assert.Null(ApopData.GetApopData(901));
    }
}
