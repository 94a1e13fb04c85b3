using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>A map of the whole graph, with a frame around the visible part. Pressing it moves the view there.</summary>
[LooksOnly]
public sealed class MinimapPanel : MeshGraphic, IPointerDown, IPointerUp, IDrag
{
    const float Margin = 8, SmallestBlock = 4, BlockMix = 0.4f, LineWidth = 1, LineAlpha = 0.45f;

    [Required] public NodeGraph graph = null!;
    [Required] public UiRect frame = null!;

    /// <summary>The part of the graph that it shows. It stays as it is while the pointer is held.</summary>
    Rect map;
    bool isHeld;

    float Scale => MathF.Min((Rect.Size.X - 2 * Margin) / map.Width, (Rect.Size.Y - 2 * Margin) / map.Height);

    protected override void OnEnabled()
    {
        Hear(graph.Edited, MarkDirty);
        MarkDirty();
    }

    protected override void OnDisabled() => isHeld = false;

    void MarkDirty() => Rebuild();

    protected override void OnLateUpdate()
    {
        if (graph.IsDragging) MarkDirty();
        frame.Object.IsActive = graph.Nodes.Count > 0;
        if (graph.Nodes.Count > 0) UpdateViewport(graph.Seen);
    }

    void UpdateViewport(Rect seen)
    {
        var before = map;
        if (!isHeld) map = ComputeNodeBounds().Including(seen);
        if (map != before) MarkDirty();
        frame.Place = MapToMinimap(seen.Center) - Rect.Area.Center;
        frame.SizeDelta = seen.Size * Scale;
    }

    Rect ComputeNodeBounds()
    {
        var bounds = graph.Nodes[0].Area;
        for (int i = 1; i < graph.Nodes.Count; i++) bounds = bounds.Including(graph.Nodes[i].Area);
        float room = MathF.Max(0.15f * MathF.Max(bounds.Width, bounds.Height), 100);
        return new(bounds.X - room, bounds.Y - room, bounds.Width + 2 * room, bounds.Height + 2 * room);
    }

    Vector2 MapToMinimap(Vector2 point) => (point - map.Center) * Scale + Rect.Area.Center;

    protected override void Build(MeshBuilder mesh)
    {
        RebuildNodes(mesh);
        RebuildConnections(mesh);
    }

    void RebuildNodes(MeshBuilder mesh)
    {
        var theme = SkillForgeTheme.Instance;
        for (int i = 0; i < graph.Nodes.Count; i++)
        {
            var node = graph.Nodes[i];
            var half = Vector2.Max(node.Area.Size * Scale, new(SmallestBlock)) / 2;
            var middle = MapToMinimap(node.Area.Center);
            var color = Color.Lerp(theme.panel, SkillForgeTheme.Family(node.Kind.Family), BlockMix);
            mesh.Quad(middle - half, middle + half with { X = -half.X }, middle + half, middle + half with { Y = -half.Y }, color);
        }
    }

    void RebuildConnections(MeshBuilder mesh)
    {
        for (int i = 0; i < graph.AllConnections.Count; i++)
        {
            var link = graph.AllConnections[i];
            Vector2 from = MapToMinimap(link.output.Owner.Area.Center), to = MapToMinimap(link.input.Owner.Area.Center);
            if (from == to) continue;
            var side = Vector2.Normalize(new(from.Y - to.Y, to.X - from.X)) * (LineWidth / 2);
            mesh.Quad(from - side, from + side, to + side, to - side, SkillForgeTheme.Instance.minimapViewport.WithAlpha(LineAlpha));
        }
    }

    public void OnPointerDown(PointerEvent e)
    {
        isHeld = true;
        HandleMinimapClick(e);
    }

    public void OnDrag(PointerEvent e) => HandleMinimapClick(e);
    public void OnPointerUp(PointerEvent e) => isHeld = false;

    void HandleMinimapClick(PointerEvent e)
    {
        if (graph.Nodes.Count == 0 || !Rect.ScreenToLocal(e.Position, out var at)) return;
        graph.ShowPoint((at - Rect.Area.Center) / Scale + map.Center);
    }
}
