using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Fight;

// The player's targets, and whether they are in range.
public sealed partial class Combat
{
    const float Beyond = 0.05f;

    int tabTargetIndex, tabTargetCount;

    /// <summary>Hostile monsters in the camera's view, the nearest first. One that only waits for the last blow to be shown is no target
    /// any more.</summary>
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
        // After one is defeated, the next is the nearest again.
        if (Entity.mainPlayer!.target == null || found.Count != tabTargetCount) tabTargetIndex = 0;
        tabTargetCount = found.Count;
        Entity.mainPlayer!.setTarget(found[tabTargetIndex++ % found.Count]);
    }

    public void ClearTarget()
    {
        if (Entity.mainPlayer is not { target: not null } player) return;
        tabTargetIndex = 0;
        player.target = null;
    }

    /// <summary>Whether an entity is in the camera's view, or almost; by default the player's target.</summary>
    public bool isTargetInCamera(Entity? entity)
    {
        if ((entity ?? Entity.mainPlayer?.target)?.eGO.OrNull() is not { } it || Camera.Main is not { } camera) return false;
        var place = camera.WorldToView(it.Transform.WorldPosition);
        return place is { X: > -Beyond and < 1 + Beyond, Y: > -Beyond and < 1 + Beyond, Z: > 0 };
    }

    /// <summary>The horizontal distance between the feet of two entities.</summary>
    public static float getRangeDistance(Entity? a, Entity? b) => Gap(a, b).X;
    /// <summary>The vertical distance between the feet of two entities.</summary>
    public static float getRangeDistanceVertical(Entity? a, Entity? b) => Gap(a, b).Y;

    static Vector2 Gap(Entity? a, Entity? b) =>
        a?.eGO.IsAlive() == true && b?.eGO.IsAlive() == true ? a.Footprint.GapTo(b.Footprint) : default;

    public static bool isTargetInRange(Entity? source, Entity? target, float hRange, float vRange) =>
        source?.eGO.IsAlive() == true && target?.eGO.IsAlive() == true
        && Gap(source, target) is var gap && hRange >= gap.X && vRange >= gap.Y;
}

/// <summary>Sorts by the distance to the caster; at the same distance, those in front of him come first.</summary>
public sealed class TargetDistanceComparer(Entity caster) : IComparer<Entity>
{
    readonly Vector3 casterPos = caster.eGO.OrNull()?.Transform.Position ?? default;

    public int Compare(Entity? a, Entity? b)
    {
        int order = Away(a).CompareTo(Away(b));
        return order != 0 ? order : NodeRange.isInSight(caster, b).CompareTo(NodeRange.isInSight(caster, a));
    }

    /// <summary>Who has no figure comes last.</summary>
    float Away(Entity? it) => it?.eGO.OrNull() is { } own ? Vector3.Distance(own.Transform.Position, casterPos) : float.PositiveInfinity;
}
