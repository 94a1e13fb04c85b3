using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseAttack : Response
{
    public string? Caster;
    public JArray? Nodes;
    public int Slot;
    public bool Wait;
    public NodeStatusCode StatusCode;
    public string? Error;
    public int Seq;
    public int AfterSeq;

    /// <summary>Looked up when it is asked for, since somebody may have come with the message before.</summary>
    [JsonIgnore] public Entity? CasterEntity => Area.currentArea?.GetEntityByTargetString(Caster);

    public ResponseAttack() => Cmd = "Attack";
}
