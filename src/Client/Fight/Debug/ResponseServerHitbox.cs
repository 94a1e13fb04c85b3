/*
 * Draws the outline of a turned rectangle from a server message, for life seconds or 3 if life is
 * not positive.
 */
using System.Numerics;
using Everglow.World;

namespace Everglow.Fight;

public sealed class ResponseServerHitbox : Response
{
    public float cx;
    public float cy;
    public float bhw;
    public float bhh;
    public float ux;
    public float uy;
    public float life;

    public ResponseServerHitbox() => Cmd = "srvhitbox";

    /// <summary>Shows developers the hitbox that the server has tested.</summary>
    public override void Execute()
    {
        if (Combat.Instance is not { showHitboxes: true }) return;
        var ground = Game.getEntityContainer().Transform;
        var center = new Vector2(cx, cy);
        // A zero direction would shrink the box to a point, so the x axis is used instead.
        var way = ux == 0 && uy == 0 ? Vector2.UnitX : new Vector2(ux, uy);
        // For way (0, 1), bhw 2 and bhh 1, along is (0, 2) and across is (-1, 0).
        Vector2 along = way * bhw, across = new Vector2(-way.Y, way.X) * bhh;
        Vector2[] corners = [center - along + across, center + along + across, center + along - across, center - along - across];
        for (int i = 0; i < 4; i++)
            Engine.Graphics.Debug.Line(ground.ToWorld(corners[i]), ground.ToWorld(corners[(i + 1) % 4]), new(1, 0, 1), life > 0 ? life : 3);
    }
}
