/*
 * Carries a chat text with its channel, names, ID and staff flag as chatm.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseChat : Response
{
    public string? msg;
    public string? Name;
    public string? channel;
    public int ID;
    public bool isStaff;
    public string? tName;

    public ResponseChat() => Cmd = "chatm";
}
