/*
 * Carries one user's data as AreaAdd; it is null when not sent.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseAreaAdd : Response
{
    public ComUserData? userData;

    public ResponseAreaAdd() => Cmd = "AreaAdd";
}
