using System.Collections.Concurrent;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>An image on the GPU. Row 0 is the lowest, colours are premultiplied.</summary>
public sealed unsafe partial class Texture : Lifetime
{
    /// <summary>The largest width or height.</summary>
    public const int MostPixels = 8192;

    static readonly ConcurrentQueue<(uint Id, uint Framebuffer, uint Stencil)> Abandoned = new();
    static Texture? white;
    static long totalBytes;

    readonly bool smooth, repeat, mipmaps, deep;
    uint id, framebuffer, stencil;
    Func<Stream>? file;
    Pixels? pixels;
    Task<Pixels>? unpacking;
    int rowsLeft;
    bool hasOldMipmaps;
    /// <summary>Whether a single clear pixel stands for it, because its file is damaged or too large for now.</summary>
    bool isBlank;
    int usedAt;

    /// <summary>A transparent texture.</summary>
    public Texture(int width, int height, bool smooth = true, bool repeat = false, bool mipmaps = false)
        : this(width, height, smooth, repeat, mipmaps, false) { }

    internal Texture(int width, int height, bool smooth, bool repeat, bool mipmaps, bool deep)
    {
        if (width is < 1 or > MostPixels || height is < 1 or > MostPixels)
            throw new ArgumentOutOfRangeException(nameof(width),
                $"A picture of {width} x {height} is not possible; each side has 1 to {MostPixels} pixels.");
        (Width, Height, this.smooth, this.repeat, this.mipmaps, this.deep) = (width, height, smooth, repeat, mipmaps, deep);
    }

    ~Texture() => Free();

    internal bool IsDeep => deep;
    /// <summary>Only the alpha of white pixels varies: one byte per pixel is enough.</summary>
    internal bool IsWhite { get; init; }
    /// <summary>Draws the contents again.</summary>
    /// <remarks>With it, a texture that was drawn once and is never read back can also be reduced to half its size.</remarks>
    internal Action? Redraw { get; init; }
    public int Width { get; }
    public int Height { get; }
    internal int Area => Width * Height;

    /// <summary>GPU memory of all textures in bytes.</summary>
    public static long TotalBytes => Interlocked.Read(ref totalBytes);

    /// <summary>A plain white texture, for areas of one colour.</summary>
    public static Texture White
    {
        get
        {
            if (white.IsAlive()) return white;
            return white = Of(1, 1, false, [255, 255, 255, 255]);
        }
    }

    /// <summary>A texture made in code; its pixels are uploaded when it is first drawn.</summary>
    internal static Texture Of(int width, int height, bool smooth, byte[] rgba)
    {
        var texture = new Texture(width, height, smooth) { pixels = new(rgba.Length) };
        rgba.CopyTo(texture.pixels.Bytes);
        return texture;
    }

    /// <summary>Whether all rows are on the GPU.</summary>
    bool IsUploaded => id != 0 && rowsLeft == 0;

    /// <summary>Uploads the next part of the image, ahead of its first use.</summary>
    /// <returns>Whether there is more to upload.</returns>
    internal bool UploadPart()
    {
        const int bytes = 1 << 20;
        if (IsUploaded || IsDead || GlContext.Current is not { } context) return false;
        using var use = context.Use();
        Upload(context.Gl, Math.Max(1, bytes / (Width * 4)));
        return !IsUploaded;
    }

    /// <summary>The OpenGL name; uploads the pixels first if needed. Call it inside <see cref="GlContext.Use"/>.</summary>
    internal uint Id(GL gl)
    {
        NeedsWhole();
        if (isHalved && file != null) BecomeWhole();
        return IdAsSeen(gl);
    }

    /// <summary>The same for callers that accept half the size where the texture is only drawn small.</summary>
    internal uint IdAsSeen(GL gl)
    {
        usedAt = now;
        if (!isAwake && Redraw != null) StayAwake();
        if (hasOldMipmaps) RenewMipmaps(gl);
        if (!IsUploaded && !IsDead) Upload(gl, Height);
        return id;
    }

    void Upload(GL gl, int most)
    {
        if (id == 0)
        {
            Create(gl);
            if (isBlank) return;
            pixels ??= new(Width * Height * 4, true);
            rowsLeft = Height;
        }
        else Bind(gl);
        int rows = Math.Min(most, rowsLeft), from = Height - rowsLeft;
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, from, (uint)Width, (uint)rows, PixelFormat.Rgba, PixelType.UnsignedByte,
            pixels!.Start + (long)from * Width * 4);
        rowsLeft -= rows;
        if (rowsLeft > 0) return;
        if (mipmaps) UploadMipmaps(gl);
        pixels.Dispose();
        pixels = null;
    }

    void Create(GL gl)
    {
        var begun = unpacking;
        if (file != null)
        {
            if (begun == null) StayAwake();
            try { pixels = begun?.GetAwaiter().GetResult() ?? ReadPixels(file); }
            catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
            {
                Log.Error($"{error.Message} It stays clear.");
                isBlank = true;
                if (error is not NoRoomException) file = null;
            }
        }
        id = gl.GenTexture();
        if (unpacking != begun) DropWhenDone(unpacking);       // another thread has started decoding meanwhile
        unpacking = null;
        SetUp(gl);
        if (isBlank)
        {
            gl.TexImage2D<byte>(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, 1, 1, 0, PixelFormat.Rgba, PixelType.UnsignedByte,
                [0, 0, 0, 0]);
            return;
        }
        gl.TexImage2D(TextureTarget.Texture2D, 0, deep ? InternalFormat.Rgba16f : IsWhite ? InternalFormat.R8 : InternalFormat.Rgba8,
            (uint)Width, (uint)Height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
        Interlocked.Add(ref totalBytes, Bytes);
    }

    void SetUp(GL gl)
    {
        Bind(gl);
        // The nearest mipmap is sharper than a mixture of two, and half the work.
        int near = (int)(smooth ? GLEnum.Linear : GLEnum.Nearest), far = mipmaps ? (int)GLEnum.LinearMipmapNearest : near;
        int edge = (int)(repeat ? GLEnum.Repeat : GLEnum.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, far);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, near);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, edge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, edge);
        if (IsWhite)
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureSwizzleRgba,
                [(int)GLEnum.Red, (int)GLEnum.Red, (int)GLEnum.Red, (int)GLEnum.Red]);
        int levels = mipmaps && !isBlank ? Mipmaps.Levels - (isHalved ? 1 : 0) : 0;
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxLevel, levels);
    }

    void UploadMipmaps(GL gl)
    {
        var (width, height, at) = (Width, Height, Width * Height * 4);
        if (pixels!.Bytes.Length == at)
        {
            gl.GenerateMipmap(TextureTarget.Texture2D);
            return;
        }
        for (int level = 1; at < pixels.Bytes.Length; level++)
        {
            (width, height) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
            gl.TexImage2D(TextureTarget.Texture2D, level, InternalFormat.Rgba8, (uint)width, (uint)height, 0, PixelFormat.Rgba,
                PixelType.UnsignedByte, pixels.Start + at);
            at += width * height * 4;
        }
    }

    // On a unit of its own, so that the textures of the current batch stay bound.
    void Bind(GL gl)
    {
        gl.ActiveTexture(TextureUnit.Texture15);
        gl.BindTexture(TextureTarget.Texture2D, id);
    }

    long Bytes => isBlank ? 0 : (long)Width * Height * (deep ? 8 : IsWhite ? 1 : 4) * (mipmaps ? 4 : 3) / 3 / (isHalved ? 4 : 1);

    void RenewMipmaps(GL gl)
    {
        hasOldMipmaps = false;
        Bind(gl);
        gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    /// <summary>Must be called after drawing into it.</summary>
    internal void Changed()
    {
        hasOldMipmaps = mipmaps && id != 0;
        file = null;                               // the file no longer matches the contents
    }

    /// <summary>A framebuffer that draws into this texture.</summary>
    internal uint Framebuffer(GL gl)
    {
        if (framebuffer != 0) return framebuffer;
        if (isBlank || isHalved && file == null) Free();
        if (id == 0 && file == null && pixels == null) Create(gl);      // nothing to upload: all of it is about to be drawn
        else Id(gl);
        framebuffer = gl.GenFramebuffer();
        stencil = gl.GenRenderbuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, id, 0);
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, stencil);
        gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Depth24Stencil8, (uint)Width, (uint)Height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment,
            RenderbufferTarget.Renderbuffer, stencil);
        return framebuffer;
    }

    /// <summary>Frees what is only needed for drawing into it.</summary>
    public void EndDrawing()
    {
        if (framebuffer == 0 || GlContext.Current is not { } context) return;
        using var use = context.Use();
        context.Gl.DeleteFramebuffer(framebuffer);
        context.Gl.DeleteRenderbuffer(stencil);
        (framebuffer, stencil) = (0, 0);
        // When hundreds are drawn one after the other, only those that are seen large become whole.
        if (TotalBytes > Plenty && wholeAt < now - SurelySmall && CanHalve) Halve();
        else wholeAt = now;
    }

    /// <summary>Replaces an area; the colours must be premultiplied.</summary>
    public void Write(RectInt area, ReadOnlySpan<byte> rgba)
    {
        Check(area, rgba.Length);
        if (IsDead || GlContext.Current is not { } context) return;
        using var use = context.Use();
        if (isBlank) Free();
        Id(context.Gl);
        Painter.BeforeChange(this);
        Bind(context.Gl);
        context.Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* from = rgba)
            context.Gl.TexSubImage2D(TextureTarget.Texture2D, 0, area.X, area.Y, (uint)area.Width, (uint)area.Height, PixelFormat.Rgba,
                PixelType.UnsignedByte, from);
        Changed();
    }

    /// <summary>Reads an area back. This waits for the GPU.</summary>
    public void Read(RectInt area, Span<byte> rgba)
    {
        Check(area, rgba.Length);
        if (IsDead || GlContext.Current is not { } context)
        {
            rgba.Clear();
            return;
        }
        using var use = context.Use();
        Painter.Pending?.Flush();
        Id(context.Gl);
        context.Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Framebuffer(context.Gl));
        context.Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        context.Gl.ReadPixels(area.X, area.Y, (uint)area.Width, (uint)area.Height, PixelFormat.Rgba, PixelType.UnsignedByte, rgba);
    }

    void Check(RectInt area, int length)
    {
        if (area.X < 0 || area.Y < 0 || area.Width < 0 || area.Height < 0 || area.X + area.Width > Width || area.Y + area.Height > Height)
            throw new ArgumentOutOfRangeException(nameof(area), $"{area} lies outside a picture of {Width} x {Height}.");
        if (length < area.Width * area.Height * 4) throw new ArgumentException("An area needs four bytes for each pixel.");
    }

    public byte[] ToPng()
    {
        byte[] all = new byte[Width * Height * 4];
        Read(new(0, 0, Width, Height), all);
        return ToPng(all, Width, Height);
    }

    internal override void End()
    {
        GC.SuppressFinalize(this);
        if (GlContext.Current is { } context)
        {
            using var use = context.Use();
            Painter.Pending?.Flush();
            Free();
            DeleteAbandoned(context.Gl);
        }
        else Free();
        DropPixels();
        file = null;
        IsDead = true;
    }

    // The garbage collector does not know their size, and a destroyed texture may stay referenced for long.
    void DropPixels()
    {
        pixels?.Dispose();
        DropWhenDone(unpacking);
        DropWhenDone(finer);
        (pixels, unpacking, finer) = (null, null, null);
    }

    static void DropWhenDone(Task<Pixels>? unpacking) =>
        unpacking?.ContinueWith(static task => task.Result.Dispose(), default,
            TaskContinuationOptions.OnlyOnRanToCompletion | TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);

    void Free()
    {
        if (id == 0) return;
        Interlocked.Add(ref totalBytes, -Bytes);
        Abandoned.Enqueue((id, framebuffer, stencil));
        (id, framebuffer, stencil, isHalved, isBlank) = (0, 0, 0, false, false);
    }

    /// <summary>Deletes the OpenGL textures of destroyed and garbage collected objects. Only the main thread may do this.</summary>
    internal static void DeleteAbandoned(GL gl)
    {
        while (Abandoned.TryDequeue(out var old))
        {
            gl.DeleteTexture(old.Id);
            if (old.Framebuffer != 0) gl.DeleteFramebuffer(old.Framebuffer);
            if (old.Stencil != 0) gl.DeleteRenderbuffer(old.Stencil);
        }
    }
}
