using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

// Which textures stay decoded, and at which size.
public sealed unsafe partial class Texture
{
    // Decoded textures that come from files. Those not drawn for a while are freed; their compressed file needs a fraction of the memory.
    const int MostIdle = 15;                       // seconds
    static readonly List<Texture> Awake = [];
    static readonly Lock Beginning = new();
    static double lastLook, second, due;
    static int lookAt;
    static int now, restedAt;                      // seconds; the second one when a texture was last freed

    // Large textures that are only drawn small keep just their half size.
    const int LargePixels = 128 * 128, SurelySmall = 5;        // seconds
    const long Plenty = 256 << 20;                 // bytes
    int wholeAt;
    bool isHalved, isAwake;
    Task<Pixels>? finer;

    /// <summary>What all textures together may take, so that pictures from archives cannot end the game.</summary>
    internal static long MostBytes { get; set; } = 3L << 29;

    sealed class NoRoomException(string message) : FormatException(message);

    /// <summary>All that is decoded now, here and on the GPU.</summary>
    static long DecodedBytes => Pixels.AllBytes + TotalBytes;

    /// <summary>Whether pictures that nobody draws yet may be decoded.</summary>
    internal static bool HasRoom => DecodedBytes < MostBytes / 2;

    /// <summary>
    /// Like <see cref="Prepare()"/>, for callers that need full resolution, even if the texture is drawn small elsewhere.
    /// </summary>
    public bool PrepareWhole()
    {
        if (!isHalved || file == null) return Prepare();
        usedAt = wholeAt = now;
        finer ??= Unpack(file!);
        return finer.IsCompleted;
    }

    void StayAwake()
    {
        usedAt = now;
        lock (Awake)
        {
            if (!isAwake) Awake.Add(this);
            isAwake = true;
        }
    }

    /// <summary>Frees the pixels of textures that have not been drawn for long; they are decoded again when needed.</summary>
    internal static void RestUnused(double time)
    {
        double passed = time < lastLook ? 1 : Math.Min(time - lastLook, 1);
        lastLook = time;
        second += passed;
        if (second >= 1)
        {
            second--;
            now++;
            if (restedAt > 0 && now == restedAt + MostIdle / 3) GiveBack();
        }
        int mostIdle = HasRoom ? MostIdle : 1;
        lock (Awake)
            // A few in each frame, so that each is seen once a second: to halve hundreds at once would take long.
            for (due += passed * Awake.Count; due >= 1 && Awake.Count > 0; due--)
            {
                if (--lookAt < 0 || lookAt >= Awake.Count) lookAt = Awake.Count - 1;
                var texture = Awake[lookAt];
                texture.FitToSight();
                if (texture.CanBeWholeAgain && (now - texture.usedAt <= mostIdle || texture.rowsLeft > 0)) continue;
                if (texture.file != null) texture.Rest();
                texture.isAwake = false;
                Awake[lookAt] = Awake[^1];
                Awake.RemoveAt(Awake.Count - 1);
            }
    }

    /// <summary>
    /// Some seconds after the last texture was freed a map is fully loaded, and memory that only loading needed is returned to the system.
    /// </summary>
    static void GiveBack()
    {
        restedAt = 0;
        GlContext.Current!.Gl.ReleaseShaderCompiler();
        ThreadPool.UnsafeQueueUserWorkItem(static _ => NativeHeap.GiveBack(), null);
    }

    /// <summary>Called when it is drawn so large that half its size would look blurred.</summary>
    internal void NeedsWhole() => wholeAt = now;

    bool CanBeWholeAgain => file != null || (Redraw != null && !IsDead);

    bool CanHalve => !isHalved && !isBlank && IsUploaded && mipmaps && CanBeWholeAgain && framebuffer == 0 && Area >= LargePixels;

    void FitToSight()
    {
        if (isBlank && file != null && HasRoom) BecomeWhole();
        if (isHalved && CanBeWholeAgain && (finer != null || wholeAt >= now - 1)) GrowAgain();
        else if (CanHalve && (usedAt >= now - 1 || file == null) && wholeAt < now - SurelySmall) Halve();
    }

    void GrowAgain()
    {
        if (file == null)
        {
            Redraw!();
            return;
        }
        finer ??= Unpack(file!);
        if (finer.IsCompleted) BecomeWhole();
    }

    void BecomeWhole()
    {
        if (finer is { IsFaulted: true, Exception.InnerException: { } error })
        {
            // Half of it is better than nothing. Without room it tries again for as long as it is drawn large.
            finer = null;
            if (error is NoRoomException) return;
            Log.Error($"{error.Message} It stays blurred.");
            file = null;
            return;
        }
        Free();
        (unpacking, finer) = (finer ?? Unpack(file!), null);
    }

    void Halve()
    {
        var gl = GlContext.Current!.Gl;
        if (hasOldMipmaps) RenewMipmaps(gl);
        uint whole = id, from = gl.GenFramebuffer();
        Interlocked.Add(ref totalBytes, -Bytes);
        isHalved = true;
        Interlocked.Add(ref totalBytes, Bytes);
        id = gl.GenTexture();
        SetUp(gl);
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        for (int level = 0; level < Mipmaps.Levels; level++)
        {
            uint width = (uint)Math.Max(Width >> level + 1, 1), height = (uint)Math.Max(Height >> level + 1, 1);
            gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D,
                whole, level + 1);
            gl.CopyTexImage2D(TextureTarget.Texture2D, level, InternalFormat.Rgba8, 0, 0, width, height, 0);
        }
        gl.DeleteFramebuffer(from);
        gl.DeleteTexture(whole);
    }

    /// <summary>Frees its pixels, unless it is still drawn in the next seconds.</summary>
    internal void RestSoon() => usedAt = Math.Min(usedAt, now - MostIdle + 2);

    void Rest()
    {
        Free();
        DropPixels();
        restedAt = now;
    }
}
