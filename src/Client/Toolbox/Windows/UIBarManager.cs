using Everglow.Entities;

namespace Everglow.Toolbox;

/// <summary>Moves a mark between two points, as far as a value has come.</summary>
public sealed class UIBarManager : Component
{
    [Required] public SceneObject empty = null!, full = null!, bar = null!;

    /// <param name="percent">The value.</param>
    /// <param name="max">Its end; -1 for the player's level.</param>
    public void BarPos(float percent, float max)
    {
        if (max == -1) max = Entity.mainPlayer?.Level ?? 0;
        var (from, to) = (empty.Transform.WorldPosition, full.Transform.WorldPosition);
        bar.Transform.WorldPosition = max == 0 ? from : from + (to - from) * (percent / max);
    }
}
