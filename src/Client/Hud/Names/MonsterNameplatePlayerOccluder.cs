using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>Hides a monster's name while it would lie on a player.</summary>
public sealed class MonsterNameplatePlayerOccluder : Component
{
    /// <summary>Pixels around the name that count as well.</summary>
    public float padding = 8;

    CanvasGroup? canvasGroup;

    protected override void OnCreated()
    {
        canvasGroup = Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
        (canvasGroup.Interactable, canvasGroup.BlocksPointer) = (false, false);
    }

    protected override void OnLateUpdate()
    {
        if (MonsterNameplateOcclusionManager.Instance is not { } manager || canvasGroup == null) return;
        manager.UpdateRects();
        if (manager.View is not { } view) return;
        Span<Vector3> corners = stackalloc Vector3[4];
        ((UiRect)Transform).Corners(corners);
        Vector3 low = view.WorldToScreen(corners[0]), high = view.WorldToScreen(corners[2]);
        canvasGroup.Alpha = MonsterNameplateOcclusionManager.OverlapsAnyPlayer(new(low.X - padding, low.Y - padding, high.X - low.X + 2 * padding, high.Y - low.Y + 2 * padding)) ? 0 : 1;
    }
}
