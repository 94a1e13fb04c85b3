namespace Everglow.Items;

public sealed class ResponseInvToBank : Response
{
    public int invID;

    public ResponseInvToBank() => Cmd = "InvToBank";
}
