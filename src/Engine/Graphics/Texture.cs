using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Everglow.Engine.Graphics;

/// <summary>A picture on the graphics card. Row 0 is the lowest; colours are premultiplied by alpha.</summary>
public sealed unsafe class Texture : Lifetime
{
    const int LargestSide = 8192;
    static Texture? white;

    readonly bool hasMipmaps;
    readonly InternalFormat format;
    uint id, frame, depth;

    public Texture(int width, int height, bool smooth = true, bool repeat = false) : this(width, height, smooth, repeat, false, InternalFormat.Rgba8) { }

    internal Texture(int width, int height, bool smooth, bool repeat, bool mipmaps, InternalFormat format)
    {
        if (width is < 1 or > LargestSide || height is < 1 or > LargestSide) throw new ArgumentException($"a picture of {width} x {height} is too large");
        (Width, Height, IsSmooth, hasMipmaps, this.format) = (width, height, smooth, mipmaps, format);
        if (Gpu.Gl is not { } gl) return;
        id = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, id);
        var far = smooth ? GLEnum.Linear : GLEnum.Nearest;
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)(mipmaps ? GLEnum.LinearMipmapLinear : far));
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)far);
        int wrap = (int)(repeat ? GLEnum.Repeat : GLEnum.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
        gl.TexImage2D(TextureTarget.Texture2D, 0, format, (uint)width, (uint)height, 0, PixelFormat.Rgba, format == InternalFormat.Rgba8 ? PixelType.UnsignedByte : PixelType.HalfFloat, null);
        Gpu.Count(Bytes);
    }

    ~Texture()
    {
        if (id == 0) return;
        Gpu.Free(id, frame, depth);
        Gpu.Count(-Bytes);
    }

    public int Width { get; }
    public int Height { get; }
    public bool IsSmooth { get; }
    internal uint Id => id;
    long Bytes => (long)Width * Height * (format == InternalFormat.Rgba8 ? 4 : 8) * (hasMipmaps ? 4 : 3) / 3;

    /// <summary>One white point, for shapes without a picture.</summary>
    public static Texture White
    {
        get
        {
            if (white is { IsDead: false } && (white.id != 0 || Gpu.Gl == null)) return white;
            white = new(4, 4);
            Span<byte> full = stackalloc byte[64];
            full.Fill(255);
            white.Write(new(0, 0, 4, 4), full);
            return white;
        }
    }

    /// <summary>Reads a PNG or JPEG file.</summary>
    public static Texture Decode(ReadOnlySpan<byte> file, bool smooth = true, bool mipmaps = false)
    {
        if (Gpu.Gl == null)
        {
            var size = Picture.Measure(file);
            return new(size.Width, size.Height, smooth, false, mipmaps, InternalFormat.Rgba8);
        }
        using var picture = Picture.Decode(file);
        return Make(picture, smooth, mipmaps);
    }

    internal static Texture Make(Picture picture, bool smooth, bool mipmaps)
    {
        var texture = new Texture(picture.Width, picture.Height, smooth, false, mipmaps, InternalFormat.Rgba8);
        texture.Write(new(0, 0, picture.Width, picture.Height), picture.Pixels);
        return texture;
    }

    /// <summary>Replaces a part; four bytes a point, premultiplied, the lowest row first.</summary>
    public void Write(RectInt area, ReadOnlySpan<byte> rgba)
    {
        if (area.X < 0 || area.Y < 0 || area.X + area.Width > Width || area.Y + area.Height > Height || rgba.Length < area.Width * area.Height * 4)
            throw new ArgumentException($"{area} does not fit a picture of {Width} x {Height}");
        if (IsDead || id == 0 || Gpu.Gl is not { } gl) return;
        gl.BindTexture(TextureTarget.Texture2D, id);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 4);
        fixed (byte* pixels = rgba)
            gl.TexSubImage2D(TextureTarget.Texture2D, 0, area.X, area.Y, (uint)area.Width, (uint)area.Height, PixelFormat.Rgba, PixelType.UnsignedByte, pixels);
        if (hasMipmaps) gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    /// <summary>Reads a part back; it waits until everything drawn before is done.</summary>
    public void Read(RectInt area, Span<byte> rgba)
    {
        if (IsDead || id == 0 || Gpu.Gl is not { } gl)
        {
            rgba.Clear();
            return;
        }
        gl.GetInteger(GetPName.DrawFramebufferBinding, out int before);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Frame);
        gl.ReadPixels(area.X, area.Y, (uint)area.Width, (uint)area.Height, PixelFormat.Rgba, PixelType.UnsignedByte, rgba);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)before);
    }

    public byte[] ToPng()
    {
        var pixels = new byte[Width * Height * 4];
        Read(new(0, 0, Width, Height), pixels);
        return Picture.ToPng(pixels, Width, Height);
    }

    /// <summary>What draws into the picture, made when it is first needed.</summary>
    internal uint Frame
    {
        get
        {
            if (frame != 0 || id == 0 || Gpu.Gl is not { } gl) return frame;
            gl.GetInteger(GetPName.DrawFramebufferBinding, out int before);
            frame = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, id, 0);
            depth = gl.GenRenderbuffer();
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, depth);
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Depth24Stencil8, (uint)Width, (uint)Height);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment, RenderbufferTarget.Renderbuffer, depth);
            var status = gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
            if (status != GLEnum.FramebufferComplete) Log.Error($"a picture of {Width} x {Height} cannot be drawn into: {status}");
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)before);
            return frame;
        }
    }

    internal override void End()
    {
        IsDead = true;
        if (id != 0)
        {
            Gpu.Free(id, frame, depth);
            Gpu.Count(-Bytes);
        }
        (id, frame, depth) = (0, 0, 0);
    }
}
