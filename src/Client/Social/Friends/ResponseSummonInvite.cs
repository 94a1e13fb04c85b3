using Everglow.Ui;
using Everglow.World;

namespace Everglow.Social;

public sealed class ResponseSummonInvite : Response
{
    public string? summonerName;
    public int summonerID;

    public ResponseSummonInvite() => Cmd = "summonInvite";

    public override void Execute()
    {
        UIConfirmation.Ask("Summon Request", UIChatActions.NeutralizeTags($"{summonerName} is requesting you. Travel to them?"),
            "Travel", () => Journey.Begin(new RequestSummonAccept(summonerID)), "Decline", () => Tellum.Instance?.sendRequest(new RequestSummonDecline(summonerID)), true);
    }
}
