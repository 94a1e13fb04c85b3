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
        var found = Colliders.At(world, Layers.Mask("FakeUI")) ?? Colliders.At(world, Layers.Mask("Entities"));
        if (found == null) return;
        if (found.Object.Get<IWorldPress>() is { } press) press.OnWorldPress(world);
        else (found.Object.Get<Targetable>() ?? found.Transform.Parent?.Object.GetAbove<Targetable>())?.OnMouseDown();
    }
}
