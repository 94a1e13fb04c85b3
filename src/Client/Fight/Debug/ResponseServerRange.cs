/*
 * Draws a searched rectangle from a server message and a line from its centre to the feet of each
 * target that can be found, while showHitboxes is on.
 */
using System.Numerics;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Fight;

public sealed class ResponseServerRange : Response
{
    const float Seconds = 3;
    static readonly Color Reach = new(0, 1, 1);

    public float cx;
    public float cy;
    public float hw;
    public float hh;
    public string[]? targets;

    public ResponseServerRange() => Cmd = "srvrange";

    /// <summary>Shows developers the range that the server has searched, and the targets found.</summary>
    public override void Execute()
    {
        if (Combat.Instance is not { showHitboxes: true }) return;
        var ground = Game.getEntityContainer().Transform;
        Vector2 center = new(cx, cy), half = new(hw, hh);
        // The message's values are local to the entity container, but DrawRect takes world
        // corners.
        PadZoneDebugDrawer.DrawRect(ground.ToWorld(center - half), ground.ToWorld(center + half), Reach, Seconds);
        foreach (string target in targets ?? [])
        {
            // A target that is not nearby or has no living object gets no line, so there can be
            // fewer lines than targets.
            if (Entity.Nearby(target) is not { } found || !found.eGO.IsAlive()) continue;
            var feet = found.GetFootprintLocalPosition().AsVector2();
            Engine.Graphics.Debug.Line(ground.ToWorld(center), ground.ToWorld(feet), Reach, Seconds);
        }
    }
}
