namespace Everglow.Social;

public sealed class ResponseFriendAdd : Response
{
    public FriendObject? friend;

    public ResponseFriendAdd() => Cmd = "addFriend";
}
