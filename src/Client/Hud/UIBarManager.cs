namespace Everglow.Hud;

/// <summary>Puts a marker between two places, by how much there is of something.</summary>
public sealed class UIBarManager : Component
{
    [Required] public Transform empty = null!, full = null!, bar = null!;

    /// <param name="max">-1 for the player's level.</param>
    public void BarPos(float percent, float max)
    {
        if (max == -1) max = Entity.mainPlayer?.Level ?? 1;
        var way = full.WorldPosition - empty.WorldPosition;
        bar.WorldPosition = way.Length() <= 1e-5f || max == 0 ? empty.WorldPosition : empty.WorldPosition + way * (percent / max);
    }
}
