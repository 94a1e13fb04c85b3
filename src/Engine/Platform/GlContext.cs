using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>The window with its OpenGL 3.3 context; without a display the same with a hidden window.</summary>
public sealed unsafe class GlContext
{
    static readonly string[] SoftwareRenderers = ["llvmpipe", "softpipe", "swrast", "swiftshader", "software", "gdi generic"];
    const ulong LongestWait = 250_000_000;         // nanoseconds, in case the driver never answers
    static GlContext? opened;

    readonly SDL_GLContextState* context;
    uint colour, stencil;
    int uses;
    nint drawn;
    (int Width, int Height) size;

    /// <summary>The context of the current host, or null when it is headless.</summary>
    public static GlContext? Current { get; private set; }

    public GL Gl { get; }
    public SDL_Window* Handle { get; }
    /// <summary>The framebuffer that the player sees.</summary>
    public uint Framebuffer { get; internal set; }
    /// <summary>Whether the CPU renders, because there is no graphics card.</summary>
    public bool IsSoftware { get; }
    /// <summary>Whether the window is hidden.</summary>
    public bool IsOffscreen { get; }

    /// <summary>Its size in pixels.</summary>
    public (int Width, int Height) Size
    {
        get
        {
            if (IsOffscreen) return size;
            int width, height;
            SDL_GetWindowSizeInPixels(Handle, &width, &height);
            return size = (Math.Max(1, width), Math.Max(1, height));
        }
    }

    /// <summary>Creates the context for a host; all hosts of a process share one, so that textures outlive them.</summary>
    internal static void Join(Host host)
    {
        var options = host.Options;
        Current = options.Mode == HostMode.Headless ? null : opened ??= new(options);
        if (Current is { IsOffscreen: true } && Current.size != (options.Width, options.Height))
            Current.Resize(options.Width, options.Height);
    }

    GlContext(HostOptions options)
    {
        NativeHeap.KeepPicturesApart();
        IsOffscreen = options.Mode == HostMode.Offscreen;
        if (OperatingSystem.IsLinux())
        {
            if (IsOffscreen) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
            // Without that folder there is no Wayland, and trying it writes a confusing error to the console.
            else if (string.IsNullOrEmpty(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR")))
                SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11"u8);
        }
        // SDL must not turn touches into mouse events, nor end the program by itself when the system asks it to.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new InvalidOperationException($"There is no display to open a window on ({SDL_GetError()}).");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL
            | (IsOffscreen ? SDL_WindowFlags.SDL_WINDOW_HIDDEN
                : SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        // Nothing is drawn into a hidden window, only into the framebuffer.
        Handle = IsOffscreen ? SDL_CreateWindow(options.Title, 1, 1, flags)
            : SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        if (Handle == null) throw new InvalidOperationException($"The window cannot be opened ({SDL_GetError()}).");
        context = SDL_GL_CreateContext(Handle);
        if (context == null) throw new InvalidOperationException($"The graphics driver offers no OpenGL 3.3 ({SDL_GetError()}).");
        Gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        string renderer = Gl.GetStringS(StringName.Renderer) ?? "";
        IsSoftware = Array.Exists(SoftwareRenderers, name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase));
        if (IsOffscreen)
        {
            Resize(options.Width, options.Height);
            SDL_GL_MakeCurrent(Handle, null);
            return;
        }
        SDL_GL_SetSwapInterval(options.RealTime ? 1 : 0);
        ShowWhole(options.Width, options.Height);
    }

    /// <summary>Requests another size of the image.</summary>
    public void Resize(int width, int height)
    {
        if (!IsOffscreen)
        {
            float density = Math.Max(SDL_GetWindowPixelDensity(Handle), 0.5f);
            ShowWhole((int)(width / density), (int)(height / density));
            return;
        }
        using var use = Use();
        size = (width, height);
        if (Framebuffer == 0) (Framebuffer, colour, stencil) = (Gl.GenFramebuffer(), Gl.GenRenderbuffer(), Gl.GenRenderbuffer());
        Gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, colour);
        Gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Rgba8, (uint)width, (uint)height);
        Gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, stencil);
        Gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Depth24Stencil8, (uint)width, (uint)height);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, Framebuffer);
        Gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
            RenderbufferTarget.Renderbuffer, colour);
        Gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment,
            RenderbufferTarget.Renderbuffer, stencil);
        if (Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) != GLEnum.FramebufferComplete)
            Log.Error($"the driver draws no picture of {width} x {height}");
    }

    /// <summary>Gives the window this size, or what the taskbar leaves of the monitor, and moves it to where all of it is seen.</summary>
    void ShowWhole(int width, int height)
    {
        SDL_Rect room;
        int top, left, bottom, right, x, y;
        // macOS does not tell how high the title bar is.
        if (!SDL_GetWindowBordersSize(Handle, &top, &left, &bottom, &right)) top = 28;
        if (SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(Handle), &room))
        {
            // On Windows, a window exactly as large as the monitor keeps its frame in full screen.
            (width, height) = (Math.Min(width, room.w - left - right), Math.Min(height, room.h - top - bottom - 1));
            SDL_GetWindowPosition(Handle, &x, &y);
            SDL_SetWindowPosition(Handle, Math.Clamp(x, room.x + left, room.x + room.w - right - width),
                Math.Clamp(y, room.y + top, room.y + room.h - bottom - height));
        }
        SDL_SetWindowSize(Handle, width, height);
        SDL_SyncWindow(Handle);
    }

    /// <summary>Whether frames wait for the monitor's refresh.</summary>
    public void SetVerticalSync(bool on)
    {
        if (!IsOffscreen) SDL_GL_SetSwapInterval(on ? 1 : 0);
    }

    /// <summary>Shows the finished frame, then waits until the GPU has finished the previous one.</summary>
    /// <remarks>Otherwise the driver queues frames, and the game reacts late to input.</remarks>
    public void Present()
    {
        using var use = Use();
        if (!IsOffscreen) SDL_GL_SwapWindow(Handle);
        nint before = drawn;
        drawn = Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
        if (before == 0) return;
        Gl.ClientWaitSync(before, SyncObjectMask.Bit, LongestWait);
        Gl.DeleteSync(before);
    }

    /// <summary>Reads the finished frame, four bytes per pixel, lowest row first.</summary>
    public void Read(Span<byte> rgba)
    {
        using var use = Use();
        var (width, height) = Size;
        if (rgba.Length < width * height * 4) throw new ArgumentException("The picture needs more room.", nameof(rgba));
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, Framebuffer);
        Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        Gl.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, rgba);
    }

    /// <summary>Must enclose calls to <see cref="Gl"/>. Between them, other threads may use a hidden context.</summary>
    public UseScope Use()
    {
        if (IsOffscreen && uses++ == 0 && !SDL_GL_MakeCurrent(Handle, context))
        {
            uses--;
            throw new InvalidOperationException($"The graphics context is taken by another thread ({SDL_GetError()}).");
        }
        return new(this);
    }

    public readonly ref struct UseScope(GlContext context)
    {
        public void Dispose()
        {
            if (context is { IsOffscreen: true } && --context.uses == 0) SDL_GL_MakeCurrent(context.Handle, null);
        }
    }
}
