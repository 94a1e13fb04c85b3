using System.ComponentModel;

namespace Everglow.Houses;

/// <summary>Where one piece of furniture stands, as servers store it: zeros and the usual order are left out.</summary>
public sealed class PlacedHouseItem
{
    public const float SmallestScale = 0.25f, LargestScale = 10;
    public const int HighestOrder = 99;
    /// <summary>No room reaches that far.</summary>
    const float Farthest = 10000;

    public int ItemID;
    /// <summary>Its position on its layer.</summary>
    public float x, y;
    /// <summary>Its size in the world, whatever layer it is on. Below 0 it is mirrored.</summary>
    public float scaleX = 1, scaleY = 1;
    [DefaultValue(10)] public int zOrder = 10;
    public string? layerName = HouseLayers.Foreground;
    public string? Meta;

    /// <summary>Keeps it within what furnishing allows. Plans come from other players' games, which may allow more.</summary>
    internal void Limit()
    {
        (x, y) = (Math.Clamp(x, -Farthest, Farthest), Math.Clamp(y, -Farthest, Farthest));
        (scaleX, scaleY) = (Math.Clamp(scaleX, -LargestScale, LargestScale), Math.Clamp(scaleY, -LargestScale, LargestScale));
        zOrder = Math.Clamp(zOrder, 0, HighestOrder);
    }
}

/// <summary>The layers of a room, each a level of its parallax.</summary>
public static class HouseLayers
{
    public const string Background = "BGBack", Middleground = "BGMid", Foreground = "BGFront";
    public static IReadOnlyList<string> All { get; } = [Background, Middleground, Foreground];

    public static bool IsValid(string? name) => All.Contains(name);

    /// <summary>The level of a layer; unknown ones are in front.</summary>
    public static int LevelOf(string? name) => name switch { Background => 2, Middleground => 1, _ => 0 };
}
