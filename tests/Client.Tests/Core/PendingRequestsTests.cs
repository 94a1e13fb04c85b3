using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.Client.Tests.Core;

public sealed class PendingRequestsTests : IDisposable
{
    const int Mirelet = 101;
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    /// <summary>
    /// However the answer comes, the request ends once and its button can be pressed again; what the answer tells is carried out each time.
    /// </summary>
    [Theory]
    [InlineData("off", "answered", 1)]
    [InlineData("twice=getMonDrops", "answered", 2)]
    [InlineData("late=getMonDrops", "unanswered", 1)]
    [InlineData("lose=getMonDrops", "unanswered", 0)]
    public void A_request_ends_once(string trouble, string end, int carriedOut)
    {
        game.Enter();
        game.Trouble(trouble);
        var ends = new List<string>();
        int told = 0;
        ResponseGetMonDrops.OnDropsReceived.Add(_ => told++);
        Button button = null!;
        game.Do(() =>
        {
            button = new SceneObject("Button").Add<Button>();
            button.Object.Add<LockedWhilePending>().Requests = "buyItem getMonDrops";
            Assert.True(Ask());
            Assert.False(Ask());                   // the second press
            Assert.False(button.IsUsable);
        });
        game.Frames(400);
        game.Until(() => told >= carriedOut, "the answer");
        Assert.Equal((end, carriedOut, true), (string.Join(", ", ends), told, button.IsUsable));
        game.Do(() => Assert.True(Ask()));

        bool Ask() => PendingRequests.Send(new RequestGetMonDrops(Mirelet), answer => ends.Add(answer == null ? "unanswered" : "answered"));
    }
}
