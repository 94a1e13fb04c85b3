using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Fight;

// The player's targets, and whether they are in range.
public sealed partial class Combat
{
    const float Beyond = 0.05f;

    int tabTargetIndex, tabTargetCount;

    /// <summary>Hostile monsters in the camera's view, the nearest first. One that only waits for the last blow to be shown is no target any more.</summary>
    public List<Monster> GetTargetableMonstersByDistance()
    {
        if (Area.currentArea is not { } area || Entity.mainPlayer is not { } player) return [];
        var found = area.GetMonstersInFrame(player.Frame);
        found.RemoveAll(it => it is not { isHostile: true, IsDefeated: false } || !isTargetInCamera(it));
        found.Sort(new TargetDistanceComparer(player));
        return found;
    }

    public Monster? GetNearestTargetableMonster() => GetTargetableMonstersByDistance().FirstOrDefault();

    /// <summary>Targets one monster after the other, from the nearest outwards.</summary>
    public void TabFindTarget()
    {
        var found = GetTargetableMonstersByDistance();
        if (found.Count == 0) return;
        if (Entity.mainPlayer!.target == null) tabTargetIndex = 0;         // the last one is defeated: the next is the nearest again
        if (found.Count != tabTargetCount) (tabTargetIndex, tabTargetCount) = (0, found.Count);
        Entity.mainPlayer!.setTarget(found[tabTargetIndex++ % found.Count]);
    }

    public void ClearTarget()
    {
        if (Entity.mainPlayer is not { target: not null } player) return;
        tabTargetIndex = 0;
        player.target = null;
    }

    /// <summary>Whether an entity is in the camera's view, or almost; by default the player's target.</summary>
    public bool isTargetInCamera(Entity? entity) => (entity ?? Entity.mainPlayer?.target)?.eGO.OrNull() is { } it && Camera.Main is { } camera
        && camera.WorldToView(it.Transform.WorldPosition) is { X: > -Beyond and < 1 + Beyond, Y: > -Beyond and < 1 + Beyond, Z: > 0 };

    /// <summary>The horizontal distance between the feet of two entities.</summary>
    public static float getRangeDistance(Entity? a, Entity? b) => a?.eGO.IsAlive() == true && b?.eGO.IsAlive() == true
        ? MathF.Max(0, MathF.Abs(b.GetFootprintLocalPosition().X - a.GetFootprintLocalPosition().X) - (a.GetFootprintWidth() + b.GetFootprintWidth()) / 2) : 0;

    /// <summary>The vertical distance between the feet of two entities.</summary>
    public static float getRangeDistanceVertical(Entity? a, Entity? b) => a?.eGO.IsAlive() == true && b?.eGO.IsAlive() == true
        ? MathF.Max(0, MathF.Abs(b.GetFootprintLocalPosition().Y - a.GetFootprintLocalPosition().Y) - (a.GetFootprintHeight() + b.GetFootprintHeight()) / 2) : 0;

    public static bool isTargetInRange(Entity? source, Entity? target, float h, float v) =>
        source?.eGO.IsAlive() == true && target?.eGO.IsAlive() == true && h >= getRangeDistance(source, target) && v >= getRangeDistanceVertical(source, target);
}

/// <summary>Sorts by the distance to the caster; at the same distance, those in front of him come first.</summary>
public sealed class TargetDistanceComparer(Entity caster) : IComparer<Entity>
{
    readonly System.Numerics.Vector3 casterPos = caster.eGO.OrNull()?.Transform.Position ?? default;

    public int Compare(Entity? a, Entity? b)
    {
        var (first, second) = (a?.eGO.OrNull(), b?.eGO.OrNull());
        if (first == null || second == null) return (first == null ? 1 : 0) - (second == null ? 1 : 0);
        int order = System.Numerics.Vector3.Distance(first.Transform.Position, casterPos).CompareTo(System.Numerics.Vector3.Distance(second.Transform.Position, casterPos));
        return order != 0 ? order : NodeRange.isInSight(caster, b).CompareTo(NodeRange.isInSight(caster, a));
    }
}
