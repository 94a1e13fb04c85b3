using Everglow.Engine.Physics;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>Says what lies in a bag while the mouse is over it.</summary>
public sealed class CombatLootHoverInfo : Component
{
    [Required] public SceneObject outlineObject = null!, tooltipObject = null!;
    [Required] public WorldText label = null!;

    public void Show(InventoryItem item) => label.Text = item.Name ?? "";

    bool IsUnderMouse => !Platform.IsMobile && Object.Get<Collider>() is { } area
        && WorldPointer.TryWorld(InputManager.MousePosition, out var world) && WorldPointer.FindThing(world) == area;

    protected override void OnUpdate()
    {
        bool isOver = IsUnderMouse;
        if (outlineObject.IsActive == isOver) return;
        outlineObject.IsActive = isOver;
        tooltipObject.IsActive = isOver;
    }
}
