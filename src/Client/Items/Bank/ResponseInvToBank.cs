namespace Everglow.Core.Comm.Messages;

public sealed class ResponseInvToBank : Response
{
    public int invID;

    public ResponseInvToBank() => Cmd = "InvToBank";
}
