/*
 * Carries six floats of a hitbox and its life as srvhitbox; nothing is computed here.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseServerHitbox : Response
{
    public float cx;
    public float cy;
    public float bhw;
    public float bhh;
    public float ux;
    public float uy;
    public float life;

    public ResponseServerHitbox() => Cmd = "srvhitbox";
}
