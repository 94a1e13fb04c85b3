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
        var decline = new RequestSummonDecline(summonerID);
        if (Invitation.IsDeclined(summonerName, decline)) return;
        Invitation.Ask("Summon Request", $"{PlayerNames.Plain(summonerName)} is requesting you. Travel to them?",
            "Travel", () => Journey.Begin(new RequestSummonAccept(summonerID)), "Decline", decline);
    }
}
