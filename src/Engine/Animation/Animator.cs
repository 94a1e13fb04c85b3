using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>Plays the states of an animator set on its object and its children.</summary>
[ForArchives]
public sealed class Animator : Component
{
    const int MostLoops = 100;
    const double Slack = 1e-5;   // frame times do not add up exactly

    static readonly List<Animator> Running = [];

    readonly Dictionary<string, bool> bools = [];
    AnimatorSet? set, bound;
    Slot[] slots = [];
    AnimatorState? current, wanted;
    double? wantedAt;
    double time, blended, blend;   // seconds since the blend from the previous pose began, and how long that blend takes
    double held;
    int enteredIn = -1, boundAt;
    bool isBusy, isUnseen, isSettled;   // settled: values that this state does not animate are back at their defaults

    internal static void Join(Host host)
    {
        Running.Clear();
        host.At(FrameStep.Animators, RunAll);
    }

    static void RunAll()
    {
        var clock = Host.Current.Clock;
        for (int i = 0, count = Running.Count; i < count && i < Running.Count; i++)
        {
            var animator = Running[i];
            if (!animator.IsRunning) continue;
            bool isFresh = animator.enteredIn == clock.Frame;   // a new state does not advance in the frame that entered it
            if (isFresh && animator.wanted == null && animator.set == animator.bound) continue;
            if (!FrameShare.HasTime(animator)) continue;
            try { animator.Evaluate(isFresh ? 0 : animator.Unscaled ? clock.UnscaledDelta : clock.Delta); }
            catch (Exception error) { Host.Report(animator, "evaluation", error); }
        }
        Running.RemoveAll(static animator => !animator.IsRunning);
    }

    /// <summary>Its states; assigning another set starts over with the default state.</summary>
    public AnimatorSet? Set
    {
        get => set;
        set
        {
            if (set == value) return;
            set = value;
            (wanted, wantedAt) = (null, null);
            bools.Clear();
        }
    }

    public float Speed { get; set; } = 1;
    /// <summary>Continues where it was after its object was disabled and enabled again; otherwise it starts over.</summary>
    public bool KeepState { get; set; }
    /// <summary>While no camera can see it, states advance but no pose is written.</summary>
    public bool RestUnseen { get; set; }
    /// <summary>The group that draws its figure; while it rests, states advance but no pose is written.</summary>
    [CodeOnly] public SortingGroup? Group { get; set; }
    /// <summary>Uses real time: slow motion and a paused game do not affect it.</summary>
    public bool Unscaled { get; set; }
    /// <summary>Kept for content only: there is one layer.</summary>
    public float LayerWeight { get; set; } = 1;

    /// <summary>The state that is playing. A call of <see cref="Play"/> shows here after the next evaluation.</summary>
    public StateInfo Current => new(current, current == null ? 0 : (float)(time / current.Length));

    /// <summary>A number for a state's name, for code that compares it often.</summary>
    public static int Hash(string state) => string.GetHashCode(state, StringComparison.Ordinal);

    public bool Has(string state) => set?.Find(state) != null;

    /// <summary>
    /// Switches to a state at the next evaluation; an unknown name is ignored.
    /// The new state is the current one at once, also while the pose still blends from the previous one.
    /// </summary>
    /// <param name="state">Its name.</param>
    /// <param name="at">
    /// Where to start, as a share of its length. Without it, a state that is already playing continues. A start above 0 is shown
    /// without a blend.
    /// </param>
    public void Play(string state, float? at = null)
    {
        if (set?.Find(state) is { } found) (wanted, wantedAt) = (found, at);
    }

    /// <summary>Freezes the pose for a short time, as when a hit lands; a longer freeze that is already running continues.</summary>
    public void Pause(float seconds) => held = Math.Max(held, seconds);

    /// <summary>Evaluates now, as if that much time had passed.</summary>
    public void Advance(float seconds)
    {
        if (IsRunning) Evaluate(seconds);
    }

    /// <summary>Plays the state that the set assigns to a trigger. Does nothing while the component is not running.</summary>
    public void Trigger(string name)
    {
        if (IsRunning && set != null && set.Trigger(name, out string state)) Play(state, 0);
    }

    /// <summary>Sets a bool of the set; a change plays the state that belongs to the new value.</summary>
    public void SetBool(string name, bool value)
    {
        if (bools.GetValueOrDefault(name) == value || set == null || !set.Bool(name, value, out string state)) return;
        bools[name] = value;
        Play(state);
    }

    /// <summary>Looks up the animated objects again, for those that were missing. Every change of state does this too.</summary>
    public void Rebind()
    {
        if (bound == null || boundAt == Host.Current.TreeVersion) return;
        boundAt = Host.Current.TreeVersion;
        for (int i = 0; i < slots.Length; i++)
            if (slots[i].IsLost || slots[i].IsEmpty) slots[i] = Slot.Find(Object, bound.Moved[i].Path, bound.Moved[i].Set);
    }

    protected override void OnEnabled()
    {
        Rebind();
        if (!Running.Contains(this)) Running.Add(this);
    }

    protected override void OnDisabled()
    {
        if (KeepState || Object.IsActiveInScene) return;
        (current, wanted, wantedAt, time) = (null, null, null, 0);
        bools.Clear();
    }

    void Evaluate(double passed)
    {
        if (isBusy) return;
        isBusy = true;
        try
        {
            if (set != bound) Bind();
            double waits = Math.Min(held, passed);
            held -= waits;
            passed -= waits;
            blended += passed;
            if (set != null) Step(passed * Speed);
        }
        finally
        {
            isBusy = false;
        }
    }

    void Bind()
    {
        foreach (ref readonly var slot in slots.AsSpan())
            if (!slot.IsLost) slot.Rest();
        var old = Current;
        bound = set;
        (current, time, blend, boundAt) = (null, 0, 0, Host.Current.TreeVersion);
        slots = new Slot[bound?.Moved.Length ?? 0];
        for (int i = 0; i < slots.Length; i++) slots[i] = Slot.Find(Object, bound!.Moved[i].Path, bound.Moved[i].Set);
        if (old.Name != "") Tell(Change.Left, old);
    }

    void Step(double passed)
    {
        var (next, at) = (wanted, wantedAt);
        (wanted, wantedAt) = (null, null);
        if (next != null && (next != current || at != null))
        {
            Enter(next, (at ?? 0) * next.Length);
            return;
        }
        if (current == null)
        {
            if (bound!.States.Count > 0) Enter(bound.States[0], 0);
            return;
        }
        double from = time;
        time += passed;
        if (!current.Loop && current.Next != null && time >= current.Length - Slack)
        {
            double over = Math.Max(time - current.Length, 0);
            var ended = current;
            Call(ended, from, ended.Length);
            if (current == ended && bound == set && IsRunning && bound!.Find(ended.Next!) is { } follower) Enter(follower, over, 0);
            return;
        }
        Pose();
        var state = current;
        Tell(Change.Updated, Current);
        if (state == current) Call(state, from, time);
    }

    /// <summary>Changes the state at once, and makes the clip's calls between the first moment and the present one.</summary>
    void Enter(AnimatorState next, double at, double? first = null)
    {
        Rebind();
        Hold(first == null && at > 0 ? 0 : Math.Max(next.Blend, current?.BlendOut ?? 0));
        var old = Current;
        (current, time, enteredIn) = (next, at, Clock.Frame);
        isSettled = false;
        Pose();
        if (old.Name != "") Tell(Change.Left, old);
        if (current != next) return;
        Tell(Change.Entered, Current);
        if (current == next) Call(next, (first ?? at) - 2 * Slack, at);
    }

    /// <summary>Stores the visible pose as the start of the next blend. A pose that was never shown is not blended from.</summary>
    void Hold(float seconds)
    {
        blend = current == null || isUnseen ? 0 : seconds;
        if (blend <= 0) return;
        blended = Unscaled ? Clock.UnscaledDelta : Clock.Delta;
        for (int i = 0; i < slots.Length; i++) slots[i].Hold();
    }

    void Pose()
    {
        if (Group is { Rests: true }) return;
        isUnseen = RestUnseen && !Sight.Reaches(Transform);
        if (isUnseen)
        {
            (isSettled, blend) = (false, 0);
            return;
        }
        float share = blended < blend ? Easing.At(Ease.InOutSine, (float)(blended / blend)) : 1;
        if (!isSettled) RestOthers(share);
        isSettled = share >= 1;
        if (current!.Clip is not { } clip) return;
        float at = (float)(current.Loop ? time - Math.Floor(time / current.Length) * current.Length : Math.Clamp(time, 0, current.Length));
        var tracks = clip.TrackArray;
        int[] moved = current.Slots;
        for (int i = 0; i < tracks.Length; i++)
        {
            ref var slot = ref slots[moved[i]];
            if (slot.IsLost) slot = Slot.Find(Object, tracks[i].Path, tracks[i].Set);
            slot.Show(tracks[i], at, share);
        }
    }

    /// <summary>Resets values that other clips animate and this one does not.</summary>
    void RestOthers(float share)
    {
        foreach (int i in current!.Others)
            if (!slots[i].IsLost) slots[i].Rest(share);
    }

    void Tell(Change change, in StateInfo state)
    {
        var components = Object.ComponentArray;
        for (int i = 0; i < components.Length; i++)
        {
            if (components[i] is not IStateListener listener || components[i].IsDead) continue;
            try
            {
                if (change == Change.Left) listener.Left(state);
                else if (change == Change.Entered) listener.Entered(state);
                else listener.Updated(state);
            }
            catch (Exception error) { Host.Report(components[i], $"state {state.Name}", error); }
        }
    }

    /// <summary>Makes the clip's calls that lie after one time and up to another, loop by loop.</summary>
    void Call(AnimatorState state, double after, double until)
    {
        if (state.Clip is not { Calls: { Count: > 0 } calls }) return;
        double last = state.Loop ? Math.Floor((until + Slack) / state.Length) : 0,
            first = state.Loop ? Math.Floor(Math.Max(after, 0) / state.Length) : 0;
        // An archive may give a very short clip a very high speed.
        int loops = (int)Math.Min(last - first + 1, MostLoops);
        for (double loop = last - loops + 1; loops > 0; loops--, loop++)
            for (int i = 0; i < calls.Count; i++)
            {
                double moment = loop * state.Length + calls[i].Time;
                if (moment <= after + Slack || moment > until + Slack) continue;
                ClipCalls.Make(Object, calls[i]);
                if (current != state || bound != set || !IsRunning) return;
            }
    }

    enum Change { Left, Entered, Updated }
}
