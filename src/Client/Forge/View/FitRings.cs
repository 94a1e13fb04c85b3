using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Puts rings around the plugs that take the dragged link, and around one under the pointer that does not.</summary>
[LooksOnly]
public sealed class FitRings : Component
{
    [Required] public NodeGraph graph = null!;
    [Required] public Image ring = null!;

    readonly List<Image> rings = [];
    int shown;

    protected override void OnLateUpdate()
    {
        int before = shown;
        shown = 0;
        for (int i = 0; i < graph.FitInputs.Count; i++) ShowRing(graph.FitInputs[i], SkillForgeTheme.Instance.fits);
        if (graph.RefusedInput is { } refused) ShowRing(refused, SkillForgeTheme.Instance.refused);
        for (int i = shown; i < before; i++) rings[i].Object.IsActive = false;
    }

    void ShowRing(SocketInput input, Color color)
    {
        if (shown == rings.Count) rings.Add(ring.Object.Clone(Transform).Get<Image>()!);
        var it = rings[shown++];
        (it.Object.IsActive, it.Color, it.Rect.Place) = (true, color, input.Point);
    }
}
