/*
 * Carries a guild's id and name and an owner as guildinvite.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGuildInvite : Response
{
    public int guildID;
    public string? owner;
    public string? gName;

    public ResponseGuildInvite() => Cmd = "guildinvite";
}
