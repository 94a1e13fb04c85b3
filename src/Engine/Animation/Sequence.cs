/*
 * Keeps tweens and calls in a list ordered by start time and plays them on one clock. Adding a
 * tween takes it out of the frame loop of Tween, which from then on advances the sequence alone.
 * Show then passes each part its local time through Follow.
 */
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>Plays tweens and calls at their times, as one tween.</summary>
public sealed class Sequence() : Tween(0)
{
    readonly record struct Part(double At, Tween? Tween, Action? Call);

    readonly List<Part> parts = [];
    double shown = -1;

    /// <summary>Adds a tween after everything added so far.</summary>
    public Sequence Append(Tween tween) => Insert(Length, tween);

    /// <summary>Adds a tween that begins at a time.</summary>
    public Sequence Insert(float time, Tween tween)
    {
        tween.TakeOver();
        // A delay counts only if set before adding: time 1 with delay 0.5 and length 2 starts at
        // 1.5 and ends at 3.5.
        double at = time + tween.Wait;
        Add(new(at, tween, null));
        Length = Math.Max(Length, (float)at + tween.Length);
        return this;
    }

    /// <summary>Calls at a time.</summary>
    public Sequence Call(float time, Action action)
    {
        Add(new(time, null, action));
        Length = Math.Max(Length, time);
        return this;
    }

    void Add(Part part)
    {
        int at = parts.Count;
        while (at > 0 && parts[at - 1].At > part.At) at--;
        parts.Insert(at, part);
    }

    private protected override void Show(float time)
    {
        double from = shown, to = time + 1e-5;
        shown = to;
        if (to < from)
        {
            // Going back runs in reverse, so the earliest of several tweens on one value writes
            // last.
            for (int i = parts.Count - 1; i >= 0; i--)
                if (parts[i].At < from) parts[i].Tween?.Follow(time - parts[i].At);
            return;
        }
        for (int i = 0; i < parts.Count && IsActive; i++)
        {
            var (at, tween, call) = parts[i];
            if (at > to) break;
            tween?.Follow(time - at);
            // Skips calls already made; shown starts at -1, so a call at 0 still runs.
            if (call == null || at <= from) continue;
            try { call(); }
            catch (Exception error) { Host.Report(call.Target, "call of a sequence", error); }
        }
    }

    private protected override void Stopped()
    {
        foreach (var part in parts) part.Tween?.Kill();
    }
}
