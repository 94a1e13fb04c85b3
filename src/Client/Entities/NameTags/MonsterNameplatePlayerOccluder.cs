using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Entities;

/// <summary>Hides a monster's name while it would cover a player.</summary>
[RunOrder(1)]
public sealed class MonsterNameplatePlayerOccluder : Component
{
    /// <summary>The distance in pixels that it keeps from players.</summary>
    public float padding = 8;

    CanvasGroup group = null!;
    TextLabel? text;

    protected override void OnCreated()
    {
        group = Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
        text = Object.Get<TextLabel>();
        (group.Interactable, group.BlocksPointer) = (false, false);
    }

    protected override void OnLateUpdate()
    {
        if (Transform is not UiRect { RootCanvas: { } canvas } rect) return;
        var area = rect.Area;
        // The plate is as wide as the longest name; only the letters cover anybody.
        var free = new Vector2(text == null ? 0 : MathF.Max(0, area.Width - text.PreferredWidth) / 2, 0);
        Vector2 lower = canvas.WorldToScreen(rect.ToWorld(area.Min + free)) - new Vector2(padding),
            upper = canvas.WorldToScreen(rect.ToWorld(area.Max - free)) + new Vector2(padding);
        group.Alpha = MonsterNameplateOcclusionManager.OverlapsAnyPlayer(Rect.FromCorners(lower, upper)) ? 0 : 1;
    }
}
