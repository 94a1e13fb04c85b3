using SkiaSharp;

namespace Everglow.ContentBuilder;

/// <summary>
/// Draws the program's icon from Art/Program.svg: one file in the form that Windows expects, and a picture for the window.
/// </summary>
static class ProgramIcon
{
    static readonly int[] Sides = [16, 24, 32, 48, 64, 128, 256];

    /// <returns>How many pictures have changed.</returns>
    public static int Draw(string content, string baked)
    {
        string from = Path.Combine(content, "Art", "Program.svg"), to = Path.Combine(baked, "Program.ico");
        if (!File.Exists(from) || File.Exists(to) && File.GetLastWriteTimeUtc(to) > File.GetLastWriteTimeUtc(from)) return 0;
        byte[][] pictures = Array.ConvertAll(Sides, side => Picture(from, side));
        File.WriteAllBytes(Path.Combine(baked, "Program.png"), pictures[^1]);
        // Written beside it first: half an icon would look finished to the next build.
        string draft = to + ".new";
        using (var icon = new BinaryWriter(File.Create(draft))) Write(icon, pictures);
        File.Move(draft, to, true);
        return Sides.Length;
    }

    static void Write(BinaryWriter icon, byte[][] pictures)
    {
        icon.Write([0, 0, 1, 0]);
        icon.Write((short)Sides.Length);
        int at = 6 + 16 * Sides.Length;
        for (int i = 0; i < Sides.Length; i++)
        {
            byte side = (byte)Sides[i];         // 256 is written as 0
            icon.Write([side, side, 0, 0, 1, 0, 32, 0]);
            icon.Write(pictures[i].Length);
            icon.Write(at);
            at += pictures[i].Length;
        }
        foreach (byte[] picture in pictures) icon.Write(picture);
    }

    static unsafe byte[] Picture(string file, int side)
    {
        var drawing = new Drawing(new("Program", file, []), side / 256f);
        fixed (uint* at = drawing.Pixels)
        {
            using var pixmap = new SKPixmap(Drawing.Info(side, side), (nint)at, side * 4);
            using var data = pixmap.Encode(SKEncodedImageFormat.Png, 100);
            return data!.ToArray();
        }
    }
}
