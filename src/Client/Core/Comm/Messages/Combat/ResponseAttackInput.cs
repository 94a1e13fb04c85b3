using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseAttackInput : Response
{
    /// <summary>A way longer than this is no way but a pause.</summary>
    public const int MaxPlausibleTripMS = 1000;

    public string? Caster;
    public JObject? Response;
    public ReturnTypes ReturnType;
    public string? ContextId;
    public int El;
    public bool HoldMove;

    /// <summary>Looked up when it is asked for, since somebody may have come with the message before.</summary>
    [JsonIgnore] public Entity? CasterEntity => Area.currentArea?.GetEntityByTargetString(Caster);

    public ResponseAttackInput() => Cmd = "igai";
}
