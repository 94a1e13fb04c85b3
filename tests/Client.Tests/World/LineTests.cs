using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>Dashed lines, threads, and the light that runs over a title.</summary>
public sealed class LineTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly List<string> warnings = [];

    public LineTests() => Log.Written.Add(Hear);

    public void Dispose() => Log.Written.Remove(Hear);

    void Hear(LogLine line)
    {
        if (line.Level == LogLevel.Warning) warnings.Add(line.Text);
    }

    static SceneObject At(float x, float y, Transform? parent = null)
    {
        var it = new SceneObject("end", parent);
        it.Transform.WorldPosition = new(x, y, 0);
        return it;
    }

    static DashedLineConnection Line(float length, params DashedLineConnection.CurvePoint[] bends)
    {
        var it = new SceneObject("line") { IsActive = false };
        var line = it.Add<DashedLineConnection>();
        (line.startPoint, line.endPoint, line.curvePoints) = (At(0, 0), At(length, 0), [.. bends]);
        it.IsActive = true;
        return line;
    }

    /// <summary>Its corners as they are drawn, four for each dash.</summary>
    static List<Vertex> Drawn(DashedLineConnection line)
    {
        line.Draw(Painter.Current, Color.White);
        return line.Mesh.Vertices;
    }

    [Theory]
    [InlineData(100, 92, 1)]
    [InlineData(90, 90, 10 / 12f)]
    public void The_last_dash_ends_with_the_line(float length, float end, float share)
    {
        var corners = Drawn(Line(length));
        Assert.Equal([0, 20, 40, 60, 80], corners.Where(static (_, i) => i % 4 == 0).Select(static it => MathF.Round(it.X, 3)));
        Assert.Equal((end, share), (corners[^1].X, corners[^1].U));
    }

    [Fact]
    public void A_line_bends_through_its_points_in_their_order_along_it()
    {
        DashedLineConnection.CurvePoint near = new() { factor = 1, height = -0.5f }, far = new() { factor = -1, height = 0.5f };
        var corners = Drawn(Line(100, far, near));
        Assert.Equal(corners, Drawn(Line(100, near, far)));
        Assert.Contains(corners, static it => Vector2.Distance(new(it.X, it.Y), new(25, 50)) < 12);
        Assert.Equal(new(50, 50), DashedLineConnection.CurvePointPosition(1, 0, Vector2.Zero, new(100, 0)));
    }

    [Fact]
    public void A_line_keeps_its_place_until_it_is_refreshed_and_knows_four_states()
    {
        var line = Line(100);
        line.endPoint!.Transform.Position = new(40, 0, 0);
        line.ChangeState(2);
        Assert.Equal((20, line.availableColor.Packed), (Drawn(line).Count, Drawn(line)[0].Color));
        line.Refresh();
        Assert.Equal(8, Drawn(line).Count);
        line.ChangeState(7);
        Assert.Equal(DashedLineConnection.LineState.Available, line.State);
        Assert.Contains("there's no state 7", Assert.Single(warnings));
    }

    [Fact]
    public void A_thread_reaches_from_point_to_point_and_says_once_why_it_cannot()
    {
        var it = new SceneObject("thread");
        it.Transform.Scale = new(1, 2, 1);
        var picture = it.Add<SpriteRenderer>();
        picture.Mode = DrawMode.Tiled;
        picture.Sprite = new(new(10, 20), new(0, 0, 10, 20), new(0.5f, 0), 100);
        var thread = it.Add<SpiderWebLine>();
        (thread.startPoint, thread.endPoint) = (At(5, 1), At(2, 1));
        host.RunFrame(0.02f);
        Assert.Equal(new(0.1f, 1.5f), picture.Size);
        Assert.True(Vector2.Distance(new(5, 1), it.Transform.ToWorld(default)) < 0.001f);
        Assert.True(Vector2.Distance(new(2, 1), it.Transform.ToWorld(new(0, 1.5f))) < 0.001f);

        thread.endPoint = At(0, 0, it.Transform);
        for (int i = 0; i < 3; i++) host.RunFrame(0.02f);
        Assert.Contains("one of its children", Assert.Single(warnings));
    }

    [Fact]
    public void Light_runs_over_a_title_at_intervals()
    {
        var it = new SceneObject("title");
        var text = it.Add<WorldText>();
        (text.Text, text.Font, text.Size, text.Color) = ("Tallowby", Library.Load<Font>("Fonts/Title"), 60, new(0.5f, 0, 0, 0.5f));
        it.Add<TMPShineSweep>();
        List<string> seen = [];
        for (int i = 0; i < 80; i++)
        {
            host.RunFrame(0.05f);
            string now = text.Shade == null ? "plain" : "light";
            if (seen.LastOrDefault() != now) seen.Add(now);
            // Half-way over the text, 0.9 s after the beginning and every 3 s from then on.
            if (i is not (17 or 77)) continue;
            var area = text.Layout.Bounds;
            var middle = text.Shade!(new(area.Center.X + area.Height * 0.2f, area.Y), text.Color);
            Assert.True(middle is { R: > 0.9f, G: > 0.85f, A: 0.5f });
            Assert.Equal(text.Color, text.Shade(area.Min, text.Color));
        }
        Assert.Equal(["plain", "light", "plain", "light"], seen);
    }
}
