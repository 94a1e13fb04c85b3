using System.Numerics;
using System.Runtime.InteropServices;

namespace Everglow.Engine.Graphics;

/// <summary>Quads as they were drawn once, to draw them again somewhere else.</summary>
sealed class Drawing
{
    readonly record struct Run(Material? Material, MaterialValues? Overrides, Texture Texture, int End);

    const int MostSpare = 512;          // corners of a forgotten drawing that keep their memory for the next one

    readonly List<Run> runs = [];
    readonly List<Vertex> corners = [];
    Matrix3x2 first, back;

    public void Clear()
    {
        runs.Clear();
        corners.Clear();
        if (corners.Capacity > MostSpare) corners.Capacity = 0;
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
        foreach (var corner in quads)
        {
            var at = Vector2.Transform(new(corner.X, corner.Y), place);
            corners.Add(corner with { X = at.X, Y = at.Y });
        }
        var run = new Run(material, overrides, texture, corners.Count);
        if (runs.Count > 0 && runs[^1] with { End = corners.Count } == run) runs[^1] = run;
        else runs.Add(run);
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
                painter.Quads(moved, CollectionsMarshal.AsSpan(corners)[from..run.End], run.Texture);
            }
            from = run.End;
        }
    }
}
