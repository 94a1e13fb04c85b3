using Everglow.Ui;

namespace Everglow.Client.Tests.Ui;

/// <summary>When the loading screen comes and goes. A frame is 0.02 seconds long.</summary>
public sealed class LoaderTests : IDisposable
{
    readonly GameRun run = new();

    public void Dispose() => run.Dispose();

    static bool IsSeen => UILoader.Instance is { IsSeen: true };

    void Open(int frames)
    {
        run.Do(() => UIManager.ChangeState("Loader"));
        run.Frames(frames);
    }

    [Fact]
    public void A_quick_load_shows_no_loader()
    {
        Open(13);
        Assert.True(UIManager.IsShown("Loader") && !IsSeen);
        run.Do(UIManager.Exit);
        Assert.False(UIManager.IsShown("Loader"));
        run.Frames(30);
        Assert.Null(UILoader.Instance);
    }

    [Fact]
    public void A_visible_loader_stays_long_enough_to_be_read_and_is_kept_if_more_is_loading()
    {
        Open(17);
        Assert.True(IsSeen);
        run.Do(UIManager.Exit);
        run.Frames(25);
        Assert.True(IsSeen);
        run.Frames(8);
        Assert.False(UIManager.IsShown("Loader"));

        Open(17);
        var first = UILoader.Instance;
        run.Do(UIManager.Exit);
        Open(50);
        Assert.Same(first, UILoader.Instance);
        run.Do(UIManager.Exit);
        Assert.False(UIManager.IsShown("Loader"));
    }

    [Fact]
    public void An_error_message_replaces_the_loader_at_once()
    {
        Open(20);
        run.Do(() => UILoader.Instance!.ErrorOut("It rained in."));
        run.Frames(2);
        Assert.True(UIManager.IsShown("MessageOverlay"));
        run.Frames(50);
        Assert.True(UIManager.IsShown("MessageOverlay"));
    }
}
