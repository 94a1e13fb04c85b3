using Everglow.Engine.Scene;

namespace Everglow.Engine.Platform;

/// <summary>The game's window.</summary>
public static class Window
{
    /// <summary>The graphics context; none for a host without pictures.</summary>
    internal static GlContext? Context => GlContext.Current;

    internal static void Join(Host host)
    {
        GlContext.Join(host);
        Resize(Context?.Size ?? (host.Options.Width, host.Options.Height));
        if (Context == null) return;
        host.At(FrameStep.Present, Context.Present);
        if (host.Options is { Mode: HostMode.Window, RealTime: true }) host.At(FrameStep.Present, Screen.Pace);
    }

    internal static void Resize((int Width, int Height) size) => Screen.Resize(size.Width, size.Height);
}
