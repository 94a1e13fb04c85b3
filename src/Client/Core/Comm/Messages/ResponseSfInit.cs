/*
 * Carries eight JSON objects in one sfInit message; they stay untyped here, and a part that was
 * not sent is null.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSfInit : Response
{
    public JObject? headers;
    public JObject? nodes;
    public JObject? helpers;
    public JObject? conditionals;
    public JObject? activators;
    public JObject? classes;
    public JObject? skills;
    public JObject? guides;

    public ResponseSfInit() => Cmd = "sfInit";
}
