using System.Diagnostics;

namespace Everglow.Engine.Core;

/// <summary>The game's time: it advances once a frame.</summary>
public sealed class Clock
{
    readonly bool byHand;
    readonly long start = Stopwatch.GetTimestamp();
    double now, unscaled, last;

    internal Clock(bool byHand) => this.byHand = byHand;

    /// <summary>Game time in seconds.</summary>
    public float Now => (float)now;
    /// <summary>Game time since the previous frame.</summary>
    public float Delta { get; private set; }
    /// <summary>Time in seconds that <see cref="Scale"/> does not affect.</summary>
    public float Unscaled => (float)unscaled;
    public float UnscaledDelta { get; private set; }
    /// <summary>Seconds since the start at the moment of the call; with a clock that tests advance, the time they have set.</summary>
    public double Real => byHand ? unscaled : Stopwatch.GetElapsedTime(start).TotalSeconds;
    public float FixedDelta => 0.02f;
    /// <summary>The speed of game time: 1 is real time, 0 pauses.</summary>
    public float Scale { get; set; } = 1;
    public int Frame { get; private set; }

    internal double Exact => now;
    internal double ExactUnscaled => unscaled;

    internal void Advance(float? delta)
    {
        float passed = delta ?? (float)(Stopwatch.GetElapsedTime(start).TotalSeconds - last);
        last = Stopwatch.GetElapsedTime(start).TotalSeconds;
        UnscaledDelta = Math.Clamp(passed, 0.0001f, 0.25f);
        Delta = UnscaledDelta * Scale;
        now += Delta;
        unscaled += UnscaledDelta;
        Frame++;
    }
}
