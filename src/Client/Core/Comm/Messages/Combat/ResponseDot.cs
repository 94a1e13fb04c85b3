/*
 * Carries a target, its caster and two HP numbers as DoTTick.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseDot : Response
{
    public string? targetString;
    public int HP;
    public int tHP;
    public string? casterTS;

    public ResponseDot() => Cmd = "DoTTick";
}
