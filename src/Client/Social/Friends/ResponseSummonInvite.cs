using Everglow.Entities;
using Everglow.World;

namespace Everglow.Social;

public sealed class ResponseSummonInvite : Response
{
    public string? summonerName;
    public int summonerID;

    public ResponseSummonInvite() => Cmd = "summonInvite";

    public override void Execute()
    {
        Invitation.Ask(summonerName, "Summon Request", $"{PlayerNames.Plain(summonerName)} is requesting you. Travel to them?",
            "Travel", () => Journey.Begin(new RequestSummonAccept(summonerID)), "Decline",
            new RequestSummonDecline(summonerID));
    }
}
