/*
 * Passes a request about a monster on to CombatPlayer, and drops it if the name or the request
 * itself is missing.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

public sealed class ResponseMonReq : Response
{
    public string? TargetString;
    public long ReqTS;
    public JObject? Response;

    public ResponseMonReq() => Cmd = "MonReq";

    public override void Execute()
    {
        if (!string.IsNullOrEmpty(TargetString) && Response != null) CombatPlayer.Instance?.GetMonsterInput(TargetString, Response, ReqTS);
    }
}
