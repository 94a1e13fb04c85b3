using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Draws one group at the depth of another, such as a part that hangs or moves by itself.</summary>
[LooksOnly, ForArchives]
public sealed class SortingGroupSync : Component
{
    public SortingGroup? targetSortingGroup, currentSortingGroup;

    protected override void OnUpdate()
    {
        if (targetSortingGroup.IsAlive() && currentSortingGroup.IsAlive()) currentSortingGroup.Order = targetSortingGroup.Order;
    }
}
