using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Entities;

/// <summary>Hides a monster's name while it would cover a player.</summary>
[RunOrder(1)]
public sealed class MonsterNameplatePlayerOccluder : Component
{
    /// <summary>The distance in pixels that it keeps from players.</summary>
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
