/*
 * Carries one nullable name under the command requestFriend.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseFriendRequest : Response
{
    public string? unm;

    public ResponseFriendRequest() => Cmd = "requestFriend";
}
