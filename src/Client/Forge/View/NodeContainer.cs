namespace Everglow.Forge;

/// <summary>Shows those nodes of a graph that are in view.</summary>
[LooksOnly]
public sealed class NodeContainer : Component
{
    /// <summary>How far plugs and shadows reach beyond a node.</summary>
    const float Rim = 16;

    [Required] public NodeGraph graph = null!;
    [Required] public Template node = null!;

    readonly Dictionary<Node, TemplateNode> views = [];
    readonly List<TemplateNode> spare = [];

    protected override void OnEnabled()
    {
        Hear(graph.Signals.OnNodePointerDownEvent, press => BringToFront(press.Node));
        Hear(graph.Selection.Changed, BringToFront);
    }

    protected override void OnLateUpdate()
    {
        foreach (var (shown, view) in views)
        {
            if (shown.IsAlive) continue;
            views.Remove(shown);
            view.Object.IsActive = false;
            spare.Add(view);
        }
        var seen = graph.Seen;
        seen = new(seen.X - Rim, seen.Y - Rim, seen.Width + 2 * Rim, seen.Height + 2 * Rim);
        // One more in each frame, so that they are there when the view moves.
        bool isIdle = true;
        for (int i = 0; i < graph.Nodes.Count; i++)
        {
            var next = graph.Nodes[i];
            bool isSeen = next.Area.Overlaps(seen);
            if (!views.TryGetValue(next, out var view))
            {
                if (!isSeen && !isIdle) continue;
                isIdle = false;
                view = views[next] = Take();
                view.Show(next);
            }
            // The pointer loses what is switched off while it is dragged.
            if (isSeen || !graph.IsDragging) view.Object.IsActive = isSeen;
        }
    }

    TemplateNode Take()
    {
        if (spare.Count == 0) return node.Instantiate(Transform).Get<TemplateNode>()!;
        var view = spare[^1];
        spare.RemoveAt(spare.Count - 1);
        return view;
    }

    void BringToFront(Node? chosen)
    {
        if (chosen != null && views.TryGetValue(chosen, out var view)) view.Transform.Index = int.MaxValue;
    }
}
