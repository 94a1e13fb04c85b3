/*
 * Carries a name, a slot and the Skill and Copy numbers as sfClone.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSfClone : Response
{
    public string? Name;
    public int Slot;
    public int Skill;
    public int Copy;

    public ResponseSfClone() => Cmd = "sfClone";
}
