/*
 * Drives a running game through map and cell changes, and checks what the player, the server and
 * the chat get to see. Each test gets its own GameRun, already inside the town tallowby, and a
 * list of the raw requests sent since then. Tests act on the game through run.Do, let time pass
 * with run.Frames or run.Until, and then read the static state of Area, Entity and the UI. Faults
 * of the server are set up with run.Trouble, while some answers are executed directly as Response
 * objects. Travel and StepOn are the shared ways to move, by request and by walking.
 */
using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>The player changes cells and maps.</summary>
public sealed class AreaTests : IDisposable
{
    readonly GameRun run = new();
    readonly List<string> sent = [];

    /// <summary>
    /// Recording starts only after the game has been entered and has run for 60 frames, so the
    /// requests of the entry itself are not in the list. Tests that expect exactly one request of a
    /// kind depend on this.
    /// </summary>
    public AreaTests()
    {
        run.Enter();
        run.Frames(60);
        Tellum.RawRequestSent.Add(sent.Add);
    }

    public void Dispose()
    {
        // This expression makes a second delegate, which equals the one added in the constructor
        // because both have the same target list and the same method.
        Tellum.RawRequestSent.Remove(sent.Add);
        run.Dispose();
    }

    /// <summary>
    /// Null while there is no area or no current cell, so comparing it with a name also fails in
    /// the middle of a journey instead of throwing.
    /// </summary>
    static string? Cell => Area.currentArea?.CurrentCell?.Object.Name;
    static bool IsLoading => UIManager.IsShown("Loader");

    /// <summary>
    /// Waits 65 frames before asking, because a journey that follows another too closely is
    /// dropped. It returns only when map, cell and loading screen all agree, so callers may use the
    /// current cell at once.
    /// </summary>
    void Travel(string map, string cell = "Enter", string pad = "Spawn")
    {
        run.Frames(65);
        run.Do(() => Area.SendTransfer(map, "", cell, pad));
        run.Until(() => Area.currentArea?.mapName == map && Cell == cell && !IsLoading, $"{map}/{cell}");
    }

    /// <summary>Moves the player's body onto an exit.</summary>
    void StepOn(string exit)
    {
        // The exit must be in the current cell, otherwise the lookup gives null and the test ends
        // here. The five frames afterwards let the game notice where the body stands.
        var zone = Area.currentArea!.CurrentCell!.Object.Find(exit)!;
        run.Do(() => Entity.mainPlayer!.setMapCellPosition(zone.Transform));
        run.Frames(5);
    }

    [Fact]
    public void Whoever_asks_often_for_the_map_gets_one_description()
    {
        run.Do(() =>
        {
            // All twenty requests are made within one action, before the test lets any further
            // frames run.
            for (int times = 0; times < 20; times++) new ResponseMapGen().Execute();
        });
        run.Until(() => sent.Exists(static line => line.Contains("mapCapture")), "the description");
        // The first description has been sent by now. Another 60 frames give a surplus one time to
        // show up before the count is taken.
        run.Frames(60);
        Assert.Single(sent, static line => line.Contains("mapCapture"));
    }

    [Fact]
    public void A_new_permanent_monster_rebuilds_the_map_once()
    {
        // The JSON is escaped because it travels as the value of a "send=" setting, where its own
        // special characters could be misread.
        run.Trouble("send=" + Uri.EscapeDataString("""
            {"Cmd":"spawnMob","reload":true,"monBranch":{"MonID":101,"MonMapID":-7,"strMonName":"Mirelet","strLinkage":"Mirelet","intState":1,"Scale":1,"strFrame":"Enter","Bundle":{"ID":900,"FileName":"monsters/mirelets.ostrel3d","VersionContent":1}}}
            """));
        run.Until(() => sent.Exists(static line => line.Contains("reloadmap")), "the request for the map");
        run.Frames(60);
        Assert.Single(sent, static line => line.Contains("reloadmap"));
    }

    [Fact]
    public void Exits_lead_to_the_next_cell_and_back_without_leaking_objects()
    {
        StepOn("ToLane");
        run.Until(() => Cell == "Lane" && !IsLoading, "the lane");
        // Walking through ToLane must put the player at the matching place of the lane, within 0.1
        // units, and not merely change the cell.
        Assert.True(Vector2.Distance(Entity.mainPlayer!.getPosition(), new(25, -8)) < 0.1f);
        run.Frames(20);
        StepOn("ToSquare");
        run.Until(() => Cell == "Enter" && !IsLoading, "the square");

        // Lets 60 frames pass before counting, so objects that the last journey is still adding or
        // removing do not blur the number.
        int Objects()
        {
            run.Frames(60);
            var all = new List<Transform>();
            Scenes.All(all, true);
            return all.Count;
        }
        // One round trip comes before the first count, so whatever stays after a first visit
        // belongs to the baseline.
        Travel("mumblewood");
        Travel("tallowby");
        int before = Objects();
        // Twelve round trips make a small leak visible: four objects left behind on each trip add
        // up to 48 and break the limit of 40, whereas three give 36 and still pass.
        for (int i = 0; i < 12; i++)
        {
            Travel("mumblewood", "Brambles");
            Travel("tallowby");
        }
        Assert.InRange(Objects(), before - 40, before + 40);
        Assert.Empty(run.TakeErrors());
    }

    [Fact]
    public void A_map_may_load_again_just_before_it_opens()
    {
        bool opens = false;
        void Hear(Area area) => opens = true;
        Area.Opening.Add(Hear);
        run.Do(static () => Area.SendTransfer("mumblewood", "", "Enter", "Spawn"));
        run.Until(() => opens, "the map");
        Area.Opening.Remove(Hear);
        // The handler has just reported that the map is opening, and the same data is loaded again
        // before the first load has been seen through. The chat must not complain about it.
        run.Do(static () => Area.reloadMap(Area.areaData!));
        run.Until(static () => Cell == "Enter" && !IsLoading, "the forest");
        Assert.DoesNotContain(ChatLines.All, static line => line.Contains("Tried to load"));
    }

    [Fact]
    public void A_map_that_replaces_another_at_once_keeps_its_loading_screen()
    {
        // The delegate is static and outlives this test, so it is kept here and put back in the
        // finally block even when an assertion fails.
        var usual = MapCell.CutsceneIsComing;
        bool isComing = true;
        MapCell.CutsceneIsComing = () => isComing;          // the first map would open soon
        try
        {
            run.Do(static () => Area.reloadMap(Area.areaData!));
            run.Until(static () => Area.currentArea?.CurrentCell is { IsEveryoneLoaded: true }, "the arrival");
            // The flag changes in the same action that starts the second load. In an action of its
            // own it could let the first map open before the second replaces it.
            run.Do(() =>
            {
                isComing = false;
                Area.reloadMap(Area.areaData!);
            });
            // In each of the first frames there must be either a cell or the loading screen.
            // Neither of them would mean that the end of the first load had taken away the screen
            // of the second.
            for (int i = 0; i < 3; i++)
            {
                run.Frames(1);
                Assert.True(Cell != null || IsLoading);       // on a busy machine the map may be there already
            }
        }
        finally { MapCell.CutsceneIsComing = usual; }
    }

    [Fact]
    public void A_player_who_leaves_while_a_map_loads_is_not_shown_and_the_second_of_two_joins_wins()
    {
        var town = Area.areaData!;
        // The name is built from the number, since the messages below address guests differently:
        // the removal uses the uid 901, the move uses the name Guest902.
        ComUserData Guest(int id) =>
            new() { uid = id, Name = "Guest" + id, strFrame = "Enter", strPad = "Spawn", intHPMax = 10, intHP = 10, intState = 1 };
        town.uoBranch = [Guest(901), Guest(902), Guest(903)];
        run.Do(() =>
        {
            // Joins "nowhere" with the bundle and prefab of the town, so this map could load just
            // as well. Only the map name tells afterwards which join has won.
            Area.setupMap(new ResponseAreaJoin { strMapName = "nowhere", Bundle = town.Bundle, PrefabName = town.PrefabName,
                Frame = "Enter", Pad = "Spawn" });
            Area.setupMap(town);
            // Both messages arrive in the same action as the joins, before the guests have been
            // shown. One guest leaves altogether, the other goes to another cell.
            new ResponseAreaRemove { uid = 901 }.Execute();
            new ResponseCellMove { unm = "Guest902", Frame = "Lane", Pad = "Spawn" }.Execute();
        });
        // Guest 903 is the control: once his object exists, guests are being shown. The 20 frames
        // after that give the other two a chance to appear wrongly.
        run.Until(() => !IsLoading && Scenes.Find("p:903") != null, "the town again");
        run.Frames(20);
        Assert.Equal("tallowby", Area.currentArea?.mapName);
        Assert.Null(Scenes.Find("p:901"));
        Assert.Null(Scenes.Find("p:902"));
        // The two absent guests differ. 901 is no longer known at all, while 902 is still known as
        // a player in the lane and only has no figure here.
        Assert.Null(Entity.getPlayer(901));
        Assert.Equal("Lane", Entity.getPlayer(902)!.Frame);
        Assert.All(run.TakeErrors(), error => Assert.Contains("Null Asset BundleData", error));      // guests have no equipment
    }

    [Fact]
    public void Players_are_shown_again_when_the_same_map_is_joined_again()
    {
        // Names are kept rather than players, because joining again may replace the player
        // objects. The list must not be empty, or the last condition would hold without anybody
        // being there.
        var others = Entity.AllPlayers().Where(player => !player.isMainPlayer).Select(player => player.Name).ToList();
        Assert.NotEmpty(others);
        // The journey leads to the map the player is already on, so its name cannot show the
        // arrival. A different Area object can.
        var former = Area.currentArea;
        run.Frames(65);
        run.Do(() => Area.SendTransfer("tallowby", "", "Enter", "Spawn"));
        run.Until(() => Area.currentArea != former && Cell == "Enter" && !IsLoading, "the town again");
        run.Until(() => others.All(name => Entity.getPlayer(name)?.eGO.IsAlive() == true), "the others");
    }

    [Fact]
    public void Monsters_of_previous_maps_are_released()
    {
        // The monsters are looked up in a function of their own, so that no local variable of the
        // test keeps one alive; only weak references come back.
        List<WeakReference> Met() => [.. Area.currentArea!.Monsters.Values.Select(monster => new WeakReference(monster))];
        var met = Met();
        Travel("mumblewood");
        Travel("wickworks");
        run.Frames(150);
        // A cache may still refer to the last one.
        Assert.InRange(CountKept(met), 0, 2);
    }

    [Fact]
    public void Names_that_were_shown_during_earlier_visits_to_a_cell_are_released()
    {
        List<WeakReference> Shown() => [.. Area.currentArea!.Monsters.Values.Where(it => it.nameTag.IsAlive()).Select(it => new WeakReference(it.nameTag))];
        var shown = Shown();
        Assert.NotEmpty(shown);
        // Goes to the lane and back twice, so the name tags noted at the start belong to a visit
        // that is long over.
        foreach (string cell in (string[])["Lane", "Enter", "Lane", "Enter"])
        {
            run.Do(() => Area.currentArea!.GoToCell(cell, "Spawn"));
            run.Until(() => Cell == cell, cell);
            run.Frames(60);
        }
        run.Until(() => CountKept(shown) == 0, "their end");         // figures that were still loading hold theirs
    }

    /// <summary>
    /// Counts what is still in memory. The second collection is for objects that were held until
    /// the finalizers had run. Each call is a full collection, also when it is polled through
    /// run.Until.
    /// </summary>
    static int CountKept(List<WeakReference> things)
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        return things.Count(static thing => thing.IsAlive);
    }

    [Fact]
    public void An_exit_asks_only_the_player_who_stands_on_it_and_other_questions_wait_until_the_map_has_loaded()
    {
        // With AskFirst the exit puts up a question instead of starting the journey, which keeps
        // the player in the cell for the checks below.
        run.Do(() => Area.currentArea!.CurrentCell!.Object.Find("ToWood")!.Get<MapChangeArea>()!.AskFirst = true);
        StepOn("ToWood");
        Assert.Equal("Change Map", UIConfirmation.instance?.textHeader.Text);
        // Leaving the cell takes the player off the exit, so its question must vanish without
        // having been answered.
        run.Do(() => Area.currentArea!.GoToCell("Lane", "Spawn"));
        run.Until(() => Cell == "Lane", "the lane");
        run.Frames(5);
        Assert.Null(UIConfirmation.instance);

        // The summons arrives while the loading screen is up. When its question appears there must
        // already be a cell, which shows that it has waited.
        run.Do(() => Area.setupMap(Area.areaData!));
        run.Do(() => new ResponseSummonInvite { summonerName = "Wrenna", summonerID = 5 }.Execute());
        Assert.True(IsLoading);
        run.Until(() => UIConfirmation.instance != null, "the question");
        Assert.NotNull(Cell);
    }

    [Fact]
    public void A_server_without_an_answer_does_not_leave_the_player_on_the_loading_screen()
    {
        ApopData.Clear();
        run.Trouble("silent=1");
        run.Do(() => Area.setupMap(Area.areaData!));
        // With a silent server the game goes through several stages, and the test waits for each
        // in turn: a request for the first cell, a transfer to kessford, and a message box when
        // that gets no answer either.
        run.Until(() => sent.Exists(line => line.Contains("moveToCell")), "the first cell, without dialogs");
        run.Until(() => sent.Exists(line => line.Contains("\"tfer\"") && line.Contains("kessford")), "the way back");
        Assert.Contains(ChatLines.All, line => line.Contains("Fallback to previous map"));
        run.Until(() => UIMessageBox.instance.IsAlive(), "the message that there is no way on");

        // The server comes round, before the player has closed the message.
        run.Trouble("silent=0");
        // The box is still open when this join succeeds. The town must nevertheless end up in the
        // normal game state, with input enabled.
        run.Do(() => Area.setupMap(Area.areaData!));
        run.Until(() => Cell == "Enter" && !IsLoading, "the town");
        run.Frames(60);
        Assert.Equal("Game", GameRun.State);
        Assert.True(InputManager.InputEnabled);
        run.TakeErrors();
    }

    /// <summary>For the server he is there already, where he does not see what hits him.</summary>
    [Theory]
    [InlineData("CellJoin", "tallowby", "Lane")]
    [InlineData("AreaJoin", "mumblewood", "Brambles")]
    public void Who_gets_no_answer_on_his_way_still_arrives(string answer, string map, string cell)
    {
        run.Frames(65);
        // Drops the named answer, so the request goes out but the game never hears of its success.
        // The two cases cover a change of cell within the town and a journey to another map.
        run.Trouble("lose=" + answer);
        run.Do(() =>
        {
            if (map == Area.currentArea!.mapName) Area.currentArea.GoToCell(cell, "Spawn");
            else Area.SendTransfer(map, "", cell, "Spawn");
        });
        // The notice shows that the game has become aware of the missing answer. Only then is the
        // fault switched off, so the arrival has to come from what the game does afterwards.
        run.Until(static () => UINotify.messageText is { Text: "One moment ..." }, "the notice");
        run.Trouble("off=1");
        // Neither is about the journey.
        run.Do(static () => ChatLines.Warn("You are not in a party."));
        // A warning of the game itself and a message on the server channel must not count as a
        // refusal. A message on the warning channel does, as the next test shows.
        run.Trouble("send=" + Uri.EscapeDataString("""{"Cmd":"chatm","msg":"The fair is open.","Name":"","channel":"server"}"""));
        run.Until(() => Area.currentArea?.mapName == map && Cell == cell && !IsLoading, cell);
    }

    [Fact]
    public void A_refused_journey_is_not_asked_for_again()
    {
        run.Trouble("lose=CellJoin");
        run.Do(static () => Area.currentArea!.GoToCell("Lane", "Spawn"));
        run.Trouble("send=" + Uri.EscapeDataString("""{"Cmd":"chatm","msg":"Not in those shoes.","Name":"","channel":"warning"}"""));
        // Long enough for a repeated request to go out. The one moveToCell in the list is the
        // player's own.
        run.Frames(500);
        Assert.Single(sent, static line => line.Contains("moveToCell"));
    }

    /// <summary>A server that knows no dungeons calls its dead alive as soon as somebody comes back.</summary>
    [Theory, InlineData(5), InlineData(300)]
    public void A_beaten_guard_of_a_dungeon_does_not_return(int framesUntilThePlayerLeaves)
    {
        Travel("wickworks");
        // Waits for the cell only, not for its monsters, whose figures may still be loading when
        // it returns.
        void GoTo(string cell)
        {
            run.Do(() => Area.currentArea!.GoToCell(cell, "Spawn"));
            run.Until(() => Cell == cell, cell);
        }
        GoTo("R1-2");
        // Waits until the guard's figure has finished loading, so that his death is the same in
        // both cases. They differ only in whether the player leaves 5 or 300 frames after it.
        run.Until(static () => Area.currentArea!.Monsters[6].avt.OrNull() is { isLoading: false }, "the guard");
        run.Do(static () => Area.currentArea!.Monsters[6].Die(0));
        run.Frames(framesUntilThePlayerLeaves);
        GoTo("Start");
        GoTo("R1-2");
        // The guard must be missing from the area's monsters, not just be dead, and the blocker
        // that he guarded must disappear as well.
        Assert.DoesNotContain(6, Area.currentArea!.Monsters.Keys);
        run.Until(static () => Area.currentArea!.CurrentCell!.Object.Find("PathBlocker (gate to R1-3)") == null, "the open gate");
    }

    [Fact]
    public void A_player_who_is_let_in_late_may_stay()
    {
        run.Trouble("silent=1");
        run.Do(() => Area.setupMap(Area.areaData!));
        run.Until(() => sent.Exists(line => line.Contains("moveToCell")), "the first cell");
        // Times are measured from the request. If it goes out at second 20, the answer comes after
        // second 31, when the game has given up, and the check follows after second 35, by which
        // time the way back would have begun.
        float asked = run.Host.Clock.Unscaled;
        run.Until(() => run.Host.Clock.Unscaled > asked + 11, "the game to give up");
        run.Do(static () => new ResponseCellJoin { Frame = "Enter", Pad = "Spawn" }.Execute());
        run.Until(() => run.Host.Clock.Unscaled > asked + 15, "the time of the way back");
        Assert.Equal("Enter", Cell);
        Assert.DoesNotContain(sent, static line => line.Contains("\"tfer\""));
        // The logged error proves that the answer really was late. Without it the test would also
        // pass if the game were still waiting.
        Assert.Contains(run.TakeErrors(), static error => error.Contains("nobody let the player into"));
    }

    [Fact]
    public void A_map_with_missing_content_leads_back_with_a_message()
    {
        var town = Area.areaData!;
        // The bundle is a real one and only the prefab name is unknown, so the failure comes from
        // the content and not from the download.
        run.Do(() => Area.setupMap(new ResponseAreaJoin { strMapName = "void", DisplayName = "Void", Bundle = town.Bundle,
            PrefabName = "Void", Frame = "Enter", Pad = "Spawn" }));
        run.Until(() => Area.currentArea?.mapName == "tallowby" && Cell == "Enter" && !IsLoading, "the town again");
        Assert.Contains(ChatLines.All, line => line.Contains("Prefab: Void was not found"));
        Assert.True(InputManager.InputEnabled);
        run.TakeErrors();
    }

    [Fact]
    public void The_check_finds_maps_that_nobody_can_enter()
    {
        string content = Directory.CreateTempSubdirectory("everglow-maps-").FullName;
        void Write(string map, string inside)
        {
            string file = Path.Combine(content, "Archives", "maps", map + ".xml");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, inside);
        }
        // Five small templates cover the cases. The map quay has a cell but no MapPrefab, and sea
        // has a MapPrefab but no cell, so both are faults. The map pier is in order because its
        // cell comes from the template Shed. Shed and Sign are not reported, although neither has
        // a MapPrefab.
        Write("quay/quay", "<Object><Use template='Prefab/MapCell' name='Enter'/></Object>");
        Write("quay/pier", "<Object><MapPrefab/><Use template='Shed' name='Enter'/></Object>");
        Write("quay/Shed", "<Use template='Prefab/MapCell'/>");
        Write("quay/Sign", "<Object/>");
        Write("sea/sea", "<Object><MapPrefab/></Object>");
        List<string> faults = [];
        run.Do(() => faults = MapTemplates.FindClosed(content));
        // The folder is removed before the comparison, so a wrong list does not leave it behind.
        Directory.Delete(content, true);
        Assert.Equal(["Archives/maps/quay/quay.xml: nobody can enter it, because it has no MapPrefab",
            "Archives/maps/sea/sea.xml: nobody can enter it, because it has no cell"], faults);
    }

    [Fact]
    public void A_summons_stays_open_while_the_player_walks_over_exits()
    {
        run.Do(() => Area.currentArea!.CurrentCell!.Object.Find("ToWood")!.Get<MapChangeArea>()!.AskFirst = true);
        StepOn("ToWood");
        Assert.Equal("Change Map", UIConfirmation.instance?.textHeader.Text);
        // The summons takes the place of the exit's question. From here on, walking off the exit,
        // changing cells and stepping on it again must not replace it.
        run.Do(() => new ResponseSummonInvite { summonerName = "Wrenna", summonerID = 5 }.Execute());
        run.Do(() => Entity.mainPlayer!.setLocalPosition(0, -11));
        run.Frames(5);
        run.Do(() => Area.currentArea!.GoToCell("Lane", "Spawn"));
        run.Until(() => Cell == "Lane", "the lane");
        run.Frames(30);
        Assert.Equal("Summon Request", UIConfirmation.instance?.textHeader.Text);
        run.Do(() => Area.currentArea!.GoToCell("Enter", "Spawn"));
        run.Until(() => Cell == "Enter", "the square");
        run.Frames(30);
        StepOn("ToWood");
        run.Frames(30);
        Assert.Equal("Summon Request", UIConfirmation.instance?.textHeader.Text);
        Assert.DoesNotContain(sent, line => line.Contains("\"sd\""));
        // The player still stands on the exit, so once the summons has been declined the exit may
        // ask again without a new step.
        run.Do(() => UIConfirmation.instance!.ClickNo());
        run.Until(() => UIConfirmation.instance?.textHeader.Text == "Change Map", "the question of the exit");
    }

    [Fact]
    public void A_locked_exit_says_why()
    {
        var exit = Area.currentArea!.CurrentCell!.Object.Find("ToLane")!.Get<MapGoToCell>()!;
        // Tries one lock at a time: clears all three, sets the wanted one, steps on the exit and
        // returns the notice shown. The exit is inactive during the change, and the player is
        // moved away first so that StepOn counts as a new arrival.
        string Try(Action<MapGoToCell> change)
        {
            run.Do(() =>
            {
                exit.Object.IsActive = false;
                (exit.LockedInCombat, exit.LockedUntilMobDead, exit.LockedUntilQuestCompleteID) = (false, "", 0);
                change(exit);
                exit.Object.IsActive = true;
                Entity.mainPlayer!.setLocalPosition(0, -11);
            });
            run.Frames(3);
            StepOn("ToLane");
            return UINotify.messageText!.Text;
        }
        Assert.Equal("A certain quest must be completed to unlock this path.", Try(it => it.LockedUntilQuestCompleteID = 60_000));
        Assert.Equal("You can not leave until you have defeated the enemy", Try(it => it.LockedUntilMobDead = "1"));
        run.Do(() => Entity.mainPlayer!.changeState(Entity.State.Combat));
        Assert.Equal("You can not leave while in combat!", Try(it => it.LockedInCombat = true));
        Assert.Equal("Enter", Cell);

        // Three seconds after the last fight, not after an earlier one.
        run.Do(() => Entity.mainPlayer!.changeState(Entity.State.Alive));
        // The combat lock of the last try is still set. At the second attempt 200 frames have
        // passed since the first fight ended but only 100 since the later one, so the exit must
        // still hold the player back.
        run.Frames(100);
        run.Do(() => Entity.mainPlayer!.changeState(Entity.State.Combat));
        run.Do(() => Entity.mainPlayer!.changeState(Entity.State.Alive));
        run.Frames(100);
        run.Do(() => Entity.mainPlayer!.setLocalPosition(0, -11));
        run.Frames(3);
        StepOn("ToLane");
        Assert.Equal("Enter", Cell);

        // An enemy that lies on the ground is defeated, whoever did it.
        run.Do(() => Area.currentArea!.Monsters[1].Die(0));
        // This time the exit lets the player through, so the returned text is only an older notice
        // and is ignored.
        Try(it => it.LockedUntilMobDead = "1");
        run.Until(() => Cell == "Lane", "the way past the fallen enemy");
    }

    [Fact]
    public void An_exit_to_another_map_takes_whoever_waits_there_as_soon_as_his_fight_is_over()
    {
        run.Do(static () => Entity.mainPlayer!.changeState(Entity.State.Combat));
        StepOn("ToWood");
        // The player stays on the exit and never steps on it again. The exit therefore has to look
        // again at whoever stands there, not only at arrivals.
        run.Frames(100);
        Assert.Equal("tallowby", Area.currentArea?.mapName);
        run.Do(static () => Entity.mainPlayer!.changeState(Entity.State.Alive));
        run.Until(static () => Area.currentArea?.mapName == "mumblewood", "the wood");
    }

    [Fact]
    public void The_camera_stays_within_its_bounds_and_narrow_cells_have_dark_sides()
    {
        var camera = Camera.Main!;
        var follow = camera.Object.Get<CameraFollow>()!;
        var cell = Area.currentArea!.CurrentCell!;
        var bounds = cell.ConfinerCollider!;
        Assert.Equal(11, camera.Size, 2);
        // These bounds leave room around the player, so the camera must be exactly above him after
        // two frames. The comparison has no tolerance.
        bounds.Size = new(100, 60);
        run.Do(() => Entity.mainPlayer!.setLocalPosition(20, -10));
        follow.DelayLerp();
        run.Frames(2);
        var player = Entity.mainPlayer!.eGO!.Transform.WorldPosition;
        Assert.Equal(new Vector2(player.X, player.Y), new(camera.Transform.WorldPosition.X, camera.Transform.WorldPosition.Y));
        // This cell is narrower than the view, so the camera rests in its middle, at x = 0,
        // although the player stands at x = 20. The right bar then belongs at 30 / 2 = 15.
        bounds.Size = new(30, 22);
        run.Frames(2);
        Assert.Equal(0, camera.Transform.WorldPosition.X, 3);

        run.Do(() =>
        {
            cell.bookEndOption = MapCell.bookEndOptions.Normal;
            cell.Object.Get<Bookends>()!.Frame(bounds, cell.bookEndOption, cell.blockerColor);
        });
        var side = Scenes.Find("BookEndRight")!;
        Assert.True(side.Get<SpriteRenderer>()!.Enabled);
        Assert.Equal(15, side.Transform.WorldPosition.X, 3);
        // The smaller view fits between the sides of the cell, so the bar is no longer needed and
        // must be switched off.
        camera.Size = 5;
        run.Frames(1);
        Assert.False(side.Get<SpriteRenderer>()!.Enabled);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_last_hall_shakes_for_those_who_want_it(bool isWanted)
    {
        Travel("wickworks");
        SettingsManager.ScreenShake.Set(isWanted, false, false, false);
        run.Do(() => Area.currentArea!.GoToCell("End", "Spawn"));
        var camera = Camera.Main!;
        float furthest = 0;
        for (int i = 0; i < 120; i++)
        {
            run.Frames(1);
            // Raises both drawing events by hand to see the camera between them. The shake may
            // move it only there: afterwards it must be exactly at its former position, or the
            // offsets would add up from frame to frame.
            var rest = camera.Transform.Position;
            Camera.BeforeDraw.Raise(camera);
            furthest = MathF.Max(furthest, Vector3.Distance(camera.Transform.Position, rest));
            Camera.AfterDraw.Raise(camera);
            Assert.Equal(rest, camera.Transform.Position);
        }
        Assert.Equal(isWanted, furthest > 0.05f);
    }
}
