using Everglow.Engine.Text;

namespace Everglow.Forge;

/// <summary>Shows the zoom of a graph.</summary>
[LooksOnly]
public sealed class ZoomPill : Component
{
    [Required] public NodeGraph graph = null!;
    [Required] public TextLabel label = null!;

    static readonly string[] texts = [.. Enumerable.Range(0, 201).Select(static percent => $"{percent}%")];

    int shown = -1;

    protected override void OnLateUpdate()
    {
        int percent = (int)MathF.Round(graph.Zoom * 100);
        if (shown == percent) return;
        shown = percent;
        label.Text = texts[percent];
    }
}
