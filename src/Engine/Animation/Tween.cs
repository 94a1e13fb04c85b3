using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>Changes a value over time, linearly unless an ease is set.</summary>
public abstract class Tween
{
    const double Slack = 1e-5;   // frame times do not add up exactly

    static readonly List<Tween> Running = [];

    Signal? updated, completed, killed;
    Lifetime? owner;
    Func<float, float>? ownEase;
    Ease ease;
    float overshoot = Easing.Overshoot;
    double time;
    bool isUnscaled, hasBegun, isOver, isPart;

    private protected Tween(float length)
    {
        Length = Math.Max(length, 0);
        Running.Add(this);
    }

    internal static void Join(Host host)
    {
        Running.Clear();
        host.At(FrameStep.Tweens, static () => RunAll(Host.Current.Clock));
    }

    static void RunAll(Clock clock)
    {
        for (int i = 0, count = Running.Count; i < count; i++)
        {
            var tween = Running[i];
            if (tween.isOver || tween.isPart) continue;
            try { tween.GoTo(tween.time + (tween.isUnscaled ? clock.UnscaledDelta : clock.Delta)); }
            catch (Exception error)
            {
                tween.isOver = true;
                Host.Report(tween.owner, "tween", error);
            }
        }
        Running.RemoveAll(static tween => tween.isOver || tween.isPart);
    }

    /// <summary>Seconds from start to end, without the delay.</summary>
    public float Length { get; private protected set; }
    /// <summary>Whether it has neither ended nor been killed.</summary>
    public bool IsActive => !isOver;
    /// <summary>Raised each time it has written its value.</summary>
    public Signal Updated => updated ??= new();
    /// <summary>Raised when it reaches its end.</summary>
    public Signal Completed => completed ??= new();
    /// <summary>Raised when it is killed before its end.</summary>
    public Signal Killed => killed ??= new();

    public static Tween To(Func<float> get, Action<float> set, float to, float time) => new FloatTween(get, set, to, time);
    public static Tween To(Func<Vector3> get, Action<Vector3> set, Vector3 to, float time) => new VectorTween(get, set, to, time);
    public static Tween To(Func<Color> get, Action<Color> set, Color to, float time) => new ColorTween(get, set, to, time);

    /// <summary>Moves an object to a position in the world.</summary>
    public static Tween Move(Transform it, Vector3 worldTo, float time) =>
        new VectorTween(() => it.WorldPosition, value => it.WorldPosition = value, worldTo, time).Bind(it);

    public static Tween Scale(Transform it, Vector3 to, float time) =>
        new VectorTween(() => it.Scale, value => it.Scale = value, to, time).Bind(it);

    /// <summary>Rotates an object about z to an angle relative to its parent, in the direction that the numbers give.</summary>
    public static Tween Turn(Transform it, float to, float time) =>
        new FloatTween(() => it.Angles.Z, value => it.Angles = it.Angles with { Z = value }, to, time).Bind(it);

    /// <summary>Fades what the object draws: its group, else its image or text.</summary>
    public static Tween Alpha(Transform it, float to, float time)
    {
        if (!Looks.Find(it.Object, "Alpha", out var target, out var member))
        {
            Log.Warning($"{it.Object.Path} has nothing to fade");
            return new Pause(time).Bind(it);
        }
        return new FloatTween(() => member.Read!(target), value => member.Write!(target, value), to, time).Bind(target);
    }

    /// <summary>Moves a rectangle relative to its anchors, any other object relative to its parent.</summary>
    public static Tween Place(Transform it, Vector2 to, float time) =>
        new VectorTween(() => Looks.PlaceOf(it), value => Looks.SetPlace(it, value), new(to, 0), time).Bind(it);

    /// <summary>Scales an object up by that much and lets it swing back to its size.</summary>
    public static Tween Punch(Transform it, Vector3 by, float time, int vibrato = 10, float elasticity = 1) =>
        new PunchTween(() => it.Scale, value => it.Scale = value, by, time, vibrato, elasticity).Bind(it);

    /// <summary>Pushes an object by that much and lets it swing back; coordinates as in <see cref="Place"/>.</summary>
    public static Tween PunchPlace(Transform it, Vector2 by, float time, int vibrato = 10, float elasticity = 1) =>
        new PunchTween(() => Looks.PlaceOf(it), value => Looks.SetPlace(it, value), new(by, 0), time, vibrato, elasticity).Bind(it);

    /// <summary>Passes on offsets in changing directions, and zero at the end.</summary>
    /// <param name="set">Receives each offset.</param>
    /// <param name="strength">The largest offset on each axis.</param>
    /// <param name="time">Seconds.</param>
    /// <param name="vibrato">How often the direction changes.</param>
    /// <param name="randomness">Random deviation of the directions in degrees.</param>
    /// <param name="fadeOut">Whether the offsets shrink towards the end.</param>
    /// <param name="even">Whether directions alternate evenly instead of randomly.</param>
    public static Tween Shake(Action<Vector3> set, Vector3 strength, float time, int vibrato = 10, float randomness = 90,
        bool fadeOut = true, bool even = false) =>
        new ShakeTween(set, strength, time, vibrato, randomness, fadeOut, even);

    /// <summary>Calls once, after a delay.</summary>
    public static Tween After(float time, Action call)
    {
        var tween = new Pause(time);
        tween.Completed.Add(call);
        return tween;
    }

    /// <summary>Combines several tweens into one.</summary>
    public static Sequence Sequence() => new();

    /// <param name="ease">The named ease.</param>
    /// <param name="overshoot">How far back eases overshoot; how often a flash goes back and forth.</param>
    public Tween Ease(Ease ease, float overshoot = Easing.Overshoot)
    {
        (this.ease, this.overshoot, ownEase) = (ease, overshoot, null);
        return this;
    }

    /// <summary>Takes an ease by its name, ignoring case; an unknown one changes nothing and is logged.</summary>
    public Tween Ease(string name)
    {
        if (Easing.TryParse(name, out var found)) return Ease(found);
        Log.Warning($"there is no ease '{name}'");
        return this;
    }

    /// <summary>Uses a function from the share of the time to the share of the change.</summary>
    public Tween Ease(Func<float, float> ease)
    {
        ownEase = ease;
        return this;
    }

    public Tween Ease(Curve curve) => Ease(curve.At);

    /// <summary>Waits before it starts; the start value is read after the delay.</summary>
    public Tween Delay(float seconds)
    {
        time = -Math.Max(seconds, 0);
        return this;
    }

    /// <summary>Uses real time: slow motion and a paused game do not affect it.</summary>
    public Tween Unscaled()
    {
        isUnscaled = true;
        return this;
    }

    /// <summary>Kills it when the owner is destroyed.</summary>
    public Tween Bind(Lifetime owner)
    {
        this.owner = owner;
        return this;
    }

    /// <summary>Jumps to a time from its start and plays on from there.</summary>
    public void Seek(float time)
    {
        if (!isOver) GoTo(Math.Max(time, 0));
    }

    /// <summary>Jumps to its end.</summary>
    public void Complete()
    {
        if (!isOver) GoTo(Math.Max(time, Length));
    }

    /// <summary>Stops it; the value stays as it is.</summary>
    public void Kill()
    {
        if (isOver) return;
        isOver = true;
        Stopped();
        killed?.Raise();
    }

    void GoTo(double to)
    {
        if (owner is { IsDead: true })
        {
            Kill();
            return;
        }
        time = to;
        if (to < -Slack) return;
        if (!hasBegun)
        {
            hasBegun = true;
            Begin();
        }
        bool ends = to >= Length - Slack;
        Show(ends ? Length : (float)Math.Max(to, 0));
        updated?.Raise();
        if (!ends || isOver) return;
        isOver = true;
        completed?.Raise();
    }

    float Eased(float time)
    {
        float share = Length > 0 ? time / Length : 1;
        return ownEase != null ? ownEase(share) : Easing.At(ease, share, overshoot);
    }

    /// <summary>Applies the state at a time, in seconds from the start.</summary>
    private protected virtual void Show(float time) => Apply(Eased(time));
    /// <summary>Reads the start value.</summary>
    private protected virtual void Begin() { }
    private protected virtual void Apply(float share) { }
    private protected virtual void Stopped() { }

    // For the sequence that contains it.
    internal double Wait => Math.Max(-time, 0);

    internal void TakeOver() => isPart = true;

    /// <summary>Applies a time of its sequence, forwards or backwards; signals are raised only when it runs forwards.</summary>
    internal void Follow(double to)
    {
        if (to < 0 && !hasBegun) return;
        bool wasKilled = isOver && time < Length - Slack;
        if (wasKilled || (isOver && to >= Length - Slack)) return;
        isOver = false;
        GoTo(Math.Max(to, 0));
    }
}
