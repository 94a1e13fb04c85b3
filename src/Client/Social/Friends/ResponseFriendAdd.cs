namespace Everglow.Core.Comm.Messages;

public sealed class ResponseFriendAdd : Response
{
    public FriendObject? friend;

    public ResponseFriendAdd() => Cmd = "addFriend";
}
