/*
 * Carries a "monWalk" message: a monster's map ID, a point, speed and charge.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMonsterWalk : Response
{
    public int monMapID;
    public float x;
    public float y;
    public float speed;
    public bool charge;

    public ResponseMonsterWalk() => Cmd = "monWalk";
}
