using Everglow.World;

namespace Everglow.Story;

public sealed class ResponseOpenApop : Response
{
    public int ApopID;
    public int MonMapID;

    public ResponseOpenApop() => Cmd = "OpenApop";

    public override void Execute()
    {
        // The answer may come twice; the talk must not start again.
        if (ApopData.GetApopData(ApopID) is { } dialog && Apop.Current?.apopData != dialog)
            Apop.LoadApop(dialog, Area.currentArea?.getMonsterByMonMapID(MonMapID));
    }
}
