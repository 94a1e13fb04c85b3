/*
 * Carries one nullable text under the command gMOTD.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGuildMOTD : Response
{
    public string? MOTD;

    public ResponseGuildMOTD() => Cmd = "gMOTD";
}
