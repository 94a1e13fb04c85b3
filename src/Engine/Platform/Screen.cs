using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>The image that the player sees: its size, display mode and frame rate.</summary>
public static unsafe class Screen
{
    static bool hasVerticalSync = true;

    /// <summary>Width in pixels.</summary>
    public static int Width { get; private set; } = 1280;
    public static int Height { get; private set; } = 720;
    public static Vector2 Size => new(Width, Height);
    public static WindowKind Kind { get; private set; } = WindowKind.Window;
    /// <summary>Raised at once, before the call that changes the size returns.</summary>
    public static Signal Resized { get; } = new();
    /// <summary>Highest number of frames per second; 0 and below is no limit.</summary>
    public static int FrameLimit { get; set; }

    static GlContext? Shown => Host.Current.Options.Mode == HostMode.Window ? GlContext.Current : null;

    /// <summary>The part that no notch or system bar covers, in pixels from the lower left.</summary>
    public static Rect SafeArea
    {
        get
        {
            var whole = new Rect(0, 0, Width, Height);
            SDL_Rect area;
            if (Shown is not { } context || !SDL_GetWindowSafeArea(context.Handle, &area) || area.w <= 0 || area.h <= 0) return whole;
            float density = SDL_GetWindowPixelDensity(context.Handle);
            return new Rect(area.x * density, Height - (area.y + area.h) * density, area.w * density, area.h * density).Within(whole);
        }
    }

    /// <summary>The resolutions of the monitor, the largest first; contains at least the current size.</summary>
    public static IReadOnlyList<ScreenMode> Modes
    {
        get
        {
            var found = new List<ScreenMode>();
            if (Shown is { } context)
            {
                using var modes = SDL_GetFullscreenDisplayModes(SDL_GetDisplayForWindow(context.Handle));
                for (int i = 0; i < (modes?.Count ?? 0); i++)
                {
                    float density = modes![i].pixel_density;
                    var mode = new ScreenMode((int)(modes[i].w * density), (int)(modes[i].h * density), modes[i].refresh_rate);
                    if (!found.Contains(mode)) found.Add(mode);
                }
            }
            if (found.Count == 0) found.Add(new(Width, Height, 60));
            return found;
        }
    }

    /// <summary>How many pixels the system counts as an inch; 96 on an ordinary monitor.</summary>
    public static float Dpi => 96 * (Shown is { } context ? Math.Max(SDL_GetWindowDisplayScale(context.Handle), 0.5f) : 1);

    /// <summary>Refresh rate of the monitor in hertz.</summary>
    public static float Rate
    {
        get
        {
            var mode = Shown is { } context ? SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(context.Handle)) : null;
            return mode != null && mode->refresh_rate > 1 ? mode->refresh_rate : 60;
        }
    }

    /// <summary>Whether frames wait for the monitor's refresh.</summary>
    public static bool VerticalSync
    {
        get => hasVerticalSync;
        set
        {
            hasVerticalSync = value;
            Shown?.SetVerticalSync(value);
        }
    }

    /// <summary>Whether the monitor stays on without input.</summary>
    public static bool StaysOn
    {
        set
        {
            if (Shown == null) return;
            if (value) SDL_DisableScreenSaver();
            else SDL_EnableScreenSaver();
        }
    }

    /// <summary>Changes size and mode together. If the system refuses full screen, a borderless window covers the monitor.</summary>
    public static void Set(int width, int height, WindowKind kind)
    {
        Kind = kind;
        if (Shown is not { } context)
        {
            Request(width, height);
            return;
        }
        if (kind == WindowKind.Window)
        {
            SDL_SetWindowFullscreen(context.Handle, false);
            SDL_SyncWindow(context.Handle);
            Request(width, height);
            return;
        }
        var display = SDL_GetDisplayForWindow(context.Handle);
        var desktop = SDL_GetDesktopDisplayMode(display);
        float density = desktop != null ? desktop->pixel_density : 1;       // modes are found by their size on the desktop
        SDL_DisplayMode mode;
        bool isOwnMode = kind == WindowKind.FullScreen
            && SDL_GetClosestFullscreenDisplayMode(display, (int)(width / density), (int)(height / density), 0, true, &mode)
            && SDL_SetWindowFullscreenMode(context.Handle, &mode)
            && SDL_SetWindowFullscreen(context.Handle, true);       // only here Windows may refuse the mode
        if (!isOwnMode)
        {
            SDL_SetWindowFullscreenMode(context.Handle, null);
            if (!SDL_SetWindowFullscreen(context.Handle, true)) Log.Warning($"the window does not cover the monitor: {SDL_GetError()}");
        }
        SDL_SyncWindow(context.Handle);
        Window.Resize(context.Size);
    }

    internal static void Resize(int width, int height)
    {
        if (width == Width && height == Height) return;
        (Width, Height) = (width, height);
        Resized.Raise();
    }

    /// <summary>Requests another size, in pixels.</summary>
    public static void Request(int width, int height)
    {
        if (GlContext.Current is { } context)
        {
            context.Resize(width, height);
            (width, height) = context.Size;
        }
        Resize(width, height);
    }

    /// <summary>
    /// False leaves out the pixels of the frames, and with a software driver most of the work; all else goes on as usual.
    /// </summary>
    public static bool IsWatched { get; set; } = true;

    /// <summary>Draws what the player would see now into a new texture, which the caller destroys; null when headless.</summary>
    /// <param name="withOverlays">
    /// Whether it also shows what lies over all cameras, such as a controller's pointer; see <see cref="Ui.Foremost"/>.
    /// </param>
    public static Graphics.Texture? Photograph(bool withOverlays = true) => Graphics.Views.Photograph(withOverlays);

    /// <summary>The finished frame as a PNG file; complete at the end of a frame.</summary>
    public static byte[] Capture() => Graphics.Texture.ToPng(ReadPixels(), Width, Height);

    /// <summary>Four bytes per pixel, the lowest row first.</summary>
    public static byte[] ReadPixels()
    {
        byte[] pixels = new byte[Width * Height * 4];
        GlContext.Current?.Read(pixels);
        return pixels;
    }
}
