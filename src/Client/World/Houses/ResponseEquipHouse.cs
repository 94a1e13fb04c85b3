namespace Everglow.World;

public sealed class ResponseEquipHouse : Response
{
    public int ItemID;
    public string? Msg;

    public ResponseEquipHouse() => Cmd = "equipHouse";
}
