/*
 * Carries an HP value for one monMapID as mtls.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMtls : Response
{
    public int monMapID;
    public int HP;

    public ResponseMtls() => Cmd = "mtls";
}
