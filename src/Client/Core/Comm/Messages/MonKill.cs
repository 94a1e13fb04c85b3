/*
 * Carries one target string under the command mKill.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class MonKill : Response
{
    public string? targetString;

    public MonKill() => Cmd = "mKill";
}
