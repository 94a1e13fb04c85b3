using System.Diagnostics;
using Everglow.Engine.Scene;
using SDL;
using SkiaSharp;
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

    /// <summary>Shows a picture as the program's icon, where the system has a place for one.</summary>
    public static unsafe void ShowIcon(string file)
    {
        if (Context is not { IsOffscreen: false } || !File.Exists(file)) return;
        using var picture = SKBitmap.Decode(file, new SKImageInfo(128, 128, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        if (picture == null) return;
        var surface = SDL_CreateSurfaceFrom(picture.Width, picture.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, picture.GetPixels(),
            picture.RowBytes);
        SDL_SetWindowIcon(Context.Handle, surface);
        SDL_DestroySurface(surface);
    }

    /// <summary>Moves the window a little, so that another one of the game is seen behind it.</summary>
    public static unsafe void StepAside()
    {
        const int Step = 40;
        if (Context is not { IsOffscreen: false } || Screen.Kind != WindowKind.Window) return;
        int x, y;
        SDL_GetWindowPosition(Context.Handle, &x, &y);
        SDL_SetWindowPosition(Context.Handle, x + Step, y + Step);
        SDL_SyncWindow(Context.Handle);
        Context.Resize(Screen.Width, Screen.Height);          // where there is room
    }

    /// <summary>Lets the system show a message in its own window, also when the game has none; false if it cannot.</summary>
    public static unsafe bool Tell(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);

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
