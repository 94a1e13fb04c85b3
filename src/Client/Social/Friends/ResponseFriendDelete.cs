namespace Everglow.Core.Comm.Messages;

public sealed class ResponseFriendDelete : Response
{
    public int ID;

    public ResponseFriendDelete() => Cmd = "deleteFriend";
}
