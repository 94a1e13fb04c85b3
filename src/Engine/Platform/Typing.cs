using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>Tells the system that text input is expected, so that it opens its input method or on-screen keyboard.</summary>
static unsafe class Typing
{
    /// <summary>Starts text input. The system keeps its list of suggestions clear of the area, in pixels from the lower left.</summary>
    public static void Start(Rect area)
    {
        if (Shown is not { } context) return;
        var place = new SDL_Rect
        {
            x = (int)area.X,
            y = (int)(Screen.Height - area.Y - area.Height),
            w = (int)area.Width,
            h = (int)area.Height,
        };
        SDL_SetTextInputArea(context.Handle, &place, 0);
        if (!SDL_TextInputActive(context.Handle)) SDL_StartTextInput(context.Handle);
    }

    public static void Stop()
    {
        if (Shown is { } context) SDL_StopTextInput(context.Handle);
    }

    static GlContext? Shown => Host.Current.Options.Mode == HostMode.Window ? GlContext.Current : null;
}
