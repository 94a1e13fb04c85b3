using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Draws marks in the world for debugging.</summary>
public static class Debug
{
    static readonly List<(Vector2 From, Vector2 To, Color Color, float Width, double Until)> Lines = [];

    /// <summary>Draws a line over the main camera's image for some seconds; by default for one frame.</summary>
    /// <param name="width">In pixels.</param>
    public static void Line(Vector2 from, Vector2 to, Color color, float seconds = 0, float width = 1) =>
        Lines.Add((from, to, color, width, Host.Current.Clock.ExactUnscaled + seconds));

    internal static void Clear() => Lines.Clear();

    internal static void Draw(Painter painter, float pixel)
    {
        if (Lines.Count == 0) return;
        painter.Use(null);
        foreach (var (from, to, color, width, _) in Lines)
        {
            var way = to - from;
            float length = way.Length();
            if (length <= 0) continue;
            way /= length;
            painter.Quad(new(way.X, way.Y, -way.Y, way.X, from.X, from.Y), new(0, -pixel * width, length, pixel * width * 2), Texture.White,
                new(0, 0, 1, 1), color);
        }
    }

    internal static void Age()
    {
        for (int i = Lines.Count - 1; i >= 0; i--)
            if (Lines[i].Until <= Host.Current.Clock.ExactUnscaled) Lines.RemoveAt(i);
    }
}
