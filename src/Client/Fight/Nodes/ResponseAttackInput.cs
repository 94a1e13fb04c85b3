using Everglow.Entities;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

public sealed class ResponseAttackInput : Response
{
    /// <summary>A trip that took longer is taken for a pause, not for the delay of the network.</summary>
    public const int MaxPlausibleTripMS = 1000;

    public string? Caster;
    public JObject? Response;
    public ReturnTypes ReturnType;
    public string? ContextId;
    public int El;
    public bool HoldMove;

    /// <summary>Looked up only when it is needed, since the entity may have come with the message before.</summary>
    [JsonIgnore] public Entity? CasterEntity => Entity.Nearby(Caster);

    public ResponseAttackInput() => Cmd = "igai";

    public override void Execute()
    {
        if (Response == null || CasterEntity is not { } caster || Response.Read("slot", -1) is not (>= 0 and var slot)) return;
        if (caster.isMainPlayer && Combat.Instance is { } driver)
        {
            driver.lastTS = Combat.Now;
            long trip = driver.SinceLastSend - El;
            Response["netDelay"] = trip is >= 0 and <= MaxPlausibleTripMS ? (int)trip / 2 : 0;
            driver.ExecutionState.OnInputRequested(slot);
            if (HoldMove) driver.ArmPendingCastHold(slot);
        }
        CombatPlayer.Instance?.GetNodeInput(caster, Response, ReturnType, ContextId);
    }
}
