using System.Collections.Concurrent;
using Everglow.Engine.Platform;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>The graphics card, as far as there is one.</summary>
static class Gpu
{
    static readonly ConcurrentQueue<(uint Texture, uint Frame, uint Depth)> Unused = new();
    static long textureBytes;

    /// <summary>None without a context; nothing is drawn then.</summary>
    public static GL? Gl => Window.Context?.Gl;

    /// <summary>What the textures take.</summary>
    public static long TextureBytes => Interlocked.Read(ref textureBytes);

    public static void Count(long bytes) => Interlocked.Add(ref textureBytes, bytes);

    /// <summary>Has the main thread delete what belonged to something collected or destroyed.</summary>
    public static void Free(uint texture, uint frame, uint depth)
    {
        if (texture != 0) Unused.Enqueue((texture, frame, depth));
    }

    public static void DeleteUnused()
    {
        if (Gl is not { } gl) return;
        while (Unused.TryDequeue(out var it))
        {
            gl.DeleteTexture(it.Texture);
            if (it.Frame != 0) gl.DeleteFramebuffer(it.Frame);
            if (it.Depth != 0) gl.DeleteRenderbuffer(it.Depth);
        }
    }
}
