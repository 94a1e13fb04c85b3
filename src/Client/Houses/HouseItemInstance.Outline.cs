using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;

namespace Everglow.Houses;

// The area in which the pointer finds it: inside the outline of its picture, or its whole rectangle where there is none.
public sealed partial class HouseItemInstance
{
    /// <summary>From this on a pixel counts as part of the picture.</summary>
    const byte AlphaThreshold = 128;
    /// <summary>In pixels.</summary>
    const float SimplifyTolerance = 1.5f;

    /// <summary>The eight neighbours of a pixel, from the right one round over the upper ones.</summary>
    static readonly (int X, int Y)[] neighbours = [(1, 0), (1, 1), (0, 1), (-1, 1), (-1, 0), (-1, -1), (0, -1), (1, -1)];
    static readonly Dictionary<Sprite, Task<PolygonPath[]>> outlineCache = [];
    static readonly Dictionary<Texture, Task<byte[]>> opacity = [];

    public static void ClearOutlineCache()
    {
        outlineCache.Clear();
        opacity.Clear();
    }

    /// <summary>Takes the rectangle until the outline is found, which other threads do once for each picture.</summary>
    async void ApplyOutline()
    {
        if (sr.Sprite is not { } sprite) return;
        if (!outlineCache.TryGetValue(sprite, out var outline))
        {
            var (picture, area) = (sprite.Texture, sprite.Area);
            if (!opacity.TryGetValue(picture, out var read)) opacity[picture] = read = Task.Run(picture.ReadOpacity);
            outlineCache[sprite] = outline = Task.Run(async () => TraceSpriteOutline(sprite, await read));
        }
        if (!outline.IsCompleted) col.Paths = BoxOutline(sprite);
        try
        {
            var paths = await outline;
            if (this.IsAlive() && sr.Sprite == sprite) col.Paths = paths.Length > 0 ? paths : BoxOutline(sprite);
        }
        catch (Exception error) when (error is FormatException or IOException)
        {
            Log.Warning($"the picture \"{sprite.Name}\" has no outline: {error.Message}");
        }
    }

    static PolygonPath[] BoxOutline(Sprite sprite)
    {
        var box = sprite.Local;
        return [new() { Points = [box.Min, new(box.Max.X, box.Y), box.Max, new(box.X, box.Max.Y)] }];
    }

    /// <summary>The outer border of each shape in a picture, in the units of its object; none where nothing is opaque.</summary>
    /// <param name="opacity">That of the whole texture, the lowest row first.</param>
    internal static PolygonPath[] TraceSpriteOutline(Sprite sprite, byte[] opacity)
    {
        var (area, stride) = (sprite.Area, sprite.Texture.Width);
        if (area.Width <= 2 || area.Height <= 2) return [];
        bool IsOpaque(int x, int y) =>
            x >= 0 && x < area.Width && y >= 0 && y < area.Height && opacity[(area.Y + y) * stride + area.X + x] >= AlphaThreshold;
        var (paths, visited) = (new List<PolygonPath>(), new bool[area.Width * area.Height]);
        var pivot = sprite.Pivot * new Vector2(area.Width, area.Height);
        for (int y = 0; y < area.Height; y++)
            for (int x = 0; x < area.Width; x++)
            {
                if (visited[y * area.Width + x] || !IsOpaque(x, y)) continue;
                FloodFillMark(x, y, area, IsOpaque, visited);
                var points = RDP(TraceComponent(x, y, area, IsOpaque)).ConvertAll(point => (point - pivot) / sprite.PixelsPerUnit);
                // A shape in the hole of another one is inside its outline already, and a second line would cut it out.
                if (points.Count > 2 && !paths.Exists(path => IsInside(points[0], path.Points))) paths.Add(new() { Points = [.. points] });
            }
        return [.. paths];
    }

    /// <summary>Walks once around a shape, beginning at its lowest pixel.</summary>
    static List<Vector2> TraceComponent(int startX, int startY, RectInt area, Func<int, int, bool> isOpaque)
    {
        var points = new List<Vector2> { new(startX + 0.5f, startY + 0.5f) };
        var (x, y, from) = (startX, startY, 4);
        for (int steps = 8 * area.Width * area.Height; steps > 0; steps--)
        {
            int way = from;
            for (int turn = 1; turn <= 8; turn++)
            {
                way = (from + turn) % 8;
                if (isOpaque(x + neighbours[way].X, y + neighbours[way].Y)) break;
                if (turn == 8) return points;
            }
            (x, y, from) = (x + neighbours[way].X, y + neighbours[way].Y, (way + 4) % 8);
            points.Add(new(x + 0.5f, y + 0.5f));
            if ((x, y) == (startX, startY)) break;
        }
        return points;
    }

    static void FloodFillMark(int startX, int startY, RectInt area, Func<int, int, bool> isOpaque, bool[] visited)
    {
        var open = new Queue<(int X, int Y)>([(startX, startY)]);
        visited[startY * area.Width + startX] = true;
        while (open.TryDequeue(out var at))
            foreach (var way in neighbours)
            {
                var (x, y) = (at.X + way.X, at.Y + way.Y);
                if (!isOpaque(x, y) || visited[y * area.Width + x]) continue;
                visited[y * area.Width + x] = true;
                open.Enqueue((x, y));
            }
    }

    /// <summary>Leaves out the points that hardly bend the line (Ramer, Douglas and Peucker).</summary>
    static List<Vector2> RDP(List<Vector2> points)
    {
        bool[] kept = new bool[points.Count];
        kept[0] = kept[^1] = true;
        var open = new Stack<(int From, int To)>([(0, points.Count - 1)]);
        while (open.TryPop(out var part))
        {
            var (farthest, most) = (-1, SimplifyTolerance);
            for (int i = part.From + 1; i < part.To; i++)
            {
                float distance = PerpDistance(points[i], points[part.From], points[part.To]);
                if (distance > most) (farthest, most) = (i, distance);
            }
            if (farthest < 0) continue;
            kept[farthest] = true;
            open.Push((part.From, farthest));
            open.Push((farthest, part.To));
        }
        return [.. points.Where((_, i) => kept[i])];
    }

    static float PerpDistance(Vector2 point, Vector2 from, Vector2 to)
    {
        var (line, off) = (to - from, point - from);
        float length = line.Length();
        return length < 0.000001f ? off.Length() : MathF.Abs(line.X * off.Y - line.Y * off.X) / length;
    }

    static bool IsInside(Vector2 point, Vector2[] path)
    {
        bool isInside = false;
        for (int i = 0, j = path.Length - 1; i < path.Length; j = i++)
        {
            var (a, b) = (path[i], path[j]);
            if (a.Y > point.Y != b.Y > point.Y && point.X < a.X + (point.Y - a.Y) / (b.Y - a.Y) * (b.X - a.X)) isInside = !isInside;
        }
        return isInside;
    }
}
