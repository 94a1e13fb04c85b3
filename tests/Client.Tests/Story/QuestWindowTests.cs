/*
 * Plays quests in a whole game run, from acceptance to reward, and looks at the page, list,
 * tracker and ribbon that the player would see. GameRun drives it all: Do acts inside the game,
 * Frames and Until let it go on until answers have arrived, and Trouble loses, delays or doubles
 * chosen answers. Accept and Fulfil bring a quest to the state a test starts from, and they wait
 * for the outcome before they return. The windows are reached through static instances, which are
 * null while a window is closed.
 */
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Items;
using Everglow.Machines;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Story;

/// <summary>Quests from the first word to the reward, as the player sees them.</summary>
public sealed class QuestWindowTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so each has its own run, which Dispose
    /// ends.
    /// </summary>
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    static PlayerQuestData Mine => PlayerQuestData.Mine;
    static UIQuestDetail Page => UIQuestDetail.Instance!;
    static string Text(SceneObject it, string name) => it.FindDeep(name)!.GetBelow<TextLabel>(true)!.Text;
    static bool Shows(string name) => Page.Object.FindDeep(name)!.IsActiveInScene;

    /// <summary>
    /// The frames after the press and after the release let the game notice both; without them the
    /// two could fall into one frame and cancel out.
    /// </summary>
    void Key(string key)
    {
        FakeDevices.Press(key);
        game.Frames(2);
        FakeDevices.Release(key);
        game.Frames(2);
    }

    /// <summary>
    /// With runs its action when the quest's description is there, and acceptance may take longer
    /// still, so the wait is for the quest to stand among the accepted ones.
    /// </summary>
    void Accept(int id)
    {
        game.Do(() => Quests.With(id, quest => Mine.acceptQuest(quest)));
        game.Until(() => Mine.isQuestAccepted(id), $"quest {id}");
    }

    /// <summary>Completes all objectives of the followed quest by the staff's command, or leaves the last ones open.</summary>
    void Fulfil(int id, int left = 0)
    {
        // The loop also ends when the quest is gone, as happens when it turns itself in with its
        // last objective. With three open objectives and left = 1 it sends two requests.
        while (Mine.GetQuest(id) is { } quest && quest.Turnins.Count(static one => !one.IsDone) > left)
        {
            // Waiting for the number to fall keeps one request per objective; otherwise the loop
            // would send another before the first had any effect.
            int open = quest.Turnins.Count(static one => !one.IsDone);
            game.Do(() => Tellum.Instance!.sendRequest(new RequestObjective(id.ToString())));
            game.Until(() => Mine.GetQuest(id) is not { } now || now.Turnins.Count(static one => !one.IsDone) < open, "an objective");
        }
    }

    /// <summary>
    /// The answers to the turn-in and to the acceptance of the next quest are each lost, delayed
    /// and doubled. "off" is the undisturbed run to compare with.
    /// </summary>
    [Theory]
    [InlineData("off")]
    [InlineData("lose=QComp")]
    [InlineData("late=QComp")]
    [InlineData("twice=QComp")]
    [InlineData("lose=QuestAccept")]
    [InlineData("late=QuestAccept")]
    [InlineData("twice=QuestAccept")]
    public void A_quest_leads_to_the_next_whatever_happens_to_the_answers(string trouble)
    {
        game.Enter("StaffNora");
        Accept(1);
        Assert.Equal(1, UIQuestTracker.CurrentQuest?.QuestID);
        Fulfil(1);
        Key("q");
        // Turning in without a choice must not send a request, which the next line checks.
        game.Do(() => Page.TurnInQuest());                 // no reward is chosen yet
        Assert.False(PendingRequests.IsPending("tryQuestComplete"));
        game.Do(() => UIManager.Exit());
        game.Do(() => Page.selectCallback(1056));
        // Set after the first acceptance, so that the trouble hits the turn-in and the quest that
        // follows.
        game.Trouble(trouble);
        game.Do(() =>
        {
            // Two calls in the same step stand for a double click. Together with a doubled answer
            // they must still give one reward, as the item count of 1 below shows.
            Page.TurnInQuest();
            Page.TurnInQuest();
        });
        game.Until(() => Page.ShowingQuestComplete, "the celebration");
        game.Frames(30);
        Key("escape");                                     // means the same as "Continue"
        Key("escape");                                     // and the second press still means the first
        Assert.True(Page.IsShowing(2));
        // The page may show quest 2 before its acceptance is confirmed, hence the separate wait.
        game.Until(() => Mine.isQuestAccepted(2), "the next quest");
        game.Frames(400);                                  // late answers change nothing any more
        Assert.True(Page.IsShowing(2) && !Page.ShowingQuestComplete);
        Assert.Equal((true, false, true, 2),
            (Mine.isQuestComplete(1), Mine.isQuestAccepted(1), Mine.isQuestAccepted(2), UIQuestTracker.CurrentQuest?.QuestID));
        // Had the reward been given for both clicks or both answers, there would be two.
        Assert.Equal(1, Entity.myPlayerData.playerInventory.getItemQuantity(1056));
        Key("escape");
        Assert.True(UIQuestDetail.Instance == null && InputManager.InputEnabled);
    }

    [Fact]
    public void The_whole_story_can_be_played_by_the_staffs_command_and_its_last_film_again_when_an_answer_is_lost()
    {
        game.Enter("StaffNora");
        // The level is raised by the server, so the test waits for it to arrive before it goes on.
        game.Do(() => Tellum.Instance!.sendRequest(new RequestCmd("level", ["", "9"])));
        game.Until(() => Entity.mainPlayer!.Level == 9, "the level");
        game.Do(static () => Quests.With([2, 3, 4, 5, 6, 7], static () => { }));           // else the maps on the way load them
        Accept(1);
        // No quest but the first is accepted by hand: each round waits for the one that the round
        // before has led to.
        for (int id = 1; id <= 7; id++)
        {
            game.Until(() => Mine.isQuestAccepted(id), $"quest {id}");
            // The last objective of the seventh quest stays open, because the lever has to fulfil
            // it.
            Fulfil(id, id == 7 ? 1 : 0);
            if (id == 7) LightTheLamp();
            // The fifth turns itself in, and a ribbon leads on.
            if (id == 5) continue;
            // The page is opened with the one who takes the quest back, made up from TurnInNPCID,
            // so the player need not walk there.
            game.Do(() => UIQuestDetail.Open(Mine.GetQuest(id)!, QuestMode.Quest,
                new Monster(Mine.GetQuest(id)!.TurnInNPCID, new(), false)));
            // Quests without a choice of rewards have no such entry and can be turned in at once.
            if (Mine.GetQuest(id)!.Rewards!.GetValueOrDefault(QuestRewardType.Choose) is { } choices)
                game.Do(() => Page.selectCallback(choices[0].ID));
            game.Do(() => Page.TurnInQuest());
            game.Until(() => Page.ShowingQuestComplete, $"the end of quest {id}");
            game.Frames(30);
            game.Do(() => Page.ContinueAfterComplete());
            game.Frames(30);
            // The page may already have closed when nothing follows, so a missing one is accepted.
            game.Do(static () => UIQuestDetail.Instance?.closeClick());
        }
        Assert.True(Mine.isQuestComplete(7) && UIQuestDetail.Instance == null && UIQuestTracker.CurrentQuest == null);
    }

    /// <summary>
    /// Pulls the lever twice. In the first round the reward's answer is lost, so the lever has to
    /// become ready again and the film has to play once more; the second round gets its answer.
    /// </summary>
    void LightTheLamp()
    {
        static MapMachine? Lever() => Scenes.Find("great-lever")?.Get<MapMachine>();
        game.Do(static () => Area.currentArea!.GoToCell("Lamp", "Lamp"));
        foreach (string trouble in (string[])["lose=rewardPlayer", "off"])
        {
            game.Trouble(trouble);
            game.Until(() => Lever() is { IsReady: true }, "the lever");
            game.Do(() => Lever()!.Interact());
            // Waits until the film has left its first page before ending it.
            game.Until(() => CutscenePlayer.Instance is { Page: > 0 }, "the film");
            game.Do(() => CutscenePlayer.Instance!.EndPressed());
            game.Frames(30);
        }
        // The objective and the lever must agree: the quest is ready and the lever counts as used.
        game.Until(() => Mine.GetQuest(7)!.IsReadyForTurnin() && Lever() is { IsUsed: true }, "the light");
    }

    /// <summary>Also when another lamp was lit, or the player has gone on, before anybody missed the answer.</summary>
    [Fact]
    public void A_lamp_counts_although_its_answer_was_lost()
    {
        void Light(string lamp)
        {
            game.Do(() => Scenes.Find(lamp)!.Get<MapMachine>()!.Interact());
            game.Frames(60);
            // The server answers one request after the other, so with this answer it has also heard of the lamp.
            game.Do(static () => PendingRequests.Send(new RequestItemSponsors(1)));
            game.Until(static () => !PendingRequests.IsPending("getItemSponsors"), "the next answer");
        }
        game.Enter("Nora");
        Accept(8);
        game.Trouble("lose=rewardPlayer");
        // The answer for this lamp is lost, so after both lamps the count is 1 and not 2.
        Light("lamp-1");
        game.Trouble("off");
        Light("lamp-2");
        Assert.Equal(1, Mine.getObjectiveQuantity(81));
        // Going to another cell is what brings the missing lamp back into the count.
        game.Do(static () => Area.currentArea!.GoToCell("Fair", "Spawn"));
        game.Until(static () => Mine.getObjectiveQuantity(81) == 2, "both lamps");
    }

    /// <summary>
    /// An answer that comes twice makes the quest look further than it is; the lamps that were not needed any more are needed again.
    /// </summary>
    [Fact]
    public void A_lamp_can_be_lit_when_the_quest_was_not_as_far_as_it_seemed()
    {
        game.Enter("Nora");
        Accept(8);
        // Looked up anew for each check, so the state is that of the lamp now in the scene.
        static MapMachine Lamp() => Scenes.Find("lamp-5")!.Get<MapMachine>()!;
        Assert.True(Lamp().IsReady);
        var objective = Quests.Get(8)!.Turnins[0];
        // Raises the count by 5 on the client alone, so the lamp looks no longer needed although
        // the server knows nothing of it.
        game.Do(() => Mine.addQuestObjective(new() { ID = objective.QOID, QuestID = 8, Quantity = 5 }));
        Assert.True(Lamp().IsUsed);
        // The server cannot complete a quest that has not come so far. Its answer puts the client
        // right, and the lamp is ready again.
        game.Do(static () => PendingRequests.Send(new RequestTryQuestComplete(8)));
        game.Until(static () => Lamp().IsReady, "the lamp");
    }

    [Fact]
    public void A_list_hides_under_a_page_and_comes_back()
    {
        game.Enter("StaffNora");
        // With no quest accepted the list still opens and shows its "Nothing" entry; the same key
        // closes it.
        Key("l");
        Assert.True(UIQuests.Instance!.Object.FindDeep("Nothing")!.IsActiveInScene);
        Key("l");
        Assert.Null(UIQuests.Instance);
        Accept(8);
        Key("l");                                          // a single quest opens at once
        Assert.True(UIQuests.Instance == null && Page.IsShowing(8));
        Key("l");
        Assert.Null(UIQuestDetail.Instance);

        Accept(1);
        game.Do(static () => UIQuests.ShowQuestUI([1, 8, 3], null));          // the third is not shown before its turn
        game.Until(() => UIQuests.Instance != null, "the list");
        // A page opened from the list hides it and keeps it alive, so "Back" or escape can return
        // to it. The next escape then closes the list itself.
        game.Do(() => UIQuestDetail.Open(Mine.GetQuest(1)!, QuestMode.Quest));
        Assert.False(UIQuests.Instance!.Object.IsActive);
        Assert.True(Shows("Back"));
        Key("escape");
        Assert.True(UIQuests.Instance!.Object.IsActive && UIQuestDetail.Instance == null);
        Key("escape");
        Assert.Null(UIQuests.Instance);
    }

    [Fact]
    public void The_tracker_names_the_objective_that_came_further_last()
    {
        game.Enter("StaffNora");
        Accept(1);
        var tracker = UIQuestTracker.Instance!;
        Assert.Equal(("Everybody Stands", "0/1 Ask Nettie for a chair"),
            (Text(tracker.item.Object, "Title"), Text(tracker.item.Object, "Message")));
        // Fulfils the objective of Odo. The tracker does not stay on the finished one but names
        // the one still open.
        game.Do(() => Tellum.Instance!.sendRequest(new RequestCmd("hear", ["", "11"])));
        game.Until(() => Mine.getObjectiveQuantity(11) == 1, "a word with Odo");
        Assert.Equal("0/1 Ask Nettie for a chair", Text(tracker.item.Object, "Message"));
        Fulfil(1);
        // With all objectives done, the tracker says whom to see about the reward.
        Assert.Contains("Talk to Marla", Text(tracker.item.Object, "Message"));
        // Without a tracked quest the tracker disappears and the menu's badge takes over.
        game.Do(() => UIQuestTracker.CurrentQuest = null);
        Assert.True(!tracker.item.Object.IsActive && Scenes.Find("MiniMenu/Quests/Badge") != null);
    }

    [Fact]
    public void A_purchase_counts_for_the_tracked_quest()
    {
        game.Enter("StaffNora");
        game.Do(() => Tellum.Instance!.sendRequest(new RequestCmd("level", ["", "9"])));
        game.Until(() => Entity.mainPlayer!.Level == 9, "the level");
        Accept(13);
        // Put into effect directly, without a purchase on the server. The 2 bought pieces must
        // count towards the 5 wanted at once.
        game.Do(static () => new ResponseBuyItem { Success = true,
            item = new() { ID = 1061, Name = "Lamp Jelly", StackSize = 99, Quantity = 2, CharItemID = 77 } }.Execute());
        Assert.Equal("2/5 Lamp Jelly", Text(UIQuestTracker.Instance!.item.Object, "Message"));
    }

    [Fact]
    public void Progress_is_told_one_after_the_other_and_makes_way_for_the_ribbon_of_a_completed_quest()
    {
        game.Enter("StaffNora");
        Accept(1);
        Fulfil(1);
        var place = UIQuestTracker.Instance!.RewardTextPanel!;
        // A text stays for many frames, so a set keeps each one once.
        var told = new HashSet<string>();
        for (int frame = 0; frame < 240; frame++)
        {
            game.Frames(1);
            // Checked in each frame, since two messages might overlap for just a moment.
            Assert.InRange(place.Transform.Children.Count, 0, 1);
            if (place.GetBelow<TextLabel>() is { } text) told.Add(text.Text);
        }
        Assert.Equal(["1/1 Ask Odo for a chair", "1/1 Ask Nettie for a chair", "1/1 Read the signpost"], told);
        // The ribbon uses the same place as the progress texts. Three frames later it must be the
        // single child there, whatever was shown before.
        game.Do(() => UIQuestComplete.Show(new() { Name = "The Cellar Door" }, place.Transform));
        game.Frames(3);
        Assert.Equal("Quest Complete!", Assert.Single(place.Transform.Children).Object.GetBelow<TextLabel>()!.Text);
    }

    [Fact]
    public void The_ribbon_of_a_completed_quest_stays_below_notices()
    {
        // Converts to screen coordinates, because the two rectangles may lie on different
        // canvases. Y grows upwards, so Max is the upper edge and Min the lower.
        static float EdgeOnScreen(UiRect it, bool isUpper) =>
            it.RootCanvas!.WorldToScreen(it.ToWorld(isUpper ? it.Area.Max : it.Area.Min)).Y;

        game.Enter("StaffNora");
        game.Do(() =>
        {
            UINotify.Show("Mind your head.");
            UIQuestComplete.Show(new() { Name = "The Cellar Door" }, UIQuestTracker.Instance!.RewardTextPanel!.Transform);
        });
        // Gives both time to move in, so that their resting places are compared.
        game.Frames(50);
        var ribbon = (UiRect)UIQuestTracker.Instance!.RewardTextPanel!.GetBelow<UIQuestComplete>()!.Transform;
        // The ribbon's upper edge may touch the notice's lower edge but not pass it.
        Assert.True(EdgeOnScreen(ribbon, true) <= EdgeOnScreen((UiRect)UINotify.Instance!.VisibleGameObject!.Transform, false));
    }

    [Fact]
    public void A_lost_connection_loses_nothing()
    {
        game.Enter("StaffNora");
        Accept(8);
        Accept(1);
        Fulfil(8);
        // A talk with a page over it is open when the connection ends, so leaving has to cope with
        // more than an empty screen.
        game.Do(static () => Apop.LoadApop(ApopData.GetApopData(205)!, Area.currentArea!.getMonsterByMonMapID(4)));
        game.Until(static () => UIQuestDetail.Instance != null, "the page over the talk");
        game.Trouble("close=StaffNora");
        game.Until(() => GameRun.State == "Login", "the login");
        // The quests of the old session must be gone at the login, or they would mix with those of
        // whoever enters next.
        Assert.True(UIQuestTracker.TrackedID == -1 && Mine.Accepted.Count == 0);
        game.Do(() => UIManager.Exit());
        game.Enter("StaffNora");
        // The progress of quest 8 comes back, and quest 1 is tracked as before although it was not
        // the one with the latest progress.
        Assert.True(Mine.GetQuest(8)!.IsReadyForTurnin() && UIQuestTracker.CurrentQuest!.QuestID == 1);
        Assert.Equal("0/1 Ask Nettie for a chair", Text(UIQuestTracker.Instance!.item.Object, "Message"));
    }
}
