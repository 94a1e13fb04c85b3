using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>A picture on the graphics card. Row 0 is the lowest.</summary>
public sealed class Texture : Lifetime
{
    public Texture(int width, int height, bool smooth = true, bool repeat = false) => (Width, Height) = (width, height);
    /// <summary>Reads a PNG or JPEG file.</summary>
    public static Texture Decode(ReadOnlySpan<byte> file, bool smooth = true, bool mipmaps = false) => new(1, 1);
    public int Width { get; }
    public int Height { get; }
    public void Write(RectInt area, ReadOnlySpan<byte> rgba) { }
    public void Read(RectInt area, Span<byte> rgba) { }
    public byte[] ToPng() => [];
    internal override void End() => IsDead = true;
}
