using System.Numerics;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Fight;

public sealed class ResponseServerRange : Response
{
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
        var entities = Game.getEntityContainer().Transform;
        var (center, half) = (new Vector2(cx, cy), new Vector2(hw, hh));
        PadZoneDebugDrawer.DrawRect(entities.ToWorld(center - half), entities.ToWorld(center + half), Reach, Seconds);
        foreach (string target in targets ?? [])
            if (Entity.Nearby(target) is { } found && found.eGO.IsAlive())
                Engine.Graphics.Debug.Line(entities.ToWorld(center), entities.ToWorld(Flat(found.GetFootprintLocalPosition())), Reach, Seconds);
    }

    const float Seconds = 3;
    static readonly Color Reach = new(0, 1, 1);
    static Vector2 Flat(Vector3 at) => new(at.X, at.Y);
}
