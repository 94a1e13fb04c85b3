/*
 * Carries a name and a slot, but no skill number, as sfRemove.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSfRemove : Response
{
    public string? Name;
    public int Slot;

    public ResponseSfRemove() => Cmd = "sfRemove";
}
