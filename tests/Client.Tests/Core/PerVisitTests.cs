using Everglow.Core;
using Everglow.Entities;
using Everglow.Social;
using Everglow.Staff;
using Everglow.World;

namespace Everglow.Client.Tests.Core;

public sealed class PerVisitTests
{
    [Fact]
    public void Fields_marked_per_visit_start_the_next_visit_with_their_first_value()
    {
        int heard = 0;
        var (data, speed) = (Entity.myPlayerData, EntityMovementUpdater.cellSpeed);
        (Game.serverName, EntityMovementUpdater.cellSpeed, ResponseMapPadData.PendingConsumer) = ("Lantern", 99, static _ => { });
        data.houseItems.Add(new());
        Party.UpdatePartyData([new() { name = "wren" }], "wren");
        SessionState.SaveValue("lamp", "lit");
        Game.CleanUp.Add(() => heard++);

        Visit.End();
        Game.CleanUp.Raise();

        Assert.Equal(("", speed, null), (Game.serverName, EntityMovementUpdater.cellSpeed, ResponseMapPadData.PendingConsumer));
        Assert.Empty(Entity.myPlayerData.houseItems);
        Assert.Equal((false, null, false, 0), (Party.InParty, Party.Leader, SessionState.HasKey("lamp"), heard));
    }
}
