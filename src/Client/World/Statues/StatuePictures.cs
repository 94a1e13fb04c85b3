using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>The pictures of players as statues, which the server makes.</summary>
public static class StatuePictures
{
    const float PixelsPerUnit = 100;
    /// <summary>How opaque a pixel of the pedestal is, and how much of the picture it can take up.</summary>
    const byte Solid = 200;
    const float PedestalShare = 0.15f;

    static readonly Dictionary<int, long> versions = [];
    static readonly Dictionary<int, Sprite> previews = [];
    [PerVisit] static Dictionary<int, List<Action<Sprite?>>> waiting = [];

    /// <summary>Raised with a player whose picture has changed.</summary>
    public static Signal<int> Changed { get; } = new();

    static StatuePictures() => Visit.AtEnd(static () =>
    {
        foreach (var waiter in waiting.Values.SelectMany(static all => all).ToList()) waiter(null);
    });

    public static long VersionOf(int character) => versions.GetValueOrDefault(character, -1);

    public static void SetVersion(int character, long version)
    {
        if (version <= VersionOf(character)) return;
        versions[character] = version;
        if (previews.Remove(character, out var old)) old.Texture.Destroy();
        Changed.Raise(character);
    }

    /// <summary>Loads a picture anew. Its pivot is the lower edge of the pedestal, or the middle of the picture's edge.</summary>
    public static async Task<Sprite?> Load(int character, bool findPedestal, CancellationToken cancel = default)
    {
        long version = VersionOf(character);
        string address = $"{Main.StatueURL}{character}.png{(version < 0 ? "" : $"?v={version}")}";
        if (await Texture.Download(address, cancel) is not { } texture) return null;
        try
        {
            var pivot = findPedestal ? await Task.Run(() => ScanPedestalPivot(texture), CancellationToken.None) : new(0.5f, 0);
            return new(texture, new(0, 0, texture.Width, texture.Height), pivot, PixelsPerUnit);
        }
        catch (FormatException broken)
        {
            Log.Warning($"the statue {address} does not appear: {broken.Message}");
            texture.Destroy();
            return null;
        }
    }

    static Vector2 ScanPedestalPivot(Texture picture) => ScanPedestalPivot(picture.ReadOpacity(), picture.Width, picture.Height);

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

    /// <summary>Passes on a picture for a window, which may not keep it for long.</summary>
    public static void RequestPreviewSprite(int character, Action<Sprite?> onDone)
    {
        if (previews.TryGetValue(character, out var known)) onDone(known);
        else if (waiting.TryGetValue(character, out var others)) others.Add(onDone);
        else
        {
            waiting[character] = [onDone];
            LoadPreview(character);
        }
    }

    static async void LoadPreview(int character)
    {
        var (visit, picture) = (waiting, default(Sprite));
        for (long version = -2; version != VersionOf(character);)
        {
            picture?.Texture.Destroy();
            version = VersionOf(character);
            picture = await Load(character, false);
        }
        if (waiting != visit || !waiting.Remove(character, out var all))
        {
            picture?.Texture.Destroy();
            return;
        }
        if (picture != null) previews[character] = picture;
        foreach (var waiter in all) waiter(picture);
    }
}
