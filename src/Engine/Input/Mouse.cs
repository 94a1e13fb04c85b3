using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Everglow.Engine.Input;

/// <summary>The mouse. Buttons: leftButton, rightButton, middleButton.</summary>
public sealed unsafe class Mouse() : Device("Mouse")
{
    static readonly Dictionary<(Sprite, Vector2), nint> Cursors = [];
    bool isConfined;

    /// <summary>In pixels from the window's lower left corner.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 Delta { get; internal set; }
    /// <summary>1 for each notch; up is positive.</summary>
    public Vector2 Wheel { get; internal set; }

    public ButtonControl Left => this["leftButton"];
    public ButtonControl Right => this["rightButton"];
    public ButtonControl Middle => this["middleButton"];

    /// <summary>Whether the pointer stays inside the window. If the system refuses once, it is not asked again.</summary>
    public bool Confined
    {
        get => isConfined;
        set
        {
            isConfined = value;
            if (Shown is { } context) SDL_SetWindowMouseGrab(context.Handle, value);
        }
    }

    /// <summary>Sets the image of the pointer; null restores the system's own.</summary>
    /// <param name="hotspot">The pixel that clicks, from the image's upper left corner.</param>
    public void SetCursor(Sprite? sprite, Vector2 hotspot)
    {
        if (Shown == null) return;
        if (sprite == null)
        {
            SDL_SetCursor(SDL_GetDefaultCursor());
            return;
        }
        if (!Cursors.TryGetValue((sprite, hotspot), out nint cursor)) Cursors[(sprite, hotspot)] = cursor = Make(sprite, hotspot);
        SDL_SetCursor(cursor == 0 ? SDL_GetDefaultCursor() : (SDL_Cursor*)cursor);
    }

    static GlContext? Shown => Host.Current.Options.Mode == HostMode.Window ? GlContext.Current : null;

    static nint Make(Sprite sprite, Vector2 hotspot)
    {
        var (width, height) = (sprite.Area.Width, sprite.Area.Height);
        byte[] pixels = new byte[width * height * 4];
        sprite.Texture.Read(sprite.Area, pixels);
        var surface = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888);
        if (surface == null) return 0;
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
            {
                var from = pixels.AsSpan(((height - 1 - y) * width + x) * 4, 4);
                byte* to = (byte*)surface->pixels + y * surface->pitch + x * 4;
                // The system expects colours that are not premultiplied.
                for (int i = 0; i < 3; i++) to[i] = from[3] == 0 ? (byte)0 : (byte)Math.Min(255, from[i] * 255 / from[3]);
                to[3] = from[3];
            }
        var cursor = SDL_CreateColorCursor(surface, (int)hotspot.X, (int)hotspot.Y);
        SDL_DestroySurface(surface);
        if (cursor == null) Log.Warning($"the pointer keeps the system's picture: {SDL_GetError()}");
        return (nint)cursor;
    }

    internal override void BeginFrame()
    {
        base.BeginFrame();
        (Delta, Wheel) = (Vector2.Zero, Vector2.Zero);
    }
}
