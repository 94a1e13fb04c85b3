namespace Everglow.World;

public sealed class ResponseMonsterWalk : Response
{
    public int monMapID;
    public float x;
    public float y;
    public float speed;
    public bool charge;

    public ResponseMonsterWalk() => Cmd = "monWalk";

    /// <summary>The position in the message is that of its feet.</summary>
    public override void Execute()
    {
        if (Area.currentArea?.getMonsterByMonMapID(monMapID) is not { } monster || !monster.inSameFrame()) return;
        if (monster.eGO.OrNull()?.Transform is not { } own)
        {
            // Its figure still loads, and will appear there.
            monster.storePosition(x, y);
            monster.startPosition = new(x, y, 0);
            return;
        }
        var feet = monster.GetFootprintLocalPosition() - own.Position;
        monster.walk?.walkTo(new(x - feet.X, y - feet.Y, own.Position.Z), speed, true, charge);
    }
}
