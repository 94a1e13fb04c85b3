/*
 * Names a user both by id and by name under AreaRemove.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseAreaRemove : Response
{
    public int uid;
    public string? unm;

    public ResponseAreaRemove() => Cmd = "AreaRemove";
}
