using Everglow.Engine.Scene;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>Servers that hang, and others that are merely quiet.</summary>
public sealed class SilenceTests : OnBareServer
{
    [Theory]
    [InlineData("hangs", true)]
    [InlineData("never answers such a question", false)]
    [InlineData("answers it only once", false)]
    [InlineData("has something else to say", false)]
    public void Only_a_server_that_has_always_answered_is_given_up_when_it_falls_silent(string server, bool isLost)
    {
        game.Expect("the server has said nothing");
        int answered = 0;
        if (!server.StartsWith("never")) this.server.Answer("getItemSponsors", words => server.EndsWith("once") && answered++ > 0 ? [] : [$$"""{"Cmd":"getItemSponsors","ItemID":{{words[0]}}}"""]);
        game.Enter();
        var watch = Scenes.First<SilenceWatch>()!;
        (watch.UntilAsked, watch.Longest) = (0.2f, 1);
        int Asked() => this.server.Times("getItemSponsors");
        game.Until(() => Asked() > 1 || server.StartsWith("never") && Asked() > 0, "the question");
        if (server.StartsWith("has")) this.server.Answer("getItemSponsors", """{"Cmd":"rNotify","msg":"A fine evening"}""");
        else this.server.Answer("getItemSponsors");
        if (isLost) game.Until(static () => UIMessageBox.instance?.TextMessage.Text == "Connection to the server lost!", "the message");
        else
        {
            for (int i = 0; i < 150; i++, Thread.Sleep(10)) game.Frames(2);
            Assert.Equal("Game", GameRun.State);
        }
    }
}
