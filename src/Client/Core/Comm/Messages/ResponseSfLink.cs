/*
 * Carries a name, a slot and a skill number as sfLink.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSfLink : Response
{
    public string? Name;
    public int Slot;
    public int Skill;

    public ResponseSfLink() => Cmd = "sfLink";
}
