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
        var entities = Game.getEntityContainer().Transform;
        var along = ux == 0 && uy == 0 ? Vector2.UnitX : new Vector2(ux, uy);
        var (center, way, across) = (new Vector2(cx, cy), along * bhw, new Vector2(-along.Y, along.X) * bhh);
        Vector2[] corners = [entities.ToWorld(center - way + across), entities.ToWorld(center + way + across), entities.ToWorld(center + way - across), entities.ToWorld(center - way - across)];
        for (int i = 0; i < 4; i++) Engine.Graphics.Debug.Line(corners[i], corners[(i + 1) % 4], new(1, 0, 1), life > 0 ? life : 3);
    }
}
