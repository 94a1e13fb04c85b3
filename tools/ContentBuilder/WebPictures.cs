using System.Security.Cryptography;
using System.Text;
using SkiaSharp;

namespace Everglow.ContentBuilder;

/// <summary>Draws the pictures that the practice server sends to clients: each SVG file in Practice/images becomes a PNG file.</summary>
static class WebPictures
{
    /// <returns>How many have changed.</returns>
    public static int Draw(string content, string baked)
    {
        string from = Path.Combine(content, "Practice", "images"), to = Path.Combine(baked, "Practice", "images");
        if (!Directory.Exists(from)) return 0;
        Directory.CreateDirectory(to);
        int count = 0;
        foreach (string file in Directory.GetFiles(from, "*.svg"))
        {
            string picture = Path.Combine(to, Path.GetFileNameWithoutExtension(file) + ".png"),
                stamp = Path.ChangeExtension(picture, ".stamp");
            string now = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Collage.Read(file))));
            if (File.Exists(picture) && File.Exists(stamp) && File.ReadAllText(stamp) == now) continue;
            File.Delete(stamp);
            Save(new Drawing(new(Path.GetFileNameWithoutExtension(file), file, []), 1), picture);
            File.WriteAllText(stamp, now);
            count++;
        }
        return count;
    }

    static unsafe void Save(Drawing drawing, string file)
    {
        fixed (uint* at = drawing.Pixels)
        {
            using var pixmap = new SKPixmap(Drawing.Info(drawing.Width, drawing.Height), (nint)at, drawing.Width * 4);
            using var data = pixmap.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Up, 6));
            using var to = File.Create(file);
            data!.SaveTo(to);
        }
    }
}
