using System.Runtime.InteropServices;

namespace Everglow.Engine.Graphics;

/// <summary>Computes mipmaps where the image is decoded, since drivers take long for it.</summary>
static class Mipmaps
{
    /// <summary>In smaller mipmaps, neighbours on a shared atlas page would run into each other.</summary>
    public const int Levels = 3;

    /// <summary>The bytes of an image with its mipmaps behind it.</summary>
    public static int Room(int width, int height)
    {
        int room = width * height * 4;
        for (int i = 0; i < Levels && (width > 1 || height > 1); i++)
        {
            (width, height) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
            room += width * height * 4;
        }
        return room;
    }

    /// <summary>Computes the mipmaps behind the image, each half as large as the one before.</summary>
    public static void Fill(Span<byte> picture, int width, int height)
    {
        var from = MemoryMarshal.Cast<byte, uint>(picture);
        for (int i = 0; i < Levels && (width > 1 || height > 1); i++)
        {
            int half = Math.Max(width / 2, 1), rows = Math.Max(height / 2, 1);
            var to = from[(width * height)..];
            for (int y = 0; y < rows; y++)
            {
                var low = from.Slice(Math.Min(y * 2, height - 1) * width, width);
                var high = from.Slice(Math.Min(y * 2 + 1, height - 1) * width, width);
                var row = to.Slice(y * half, half);
                for (int x = 0; x < row.Length; x++)
                {
                    int left = x * 2, right = Math.Min(left + 1, width - 1);
                    row[x] = Average(low[left], low[right], high[left], high[right]);
                }
            }
            from = to;
            (width, height) = (half, rows);
        }
    }

    static uint Average(uint a, uint b, uint c, uint d)
    {
        const uint Even = 0x00ff00ff, Half = 0x00020002;
        uint even = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Half;
        uint odd = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Half;
        return even >> 2 & Even | (odd >> 2 & Even) << 8;
    }
}
