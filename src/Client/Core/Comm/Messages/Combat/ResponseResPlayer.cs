namespace Everglow.Core.Comm.Messages;

public sealed class ResponseResPlayer : Response
{
    public string? unm;
    public int HP;
    public int MaxHP;

    public ResponseResPlayer() => Cmd = "playerRes";

    public override void Execute()
    {
        if ((Entity.getPlayer(unm) ?? (unm == Entity.mainPlayer?.Name ? Entity.mainPlayer : null)) is not { } player) return;
        if (player.isMainPlayer) EndLastLife();
        player.Stats.MaxHP = MaxHP;
        (player.HP, player.RP) = (HP, player.ResourceStart);
        player.resPlayer();
        // The dead lie where they fell; the living come back at their own place.
        if (player.isMainPlayer) Area.currentArea?.GoToCell(RespawnBind.GetFrame(), RespawnBind.GetPad());
    }

    /// <summary>A blow that is still to be seen must not take the health of the next life.</summary>
    static void EndLastLife()
    {
        foreach (var other in Area.currentArea?.allEntities.ToArray() ?? [])
            if (!other.isMainPlayer) other.animation.OrNull()?.DropQueuedNodeState();
    }
}
