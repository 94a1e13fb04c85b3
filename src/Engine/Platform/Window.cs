using System.Diagnostics;
using Everglow.Engine.Scene;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>The game's window.</summary>
public static class Window
{
    const int HiddenRate = 20;                    // frames per second while minimised, when vertical sync does not limit them

    static long lastPicture;
    static bool isHidden;

    /// <summary>The OpenGL context; null for a headless host.</summary>
    internal static GlContext? Context => GlContext.Current;

    internal static void Join(Host host)
    {
        GlContext.Join(host);
        isHidden = false;
        host.PauseChanged.Add(isPaused => isHidden = isPaused);
        Resize(Context?.Size ?? (host.Options.Width, host.Options.Height));
        if (Context == null) return;
        host.At(FrameStep.Present, Context.Present);
        if (host.Options is { Mode: HostMode.Window, RealTime: true }) host.At(FrameStep.Present, KeepRate);
    }

    internal static void Resize((int Width, int Height) size) => Screen.Resize(size.Width, size.Height);

    static void KeepRate()
    {
        // Some drivers ignore vertical sync; a limit just above the refresh rate replaces it.
        float limit = isHidden ? HiddenRate : Screen.FrameLimit > 0 ? Screen.FrameLimit : Screen.VerticalSync ? Screen.Rate * 1.1f : 0;
        if (limit > 0)
        {
            var left = TimeSpan.FromSeconds(1.0 / limit) - Stopwatch.GetElapsedTime(lastPicture);
            if (left > TimeSpan.Zero) SDL_DelayPrecise((ulong)(left.TotalNanoseconds));
        }
        lastPicture = Stopwatch.GetTimestamp();
    }
}
