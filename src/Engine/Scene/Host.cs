using System.Collections.Concurrent;
using Everglow.Engine.Core;

namespace Everglow.Engine.Scene;

/// <summary>Runs the frames of one scene after the other.</summary>
public sealed class Host
{
    const int MostFixedSteps = 12;
    static Host? current;

    readonly List<Action>[] steps = [.. Enum.GetValues<FrameStep>().Select(_ => new List<Action>())];
    readonly ConcurrentQueue<Action> posted = new();
    readonly List<(Lifetime It, double Time)> doomed = [];
    readonly List<Component> toStart = [], starting = [];
    readonly CallList fixedSteps = new(1), updates = new(2), lateUpdates = new(4);
    readonly Stack<List<Component>> spare = new();
    readonly List<SceneObject> hidden = [];
    readonly Dictionary<(object?, string), double> reported = [];
    readonly FrameContext context;
    double fixedTime;
    int births, numberedTree = -1;

    /// <summary>How each module of the engine sets itself up for a new host, in order.</summary>
    internal static List<Action<Host>> Modules { get; } = [];

    /// <summary>Creates the objects of a scene by name.</summary>
    internal static Action<string> OpenScene { get; set; } = name => Log.Error($"there is no scene '{name}'");

    public Host(HostOptions options)
    {
        Options = options;
        Clock = new Clock(!options.RealTime);
        context = new FrameContext(this);
        // Objects of an earlier host count as destroyed, so that leftover references to them are recognised.
        foreach (var root in current?.Roots ?? []) root.Object.Leave();
        current = this;
        FocusChanged.Add(hasFocus => HasFocus = hasFocus);
        foreach (var join in Modules) join(this);
    }

    public static Host Current => current ??= new Host(HostOptions.Headless);
    public HostOptions Options { get; }
    public Clock Clock { get; }
    public Signal<bool> FocusChanged { get; } = new();
    /// <summary>Whether the window has the focus now.</summary>
    public bool HasFocus { get; private set; } = true;
    /// <summary>Raised with true when the window is minimised.</summary>
    public Signal<bool> PauseChanged { get; } = new();
    public Signal Quitting { get; } = new();
    /// <summary>Whether <see cref="Quit"/> has been called.</summary>
    public bool IsQuitting { get; private set; }

    internal List<Transform> Roots { get; } = [];
    internal ObjectIndex Names { get; } = new(false);
    internal ObjectIndex Tags { get; } = new(true);
    internal List<Routine> Routines { get; } = [];
    internal int EndOfFrameCount { get; private set; }
    internal int TreeVersion { get; set; }
    /// <summary>Changes only when an object is added, removed or moved among its siblings, not when one is enabled or disabled.</summary>
    internal int OrderVersion { get; set; }
    /// <summary>Changes when a branch is moved to another parent.</summary>
    internal int BranchVersion { get; set; }
    /// <summary>Changes when an object is put on another layer.</summary>
    internal int LayerVersion { get; set; }
    /// <summary>Branches that have changed their parent or their transform since the last frame was drawn.</summary>
    internal List<Transform> Moved { get; } = [];
    /// <summary>Who hears at once that an object has moved.</summary>
    internal List<(SceneObject It, Action Moved)> Watchers { get; } = [];
    internal string? NextScene { get; set; }
    internal int HiddenCount => hidden.Count;
    internal int ObjectCount { get; set; }
    /// <summary>What has been stopped because it had no end, as the log names it.</summary>
    internal HashSet<string> Stopped { get; } = [];
    /// <summary>Game time since the last fixed step.</summary>
    internal double FixedRest => fixedTime;

    /// <summary>
    /// Adds work to a step of every frame, after the host's own part of that step. Work in the fixed step runs once for each fixed step.
    /// </summary>
    public void At(FrameStep step, Action work) => steps[(int)step].Add(work);

    /// <summary>Runs an action at the start of the next frame; can be called from any thread.</summary>
    public void Post(Action work) => posted.Enqueue(work);

    /// <summary>Ends the frame loop; raises <see cref="Quitting"/> once.</summary>
    public void Quit()
    {
        if (IsQuitting) return;
        IsQuitting = true;
        // Listeners may block until a task is done. Its continuation must not be posted to the next frame, because there is none.
        var outside = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(null);
        try { Quitting.Raise(); }
        finally { SynchronizationContext.SetSynchronizationContext(outside); }
    }

    /// <summary>Runs one frame; without an argument, real time passes.</summary>
    public void RunFrame(float? delta = null)
    {
        var outside = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(context);
        FrameShare.Renew();
        try
        {
            Clock.Advance(delta ?? (Options.RealTime ? null : 1 / 60f));
            for (int left = posted.Count; left > 0 && posted.TryDequeue(out var work); left--) Guard(work, "posted work");
            Do(FrameStep.Clock);
            Do(FrameStep.Input);
            RunFixedSteps();
            RunStarts();
            updates.Run();
            Do(FrameStep.Update);
            RunRoutines(false);
            Do(FrameStep.Routines);
            Do(FrameStep.Tweens);
            Do(FrameStep.Animators);
            lateUpdates.Run();
            Do(FrameStep.LateUpdate);
            Do(FrameStep.Layout);
            Do(FrameStep.Draw);
            Do(FrameStep.EndOfFrame);
            EndOfFrameCount++;
            RunRoutines(true);
            DestroyDoomed();
            if (NextScene != null) ChangeScene();
            Do(FrameStep.Destruction);
            Do(FrameStep.Present);
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(outside);
        }
    }

    void Do(FrameStep step)
    {
        var works = steps[(int)step];
        for (int i = 0; i < works.Count; i++) Guard(works[i], "frame");
    }

    static void Guard(Action work, string what)
    {
        try { work(); }
        catch (Exception error) { Report(work.Target, what, error); }
    }

    void RunFixedSteps()
    {
        fixedTime += Clock.Delta;
        for (int done = 0; fixedTime >= Clock.FixedDelta - 1e-6; done++)
        {
            if (done == MostFixedSteps)
            {
                fixedTime = 0;
                return;
            }
            fixedTime -= Clock.FixedDelta;
            fixedSteps.Run();
            Do(FrameStep.Fixed);
        }
    }

    void RunStarts()
    {
        for (int i = 0; i < toStart.Count; i++)
            if (toStart[i].OnSince < Clock.Frame) starting.Add(toStart[i]);
        if (starting.Count > 0)
        {
            toStart.RemoveAll(static component => component.OnSince < Current.Clock.Frame);
            starting.Sort(static (a, b) => a.BirthNumber.CompareTo(b.BirthNumber));
            foreach (var component in starting)
            {
                if (!component.IsOn || component.IsStarted) continue;
                component.RunStart();
                if (component.IsOn) Enlist(component, 0);
            }
            starting.Clear();
        }
        Do(FrameStep.Start);
        for (int i = hidden.Count - 1; i >= 0; i--)
            if (hidden[i] is { IsHidden: false, IsActiveInScene: true } && hidden[i].ActiveSince < Clock.Frame) Unhide(hidden[i]);
    }

    void RunRoutines(bool endOfFrame)
    {
        for (int i = 0, count = Routines.Count; i < count; i++)
            if (Routines[i].IsReady(endOfFrame)) Routines[i].Advance();
        Routines.RemoveAll(static routine => !routine.IsRunning);
    }

    internal void Enlist(Component component)
    {
        component.OnSince = Clock.Frame;
        if (component.IsStarted) Enlist(component, CallList.Stamp);
        else if (component is not Scene.Transform) toStart.Add(component);
    }

    void Enlist(Component component, int stamp)
    {
        if (component.Callbacks.FixedStep) fixedSteps.Add(component, stamp);
        if (component.Callbacks.Update) updates.Add(component, stamp);
        if (component.Callbacks.LateUpdate) lateUpdates.Add(component, stamp);
    }

    internal int NextBirth() => ++births;

    internal void NumberTree()
    {
        if (numberedTree == OrderVersion) return;
        numberedTree = OrderVersion;
        int next = 1;
        foreach (var root in Roots) next = root.NumberFrom(next);
    }

    internal void TellWatchers(Transform moved)
    {
        for (int i = Watchers.Count - 1; i >= 0; i--)
            if (i < Watchers.Count && Watchers[i].It.Transform.IsBelow(moved)) Watchers[i].Moved();
    }

    internal List<Component> Borrow() => spare.TryPop(out var list) ? list : new(64);

    internal void Return(List<Component> list)
    {
        list.Clear();
        spare.Push(list);
    }

    /// <summary>Hides an object until its components have started.</summary>
    internal void Hide(SceneObject it)
    {
        if (it.WaitsForStart) return;
        it.WaitsForStart = true;
        it.Transform.TellLook();
        hidden.Add(it);
    }

    internal void Unhide(SceneObject it)
    {
        it.WaitsForStart = false;
        it.Transform.TellLook();
        hidden.Remove(it);
    }

    internal void DestroyLater(Lifetime it, float delay) => doomed.Add((it, delay > 0 ? Clock.Exact + delay - 1e-5 : 0));

    void DestroyDoomed()
    {
        for (int i = 0; i < doomed.Count; i++)
        {
            var (it, time) = doomed[i];
            if (time > Clock.Exact) continue;
            it.DestroyNow();
            doomed[i] = (it, -1);
        }
        doomed.RemoveAll(static entry => entry.Time < 0 || entry.It.IsDead);
    }

    void ChangeScene()
    {
        string next = NextScene!;
        NextScene = null;
        var all = Borrow();
        foreach (var root in Roots)
            if (!root.Object.OutlivesScenes) root.Object.CollectAll(all);
        SceneObject.EndAll(all);
        Return(all);
        for (int i = Roots.Count - 1; i >= 0; i--)
            if (i < Roots.Count && !Roots[i].Object.OutlivesScenes) Roots[i].Object.DestroyNow();
        try { OpenScene(next); }
        catch (Exception error) { Report(null, $"scene '{next}'", error); }
    }

    /// <summary>Logs an exception and where it comes from; the same one at most once a second.</summary>
    internal static void Report(object? source, string what, Exception error)
    {
        if (current is not { } host)
        {
            Log.Error($"{what}: {error}");
            return;
        }
        // Those that have made each other may all fail at once.
        var key = (error is EndlessException ? null : source, error.GetType().Name + error.Message);
        lock (host.reported)
        {
            double now = host.Clock.Real;
            if (host.reported.TryGetValue(key, out double last) && now - last < 1) return;
            if (host.reported.Count > 256) host.reported.Clear();
            host.reported[key] = now;
        }
        string place = source switch
        {
            Component { Object: not null } component => PlaceOf(component) + ", ",
            SceneObject it => it.Path + ", ",
            _ => "",
        };
        Log.Error($"{place}{what}: {error}");
    }

    /// <summary>Names a component for the log; one of an archive with its file and line.</summary>
    internal static string PlaceOf(Component component)
    {
        string file = component.Object is { IsOfArchive: true, Origin: { } origin } ? origin.PlaceOf(component) : "";
        return $"{component.Object.Path} ({component.GetType().Name}{(file == "" ? "" : $" of {file}")})";
    }

    /// <summary>Runs the continuations of awaited tasks on the main thread, at the start of a frame.</summary>
    sealed class FrameContext(Host host) : SynchronizationContext
    {
        public override void Post(SendOrPostCallback call, object? state) => host.Post(() => call(state));
        public override void Send(SendOrPostCallback call, object? state) => call(state);
        public override SynchronizationContext CreateCopy() => this;
    }
}
