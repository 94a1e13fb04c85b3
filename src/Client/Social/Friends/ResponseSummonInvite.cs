using Everglow.Entities;
using Everglow.World;

namespace Everglow.Social;

public sealed class ResponseSummonInvite : Response
{
    public string? summonerName;
    public int summonerID;

    public ResponseSummonInvite() => Cmd = "summonInvite";

    public override void Execute() => Invitation.Ask(summonerName, "Summon Request",
        $"{PlayerNames.Plain(summonerName)} is requesting you. Travel to them?", "Travel", Travel, "Decline", Decline);

    RequestSummonDecline Decline => new(summonerID);

    /// <summary>If a fight has begun meanwhile, he is asked again after it.</summary>
    void Travel()
    {
        if (!Journey.Choose(new RequestSummonAccept(summonerID), () => Tellum.Instance?.sendRequest(Decline))) Execute();
    }
}
