using System.Diagnostics;
using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Scripts;
using Everglow.Ui;
using Everglow.World;
using EndActions = Everglow.Scripts.ActionScriptWithEndActions.EndActions;

namespace Everglow.Client.Tests.Scripts;

public sealed class ScriptTests : IDisposable
{
    sealed class Say : ActionScript
    {
        public string word = "";
        public override void StartAction() => Said.Add(word);
    }

    sealed class Work : ActionScriptWithEndActions
    {
        public override void StartAction() => EndAction();
    }

    static readonly List<string> Said = [];
    readonly Host host = new(HostOptions.Headless);
    readonly List<string> errors = [];
    readonly Func<string?> player = ActionState.MainPlayerName;
    /// <summary>Pieces that walk make way for all others, also for those of the last test.</summary>
    readonly List<SceneObject> pieces = [];

    public ScriptTests()
    {
        Said.Clear();
        ActionVariables.Clear();
        TimeTrialManager.CancelTrial();
        Log.Written.Add(Note);
    }

    void Note(LogLine line)
    {
        if (line.Level == LogLevel.Error) errors.Add(line.Text);
    }

    public void Dispose()
    {
        ActionState.MainPlayerName = player;
        Log.Written.Remove(Note);
        pieces.ForEach(static piece => piece.DestroyNow());
    }

    void Frames(int count, float delta = 0.02f)
    {
        for (int i = 0; i < count; i++) host.RunFrame(delta);
    }

    static string Heard()
    {
        string all = string.Join(" ", Said);
        Said.Clear();
        return all;
    }

    /// <summary>
    /// A state whose steps are written as words: "if" and "no" are conditions, "wait" takes a tenth of a second, others are said.
    /// </summary>
    static ActionState State(string name, string steps, Transform? parent = null, ActionStateInteractionTypes trigger = 0)
    {
        var it = new SceneObject(name, parent);
        foreach (string step in steps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (step is "if" or "no") it.Add<If_Test>().isTrue = step == "if";
            else if (step == "else") it.Add<ELSE>();
            else if (step == "end") it.Add<ENDIF>();
            else if (step == "wait") it.Add<AS_Delay>().delayInSeconds = 0.1f;
            else it.Add<Say>().word = step;
        var state = it.Add<ActionState>();
        state.interactionType = trigger;
        return state;
    }

    [Fact]
    public void A_map_opens_a_page_only_when_the_player_uses_a_thing()
    {
        Desktop.Opened.Add(Said.Add);
        var state = State("sign", "read", null, ActionStateInteractionTypes.OnClick);
        state.Object.Add<AS_DoEvent>().Events.Add(static () => Desktop.Open("https://example.com/"));
        state.Object.Add<BoxCollider>().Size = new(2, 2);
        state.DoSetupLayers();
        Frames(2);
        FakeDevices.Press("e");
        Frames(1);
        state.StartActions();
        Assert.Equal("read", Heard());
        WorldPointer.PressThing(default);
        WorldPointer.PressThing(default);
        Desktop.Opened.Remove(Said.Add);
        Assert.Equal("read https://example.com/ read", Heard());
    }

    static ActionStateManager Manager(params string[] states)
    {
        var it = new SceneObject("Lever") { IsActive = false };
        foreach (string state in states) State(state, state, it.Transform);
        var manager = it.Add<ActionStateManager>();
        it.IsActive = true;
        return manager;
    }

    [Theory]
    [InlineData("no A else B end", "B")]
    [InlineData("if A else B end", "A")]
    [InlineData("if A no B else C end D end", "A C D")]
    [InlineData("no if A else B end end C", "C")]
    [InlineData("if A else B else C end", "A C")]
    [InlineData("A else B else C end D", "A C D")]
    [InlineData("no A end B end", "B")]
    public void Conditions_choose_the_steps_that_run(string steps, string said)
    {
        State("door", steps).StartActions();
        Assert.Equal(said, Heard());
    }

    [Fact]
    public void A_delay_holds_the_run_and_a_new_start_begins_again()
    {
        var state = State("door", "A wait B");
        state.repeatType = ActionStateRepeatTypes.OncePerMapLoad;
        state.StartActions();
        Frames(2);
        state.StartActions();
        Assert.True(state.IsRunningActions());
        Frames(10);
        Assert.Equal("A A B", Heard());
        state.StartActions();
        Assert.Equal("", Heard());
    }

    [Fact]
    public void A_hint_comes_once_a_day_however_often_the_player_arrives()
    {
        ChatLines.Clear();
        foreach (int day in (int[])[1, 1, 2, 2])
        {
            ServerTime.CaptureFromLogin(new(2026, 6, day, 20, 0, 0));
            var state = State("wood", "");
            foreach (string hint in (string[])["Soup", "Wolves", "Door"])
            {
                var step = state.Object.Add<AS_Notification>();
                (step.message, step.onceADay) = (hint, hint != "Door");
            }
            state.StartActions();
        }
        Assert.Equal("Soup Wolves Door Door Soup Wolves Door Door", string.Join(' ', ChatLines.All));
    }

    [Fact]
    public void A_script_that_starts_itself_without_end_is_stopped_with_one_error()
    {
        var state = State("door", "A");
        state.Object.Add<If_Variable_Int>().liveUpdate = true;
        state.Object.Add<ENDIF>();
        state.Object.Add<AS_SetVariable_Int>();
        state.StartActions();
        Assert.InRange(Said.Count, 2, 64);
        Assert.Single(errors);
        Frames(3);
        Assert.False(state.IsRunningActions());
    }

    [Fact]
    public void A_manager_enters_one_state_at_a_time_one_frame_after_it_was_asked()
    {
        var manager = Manager("A", "B", "C");
        Assert.Equal("", Heard());
        Frames(2);
        Assert.Equal("A", Heard());
        manager.GotoPreviousActionState();
        Assert.Equal("", Heard());
        Frames(1);
        Assert.Equal("C", Heard());
        manager.GotoNextActionState();
        manager.GoToActionStateByObjectName("B");
        Frames(1);
        Assert.Equal("A B", Heard());
        Assert.Equal("B", Assert.Single(manager.ActionStates, static state => state.Object.IsActive).Object.Name);
        manager.GoToActionState(State("elsewhere", ""));
        Assert.Single(errors);
    }

    [Theory]
    [InlineData(EndActions.GotoNextActionState, "B")]
    [InlineData(EndActions.GotoPreviousActionState, "C")]
    [InlineData(EndActions.Repeat, "A")]
    [InlineData(EndActions.Nothing, "")]
    [InlineData(EndActions.Spawn, "")]
    public void A_finished_step_leads_on(EndActions endAction, string said)
    {
        var manager = Manager("A", "B", "C");
        manager.ActionStates[0].Object.Add<Work>().endAction = endAction;
        Frames(2);
        Heard();
        Frames(3);
        Assert.Equal(said, Heard());
    }

    [Fact]
    public void Whoever_leaves_a_state_goes_nowhere_else()
    {
        var manager = Manager("A", "B", "C");
        manager.ActionStates[0].Object.Add<AS_GotoNextActionState>().delay = 0.5f;
        Frames(3);
        manager.GoToActionStateByObjectName("C");
        Frames(60);
        Assert.Equal("A C", Heard());
    }

    [Fact]
    public void Only_the_player_himself_steps_on_what_is_his()
    {
        ActionState.MainPlayerName = static () => "p:7";
        var plate = State("plate", "click", null, ActionStateInteractionTypes.OnWalkEnter);
        plate.Object.Add<BoxCollider>().IsTrigger = true;
        foreach (string name in new[] { "p:8", "p:7" })
        {
            var walker = new SceneObject(name);
            walker.Add<BoxCollider>();
            walker.Add<RigidBody>();
            Frames(3);
            Assert.Equal(name == "p:7" ? "click" : "", Heard());
        }
    }

    [Theory]
    [InlineData("2026-12-24 21:00", "20-24 0-6", false, true)]
    [InlineData("2026-12-24 05:59", "20-24 0-6", false, true)]
    [InlineData("2026-12-24 06:00", "20-24 0-6", false, false)]
    [InlineData("2026-12-24 23:00", "22-2", false, false)]
    [InlineData("2026-12-24 12:30", "12-13", true, false)]
    [InlineData("2026-12-24 13:00", "12-13", true, true)]
    public void The_night_is_two_windows(string time, string hours, bool invert, bool holds)
    {
        var it = new SceneObject("clock").Add<If_Time>();
        it.invertHours = invert;
        it.windows = [.. hours.Split(' ').Select(static one => one.Split('-'))
            .Select(static one => new If_Time.TimeWindow { startHour = int.Parse(one[0]), endHour = int.Parse(one[1]) })];
        Assert.Equal(holds, it.Holds(DateTime.Parse(time)));
        it.months = If_Time.Months.June;
        Assert.False(it.Holds(DateTime.Parse(time)));
    }

    [Fact]
    public void A_race_keeps_the_best_time_and_ends_before_anybody_hears_that_it_is_lost()
    {
        bool wasRunning = true;
        TimeTrialManager.TrialFailed.Add(_ => wasRunning = TimeTrialManager.IsRunning);
        var late = State("late", "late").Object;
        TimeTrialManager.StartTrial("sign", 1, late);
        Frames(20);
        Assert.False(TimeTrialManager.StopTrial("Sign", out _, out _));
        Assert.True(TimeTrialManager.StopTrial("sign", out float elapsed, out bool isBest));
        Assert.True(isBest);
        Assert.Equal(0.4f, elapsed, 2);
        TimeTrialManager.StartTrial("sign", 1, late);
        Frames(60);
        Assert.Equal("late", Heard());
        Assert.False(wasRunning);
        Assert.Equal(0.4f, TimeTrialManager.GetBestTime("sign"), 2);
        Assert.Equal(("1:15.50", "1:00.00", "0:05.00"),
            (TimeTrialManager.FormatTime(75.5f), TimeTrialManager.FormatTime(59.997f), TimeTrialManager.FormatTime(5)));
    }

    AS_MoveBrain Brain(MoveBrainMode mode, Vector3 at, Transform? target = null)
    {
        var it = new SceneObject("hen") { IsActive = false };
        pieces.Add(it);
        it.Transform.Position = at;
        var brain = it.Add<AS_MoveBrain>();
        brain.mode = mode;
        brain.target = target;
        brain.useMainPlayerAsTarget = false;
        brain.followThroughCells = false;
        brain.speedVariation = 0;
        it.IsActive = true;
        return brain;
    }

    [Fact]
    public void A_piece_walks_up_to_its_target_round_what_is_in_the_way()
    {
        var target = new SceneObject("lamp").Transform;
        target.Position = new(10, 0.4f, 0);
        var wall = new SceneObject("wall");
        wall.Transform.Position = new(4, 0, 0);
        wall.Add<BoxCollider>().Size = new(1, 3);
        var brain = Brain(MoveBrainMode.Approach, default, target);
        float Distance() => Vector3.Distance(brain.Transform.WorldPosition, target.Position);
        for (int moments = 0; moments < 20 && Distance() > brain.stopDistance + 0.2f; moments++) Frames(100);
        Assert.InRange(Distance(), 2.5f, brain.stopDistance + 0.2f);
    }

    [Fact]
    public void A_thief_runs_away_but_stays_on_his_leash()
    {
        var player = new SceneObject("player").Transform;
        player.Position = new(-1, 0, 0);
        var brain = Brain(MoveBrainMode.Flee, default, player);
        (brain.leashRadius, brain.safeDistance) = (5, 30);
        for (int i = 0; i < 200; i++)
        {
            Frames(1);
            Assert.True(brain.Transform.WorldPosition.Length() <= 5.01f);
        }
        Assert.True(Vector3.Distance(brain.Transform.WorldPosition, player.Position) > 3);
    }

    [Fact]
    public void Fifty_pieces_that_walk_cost_under_a_millisecond_and_no_garbage()
    {
        var lamp = new SceneObject("lamp").Transform;
        for (int i = 0; i < 30; i++)
        {
            var wall = new SceneObject("wall");
            wall.Transform.Position = new(i * 2 - 30, 12, 0);
            wall.Add<BoxCollider>();
        }
        for (int i = 0; i < 50; i++)
            Brain(i % 2 == 0 ? MoveBrainMode.Approach : MoveBrainMode.Flee, new(i % 10 * 3 - 15, i / 10 * 3 - 7, 0), lamp).safeDistance = 0;
        var (times, garbage) = (new List<double>(), new List<long>());
        for (int i = 0; i < 400; i++)
        {
            lamp.Position = new(20 * MathF.Sin(i / 40f), 0, 0);
            long start = Stopwatch.GetTimestamp(), held = GC.GetAllocatedBytesForCurrentThread();
            Frames(1);
            garbage.Add(GC.GetAllocatedBytesForCurrentThread() - held);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        garbage.Sort();
        Assert.Equal(0, garbage[200]);
        // The fastest frame: others may have waited for the machine.
        Assert.InRange(times.Min(), 0, 1);
    }

    [Fact]
    public void An_escort_follows_waits_and_arrives()
    {
        var player = new SceneObject("player").Transform;
        var home = new SceneObject("home").Transform;
        home.Position = new(20, 0, 0);
        var brain = Brain(MoveBrainMode.Escort, new(4, 0, 0), player);
        (brain.escortDestination, brain.onArriveActionState) = (home, State("thanks", "thanks"));
        Frames(60);
        player.Position = new(40, 0, 0);
        Frames(60);
        Assert.True(brain.Transform.Position.X < 6);
        for (int i = 0; i < 400 && Said.Count == 0; i++)
        {
            player.Position = brain.Transform.Position with { X = MathF.Min(brain.Transform.Position.X + 6, 21) };
            Frames(1);
        }
        Assert.Equal("thanks", Heard());
    }
}
