/*
 * Carries a target string, an HP value and a second target string as entityDeath.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class MonDeath : Response
{
    public string? targetString;
    public int HP;
    public string? efbTargetString;

    public MonDeath() => Cmd = "entityDeath";
}
