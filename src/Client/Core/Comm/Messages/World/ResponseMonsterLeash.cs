/*
 * Carries a "monLeash" message, which names one monster by its map ID.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMonsterLeash : Response
{
    public int monMapID;

    public ResponseMonsterLeash() => Cmd = "monLeash";
}
