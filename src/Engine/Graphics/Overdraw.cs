using System.Runtime.CompilerServices;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Limits how often archives may paint over the screen, since the time that this takes cannot be measured here.</summary>
static class Overdraw
{
    /// <summary>How many times they may fill the view. The places of the game need less than a tenth of it.</summary>
    const float Most = 100;
    /// <summary>The share of the view below which a single thing, such as a part of a figure, is always drawn.</summary>
    const float Least = 0.01f;
    /// <summary>Quads of a picture. A crowded town has less than a tenth of them.</summary>
    const int MostQuads = 200_000;

    static float left = Most, perView;

    /// <summary>A new picture begins.</summary>
    public static void Begin() => left = Most;

    /// <summary>What is drawn now fills this part of the world.</summary>
    public static void Look(Rect view) => perView = 1 / MathF.Max(view.Width * view.Height, 1e-6f);

    /// <summary>Whether the picture has so many quads that it gets no more lines and tiles, which may have any number of them.</summary>
    public static bool IsFull(Painter painter)
    {
        if (painter.QuadCount < MostQuads) return false;
        if (Host.Current.Stopped.Add(nameof(IsFull))) Log.Error("some lines and tiles are not drawn: there are too many");
        painter.Recorder = null;        // what is drawn as it was before must be whole
        return true;
    }

    /// <summary>Whether something of that size may be drawn.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool Takes(Renderer it, Rect bounds) => bounds.Width * bounds.Height * perView < Least || TakesLarge(it, bounds);

    static bool TakesLarge(Renderer it, Rect bounds) =>
        it is ParticleSystem || !it.Object.IsOfArchive || Use(it, bounds.Width * bounds.Height);

    /// <summary>Counts something of an archive that covers such an area.</summary>
    public static bool Use(Renderer it, float area)
    {
        if (left <= 0)
        {
            if (Host.Current.Stopped.Add(nameof(Overdraw))) Log.Error($"{Host.PlaceOf(it)} is not drawn: too much covers the screen");
            return false;
        }
        left -= MathF.Min(area * perView, 1);
        return true;
    }
}
