using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Entities;

/// <summary>Takes a monster's name out of the picture while it would lie on a player.</summary>
[RunOrder(1)]
public sealed class MonsterNameplatePlayerOccluder : Component
{
    /// <summary>Pixels that it keeps away from players.</summary>
    public float padding = 8;

    CanvasGroup group = null!;

    protected override void OnCreated()
    {
        group = Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
        (group.Interactable, group.BlocksPointer) = (false, false);
    }

    protected override void OnLateUpdate()
    {
        if (Transform is not UiRect { RootCanvas: { } canvas } rect) return;
        var area = rect.Area;
        Vector2 lower = canvas.WorldToScreen(rect.ToWorld(area.Min)) - new Vector2(padding), upper = canvas.WorldToScreen(rect.ToWorld(area.Max)) + new Vector2(padding);
        group.Alpha = MonsterNameplateOcclusionManager.OverlapsAnyPlayer(Rect.FromCorners(lower, upper)) ? 0 : 1;
    }
}
