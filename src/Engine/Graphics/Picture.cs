using System.Runtime.InteropServices;
using SkiaSharp;

namespace Everglow.Engine.Graphics;

/// <summary>Decoded pixels, premultiplied, the lowest row first. May be made on any thread.</summary>
sealed class Picture : IDisposable
{
    readonly SKBitmap bitmap;

    Picture(SKBitmap bitmap) => this.bitmap = bitmap;

    public int Width => bitmap.Width;
    public int Height => bitmap.Height;
    public ReadOnlySpan<byte> Pixels => bitmap.GetPixelSpan();

    public static (int Width, int Height) Measure(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data) ?? throw new FormatException("this is no PNG or JPEG picture");
        return (codec.Info.Width, codec.Info.Height);
    }

    public static Picture Decode(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data) ?? throw new FormatException("this is no PNG or JPEG picture");
        var bitmap = new SKBitmap(new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var result = codec.GetPixels(bitmap.Info, bitmap.GetPixels());
        if (result is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
        {
            bitmap.Dispose();
            throw new FormatException($"the picture is broken: {result}");
        }
        Turn(MemoryMarshal.CreateSpan(ref MemoryMarshal.GetReference(bitmap.GetPixelSpan()), bitmap.ByteCount), bitmap.RowBytes);
        return new(bitmap);
    }

    public static byte[] ToPng(Span<byte> pixels, int width, int height)
    {
        Turn(pixels, width * 4);
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        pixels.CopyTo(MemoryMarshal.CreateSpan(ref MemoryMarshal.GetReference(bitmap.GetPixelSpan()), bitmap.ByteCount));
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    static void Turn(Span<byte> pixels, int row)
    {
        Span<byte> kept = new byte[row];
        for (int low = 0, high = pixels.Length / row - 1; low < high; low++, high--)
        {
            var (a, b) = (pixels.Slice(low * row, row), pixels.Slice(high * row, row));
            a.CopyTo(kept);
            b.CopyTo(a);
            kept.CopyTo(b);
        }
    }

    public void Dispose() => bitmap.Dispose();
}
