/*
 * Carries the answer to equipping a house, which RequestEquipItem recognises by its Cmd.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseEquipHouse : Response
{
    public int ItemID;
    public string? Msg;

    public ResponseEquipHouse() => Cmd = "equipHouse";
}
