using System.Buffers;
using System.Numerics;

namespace Everglow.Engine.Graphics;

/// <summary>Quads as they were drawn once, to draw them again somewhere else.</summary>
sealed class Drawing
{
    readonly record struct Run(Material? Material, MaterialValues? Overrides, Texture Texture, int End);

    readonly List<Run> runs = [];
    Vertex[] corners = [];              // borrowed: the next drawing may be much smaller
    int count;
    Matrix3x2 first, back;

    public void Clear()
    {
        runs.Clear();
        Borrow(0);
    }

    /// <summary>Forgets the old quads; the new ones belong to an object that stands there.</summary>
    public void Begin(in Matrix3x2 place)
    {
        Clear();
        first = place;
        if (!Matrix3x2.Invert(place, out back)) back = Matrix3x2.Identity;
    }

    public void Add(Material? material, MaterialValues? overrides, Texture texture, in Matrix3x2 place, ReadOnlySpan<Vertex> quads)
    {
        if (count + quads.Length > corners.Length) Borrow(count + quads.Length);
        foreach (var corner in quads)
        {
            var at = Vector2.Transform(new(corner.X, corner.Y), place);
            corners[count++] = corner with { X = at.X, Y = at.Y };
        }
        var run = new Run(material, overrides, texture, count);
        if (runs.Count > 0 && runs[^1] with { End = count } == run) runs[^1] = run;
        else runs.Add(run);
    }

    void Borrow(int size)
    {
        var larger = size > 0 ? ArrayPool<Vertex>.Shared.Rent(size) : [];
        count = Math.Min(count, size);
        corners.AsSpan(0, count).CopyTo(larger);
        if (corners.Length > 0) ArrayPool<Vertex>.Shared.Return(corners);
        corners = larger;
    }

    /// <summary>Draws the quads again, now that their object stands there.</summary>
    public void Draw(Painter painter, in Matrix3x2 place)
    {
        var moved = place == first ? Matrix3x2.Identity : back * place;
        int from = 0;
        foreach (var run in runs)
        {
            if (!run.Texture.IsDead)
            {
                painter.Use(run.Material, run.Overrides);
                painter.Quads(moved, corners.AsSpan(from..run.End), run.Texture);
            }
            from = run.End;
        }
    }
}
