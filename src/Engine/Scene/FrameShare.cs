using Everglow.Engine.Core;
using Everglow.Engine.Platform;

namespace Everglow.Engine.Scene;

/// <summary>Keeps what archives bring from filling a frame. When its time is over, the rest of it waits for the next frame.</summary>
static class FrameShare
{
    /// <summary>Seconds. A town with a hundred players needs less than a hundredth of it.</summary>
    const double Most = 0.2;

    static long began;
    static double worked;

    /// <summary>A frame begins.</summary>
    public static void Renew() => began = 0;

    /// <summary>Whether there is time left in this frame for one more call of a component.</summary>
    public static bool HasTime(Component it)
    {
        if (!it.Object.IsOfArchive || !it.Callbacks.MayWait) return true;
        long now = Environment.TickCount64;
        if (began == 0) (began, worked) = (now, ProcessorTime.Now);
        // On a busy machine other programs may have had their turn.
        if (now - began < Most * 1000 || ProcessorTime.Now - worked < Most) return true;
        if (Host.Current.Stopped.Add(nameof(FrameShare))) Log.Warning($"{Host.PlaceOf(it)} waits for the next frame: this one is full");
        return false;
    }
}
