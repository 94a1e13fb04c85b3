using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using SkiaSharp;

namespace Everglow.Engine.Graphics;

// Reading and writing picture files.
public sealed unsafe partial class Texture
{
    static readonly Lock Halving = new();

    /// <summary>Reads a PNG or JPEG file, on any thread. It is decoded in the background and uploaded when it is first drawn.</summary>
    /// <param name="file">Nobody else may write to it.</param>
    public static Texture Decode(byte[] file, bool smooth = true, bool mipmaps = false, bool repeat = false) =>
        Decode(() => new MemoryStream(file, false), smooth, mipmaps, repeat);

    /// <summary>The same with a function that opens the file again whenever the texture is needed again, on any thread.</summary>
    internal static Texture Decode(Func<Stream> file, bool smooth = true, bool mipmaps = false, bool repeat = false, bool ahead = true)
    {
        var (width, height) = SizeOf(file());
        if (width > MostPixels || height > MostPixels)
            throw new FormatException($"The picture of {width} x {height} is too large; each side may have {MostPixels} pixels.");
        var texture = new Texture(width, height, smooth, repeat, mipmaps) { file = file };
        // Without a context nothing is drawn, but a later host in this process may have one.
        if (ahead) texture.Prepare();
        return texture;
    }

    /// <summary>Reads no more than the beginning of the file, and closes it.</summary>
    internal static (int Width, int Height) SizeOf(Stream file)
    {
        using var own = file;
        using var codec = SKCodec.Create(own) ?? throw new FormatException("This is no picture that can be read.");
        return (codec.Info.Width, codec.Info.Height);
    }

    /// <summary>Makes the file of a picture with half as many pixels each way, on any thread.</summary>
    /// <remarks>One after the other, because the whole picture takes much memory meanwhile.</remarks>
    internal static byte[] Halve(byte[] file)
    {
        lock (Halving)
        {
            using var codec = SKCodec.Create(new MemoryStream(file, false));
            var (width, height) = (codec.Info.Width, codec.Info.Height);
            var size = new SKSizeI(Math.Max(width / 2, 1), Math.Max(height / 2, 1));
            using var whole = SKBitmap.Decode(codec, new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
            using var half = whole?.Resize(size, new SKSamplingOptions(SKFilterMode.Linear))
                ?? throw new FormatException("The picture is damaged.");
            using var packed = half.Encode(codec.Info.IsOpaque ? SKEncodedImageFormat.Jpeg : SKEncodedImageFormat.Png, 90);
            return packed.ToArray();
        }
    }

    /// <summary>Starts decoding in the background, for callers that will draw it soon.</summary>
    /// <returns>Whether it can be drawn without waiting.</returns>
    public bool Prepare()
    {
        if (unpacking != null) return unpacking.IsCompleted;
        if (id != 0 || file is not { } from || GlContext.Current == null) return true;
        lock (Beginning) unpacking ??= Unpack(from);
        StayAwake();
        return false;
    }

    Task<Pixels> Unpack(Func<Stream> from) => Task.Run(() => ReadPixels(from));

    /// <summary>Waits until it is decoded; throws if the file is damaged.</summary>
    internal void Unpack() => unpacking?.GetAwaiter().GetResult();

    static SKData Load(Func<Stream> file)
    {
        using var stream = file();
        var data = SKData.Create((int)stream.Length);
        stream.ReadExactly(new((void*)data.Data, (int)data.Size));
        return data;
    }

    Pixels ReadPixels(Func<Stream> file)
    {
        using var data = Load(file);
        using var codec = SKCodec.Create(data);
        if (codec == null || codec.Info.Width != Width || codec.Info.Height != Height)
            throw new FormatException("The picture's file has changed.");
        var info = new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        var pixels = new Pixels(mipmaps ? Mipmaps.Room(info.Width, info.Height) : info.BytesSize);
        if (DecodedBytes > MostBytes)
        {
            pixels.Dispose();
            throw new NoRoomException($"All pictures together are too large for one of {Width} x {Height}.");
        }
        var result = codec.GetPixels(info, (nint)pixels.Start);
        if (result is not (SKCodecResult.Success or SKCodecResult.IncompleteInput)) throw new FormatException("The picture is damaged.");
        if (result == SKCodecResult.IncompleteInput)
            Log.Warning($"a picture of {Width} x {Height} is shown in part, because its file ends early");
        TurnOver(pixels.Bytes[..info.BytesSize], info.RowBytes);
        if (mipmaps) Mipmaps.Fill(pixels.Bytes, info.Width, info.Height);
        return pixels;
    }

    /// <summary>How opaque each pixel of its file is, the lowest row first. On any thread, before it is drawn into or destroyed.</summary>
    public byte[] ReadOpacity()
    {
        using var pixels = ReadPixels(file ?? throw new FormatException("The picture is damaged, or no longer there."));
        byte[] opacity = new byte[Area];
        for (int i = 0; i < opacity.Length; i++) opacity[i] = pixels.Bytes[i * 4 + 3];
        return opacity;
    }

    static void TurnOver(Span<byte> pixels, int row)
    {
        byte[] spare = new byte[row];
        for (int low = 0, high = pixels.Length - row; low < high; low += row, high -= row)
        {
            pixels.Slice(low, row).CopyTo(spare);
            pixels.Slice(high, row).CopyTo(pixels[low..]);
            spare.CopyTo(pixels[high..]);
        }
    }

    /// <summary>Encodes pixels whose first row is the lowest.</summary>
    public static byte[] ToPng(byte[] rgba, int width, int height)
    {
        byte[] turned = [.. rgba];
        TurnOver(turned, width * 4);
        fixed (byte* from = turned)
        {
            using var picture = SKImage.FromPixelCopy(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)from);
            using var packed = picture.Encode(SKEncodedImageFormat.Png, 100);
            return packed.ToArray();
        }
    }
}
