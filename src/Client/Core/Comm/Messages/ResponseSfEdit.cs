/*
 * Carries a skill number with its data, kept as untyped JSON, as sfEdit.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSfEdit : Response
{
    public int Skill;
    public JObject? Data;

    public ResponseSfEdit() => Cmd = "sfEdit";
}
