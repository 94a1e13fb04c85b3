namespace Everglow.Social;

public sealed class ResponseFriendAdd : Response
{
    public FriendObject? friend;

    public ResponseFriendAdd() => Cmd = "addFriend";

    public override void Execute()
    {
        if (friend != null) FriendsList.AddFriend(friend);
    }
}
