namespace Everglow.Core.Comm.Messages;

public sealed class FriendUpdate : Response
{
    public int ID;
    public string? status;

    public FriendUpdate() => Cmd = "FriendUpdate";
}
