using Everglow.Entities;

namespace Everglow.World;

public sealed class ResponseAreaAdd : Response
{
    public ComUserData? userData;

    public ResponseAreaAdd() => Cmd = "AreaAdd";

    public override void Execute()
    {
        if (userData == null) return;
        var player = Area.Meet(userData);
        if (player.isMainPlayer) return;
        Area.currentArea?.addEntity(player);
        Area.currentArea?.Newcomers.Add(player);
        Area.currentArea?.Receive(player);
    }
}
