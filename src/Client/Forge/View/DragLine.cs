using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Forge;

/// <summary>Draws the link that staff are dragging, from its plug to the pointer.</summary>
[LooksOnly]
public sealed class DragLine : MeshGraphic
{
    const float Width = 2.5f;
    const int Parts = 60;

    [Required] public NodeGraph graph = null!;

    protected override void OnLateUpdate() => Rebuild();

    protected override void Build(MeshBuilder mesh)
    {
        if (graph.DraggedFrom is not { } output) return;
        var (a, b, c) = (output.Point, output.Handle, graph.PointAt(InputManager.MousePosition));
        Span<Vector2> points = stackalloc Vector2[Parts];
        for (int i = 0; i < Parts; i++)
        {
            float t = i / (Parts - 1f), u = 1 - t;
            points[i] = a * (u * u) + b * (2 * u * t) + c * (t * t);
        }
        var color = output.HandleColor ?? ConnectorView.ColorFor(output.Type);
        LineMesh.StrokeDashed(mesh, points, color, BezierCurveDrawer.WidthAt(Rect, Width));
    }
}
