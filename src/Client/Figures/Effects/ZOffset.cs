/*
 * Keeps a shared list of entities sorted by height and turns each one's place in it into the order
 * of its SortingGroup. Entities register in OnStart and leave in OnDestroyed. In each late update
 * ZOffsetUpdater sorts the list, has every entity set its order from its new index, and then lets
 * Crowd share out turns. Static entities stay in the list but keep their order and scale.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Draws entities that stand lower on the screen in front of those that stand higher.</summary>
[ForArchives]
public sealed class ZOffset : Component
{
    public enum FACING { LEFT = -1, RIGHT = 1 }

    /// <summary>All entities, the highest first.</summary>
    public static List<ZOffset> Entities { get; } = [];

    /// <summary>
    /// Drawing orders by object name, filled by InitZs and given back to the renderers in
    /// OnDestroyed.
    /// </summary>
    readonly Dictionary<string, int> Zs = [];
    readonly List<Renderer> renderers = [];
    Transform? rootTransform;
    SortingGroup? sortingGroup;
    /// <summary>
    /// The place at the last sort. It can be out of date after entities were added or removed, so
    /// GetYOffset checks it before use.
    /// </summary>
    int index = -1;

    public bool IsStatic, isHouseItem;
    /// <summary>The difference between the orders of two neighbours.</summary>
    public int yModifier = 500;
    public int extraSortingOrder;
    public float yOffset;
    public FACING Facing = FACING.RIGHT;
    [CodeOnly] public int currentOffset { get; private set; }
    [CodeOnly] public float lastScale { get; private set; }
    [CodeOnly] public float initScale { get; private set; }

    /// <summary>
    /// A positive yOffset makes the entity count as standing lower, which puts it further in front.
    /// </summary>
    float Key => rootTransform.IsAlive() ? rootTransform.WorldPosition.Y - yOffset : 0;

    protected override void OnStart()
    {
        sortingGroup = Object.Get<SortingGroup>();
        if (sortingGroup == null)
        {
            var entity = Entity.Nearby(Object.Name);
            if (entity is not Player)
                Log.Warning($"Note to CONTENT TEAM: {entity?.Name ?? Object.Name} does not have a Sorting Group assigned. Please Add one");
            sortingGroup = Object.Add<SortingGroup>();
        }
        if (IsStatic && Object.Get<Walk>() is { } walk) (walk.IsStatic, walk.shouldFacePlayer) = (true, false);
        // Below a HumanoidAvatar the height is taken from the avatar's parent; if there is none,
        // from this object itself.
        rootTransform = Transform.Parent?.Object.Get<HumanoidAvatar>() != null ? Transform.Parent.Parent ?? Transform : Transform;
        initScale = Transform.Scale.Y;
        currentOffset = GetYOffset();
        SetSpriteRenderers();
        Reregister();
        if (IsStatic) return;
        foreach (var renderer in renderers)
            if (renderer is SpriteRenderer { SortingLayer: "BGFront" }) renderer.SortingLayer = "Default";
    }

    protected override void OnDestroyed()
    {
        removeEntity();
        foreach (var renderer in renderers)
            if (renderer.IsAlive() && Zs.TryGetValue(renderer.Object.Name, out int order)) renderer.Order = order;
    }

    public static void ClearList() => Entities.Clear();

    /// <summary>Sorts in place; the list is nearly sorted already, and neighbours at one height keep their order.</summary>
    public static void SortEntitiesByY()
    {
        for (int i = 1; i < Entities.Count; i++)
        {
            var it = Entities[i];
            float key = it.Key;
            int to = i;
            // The strict comparison stops at an equal key, which keeps neighbours at one height
            // from swapping and flickering.
            while (to > 0 && Entities[to - 1].Key < key)
            {
                Entities[to] = Entities[to - 1];
                to--;
            }
            Entities[to] = it;
        }
        // Stored after sorting so that GetYOffset need not search the list for each entity.
        for (int i = 0; i < Entities.Count; i++) Entities[i].index = i;
    }

    /// <summary>Furniture counts the entities above it; others use their index in the list.</summary>
    public int GetYOffset()
    {
        if (!isHouseItem)
        {
            // Index 2 gives 500 * 3 = 1500. An entity that is not in the list gets -1 from IndexOf
            // and so the order 0.
            bool isKnown = index >= 0 && index < Entities.Count && Entities[index] == this;
            return yModifier * ((isKnown ? index : Entities.IndexOf(this)) + 1);
        }
        int above = 0;
        float own = Key;
        // Other furniture is not counted, nor is an entity at exactly the same height. With two
        // entities above, the result is 500 * 3 = 1500.
        foreach (var other in Entities)
            if (other != this && other.IsAlive() && !other.isHouseItem && other.rootTransform != null && other.Key > own) above++;
        return yModifier * (above + 1);
    }

    public void setYZOrder()
    {
        if (IsStatic || sortingGroup == null) return;
        currentOffset = GetYOffset();
        sortingGroup.Order = currentOffset + extraSortingOrder;
    }

    public void setScale()
    {
        if (IsStatic) return;
        // Lower entities come out larger: the first in the list gains 500 * 0.000085 = 0.0425, the
        // fourth 0.17. Facing LEFT makes the width negative, which mirrors the figure.
        lastScale = initScale + GetYOffset() * 0.000085f;
        Transform.Scale = new Vector3(lastScale * (int)Facing, lastScale, 0);
    }

    public void SetSpriteRenderers()
    {
        renderers.Clear();
        Object.GetAllBelow(renderers, true);
    }

    /// <summary>
    /// Works on the list from SetSpriteRenderers, which has to be filled first. Of several
    /// renderers with the same name, the first one's order is kept.
    /// </summary>
    public void InitZs()
    {
        foreach (var renderer in renderers)
            if (renderer.Object.Name.ToLowerInvariant() is not ("footprintring" or "shadow"))
                Zs.TryAdd(renderer.Object.Name, renderer.Order);
    }

    public void Reregister()
    {
        sortingGroup ??= Object.Get<SortingGroup>();
        if (!Entities.Contains(this)) Entities.Add(this);
    }

    /// <summary>
    /// Later entities move up a place, and their stored indexes are wrong until the next sort.
    /// </summary>
    public void removeEntity() => Entities.Remove(this);
}

/// <summary>Sorts all entities in each frame.</summary>
[RunOrder(200)]
public sealed class ZOffsetUpdater : Component
{
    public bool runUpdate = true;

    /// <summary>
    /// The list is static and outlives a scene. Entities have to register after this, or they are
    /// dropped from it.
    /// </summary>
    protected override void OnCreated() => ZOffset.ClearList();

    protected override void OnLateUpdate()
    {
        if (!runUpdate) return;
        // Has to come first, because setYZOrder relies on the indexes written here.
        ZOffset.SortEntitiesByY();
        foreach (var it in ZOffset.Entities) it.setYZOrder();
        Crowd.TakeTurns();
    }
}
