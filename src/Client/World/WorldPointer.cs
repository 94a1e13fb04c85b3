using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Entities.Targeting;
using Everglow.Ui.Input;

namespace Everglow.World;

/// <summary>The one that hands presses in the world to what lies under the pointer.</summary>
public sealed class WorldPointer : Component
{
    static readonly uint Buttons = Layers.Mask("UI"), Things = Layers.Mask("FakeUI"), People = Layers.Mask("Entities");

    protected override void OnUpdate()
    {
        if (Devices.Mouse.Left.WentDown) Press(Devices.Mouse.Position);
        if (Devices.Touch is not { } touch) return;
        foreach (var finger in touch.Fingers)
            if (finger.WentDown) Press(finger.Position);
    }

    static void Press(Vector2 screen)
    {
        if (!InputManager.InputEnabled || Camera.Main is not { } camera || InputManager.IsPointerOverUI(screen.X, screen.Y)) return;
        var at = camera.ScreenToWorld(new(screen, 0));
        var world = new Vector2(at.X, at.Y);
        if (FindThing(world) is { } thing) thing.Object.Get<IWorldPress>()?.OnWorldPress(world);
        else if (Targetable.Of(Colliders.At(world, People)) is { } body)
        {
            body.OnMouseDown();
            InputManager.leftHeldDown = true;
        }
    }

    /// <summary>The button or the thing of the map at a place; people stand behind them.</summary>
    public static Collider? FindThing(Vector2 world) => Colliders.At(world, Buttons) ?? Colliders.At(world, Things);
}
