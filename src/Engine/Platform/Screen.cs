using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>The picture that the player sees.</summary>
public static unsafe class Screen
{
    const float UsualRate = 60;
    static int verticalSync = 1;
    static bool canSleep = true;
    static float rate = UsualRate;

    /// <summary>The real window, when there is one.</summary>
    static GlContext? Shown => GlContext.Current is { IsOffscreen: false } context ? context : null;

    /// <summary>Pixels across.</summary>
    public static int Width { get; private set; } = 1280;
    public static int Height { get; private set; } = 720;
    public static Vector2 Size => new(Width, Height);
    /// <summary>The part that no notch or bar covers, in pixels from the lower left.</summary>
    public static Rect SafeArea => new(0, 0, Width, Height);
    /// <summary>Raised inside the change of size.</summary>
    public static Signal Resized { get; } = new();

    /// <summary>What the present screen can show, from the smallest on; the present size when it tells nothing.</summary>
    public static IReadOnlyList<ScreenMode> Modes
    {
        get
        {
            var modes = new List<ScreenMode>();
            if (Shown is { } context)
            {
                int count;
                var found = SDL_GetFullscreenDisplayModes(SDL_GetDisplayForWindow(context.Handle), &count);
                for (int i = 0; found != null && i < count; i++) modes.Add(ToMode(*found[i]));
                SDL_free(found);
            }
            if (modes.Count == 0) modes.Add(new(Width, Height, UsualRate));
            modes.Sort((a, b) => (a.Width, a.Height, a.Rate).CompareTo((b.Width, b.Height, b.Rate)));
            return modes;
        }
    }

    static ScreenMode ToMode(in SDL_DisplayMode mode) =>
        new((int)MathF.Round(mode.w * mode.pixel_density), (int)MathF.Round(mode.h * mode.pixel_density), mode.refresh_rate);

    public static FullScreen FullScreen { get; private set; }

    /// <summary>Shows the game in another size, on the whole screen or in a window. A refused mode becomes a borderless window.</summary>
    public static void Show(int width, int height, FullScreen fullScreen)
    {
        FullScreen = fullScreen;
        if (Shown is not { } context)
        {
            Request(width, height);
            return;
        }
        if (fullScreen == FullScreen.Off)
        {
            SDL_SetWindowFullscreen(context.Handle, false);
            SDL_SyncWindow(context.Handle);
            Request(width, height);
        }
        else
        {
            SDL_DisplayMode mode;
            bool hasMode = fullScreen == FullScreen.Exclusive && FindMode(context, width, height, &mode);
            if (!hasMode || !SDL_SetWindowFullscreenMode(context.Handle, &mode))
            {
                FullScreen = FullScreen.Borderless;
                SDL_SetWindowFullscreenMode(context.Handle, null);
            }
            if (!SDL_SetWindowFullscreen(context.Handle, true))
            {
                Log.Warning($"the game cannot take the whole screen: {SDL_GetError()}");
                FullScreen = FullScreen.Off;
            }
            SDL_SyncWindow(context.Handle);
            var (newWidth, newHeight) = context.Size;
            Resize(newWidth, newHeight);
        }
        MeasureRate(context);
    }

    static bool FindMode(GlContext context, int width, int height, SDL_DisplayMode* mode)
    {
        float density = Math.Max(SDL_GetWindowPixelDensity(context.Handle), 0.5f);
        return SDL_GetClosestFullscreenDisplayMode(SDL_GetDisplayForWindow(context.Handle), (int)(width / density), (int)(height / density), 0, true, mode);
    }

    /// <summary>Refreshes of the screen for each frame; 0 does not wait for the screen.</summary>
    public static int VerticalSync
    {
        get => verticalSync;
        set
        {
            verticalSync = Math.Max(0, value);
            if (Shown is not { } context) return;
            context.SetVerticalSync(verticalSync);
            MeasureRate(context);
        }
    }

    /// <summary>The most frames a second, -1 for no limit. Counts only while <see cref="VerticalSync"/> is 0.</summary>
    public static int FrameLimit { get; set; } = -1;

    /// <summary>Whether the system may darken the screen when nobody touches it for a while.</summary>
    public static bool CanSleep
    {
        get => canSleep;
        set
        {
            canSleep = value;
            if (Shown == null) return;
            if (value) SDL_EnableScreenSaver();
            else SDL_DisableScreenSaver();
        }
    }

    static void MeasureRate(GlContext context)
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(context.Handle));
        rate = mode != null && mode->refresh_rate > 1 ? mode->refresh_rate : UsualRate;
    }

    /// <summary>Ends a frame no sooner than wanted. Some drivers do not wait for the screen; then a limit just above its rate does.</summary>
    internal static void Pace() => FramePace.Wait(verticalSync > 0 ? rate / verticalSync * 1.1 : FrameLimit);

    internal static void Resize(int width, int height)
    {
        if (width == Width && height == Height) return;
        (Width, Height) = (width, height);
        Resized.Raise();
    }

    /// <summary>Asks for another size, in pixels.</summary>
    public static void Request(int width, int height)
    {
        if (GlContext.Current is { } context)
        {
            context.Resize(width, height);
            (width, height) = context.Size;
        }
        Resize(width, height);
    }

    /// <summary>The finished picture as a PNG file; whole at the end of a frame.</summary>
    public static byte[] Capture() => Graphics.Texture.ToPng(ReadPixels(), Width, Height);

    /// <summary>Four bytes a pixel, the lowest row first.</summary>
    public static byte[] ReadPixels()
    {
        var pixels = new byte[Width * Height * 4];
        GlContext.Current?.Read(pixels);
        return pixels;
    }
}
