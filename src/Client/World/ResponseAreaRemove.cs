using Everglow.Entities;

namespace Everglow.World;

public sealed class ResponseAreaRemove : Response
{
    public int uid;
    public string? unm;

    public ResponseAreaRemove() => Cmd = "AreaRemove";

    public override void Execute()
    {
        if (Entity.getPlayer(uid) is { isMainPlayer: false } player) Area.SeeOff(player);
    }
}
