using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>Moves a mark between two points, by the share of a value.</summary>
public sealed class UIBarManager : Component
{
    [Required] public SceneObject empty = null!, full = null!, bar = null!;

    /// <param name="percent">The value.</param>
    /// <param name="max">The maximum; -1 for the player's level.</param>
    public void BarPos(float percent, float max)
    {
        if (max == -1) max = Entity.mainPlayer?.Level ?? 0;
        var (from, to) = (empty.Transform.WorldPosition, full.Transform.WorldPosition);
        bar.Transform.WorldPosition = max == 0 ? from : from + (to - from) * (percent / max);
    }
}
