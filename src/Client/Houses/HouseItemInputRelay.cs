using System.Numerics;
using Everglow.Engine.Physics;

namespace Everglow.Houses;

/// <summary>On the picture of a piece of furniture, where the pointer finds it: selects the piece and drags it along.</summary>
public sealed class HouseItemInputRelay : Component, IWorldDrag
{
    Vector2 dragCursorOffset;

    [CodeOnly] public HouseItemInstance target { get; internal set; } = null!;

    public bool IsDraggable => HouseItemManager.IsEditMode;

    public void OnWorldDragBegin(Vector2 world)
    {
        HouseItemManager.Instance?.SelectItem(target);
        dragCursorOffset = target.Place - world;
    }

    public void OnWorldDrag(Vector2 world) => target.Place = world + dragCursorOffset;
}
