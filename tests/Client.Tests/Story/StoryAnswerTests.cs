/*
 * Plays the client against a scripted server to see what it makes of answers that are late,
 * doubled, out of order or missing. The constructor sets the standing answers and enters the game;
 * a test then replaces single answers with server.Answer or sends messages unasked with Tell and
 * TellAndWait. Results are read from the quest state and the open windows. Time passes through
 * game.Frames, where 50 frames stand for a second, and several rules depend on it because they
 * tell a repeated message from a new one by its age.
 */
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Input;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Client.Tests.Story;

/// <summary>Quests, talks and films whose answers come late, twice, in another order, or never.</summary>
public sealed class StoryAnswerTests : OnBareServer
{
    /// <summary>
    /// Wolves needs a single kill and Bears has it as prevQuest, so completing 5 opens 6. The
    /// messages below all concern quest 5 and its objective 50, and tests derive others from them
    /// by replacing the id, so the spelling of these fields matters.
    /// </summary>
    const string Wolves =
        """{"QuestID":5,"Name":"Wolves","Desc":"Go.","EndText":"Done.","Gold":9,"NPCID":201,"TurnInNPCID":201,"NotificationType":1,"turnin":[{"QOID":50,"Quantity":1,"Name":"Wolf","QOType":1,"RefIDs":"103"}]}""",
        Bears = """{"QuestID":6,"Name":"Bears","prevQuest":5,"NPCID":201,"turnin":[{"QOID":60,"Quantity":2,"Name":"Honey","RefIDs":"1061"}]}""",
        Accepted = """{"Cmd":"QuestAccept","QuestID":5}""",
        Killed = """{"Cmd":"rewardPlayer","questObjectives":[{"ID":50,"QuestID":5,"Quantity":1}]}""",
        Given = """{"Cmd":"turnIn","questObjectives":[{"ID":50,"Qty":1}]}""",
        Complete = """{"Cmd":"QComp","ID":5,"Success":true,"NotificationType":1}""", Removed = """{"Cmd":"QuestRemove","ID":5}""";


    public StoryAnswerTests()
    {
        // Gives the square's first monster the dialog 7, whose button leads to quests 5 and 6.
        server.Square = server.Square.Replace("\"MonMapID\":1,", "\"MonMapID\":1,\"apopID\":7,");
        server.Answer("getApop",
            Apops((7,
                """{"startingPanels":[1],"panels":[{},{"PID":1,"panelPosition":1,"elements":[{"type":"Button","label":"Quests","action":7,"targets":[5,6]},{"type":"Button","label":"Bye","action":3}]}],"actors":[{"npcid":201,"name":"Keeper"}]}""")));
        // One request gets two messages: first that nothing is complete, then the descriptions.
        server.Answer("getQuests", "{\"Cmd\":\"questData\",\"questsCopmlete\":[0]}",
            "{\"Cmd\":\"getQuests\",\"quests\":{\"5\":" + Wolves + ",\"6\":" + Bears + "}}");
        // The answers above must be in place before this, since the client may ask for them while
        // it enters. The check after it makes sure that the descriptions have arrived.
        game.Enter();
        Assert.NotNull(Quests.Get(6));
    }

    /// <summary>
    /// Each dialog is itself JSON but travels as text inside the message, so it goes through the
    /// serializer, which escapes its quotes.
    /// </summary>
    static string Apops(params (int Id, string Text)[] all) =>
        JsonConvert.SerializeObject(new { Cmd = "getApop", apopData = all.ToDictionary(static one => one.Id, static one => one.Text) });

    static PlayerQuestData Mine => PlayerQuestData.Mine;

    [Theory]
    [InlineData("Keeper", "of lamps")]
    [InlineData("Bartholomew Underhill", "second keeper of the third lamp in Key Lane")]
    [InlineData("Isolde of the Nine Wicks and of the Long Road through the Marshes", "")]
    public void A_speakers_name_leaves_the_pages_buttons_free(string name, string subtitle)
    {
        // Changes the stored quest before the page is built from it.
        var quest = Quests.Get(5)!;
        (quest.NPCName, quest.NPCSubtitle) = (name, subtitle);
        game.Do(() => UIQuestDetail.Open(quest, QuestMode.Quest));
        game.Frames(3);
        var page = UIQuestDetail.Instance!;
        var plate = (UiRect)page.nameplateHeader.Transform.Parent!;
        foreach (var label in (TextLabel[])[page.nameplateHeader, page.nameplateSubtitle])
            Assert.InRange(label.Layout.Bounds.Width, 0, label.Rect.Size.X + 1);
        var back = (UiRect)page.button_back.Transform;
        // Compared in world coordinates, as the plate and the button have different parents: the
        // right edge of the plate ends before the left edge of "Back".
        Assert.True(plate.ToWorld(plate.Area.Max).X < back.ToWorld(back.Area.Min).X);
    }

    /// <summary>
    /// Either message alone is enough to complete the quest, and repetitions or the reverse order
    /// must not undo it. The rows with 6 seconds leave the request unanswered for a while first.
    /// </summary>
    [Theory]
    [InlineData(0, Given, Complete, Removed)]
    [InlineData(0, Given, Removed, Complete)]
    [InlineData(0, Complete)]
    [InlineData(0, Removed)]
    [InlineData(0, Complete, Complete, Removed, Removed, Complete)]
    [InlineData(6, Given, Complete, Removed)]
    [InlineData(6, Given, Removed, Complete)]
    public void A_quest_is_complete_in_whatever_order_the_server_says_so(int seconds, params string[] answers)
    {
        TellAndWait(Accepted, Killed);
        game.Do(static () => UIQuestDetail.Open(Mine.GetQuest(5)!, QuestMode.Log));
        game.Do(static () => UIQuestDetail.Instance!.TurnInQuest());
        // 6 seconds are 300 frames between the request and its answers.
        game.Frames(seconds * 50);
        TellAndWait(answers);
        // Quest 6 being available shows that the completion reached the quests that depend on it.
        // The celebration may stand on the page or, if that is gone, in a ribbon.
        Assert.Equal((true, false, true, true),
            (Mine.isQuestComplete(5), Mine.isQuestAccepted(5), Quests.Get(6)!.isQuestAvailable(),
                UIQuestDetail.Instance is { ShowingQuestComplete: true } || Scenes.First<UIQuestComplete>() != null));
    }

    [Fact]
    public void The_server_can_complete_a_quest_by_itself_but_old_news_does_not_end_the_same_quest_again()
    {
        // No turn-in was requested here, yet the server's word completes the quest.
        TellAndWait(Accepted, Complete);
        Assert.Equal((true, false), (Mine.isQuestComplete(5), Mine.isQuestAccepted(5)));
        // The quest is accepted again and the same message follows at once. It is taken for a
        // repetition of the old one, so the quest stays accepted.
        TellAndWait(Accepted, Complete);
        Assert.True(Mine.isQuestAccepted(5));
    }

    [Fact]
    public void Money_that_the_server_tells_twice_is_paid_once()
    {
        // The answer carries nothing that tells one payment from another, so time must do it: two
        // at once raise 100 to 105, and one a second later is a new payment and makes 110.
        void Pay() => new ResponseRewardPlayer { Gold = new() { val = 5 } }.Execute();
        Entity.myPlayerData.Info!.SetGold(100);
        game.Do(Pay);
        game.Do(Pay);
        Assert.Equal(105, Entity.myPlayerData.Info.Gold);
        game.Frames(50);
        game.Do(Pay);
        Assert.Equal(110, Entity.myPlayerData.Info.Gold);
    }

    [Fact]
    public void What_a_quest_wants_and_still_lies_in_the_loot_bag_is_told_beside_it()
    {
        static string Told() => UIQuestTracker.Instance!.item.TextMessage.Text;
        TellAndWait("""{"Cmd":"QuestAccept","QuestID":6}""");
        // The loot is told in the text of the tracked quest, so quest 6 has to be the tracked one.
        game.Do(static () => UIQuestTracker.CurrentQuest = Mine.GetQuest(6));
        TellAndWait("""{"Cmd":"rewardPlayer","showDropWindow":true,"items":[{"ID":1061,"LootID":9,"Name":"Honey","Quantity":1}]}""");
        Assert.Equal("0/2 Honey (1 in the loot)", Told());
        // Takes the honey out of the loot without putting it into the bag, so the hint goes and
        // the count stays at 0.
        TellAndWait("""{"Cmd":"getLoot","bSuccess":true,"ItemID":1061,"LootID":9}""");
        Assert.Equal("0/2 Honey", Told());
    }

    /// <summary>Some quests are never accepted: the server says when they are done, and how often that happens.</summary>
    [Theory]
    [InlineData("Lit", 0, 1)]
    [InlineData("Lit again", 0, 2)]
    [InlineData("Lit", 11, 2)]
    public void A_second_completion_is_told_like_the_first_but_not_the_same_one_twice(string title, int seconds, int times)
    {
        int told = 0;
        void Count(ResponseQuestComplete answer) => told++;
        // Answered is static and would keep calling Count after the test, so it is removed below.
        // That works because two delegates for the same method and target are equal.
        ResponseQuestComplete.Answered.Add(Count);
        Tell("""{"Cmd":"QComp","ID":5,"Success":true,"NotificationType":2,"Title":"Lit"}""");
        game.Frames(seconds * 50);
        Tell($$"""{"Cmd":"QComp","ID":5,"Success":true,"NotificationType":2,"Title":"{{title}}"}""");
        ResponseQuestComplete.Answered.Remove(Count);
        Assert.Equal(times, told);
    }

    [Fact]
    public void The_ribbon_names_the_next_quest_before_its_page_opens()
    {
        // No page is open when the quest ends, so a ribbon announces it.
        TellAndWait(Accepted, Killed, Complete);
        var ribbon = Scenes.First<UIQuestComplete>()!;
        game.Until(() => ribbon.questStatusText.Text == "NEW QUEST!", "the news");
        // The name has changed to the next quest, but its page still has to wait.
        Assert.Equal(("Bears", null), (ribbon.questName.Text, UIQuestDetail.Instance));
        TellAndWait("""{"Cmd":"OpenApop","ApopID":7,"MonMapID":1}""");           // a talk delays it
        // Four seconds are enough for the page to have opened, if the talk did not hold it back.
        game.Frames(200);
        Assert.Null(UIQuestDetail.Instance);
        // Closing the talk frees the way, and the page then opens by itself.
        game.Do(static () => GameWindows.CloseAll());
        game.Until(() => UIQuestDetail.Instance?.IsShowing(6) == true, "the page");
    }

    [Fact]
    public void What_a_quest_counts_before_its_acceptance_is_told_is_not_lost()
    {
        // The client has asked for the quest, and the kill arrives before the confirmation. The
        // confirmation must not set the count back to zero.
        game.Do(static () => Mine.acceptQuest(Quests.Get(5)));
        TellAndWait(Killed, Accepted);
        Assert.True(Mine.GetQuest(5)!.IsReadyForTurnin());
    }

    [Fact]
    public void A_quest_that_turns_itself_in_asks_again_when_no_answer_comes()
    {
        // The acceptance brings the description along, so quest 8 need not be known before. It is
        // Wolves under another id, with AutoTurnIn.
        TellAndWait("{\"Cmd\":\"QuestAccept\",\"QuestID\":8,\"quest\":"
            + Wolves.Replace("\"QuestID\":5", "\"QuestID\":8,\"AutoTurnIn\":true") + "}", Killed.Replace("\"QuestID\":5", "\"QuestID\":8"));
        // Nothing answers the first request. The answer is set after that request was heard, so
        // the quest can end only if the client asks again.
        game.Until(() => server.HasHeard("tryQuestComplete"), "the first time");
        server.Answer("tryQuestComplete", Complete.Replace("\"ID\":5", "\"ID\":8"));
        game.Until(() => !Mine.isQuestAccepted(8), "the second time");
    }

    [Fact]
    public void A_dialog_offers_a_page_when_its_answer_is_pressed_and_never_by_itself()
    {
        var opened = new List<string>();
        // Collects each link that the client opens.
        Desktop.Opened.Add(opened.Add);
        // autoButton names the very button that opens a link, which is the case where a dialog
        // could do so by itself.
        const string Dialog = """
            {"startingPanels":[1],"panels":[{"PID":1,"panelPosition":1,"autoButton":4,
             "elements":[{"ID":4,"type":"Button","label":"Page","action":13,"link":"https://example.com/"}]}]}
            """;
        // Two ids with the same content let the loop switch dialogs in each frame.
        TellAndWait(Apops((8, Dialog), (9, Dialog)));
        for (int i = 0; i < 100; i++)
        {
            // The key goes down with dialog 8 and up with dialog 9, so no dialog receives a whole
            // key press of its own.
            if (i % 2 == 0) FakeDevices.Press("f");
            else FakeDevices.Release("f");
            server.Send($$"""{"Cmd":"OpenApop","ApopID":{{8 + i % 2}}}""");
            game.Frames(1);
        }
        Tell();
        Assert.Empty(opened);

        game.Frames(50);                       // fresh answers take no clicks
        // Fetched after the loop, since each new dialog may have replaced the buttons of the last.
        var answer = Apop.Current!.Object.GetBelow<ApopButton>()!.button;
        var rect = (UiRect)answer.Transform;
        var at = rect.AreaOnScreen().Center;
        FakeDevices.Move(at);
        // Mouse, keyboard, gamepad and touch must all lead to the question first and not straight
        // to the page.
        foreach (string button in (string[])["<Mouse>/leftButton", "enter", "<Gamepad>/buttonSouth", "finger"])
        {
            foreach (bool isDown in (bool[])[true, false])
            {
                if (button == "finger") FakeDevices.Touch(1, at, isDown);
                else if (isDown) FakeDevices.Press(button);
                else FakeDevices.Release(button);
                game.Frames(5);
            }
            Assert.Empty(opened);
            // The question shows the host on a line of its own, so the player can see where the
            // link leads.
            Assert.Contains("\nexample.com\n", UIConfirmation.instance!.textMessage.Text);
            game.Frames(30);                   // nor does a fresh question
            // Agreeing with this key is what opens the link, once for each round.
            FakeDevices.Press("e");
            game.Frames(2);
            FakeDevices.Release("e");
            game.Frames(5);
            // The device stands on both sides so that a failure names the one it happened with.
            Assert.Equal((button, "https://example.com/"), (button, string.Join(' ', opened)));
            opened.Clear();
        }
        Desktop.Opened.Remove(opened.Add);
    }

    [Fact]
    public void Somebody_whom_two_quests_ask_for_is_heard_for_both()
    {
        // Quest 70 has already heard dialog 7 and quest 71 has not. The search must go on past the
        // finished objective to find the open one.
        TellAndWait("""{"Cmd":"questData","questsAccepted":[70,71],"questObjectives":[{"ID":700,"QuestID":70,"Quantity":1}],"quests":[{"QuestID":70,"turnin":[{"QOID":700,"Quantity":1,"QOType":4,"RefIDs":"7"}]},{"QuestID":71,"turnin":[{"QOID":710,"Quantity":1,"QOType":4,"RefIDs":"7"}]}]}""");
        Assert.True(Mine.HasApopQuestObjective(7));
    }

    [Fact]
    public void A_list_whose_quests_never_come_opens_without_them_and_not_later_by_itself()
    {
        // Without answers the server stays silent from now on, so quest 99 remains unknown.
        server.Answer("getQuests");
        game.Do(static () => UIQuests.ShowQuestUI([5, 99], null));
        // The wait for 99 must end by itself; the one quest left then opens as a page and not as a
        // list.
        game.Until(static () => UIQuestDetail.Instance is { } page && page.IsShowing(5), "the only one that is known");
        game.Do(static () => GameWindows.CloseAll());
        // The description arrives after the player has closed everything, and must not bring the
        // list or a page back.
        TellAndWait("""{"Cmd":"getQuests","quests":{"99":{"QuestID":99}}}""");
        Assert.Null(UIQuestDetail.Instance);
    }

    [Fact]
    public void Staff_accept_a_quest_that_the_server_does_not_describe()
    {
        game.Do(static () =>
        {
            Entity.mainPlayer!.AccessLevel = Access.Tester;
            ChatCommandCatalog.AddServerCommands([new() { name = "qaccept" }]);
            // Quest 99 has no description, and none is needed for the request to go out.
            UIChatActions.SendChatMessage("/qaccept 99", "/qaccept");
        });
        game.Until(() => server.HasHeard("acceptQuest"), "the request");
    }

    /// <summary>
    /// Both actions ask for number 99, the one as a dialog and the other as a film, and get
    /// nothing. The player must be told instead of waiting without a word.
    /// </summary>
    [Theory]
    [InlineData(ApopButtonActions.LoadApop)]
    [InlineData(ApopButtonActions.OpenCinematic)]
    public void Whoever_asks_for_something_that_never_comes_is_told(ApopButtonActions action)
    {
        server.Answer("getApop");
        string dialog = $$"""{"startingPanels":[1],"panels":[{"PID":1,"elements":[{"type":"Button","action":{{(int)action}},"intMin":99}]}]}""";
        TellAndWait(Apops((8, dialog)), """{"Cmd":"OpenApop","ApopID":8}""");
        // Calls the action directly, so the time in which a fresh answer takes no clicks does not
        // matter.
        game.Do(static () => Apop.Current!.Object.GetBelow<ApopButton>()!.ClickAction());
        game.Until(static () => UINotify.messageText?.Text == PendingRequests.TryAgain, "the news");
    }

    [Fact]
    public void What_comes_late_does_not_open_over_the_countdown_of_a_dead_player()
    {
        const string Shop = """{"Cmd":"loadShop","shop":{"items":[]}}""";
        // Shows first that this answer does open a window; otherwise its absence below would prove
        // nothing.
        TellAndWait(Shop);
        Assert.True(UIWindow.AnyOpen);
        TellAndWait("""{"Cmd":"PlayerDeath","userID":5}""");
        // Shop, bank and talk are all tried after the death, and the false values below also mean
        // that the first shop has been closed.
        TellAndWait(Shop, """{"Cmd":"LoadBank","items":[]}""", """{"Cmd":"OpenApop","ApopID":7,"MonMapID":1}""");
        Assert.Equal((false, false), (UIWindow.AnyOpen, Apop.IsActive));
    }

    [Fact]
    public void A_talk_that_begins_during_a_film_waits_for_its_end()
    {
        server.Answer("getDialog", """{"Cmd":"getDialog","data":{"ID":9,"JsonText":"{\"frames\":[[],[\"CutFromBlack\"],[]]}"}}""");
        game.Do(static () => Cutscenes.Play(9));
        game.Until(static () => CutscenePlayer.Instance is { Page: > 0 }, "the film");
        // The talk arrives in the middle of the film. It must neither cover the film nor be lost.
        TellAndWait("""{"Cmd":"OpenApop","ApopID":7,"MonMapID":1}""");
        Assert.Equal((false, true), (Apop.IsActive, Cutscenes.IsPlaying));
        game.Do(static () => CutscenePlayer.Instance!.EndPressed());
        game.Frames(50);
        // The talk appears and keeps the input to itself, so the film's end must not hand the
        // input back to the world too early.
        Assert.Equal((true, false), (Apop.Current!.Object.IsActive, InputManager.InputEnabled));
        game.Do(static () => GameWindows.CloseAll());
        game.Frames(50);
        // With the talk closed nothing holds the input any more.
        Assert.True(InputManager.InputEnabled);
    }

    /// <summary>
    /// The rows go from missing data over data without content to an archive that cannot be had.
    /// The last one, null, is no answer at all.
    /// </summary>
    [Theory]
    [InlineData(""" {"Cmd":"getDialog"} """)]
    [InlineData(""" {"Cmd":"getDialog","data":{"ID":9}} """)]
    [InlineData(""" {"Cmd":"getDialog","data":{"ID":9,"JsonText":"{}"}} """)]
    [InlineData(""" {"Cmd":"getCutscene"} """)]
    [InlineData(""" {"Cmd":"getCutscene","data":{"ID":9,"Name":"Storm"}} """)]
    [InlineData(""" {"Cmd":"getCutscene","data":{"ID":9,"PrefabName":"Film","Bundle":{"ID":77,"Filename":"x/none.ostrel3d","VersionContent":1}}} """)]
    [InlineData(""" {"Cmd":"getCutscene","cutsceneData":{"ID":9}} """)]
    [InlineData(null)]
    public void Whoever_waits_for_a_film_that_cannot_play_goes_on(string? answer)
    {
        game.Expect("archive", "none.ostrel3d");
        var ended = new List<int>();
        Cutscenes.DialogEnd.Add(ended.Add);
        // An empty list makes the server stay silent.
        string[] told = answer == null ? [] : [answer];
        server.Answer("getDialog", told);
        server.Answer("getCutscene", told);
        game.Do(() =>
        {
            // The row decides which way is taken: getDialog rows play a dialog film, and the
            // others, null included, a cinematic.
            if (answer?.Contains("getDialog") == true) Cutscenes.Play(9);
            else Cutscenes.PlayCinematic(9);
        });
        // The end must be told even without a film, because whoever started it waits for it, and
        // the loading screen must go too.
        game.Until(() => ended.Count > 0 && !UIManager.IsShown("Loader"), "the end");
        Cutscenes.DialogEnd.Remove(ended.Add);
        // A film reported as ended twice would read "9 9 False".
        Assert.Equal("9 False", $"{string.Join(' ', ended)} {Cutscenes.IsPlaying}");
    }

    [Fact]
    public void The_world_map_shows_how_far_the_player_has_come_also_when_the_server_says_so_late()
    {
        game.Do(static () => GameWindows.Open<UIMapManager>());
        game.Frames(5);
        game.Do(static () => GameWindows.Find<UIMapManager>()!.SpawnMapPanel(5));
        // Collects the labels anew on each call, as the panel may build new ones when the quests
        // change.
        string Told()
        {
            List<TextLabel> labels = [];
            GameWindows.Find<UIMapManager>()!.Object.GetAllBelow(labels);
            return string.Join('\n', labels.Select(static label => label.Text));
        }
        Assert.Contains("0 / 4", Told());
        Assert.Contains("Fennick should hear about the wolves first.", Told());
        // 30 is binary 11110, so quests 1 to 4 are complete. The open panel must follow without
        // being opened again.
        TellAndWait("""{"Cmd":"questData","questsCopmlete":[30]}""");
        Assert.Contains("3 / 4", Told());
        Assert.DoesNotContain("Fennick", Told());
    }

    [Fact]
    public void The_world_map_comes_back_where_it_was_when_the_film_of_a_place_is_over()
    {
        server.Answer("getDialog", """{"Cmd":"getDialog","data":{"ID":9,"JsonText":"{\"frames\":[[],[\"CutFromBlack\"],[]]}"}}""");
        // Replaces the map's data right after opening and before the next frame. The second screen
        // has a single button, which plays film 9.
        game.Do(static () => GameWindows.Open<UIMapManager>()!.testjson = """
            {"MapScreens":[{},{"mapButtons":[{"Action":17,"cutsceneID":9}]}]}
            """);
        game.Frames(5);
        game.Do(static () => GameWindows.Find<UIMapManager>()!.SpawnMapScreen(1));
        game.Do(static () => GameWindows.Find<UIMapManager>()!.nodeParent.Object.GetBelow<Button>()!.Click());
        game.Until(static () => CutscenePlayer.Instance is { Page: > 0 }, "the film");
        // The map is closed while the film runs, so the screen it showed has to be remembered
        // elsewhere.
        Assert.Null(GameWindows.Find<UIMapManager>());
        game.Do(static () => CutscenePlayer.Instance!.EndPressed());
        game.Frames(5);
        // Back on screen 1, where the button was pressed, and not on the first screen.
        Assert.Equal(1, GameWindows.Find<UIMapManager>()!.currentMapScreen);
    }

    [Fact]
    public void Both_world_maps_show_the_same_places_and_bring_the_player_to_a_chosen_one()
    {
        TellAndWait("""{"Cmd":"questData","questsCopmlete":[30]}""");      // no door is locked any more
        List<UISimpleMap_Node> known = [];
        game.Do(() => GameWindows.Open<UISimpleMap>()!.Object.GetAllBelow(known, true));
        game.Do(static () => GameWindows.Open<UIMapManager>());
        game.Frames(5);
        var map = GameWindows.Find<UIMapManager>()!;
        // Reads the same data as the map itself, so the comparison covers places that no screen
        // shows at the moment.
        var data = JsonConvert.DeserializeObject<MapData>(map.testjson)!;
        // Names, travel commands and order must match. The travel command is taken from the last
        // button of each panel.
        Assert.Equal(known.Select(static place => (place.headerText, place.goTherePath)),
            data.MapScreens.SelectMany(static it => it.mapButtons)
                .Select(place => (place.completeName!, data.MapPanels[place.MapPanelIndex].mapListButtons[^1].commandString!)));

        List<Button> places = [];
        map.nodeParent.Object.GetAllBelow(places);
        game.Do(() => places[0].Click());
        game.Frames(2);
        Assert.Null(map.anchorParent.Object.GetBelow<Button>());       // the player is there
        // Another place than the player's own does offer a button, and pressing it starts the
        // journey.
        game.Do(() => places[2].Click());
        game.Frames(2);
        game.Do(() => map.anchorParent.Object.GetBelow<Button>()!.Click());
        game.Until(() => server.HasHeard("tfer"), "the journey");
        // The first word is left out, and the rest must name the map, cell and pad of the chosen
        // place.
        Assert.Equal(["mumblewood", "", "Enter", "Spawn"], server.Heard.Last(static it => it.Cmd == "tfer").Words[1..]);
        Assert.Null(GameWindows.Find<UIMapManager>());
    }

    [Fact]
    public void A_world_map_that_its_author_leaves_empty_waits_for_a_button()
    {
        // Set before the first frame, so that the map does not fill itself with its first screen.
        game.Do(static () => GameWindows.Open<UIMapManager>()!.disableDynamicMap = true);
        game.Frames(5);
        var map = GameWindows.Find<UIMapManager>()!;
        Assert.Null(map.nodeParent.Object.GetBelow<Button>());
        // A call such as a button would make still fills the map.
        game.Do(() => map.SpawnMapScreen(1));
        Assert.NotNull(map.nodeParent.Object.GetBelow<Button>());
    }

    /// <summary>
    /// A known name is used as it stands; a number or an empty text falls back to "Exclamation".
    /// </summary>
    [Theory]
    [InlineData("SagaStart", "SagaStart")]
    [InlineData("3", "Exclamation")]
    [InlineData("", "Exclamation")]
    public void A_player_in_the_shape_of_somebody_with_a_dialog_has_the_icon_that_the_server_names(string icon, string seen)
    {
        // Wren has to be in the area before the message that gives her the monster's shape, since
        // that one refers to her by name.
        TellAndWait(BareServer.Guest(77, "Wren", 5, -10), $$"""
            {"Cmd":"CellMove","unm":"Wren","x":5,"y":-10,"Frame":"Enter","Pad":"Spawn","monTransformLinkage":"Mirelet","monTransformScale":1,
             "monTransformBundle":{"ID":10,"Filename":"monsters/mirelets.ostrel3d","VersionContent":1},"monTransformButtonIcon":"{{icon}}","monTransformButtonApopID":7}
            """);
        // The shape and its bubble come with a bundle that takes time to load, hence the wait
        // before the icon is read.
        game.Until(static () => Entity.getPlayer(77)?.eGO?.GetBelow<NPCButton>(true) != null, "the bubble");
        Assert.Equal(seen, Entity.getPlayer(77)!.eGO!.GetBelow<NPCButton>(true)!.stateMachine!.Current?.Name);
    }
}
