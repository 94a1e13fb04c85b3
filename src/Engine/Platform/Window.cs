using Everglow.Engine.Scene;

namespace Everglow.Engine.Platform;

/// <summary>The game's window.</summary>
public static class Window
{
    internal static void Join(Host host)
    {
        GlContext.Join(host);
        if (GlContext.Current is not { } context)
        {
            Screen.Resize(host.Options.Width, host.Options.Height);
            return;
        }
        Screen.Resize(context.Width, context.Height);
        host.At(FrameStep.Present, context.Present);
    }
}
