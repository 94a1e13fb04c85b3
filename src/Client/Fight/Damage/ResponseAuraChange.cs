/*
 * Hands an aura change from the server straight to AuraNews, with no caster, not hidden and with a
 * fresh time.
 */
using Everglow.Entities;

namespace Everglow.Fight;

public sealed class ResponseAuraChange : Response
{
    public auraAction auraCmd;
    public string? nam;
    public string? Target;
    public byte uniquenessType;
    public string? casterTS;
    public string? Icon;

    public ResponseAuraChange() => Cmd = "AuraChange";

    public override void Execute() => AuraNews.Tell(this, null, false, News.Next());
}
