using Everglow.World;

namespace Everglow.Fight;

/// <summary>Clears away what flies and what has landed when the player goes elsewhere.</summary>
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
    }
}
