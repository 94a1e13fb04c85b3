/*
 * Carries an attack's caster, slot, status and sequence numbers as Attack; Nodes stays untyped
 * JSON that its reader has to interpret.
 */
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

    public ResponseAttack() => Cmd = "Attack";
}
