namespace Everglow.Social;

public sealed class FriendUpdate : Response
{
    public int ID;
    public string? status;

    public FriendUpdate() => Cmd = "FriendUpdate";

    public override void Execute() => FriendsList.updateFriend(ID, status);
}
