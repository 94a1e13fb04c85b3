using Everglow.Entities;

namespace Everglow.World;

public sealed class ResponseMtls : Response
{
    public int monMapID;
    public int HP;

    public ResponseMtls() => Cmd = "mtls";

    public override void Execute()
    {
        if (Area.currentArea?.Monsters.GetValueOrDefault(monMapID) is not { } monster || monster.currentState == Entity.State.Dead) return;
        monster.moveBack();
        monster.HP = HP;
        monster.currentState = Entity.State.Alive;
    }
}
