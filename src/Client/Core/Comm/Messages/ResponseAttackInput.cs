/*
 * Carries a caster, a return type and a context id as igai, with Response kept as untyped JSON.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseAttackInput : Response
{
    public string? Caster;
    public JObject? Response;
    public ReturnTypes ReturnType;
    public string? ContextId;
    public int El;
    public bool HoldMove;

    public ResponseAttackInput() => Cmd = "igai";
}
