using Everglow.Core;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Social;
using Everglow.Story;

namespace Everglow.Client.Tests.Core;

public sealed class RefusalTests : IDisposable
{
    const int Nothing = 999_999, OwnClass = 1041, OtherClass = 1043;

    readonly GameRun run = new();

    public void Dispose() => run.Dispose();

    [Fact]
    public void Nobody_waits_for_what_the_server_refuses()
    {
        run.Enter();
        var unanswered = new List<string>();
        PendingRequests.Unanswered.Add(unanswered.Add);

        Ask(new RequestRemoveItem(OwnClass, 1));
        Ask(new RequestRemoveItem(OtherClass, 1));
        Assert.True(Entity.myPlayerData.playerInventory.isItemInInventory(OtherClass));
        Ask(new RequestRemoveItem(Nothing, 1));
        Ask(new RequestEquipItem(Nothing));
        Ask(new RequestUnequipItem(OwnClass));
        Ask(new RequestSellItem(OwnClass, 1));
        Ask(new RequestBuyItem(Nothing, Nothing, Nothing));
        Ask(new RequestInvToBank(OwnClass));
        Ask(new RequestBankToInv(Nothing));
        Ask(new RequestBankSwap(Nothing, Nothing));
        Ask(new RequestGetClassSkills(Nothing));
        Ask(new RequestLoadShop(Nothing));
        Ask(new RequestLoadHairShop($"{Nothing}"));
        Ask(new RequestDustPattern(Nothing, -1));
        Ask(new RequestQuestAccept(Nothing));
        Ask(new RequestTryQuestComplete(1));
        Ask(new RequestClaimTask(Nothing));
        Ask(new RequestOpenApopQO(Nothing, 0));
        Ask(new RequestGetDialog(Nothing));
        Ask(new RequestGetCutscene(Nothing));
        Ask(new RequestInspectPlayer(Nothing));
        Ask(new RequestPartyAccept(Nothing));
        Ask(new RequestGuildInvite("Nobody", "gia"));
        Ask(new RequestFriendAccept("Nobody"));

        PendingRequests.Unanswered.Remove(unanswered.Add);
        Assert.Empty(unanswered);

        void Ask<T>(Request<T> request) where T : Response
        {
            run.Do(() => PendingRequests.Send(request));
            run.Until(() => !PendingRequests.IsPending(request.Cmd!), request.Cmd!);
            if (unanswered.Count > 0) Assert.Fail($"{request.Cmd}: {unanswered[0]}");
        }
    }
}
