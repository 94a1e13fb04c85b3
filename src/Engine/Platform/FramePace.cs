using System.Diagnostics;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>Holds frames back so that no more of them come than wanted.</summary>
static class FramePace
{
    static long next;

    /// <summary>Waits until the next frame is due; below 1 there is no wait.</summary>
    public static void Wait(double framesPerSecond)
    {
        long now = Stopwatch.GetTimestamp();
        if (framesPerSecond < 1)
        {
            next = now;
            return;
        }
        // A late frame is not made up for: the next ones keep their distance.
        next = Math.Max(next + (long)(Stopwatch.Frequency / framesPerSecond), now);
        double rest = (next - now) / (double)Stopwatch.Frequency;
        if (rest > 0) SDL_DelayPrecise((ulong)(rest * 1e9));
    }
}
