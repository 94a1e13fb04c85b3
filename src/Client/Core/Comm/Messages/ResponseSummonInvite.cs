/*
 * Carries a summoner's name and id under the command summonInvite.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSummonInvite : Response
{
    public string? summonerName;
    public int summonerID;

    public ResponseSummonInvite() => Cmd = "summonInvite";
}
