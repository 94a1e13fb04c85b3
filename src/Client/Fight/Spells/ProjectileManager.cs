using Everglow.World;

namespace Everglow.Fight;

/// <summary>Removes all projectiles, impacts and numbers when the player leaves the cell.</summary>
public sealed class ProjectileManager : Component
{
    protected override void OnEnabled()
    {
        Hear(Area.changingMaps, Clear);
        Hear(MapCell.OnChangeCellStart, Clear);
    }

    void Clear()
    {
        foreach (var effect in Transform.Children.ToArray())
            if (effect.Object.Get<FollowEntity>() == null) effect.Object.Destroy();
        foreach (var text in Landmarks.HudCanvas?.Transform.Children.ToArray() ?? [])
            if (text.Object.Get<BattleTextBouncer>() is { isPlaying: true }) text.Object.Destroy();
    }
}
