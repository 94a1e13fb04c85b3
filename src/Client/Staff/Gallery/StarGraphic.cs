/*
 * Draws a fan of 14 triangles around a white middle; its rim alternates between tips at full
 * radius and notches at half of it.
 */
using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>A star drawn as a mesh.</summary>
public sealed class StarGraphic : MeshGraphic
{
    const int Points = 7;

    protected override void Build(MeshBuilder mesh)
    {
        var middle = Rect.Area.Center;
        float size = MathF.Min(Rect.Area.Width, Rect.Area.Height) / 2;
        int center = mesh.Add(middle, Engine.Core.Color.White);
        for (int i = 0; i < Points * 2; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / Points);
            mesh.Add(middle + new Vector2(sin, cos) * size * (i % 2 == 0 ? 1 : 0.5f),
                Engine.Core.Color.FromRgba(i % 2 == 0 ? 0xffd24aff : 0xc2410cff));
        }
        // Relies on the rim's vertices directly following the center one. The remainder joins the
        // last of them, i = 13, to the first.
        for (int i = 0; i < Points * 2; i++) mesh.Triangle(center, center + 1 + i, center + 1 + (i + 1) % (Points * 2));
    }
}
