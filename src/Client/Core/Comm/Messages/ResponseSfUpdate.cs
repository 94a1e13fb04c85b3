/*
 * Carries a name, a skill number, the old and the new slot and untyped JSON data as sfUpdate.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSfUpdate : Response
{
    public string? Name;
    public int OldSlot;
    public int Slot;
    public int Skill;
    public JObject? Data;

    public ResponseSfUpdate() => Cmd = "sfUpdate";
}
