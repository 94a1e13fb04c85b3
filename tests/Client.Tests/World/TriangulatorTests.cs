using System.Numerics;
using Everglow.World;

namespace Everglow.Client.Tests.World;

public sealed class TriangulatorTests
{
    [Theory]
    [InlineData("0 0, 1 0, 1 1, 0 1", 2, 1)]
    [InlineData("0 1, 1 1, 1 0, 0 0", 2, 1)]
    [InlineData("0 0, 2 0, 2 1, 1 1, 1 2, 0 2", 4, 3)]              // the notch stays free
    [InlineData("0 0, 1 0, 2 0", 0, 0)]
    [InlineData("0 0, 1 0", 0, 0)]
    public void Triangles_cover_just_the_polygon_clockwise(string corners, int count, float area)
    {
        var points = corners.Split(", ").Select(static corner => corner.Split(' '))
            .Select(static at => new Vector2(float.Parse(at[0]), float.Parse(at[1]))).ToArray();
        var triangles = new Triangulator(points).Triangulate().Select(i => points[i]).Chunk(3).ToList();
        var areas = triangles.ConvertAll(static t => ((t[2].X - t[0].X) * (t[1].Y - t[0].Y) - (t[1].X - t[0].X) * (t[2].Y - t[0].Y)) / 2);
        Assert.Equal((count, area, true), (triangles.Count, areas.Sum(), areas.TrueForAll(static one => one > 0)));
    }
}
