using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Client.Tests;

/// <summary>A player at a <see cref="BareServer"/>. Each test says what comes from there, and when.</summary>
public abstract class OnBareServer : IDisposable
{
    protected readonly GameRun game = new();
    protected readonly BareServer server;
    int told;

    protected OnBareServer() => server = new(game);

    /// <summary>Signs in and waits for the greeting of the square, which would replace a notice that the test causes.</summary>
    protected void EnterAndBeGreeted()
    {
        game.Enter();
        game.Until(static () => UINotify.messageText?.Text.StartsWith("Marla is waving", StringComparison.Ordinal) == true, "the greeting");
    }

    /// <summary>Sends messages, and waits until the game has carried them out.</summary>
    protected void Tell(params string[] messages)
    {
        // Only the last message mentions this item.
        int item = --told;
        server.Send([.. messages, $$"""{"Cmd":"getItemSponsors","ItemID":{{item}}}"""]);
        game.Until(() => SessionState.ItemSponsors.ContainsKey(item), "the end of the messages");
    }

    /// <summary>The same, with time for what follows.</summary>
    protected void TellAndWait(params string[] messages)
    {
        Tell(messages);
        game.Frames(10);
    }

    public void Dispose()
    {
        game.Dispose();
        server.Dispose();
        GC.SuppressFinalize(this);
    }
}
