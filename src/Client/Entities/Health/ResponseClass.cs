/*
 * Copies a class resource and its display values onto the player with the given uid, and does
 * nothing if there is none. ResourceStart restarts at the same RP.
 */
namespace Everglow.Entities;

public sealed class ResponseClass : Response
{
    public int uid;
    public int ResourceColor;
    public int RP;
    public int MaxRP;
    public int Threshold;
    public int ThresholdColor;

    public ResponseClass() => Cmd = "updateClass";

    public override void Execute()
    {
        if (Entity.getPlayer(uid) is not { } player) return;
        (player.MaxRP, player.RP, player.ResourceStart) = (MaxRP, RP, RP);
        (player.ResourceColor, player.Threshold, player.ThresholdColor) = (ResourceColor, Threshold, ThresholdColor);
    }
}
