using System.Numerics;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Staff;

/// <summary>Watches another player on this client, and reports faults in the animation of their walk.</summary>
sealed class Footprints(string name)
{
    // How long the animation may lag behind the start or end of a run, and the shortest distance between two intended turns.
    const float Slack = 0.2f, Meant = 0.75f;

    Vector2? former;
    int formerSpeed;
    float slid, marched, turnedAt = float.NegativeInfinity, walked;
    bool? looksLeft;
    string? fault;

    /// <summary>The first fault.</summary>
    public string? Fault => fault ?? (walked < 1 ? "has not walked" : null);

    /// <summary>Called in every frame.</summary>
    public void Look(float delta)
    {
        if (Entity.getPlayer(name) is not { animation: { } feet, moveUpdater: { } mover } player || !player.eGO.IsAlive())
        {
            (former, looksLeft) = (null, null);
            return;
        }
        var body = player.eGO.Transform;
        var at = player.getPosition();
        float step = Vector2.Distance(at, former ?? at), scale = MathF.Abs(body.Parent?.WorldScale.X ?? 1);
        former = at;
        walked += step;
        // A body is drawn a little behind its position, so it stops after its speed is 0.
        float usual = Math.Max(mover.moveSpeed, formerSpeed) / scale * delta;
        formerSpeed = mover.moveSpeed;
        bool moves = step > usual * 0.1f, runs = feet.IsAnimationPlaying("Run");
        slid = moves && !runs && !mover.isJumping ? slid + delta : 0;
        marched = !moves && runs ? marched + delta : 0;
        if (step > usual * 1.5f + 0.05f) fault ??= $"jumps by {step:0.00} to {at.X:0.0} {at.Y:0.0}";
        if (slid > Slack) fault ??= $"slides without moving the feet, in {feet.Playing}";
        if (marched > Slack) fault ??= "runs without getting on";
        if (looksLeft is { } before && before != body.Scale.X < 0)
        {
            if (walked - turnedAt < Meant) fault ??= "turns on the spot";
            turnedAt = walked;
        }
        looksLeft = body.Scale.X < 0;
    }
}
