/*
 * Checks the scene layer through the order of its callbacks: life of components, activation,
 * updates, signals, transforms, lookup, states and scene changes. Witness components add
 * "object.callback" to the shared list Said and then run an action that a test may have set, which
 * lets a test interfere in the middle of a callback. Take returns and empties the list, so it is
 * also called just to discard what the preparation has said. The constructor gives each test an
 * empty list and a new headless host, and Frame moves that host on.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class SceneTests
{
    /// <summary>
    /// Static because the nested components write to it without a reference to the test object.
    /// Tests that ran side by side would mix their entries, which is why the assembly turns
    /// parallel runs off.
    /// </summary>
    static readonly List<string> Said = [];
    readonly Host host;

    public SceneTests()
    {
        Said.Clear();
        host = new Host(HostOptions.Headless);
    }

    /// <summary>Records its callbacks, and runs the actions that a test has set for them.</summary>
    class Witness : Component
    {
        /// <summary>
        /// Keyed by callback name without the object name, such as "update". An active object has
        /// already had "created" and "enabled" when Add returns, so an action for the first
        /// "created" must be set while the object is inactive.
        /// </summary>
        public Dictionary<string, Action> On = [];
        void Say(string what)
        {
            // The entry is made before the action runs, so whatever the action triggers is listed
            // after its cause, and the entry stays even if the action throws.
            Said.Add($"{Object.Name}.{what}");
            if (On.TryGetValue(what, out var action)) action();
        }
        protected override void OnCreated() => Say("created");
        protected override void OnEnabled() => Say("enabled");
        protected override void OnStart() => Say("start");
        protected override void OnUpdate() => Say("update");
        protected override void OnLateUpdate() => Say("late");
        protected override void OnDisabled() => Say("disabled");
        protected override void OnDestroyed() => Say("destroyed");
    }

    [RunOrder(-100)]
    sealed class EarlyWitness : Witness;

    sealed class FixedWitness : Component
    {
        protected override void OnStart() => Said.Add("start");
        protected override void OnFixedStep() => Said.Add("fixed");
    }

    static string Take()
    {
        string all = string.Join(" ", Said);
        Said.Clear();
        return all;
    }

    /// <summary>
    /// IsActive is set before the component is added, so with active false, or below an inactive
    /// parent, no callback comes until the tree is activated.
    /// </summary>
    static Witness Make(string name, Transform? parent = null, bool active = true) =>
        new SceneObject(name, parent) { IsActive = active }.Add<Witness>();

    void Frame(float delta = 0.02f) => host.RunFrame(delta);

    [Fact]
    public void An_object_stands_where_all_its_parents_put_it_whoever_moved_last()
    {
        // The fixed seed repeats the same moves in each run, so a failure can be reproduced.
        var random = new Random(4);
        var all = Enumerable.Range(0, 40).Select(i => new SceneObject($"{i}").Transform).ToList();
        for (int i = 0; i < 4000; i++)
        {
            var (it, other) = (all[random.Next(40)], all[random.Next(40)]);
            switch (random.Next(5))
            {
                case 0: it.Position = new(random.Next(-9, 9), random.Next(-9, 9), 0); break;
                case 1: it.Angles = new(0, 0, random.Next(360)); break;
                // Gives -1 or 1, so some objects are mirrored along X.
                case 2: it.Scale = new(random.Next(2) * 2 - 1, 1, 1); break;
                // An object may not go below its own descendant, as that would close a loop and
                // the walk up the parents would not end. When the guard refuses, the round changes
                // nothing but still makes its check.
                case 3 when !other.IsBelow(it): it.SetParent(other, random.Next(2) == 0); break;
                case 4: it.SetParent(null, false); break;
            }
            // The object looked at is drawn separately from the moved one, so a change that failed
            // to reach the objects below it would show.
            var seen = all[random.Next(40)];
            var place = Vector2.One;
            // Works out the place from local values alone, at each level scaling, then turning,
            // then moving. With scale -1 in X, a turn of 90 and position (3, 0), the point (1, 1)
            // becomes (-1, 1), then (-1, -1), then (2, -1).
            for (var at = seen; at != null; at = at.Parent)
                place = Vector2.Transform(place * new Vector2(at.Scale.X, at.Scale.Y), Matrix3x2.CreateRotation(at.Angles.Z * Num.Radians))
                    + new Vector2(at.Position.X, at.Position.Y);
            Assert.InRange(Vector2.Distance(place, seen.ToWorld(Vector2.One)), 0, 0.01f);
        }
    }

    [Fact]
    public void A_component_starts_in_the_frame_after_its_creation_and_is_destroyed_at_the_end_of_a_frame()
    {
        Witness? born = null;
        var parent = Make("parent");
        // The ??= makes a single child although the action runs in each update. The child is
        // created and enabled on the spot, but its start, update and late update wait for the next
        // frame.
        parent.On["update"] = () => born ??= Make("child", parent.Transform);
        Frame();
        Assert.Equal("parent.created parent.enabled parent.start parent.update child.created child.enabled parent.late", Take());
        Frame();
        Assert.Equal("child.start parent.update child.update parent.late child.late", Take());
        // Destroy only marks the tree: it still gets a full frame, then all of it is disabled
        // before any of it is destroyed.
        parent.Object.Destroy();
        Assert.True(born.IsAlive());
        Frame();
        Assert.Equal("parent.update child.update parent.late child.late parent.disabled child.disabled parent.destroyed child.destroyed",
            Take());
        Assert.False(born.IsAlive());
        Assert.Null(Scenes.Find("child"));

        // A child created below a destroyed object becomes a root object.
        var orphan = new SceneObject("orphan", parent.Transform);
        Assert.True(orphan.IsActiveInScene);
        Assert.Same(orphan, Scenes.Find("orphan"));
        Assert.Null(orphan.Transform.Parent);
    }

    sealed class FullDisk : StringWriter
    {
        public override void WriteLine(string? value) => throw new IOException("No space left on device");
    }

    [Fact]
    public void A_log_line_that_cannot_be_written_still_reaches_the_listeners()
    {
        // Both settings hold for the whole process, so the finally block must put them back for
        // later tests.
        var (console, isOn) = (Console.Error, Log.ToConsole);
        string heard = "";
        Action<LogLine> hear = line => heard = line.Text;
        Log.Written.Add(hear);
        try
        {
            Console.SetError(new FullDisk());
            Log.ToConsole = true;
            // The text has 1,000,004 characters, and the range checked below demands that
            // listeners get it shortened but with its beginning intact.
            Log.Error("lost" + new string('x', 1_000_000));
        }
        finally
        {
            Console.SetError(console);
            Log.ToConsole = isOn;
            Log.Written.Remove(hear);
        }
        Assert.StartsWith("lostx", heard);
        Assert.InRange(heard.Length, 1000, 100_000);
    }

    [Fact]
    public void Activating_a_tree_creates_all_components_before_enabling_any_and_skips_children_that_a_parent_deactivates()
    {
        var root = Make("root", active: false);
        var sleeper = Make("sleeper", root.Transform);
        Make("deep", sleeper.Transform);
        Make("other", root.Transform);
        Assert.Equal("", Take());
        // Runs while the tree is being activated, before sleeper has had its turn, so sleeper and
        // deep below it are left out of both the creating and the enabling pass.
        root.On["created"] = () => sleeper.Object.IsActive = false;
        root.Object.IsActive = true;
        Assert.Equal("root.created other.created root.enabled other.enabled", Take());
        sleeper.Object.IsActive = true;
        Assert.Equal("sleeper.created deep.created sleeper.enabled deep.enabled", Take());
        root.Object.IsActive = false;
        Assert.Equal("root.disabled sleeper.disabled deep.disabled other.disabled", Take());
    }

    [Fact]
    public void A_disabled_component_is_created_but_neither_enabled_nor_started()
    {
        var it = new SceneObject("it", null) { IsActive = false };
        var witness = it.Add<Witness>();
        witness.Enabled = false;
        it.IsActive = true;
        Frame();
        Assert.Equal("it.created", Take());
        witness.Enabled = true;
        Assert.Equal("it.enabled", Take());
        Frame();
        Assert.Equal("it.start it.update it.late", Take());
        // This is where the one "disabled" comes from; destroying a component that is already
        // disabled does not repeat it.
        witness.Enabled = false;
        it.DestroyNow();
        Assert.Equal("it.disabled it.destroyed", Take());
    }

    [Fact]
    public void Updates_run_by_run_order_then_by_age_and_a_component_enabled_meanwhile_waits_for_the_next_step()
    {
        var first = Make("first");
        var second = Make("second");
        new SceneObject("early").Add<EarlyWitness>();
        Frame();
        Take();
        second.Enabled = false;
        // The update pass has already begun when second is enabled, so second gets no update in it
        // although its turn would come after first. The late pass begins later and includes it.
        first.On["update"] = () => second.Enabled = true;
        Frame();
        Assert.Equal("second.disabled early.update first.update second.enabled early.late first.late second.late", Take());
    }

    [Fact]
    public void Fixed_steps_follow_game_time_start_after_start_and_never_pile_up()
    {
        new SceneObject("it").Add<FixedWitness>();
        // The first frame brings only the start; fixed steps begin in the second one.
        Frame(0.05f);
        Assert.Equal("start", Take());
        Frame(0.05f);
        Assert.Equal("fixed fixed fixed", Take());
        host.Clock.Scale = 0;
        Frame(0.2f);
        Assert.Equal("", Take());
        // The frame is worth 2.5 seconds of game time, fifty times the 0.05 that gave three steps
        // above, yet only 12 steps may come.
        host.Clock.Scale = 10;
        Frame(0.25f);
        Assert.Equal(12, Take().Split(' ').Length);
    }

    [Fact]
    public void An_exception_in_a_callback_or_listener_stops_no_other_one()
    {
        // Made before "good" and so updated before it; in the other order the test would prove
        // nothing.
        var bad = Make("bad");
        Make("good");
        bad.On["update"] = () => throw new InvalidOperationException("on purpose");
        Frame();
        Assert.Contains("good.update", Take());

        var signal = new Signal();
        signal.Add(() => throw new InvalidOperationException("on purpose"));
        signal.Add(() => Said.Add("heard"));
        signal.Raise();
        Assert.Equal("heard", Take());
    }

    [Fact]
    public void Listeners_may_be_added_removed_and_destroyed_while_they_are_called()
    {
        var signal = new Signal<int>();
        void Late(int value) => Said.Add("late" + value);
        void Removed(int value) => Said.Add("removed" + value);
        void Once(int value)
        {
            Said.Add("once" + value);
            // The changes are made in the middle of Raise(1): Removed is no longer called although
            // its turn was still to come, and Late is first called by Raise(2). Removal must go by
            // delegate equality, as naming Once again makes a new delegate.
            signal.Remove(Once);
            signal.Remove(Removed);
            signal.Add(Late);
        }
        signal.Add(Once);
        // Adding the same listener twice counts once, so once1 is said a single time.
        signal.Add(Once);
        signal.Add(Removed);
        signal.Raise(1);
        signal.Raise(2);
        Assert.Equal("once1 late2", Take());

        var owner = new SceneObject("owner").Add<Listener>();
        signal.Add(owner.Hear);
        // The listener is not removed by hand; the signal must pass over one whose component is
        // destroyed.
        owner.Object.DestroyNow();
        signal.Raise(3);
        Assert.Equal("late3", Take());
    }

    sealed class Listener : Component
    {
        public void Hear(int value) => Said.Add("owner" + value);
    }

    [Fact]
    public void A_component_hears_a_signal_only_while_it_runs()
    {
        var signal = new Signal<int>();
        var ear = new SceneObject("Ear").Add<Ear>();
        ear.Listen(signal);
        signal.Raise(1);
        ear.Object.IsActive = false;
        signal.Raise(2);
        Assert.False(signal.IsHeard);
        ear.Object.IsActive = true;
        // Listening again after the pause must not double the listener: 3 is heard once, while 2
        // and 4 fall into the times when the component does not run.
        ear.Listen(signal);
        signal.Raise(3);
        ear.DestroyNow();
        signal.Raise(4);
        Assert.Equal([1, 3], ear.Heard);
    }

    [Fact]
    public void Components_that_share_a_static_listener_do_not_end_each_others_hearing()
    {
        var signal = new Signal<int>();
        var (one, other) = (new SceneObject("One").Add<Ear>(), new SceneObject("Other").Add<Ear>());
        one.ListenStatic(signal);
        other.ListenStatic(signal);
        one.DestroyNow();
        Assert.True(signal.IsHeard);
        other.DestroyNow();
        Assert.False(signal.IsHeard);
    }

    [Fact]
    public void Components_of_an_earlier_host_hear_nothing_any_more()
    {
        var signal = new Signal<int>();
        new SceneObject("Ear").Add<Ear>().Listen(signal);
        // A new host takes the place of the one from the constructor, and that alone must end the
        // hearing of the older components.
        _ = new Host(HostOptions.Headless);
        Assert.False(signal.IsHeard);
    }

    sealed class Ear : Component
    {
        public readonly List<int> Heard = [];
        public void Listen(Signal<int> signal) => Hear(signal, Heard.Add);
        /// <summary>
        /// A static lambda captures nothing, so all components hand over the same delegate. The
        /// signal must tell them apart by component, or the first one destroyed would silence the
        /// others.
        /// </summary>
        public void ListenStatic(Signal<int> signal) => Hear(signal, static _ => { });
    }

    [Fact]
    public void Objects_are_found_by_the_end_of_their_path_the_first_in_the_tree_wins()
    {
        var a = new SceneObject("a");
        var b = new SceneObject("b");
        var inB = new SceneObject("x", b.Transform);
        // Made after the x in b, yet found first, because a stands before b in the tree: position
        // counts, not age.
        var inA = new SceneObject("x", a.Transform);
        Assert.Same(inA, Scenes.Find("x"));
        Assert.Same(inB, Scenes.Find("b/x"));
        Assert.Null(Scenes.Find("B/x"));
        a.IsActive = false;
        // The search of the scene passes over inactive objects, while a search from the object
        // itself still finds its child.
        Assert.Same(inB, Scenes.Find("x"));
        Assert.Same(inA, a.Find("x"));
        a.IsActive = true;
        a.Transform.Index = 1;
        Assert.Same(inB, Scenes.Find("x"));
        inB.Name = "y";
        Assert.Same(inA, Scenes.Find("x"));
        inA.Tag = "chosen";
        Assert.Same(inA, Scenes.FindTagged("chosen"));
    }

    [Fact]
    public void Places_turns_and_scales_add_up_and_survive_a_new_parent()
    {
        var parent = new SceneObject("parent").Transform;
        var child = new SceneObject("child", parent).Transform;
        parent.Position = new(10, 0, 1);
        parent.Angles = new(0, 0, 90);
        // The child at (1, 0, 3) is scaled to (2, 0), turned by 90 to (0, 2) and moved by 10 to
        // (10, 2); the depths 3 and 1 add up to 4.
        parent.Scale = new(2, 2, 1);
        child.Position = new(1, 0, 3);
        Near(new(10, 2, 4), child.WorldPosition);
        Assert.Equal(90, child.WorldTurn, 3);
        // Without a second argument SetParent keeps the place in the world and recalculates the
        // local values, here and on the way back.
        child.SetParent(null);
        Near(new(10, 2, 4), child.Position);
        Near(new(2, 2, 1), child.Scale);
        child.SetParent(parent);
        Near(new(1, 0, 3), child.Position);
        child.WorldPosition = new(0, 0, 0);
        parent.Position = new(11, 0, 1);
        Near(new(1, 0, 0), child.WorldPosition);
        parent.Scale = new(-1, 1, 1);
        // Mirroring reverses the sense of a turn, so setting and reading the world turn must both
        // allow for it to give 30 again.
        child.WorldTurn = 30;
        Assert.Equal(30, child.WorldTurn, 3);
    }

    static void Near(Vector3 wanted, Vector3 found) => Assert.True(Vector3.Distance(wanted, found) < 1e-4f, $"{wanted} is not {found}");

    [Fact]
    public void A_state_that_leaves_may_ask_for_an_exit_or_another_state()
    {
        var machine = new SceneObject("machine").Add<StateMachine>();
        Witness a = Make("a", machine.Transform, false), b = Make("b", machine.Transform, false), c = Make("c", machine.Transform, false);
        machine.Default = a.Object;
        Frame();
        Assert.Same(a.Object, machine.Current);
        Take();
        // Asks for an exit while the machine is already leaving a for b; b must be entered all the
        // same.
        a.On["disabled"] = () => machine.Exit();
        // An unknown name changes nothing, and neither does the current state as long as
        // AllowReentry is off.
        machine.Change("nobody");
        machine.Change("a");
        Assert.Equal("", Take());
        machine.Change("b");
        Assert.Equal("a.disabled b.created b.enabled", Take());
        // The change to c is asked for while b is being left for a. It is carried out in full,
        // then c is left again and the outer change to a wins.
        b.On["disabled"] = () => machine.Change("c");
        machine.Change("a");
        Assert.Equal("b.disabled c.created c.enabled c.disabled a.enabled", Take());
        Assert.Same(a.Object, machine.Current);
        machine.AllowReentry = true;
        machine.Change("a");
        Assert.Equal("a.disabled a.enabled", Take());
    }

    [Fact]
    public void Changing_the_scene_ends_the_old_one_whole_before_the_new_one_begins_and_keeps_what_was_kept()
    {
        var open = Host.OpenScene;
        // OpenScene is static, so it is put back right after the frame and before the asserts,
        // where a failure would skip it.
        Host.OpenScene = name => Make(name);
        var kept = Make("kept");
        Scenes.Keep(kept.Object);
        Make("one");
        Make("two");
        Frame();
        Take();
        // Load only takes note of the wish; the change happens within the next frame, after the
        // old scene's last callbacks, hence EndsWith below.
        Scenes.Load("next");
        Assert.Equal("", Take());
        Frame();
        Host.OpenScene = open;
        string said = Take();
        Assert.EndsWith("one.disabled two.disabled one.destroyed two.destroyed next.created next.enabled", said);
        Assert.True(kept.IsAlive());
    }

    [Fact]
    public void Quitting_waits_for_unfinished_tasks()
    {
        var host = new Host(HostOptions.Headless);
        static async Task Finish() => await Task.Delay(20);
        bool isDone = false;
        // Wait blocks the thread that runs the frame, and isDone becomes true only if the task
        // ends within 5000 milliseconds. What follows the await in Finish must therefore not
        // depend on that blocked thread.
        host.Quitting.Add(() => isDone = Finish().Wait(5000));
        host.Post(host.Quit);
        host.RunFrame(0.02f);
        Assert.True(isDone);
    }
}
