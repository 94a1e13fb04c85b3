using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;

namespace Everglow.World;

/// <summary>What a pointer drags through the world.</summary>
sealed class WorldDrag
{
    static readonly Hit[] found = new Hit[128];

    Component? dragged;

    public bool IsRunning => dragged is { IsRunning: true };

    /// <summary>Takes what is in front at this point of the screen.</summary>
    /// <returns>Whether anything there can be dragged.</returns>
    public bool Begin(Vector2 screen)
    {
        if (!WorldPointer.TryWorld(screen, out var world)) return false;
        (dragged, SortingGroup? front) = (null, null);
        foreach (var hit in found.AsSpan(0, Colliders.AllAt(world, found)))
        {
            if (hit.Collider.Object.GetAbove<IWorldDrag>() is not { IsDraggable: true } thing) continue;
            var group = hit.Collider.Object.GetAbove<SortingGroup>();
            if (dragged != null && (group == null || front == null || group.CompareDepth(front) <= 0)) continue;
            (dragged, front) = ((Component)thing, group);
        }
        (dragged as IWorldDrag)?.OnWorldDragBegin(world);
        return dragged != null;
    }

    /// <summary>Takes it along, or lets go.</summary>
    public void Move(Vector2 screen, bool isHeld)
    {
        if (!isHeld || !IsRunning) dragged = null;
        else if (WorldPointer.TryWorld(screen, out var world)) ((IWorldDrag)dragged!).OnWorldDrag(world);
    }
}
