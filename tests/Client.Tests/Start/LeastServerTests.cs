using Everglow.Entities;

namespace Everglow.Client.Tests.Start;

/// <summary>A server that says no more than it must.</summary>
public sealed class LeastServerTests : OnBareServer
{
    [Fact]
    public void A_server_that_only_lets_a_player_in_is_enough_to_walk_about()
    {
        game.Enter();
        Assert.Equal(("Rowan", 300), (Entity.mainPlayer!.Name, Entity.mainPlayer.HP));
        Assert.Equal(3, Entity.myPlayerData.playerInventory!.getItemQuantity(1051));
        game.Frames(500);
        Assert.True(Everglow.Input.InputManager.InputEnabled);
    }
}
