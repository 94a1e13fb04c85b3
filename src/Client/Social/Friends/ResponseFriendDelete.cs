namespace Everglow.Social;

public sealed class ResponseFriendDelete : Response
{
    public int ID;

    public ResponseFriendDelete() => Cmd = "deleteFriend";

    public override void Execute() => FriendsList.removeFriend(ID);
}
