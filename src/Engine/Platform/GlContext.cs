using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>The system's window with its graphics context; one for the whole process.</summary>
sealed unsafe class GlContext
{
    static GlContext? open;

    readonly SDL_GLContextState* context;

    GlContext(HostOptions options)
    {
        IsOffscreen = options.Mode == HostMode.Offscreen;
        if (IsOffscreen) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new NoDisplayException($"there is no display: {SDL_GetError()}");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        Handle = SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        if (Handle == null) throw new NoDisplayException($"the window does not open: {SDL_GetError()}");
        context = SDL_GL_CreateContext(Handle);
        if (context == null) throw new NoDisplayException($"the graphics driver has no OpenGL 3.3: {SDL_GetError()}");
        SDL_GL_SetSwapInterval(0);
        Gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        Log.Info($"graphics: {Gl.GetStringS(StringName.Renderer)}, OpenGL {Gl.GetStringS(StringName.Version)}");
    }

    public SDL_Window* Handle { get; }
    public GL Gl { get; }
    public bool IsOffscreen { get; }

    /// <summary>Opens it on the first call.</summary>
    public static GlContext Open(HostOptions options)
    {
        open ??= new(options);
        if (!open.IsOffscreen) SDL_SetWindowTitle(open.Handle, options.Title);
        return open;
    }

    /// <summary>Its size in pixels.</summary>
    public (int Width, int Height) Size
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(Handle, &width, &height);
            return (Math.Max(1, width), Math.Max(1, height));
        }
    }

    public void Present() => SDL_GL_SwapWindow(Handle);

    /// <summary>Closes the window at the end of the process.</summary>
    public static void Close()
    {
        if (open == null) return;
        SDL_GL_DestroyContext(open.context);
        SDL_DestroyWindow(open.Handle);
        open = null;
    }
}

/// <summary>There is nothing to show the game on.</summary>
public sealed class NoDisplayException(string message) : Exception(message);
