using Everglow.Engine.Scene;

namespace Everglow.Engine.Platform;

/// <summary>The game's window.</summary>
public static class Window
{
    /// <summary>The graphics context; none for a host without pictures.</summary>
    internal static GlContext? Context { get; private set; }

    internal static void Join(Host host)
    {
        Context = host.Options.Mode == HostMode.Headless ? null : GlContext.Open(host.Options);
        Resize(host.Options.Mode == HostMode.Window ? Context!.Size : (host.Options.Width, host.Options.Height));
        if (host.Options.Mode == HostMode.Window) host.At(FrameStep.Present, Context!.Present);
    }

    internal static void Resize((int Width, int Height) size) => Screen.Resize(size.Width, size.Height);
}
