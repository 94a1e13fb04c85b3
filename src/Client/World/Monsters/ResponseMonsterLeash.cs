namespace Everglow.World;

public sealed class ResponseMonsterLeash : Response
{
    public int monMapID;

    public ResponseMonsterLeash() => Cmd = "monLeash";

    public override void Execute()
    {
        if (Area.currentArea?.getMonsterByMonMapID(monMapID) is not { } monster) return;
        monster.SetLeashState(true);
        monster.moveBack();
    }
}
