using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>The pictures of players as statues, which the server makes.</summary>
public static class StatuePictures
{
    /// <summary>How opaque a pixel of the pedestal is, and how much of the picture it can take up.</summary>
    const byte Solid = 200;
    const float PedestalShare = 0.15f;

    [PerVisit] static readonly Dictionary<int, long> versions = [];

    /// <summary>Raised with a player whose picture has changed.</summary>
    public static Signal<int> Changed { get; } = new();

    public static long CurrentVersion(int character) => versions.GetValueOrDefault(character, -1);

    public static void SetVersion(int character, long version)
    {
        if (version <= CurrentVersion(character)) return;
        versions[character] = version;
        Changed.Raise(character);
    }

    public static string AddressOf(int character)
    {
        long version = CurrentVersion(character);
        return $"{Main.StatueURL}{character}.png{(version < 0 ? "" : $"?v={version}")}";
    }

    /// <summary>Loads the picture of a character into a place of a window.</summary>
    /// <param name="onDone">Gets it, unless there is none, or the place shows another by then.</param>
    public static void RequestPreviewSprite(WebPicture place, int character, Action<Sprite> onDone) =>
        place.Load(AddressOf(character), found =>
        {
            if (found != null) onDone(found);
        });

    /// <summary>The lower edge of the pedestal, or the middle of the picture's edge.</summary>
    public static Vector2 FindPedestal(Texture picture) => ScanPedestalPivot(picture.ReadOpacity(), picture.Width, picture.Height);

    /// <summary>The middle of the widest line of the pedestal, at the height of its lowest line.</summary>
    /// <param name="opacity">A byte for each pixel, the lowest row first.</param>
    internal static Vector2 ScanPedestalPivot(ReadOnlySpan<byte> opacity, int width, int height)
    {
        int lowest = -1, widest = 0;
        float middle = 0;
        for (int y = 0; y < Math.Max(1, (int)(height * PedestalShare)); y++)
            for (int x = 0, run = 0; x < width; x++)
            {
                run = opacity[y * width + x] >= Solid ? run + 1 : 0;
                if (run == 0) continue;
                if (lowest < 0) lowest = y;
                if (run > widest) (widest, middle) = (run, x + 1 - run / 2f);
            }
        return lowest < 0 ? new(0.5f, 0) : new(middle / width, (float)lowest / height);
    }
}
