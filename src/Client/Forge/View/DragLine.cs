using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Forge;

/// <summary>Draws the link that staff are dragging, from its plug to the pointer.</summary>
[LooksOnly]
public sealed class DragLine : LineMeshGraphic
{
    const float Width = 2.5f;
    const int Parts = 60;

    [Required] public NodeGraph graph = null!;

    SocketOutput? shown;

    protected override void OnLateUpdate()
    {
        if (shown != null || graph.DraggedFrom != null) Rebuild();
        shown = graph.DraggedFrom;
    }

    protected override void Build(MeshBuilder mesh)
    {
        if (graph.DraggedFrom is not { } output) return;
        var pointer = graph.PointAt(InputManager.MousePosition);
        Span<Vector2> points = stackalloc Vector2[Parts];
        for (int i = 0; i < Parts; i++) points[i] = QuadraticCurve(output.Point, output.Handle, pointer, i / (Parts - 1f));
        StrokeDashed(mesh, points, DragLineColor(output), BezierCurveDrawer.WidthAt(Rect, Width));
    }

    static Color DragLineColor(SocketOutput output) => output.HandleColor ?? ConnectorView.ColorFor(output.Type);
}
