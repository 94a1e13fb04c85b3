using Everglow.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>What the game shares with the rest of the player's system.</summary>
public static unsafe class Desktop
{
    static string copied = "";

    static bool HasWindow => Host.Current.Options.Mode == HostMode.Window && GlContext.Current != null;

    /// <summary>The text that was copied last, here or elsewhere. Without a window it stays in the game.</summary>
    public static string Clipboard
    {
        get => HasWindow ? SDL_GetClipboardText() ?? "" : copied;
        set
        {
            if (HasWindow) SDL_SetClipboardText(value);
            else copied = value;
        }
    }
}
