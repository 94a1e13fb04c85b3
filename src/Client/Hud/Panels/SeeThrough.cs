/*
 * Fades its group while a living monster or any listed player stands behind this rectangle, and
 * back once none does.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>Makes a part of the HUD transparent while an entity stands behind it.</summary>
public sealed class SeeThrough : Component
{
    const float Thin = 0.6f, Haste = 4, KneeHeight = 2;
    [Required] public CanvasGroup group = null!;

    protected override void OnLateUpdate()
    {
        if (Camera.Main is not { } camera || Area.currentArea.OrNull() is not { } area) return;
        float to = Hides(camera, area) ? Thin : 1;
        // Alpha moves by at most 4 per second and the clamp stops it exactly at its goal: from 1
        // to 0.6 takes 0.1 seconds.
        if (group.Alpha != to) group.Alpha += Math.Clamp(to - group.Alpha, -Haste * Clock.Delta, Haste * Clock.Delta);
    }

    bool Hides(Camera camera, Area area)
    {
        foreach (var player in Entity.playersByID.Values)
            if (IsBehind(player, camera)) return true;
        foreach (var monster in area.Monsters.Values)
            if (monster.currentState != Entity.State.Dead && IsBehind(monster, camera)) return true;
        return false;
    }

    /// <summary>
    /// One point of the figure counts, 2 units above its origin, not its whole outline; an inactive
    /// figure hides nothing.
    /// </summary>
    bool IsBehind(Entity entity, Camera camera) => entity.eGO is { IsActiveInScene: true } figure && figure.IsAlive()
        && ((UiRect)Transform).Contains(camera.WorldToScreen(new(figure.Transform.ToWorld(new Vector2(0, KneeHeight)), 0)).AsVector2());
}
