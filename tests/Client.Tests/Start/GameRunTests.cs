using Everglow.Entities;

namespace Everglow.Client.Tests.Start;

/// <summary>The checks that every test of the whole game makes.</summary>
public sealed class GameRunTests
{
    [Fact]
    public void A_misspelt_member_of_a_message_fails_the_test_at_its_end()
    {
        var game = new GameRun();
        game.Enter();
        game.Trouble("send=" + Uri.EscapeDataString("""{"Cmd":"dust","message":"","mesage":""}"""));
        game.Frames(60);
        Assert.Contains("'mesage'", Assert.ThrowsAny<Exception>(game.Dispose).Message);
        Assert.Null(Entity.mainPlayer);
    }
}
