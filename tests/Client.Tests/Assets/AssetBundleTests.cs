using Everglow.Assets;
using Everglow.Settings;
using Everglow.World;

namespace Everglow.Client.Tests.Assets;

/// <summary>Tickets for archives, against a server that can fail.</summary>
public sealed class AssetBundleTests : IDisposable
{
    readonly GameRun game = new(null);

    public void Dispose() => game.Dispose();

    static AssetBundleData Weapons(int version = 1) => new("items/weapons.ostrel3d") { VersionContent = version };

    [Theory]
    [InlineData("a.ostrel3d", "a/7/a.ostrel3d")]
    [InlineData("maps/town.ostrel3d", "maps/town/7/town.ostrel3d")]
    [InlineData("x/y", "x/y/7/y")]
    public void The_address_holds_the_version(string file, string versioned)
    {
        var record = new AssetBundleData(file) { VersionContent = 7 };
        Assert.Equal(versioned, record.VersionedFileName);
        Assert.Equal(Game.BaseURL + "assetbundles/android/" + versioned, AssetBundleLoader.GetUrl(record));
    }

    [Fact]
    public void Tickets_for_one_address_share_one_archive_until_the_last_is_gone()
    {
        var told = new List<string>();
        AssetBundleLoader first = new(Weapons()), second = new(Weapons()), late = new(Weapons());
        first.onComplete += _ => throw new InvalidOperationException("a listener that fails");
        second.onComplete += _ => told.Add("second");
        first.Load();
        second.Load();
        Assert.False(first.isDone);
        game.Until(() => second.isDone, "the archive");
        Assert.Same(first.Bundle, second.Bundle);

        late.onComplete += _ => told.Add("late");
        late.Load();
        Assert.True(late.isDone);              // loaded already, so it is done at once
        Assert.Equal(["second", "late"], told);
        Assert.Contains("a listener that fails", Assert.Single(game.TakeErrors()));
        Assert.NotNull(late.getGameObject("SWORD"));
        Assert.Null(late.getGameObject("Back_sword"));

        first.Dispose();
        first.Dispose();
        second.Dispose();
        Assert.True(AssetBundleManager.IsLoaded(late.FullUrl));
        late.Dispose();
        Assert.False(AssetBundleManager.IsLoaded(late.FullUrl));
    }

    [Fact]
    public void An_archive_is_unloaded_when_its_last_ticket_is_disposed_while_loading()
    {
        var ticket = new AssetBundleLoader(Weapons());
        ticket.onComplete += _ => Assert.Fail("nobody waits");
        ticket.Load();
        ticket.Dispose();
        game.Frames(60);
        Assert.False(AssetBundleManager.IsLoaded(ticket.FullUrl));
    }

    [Theory]
    [InlineData("archives=missing", "items/weapons.ostrel3d", " | For URL = ")]
    [InlineData("archives=broken", "items/weapons.ostrel3d", " could not be loaded.")]
    [InlineData("off", "../practice/trouble?x.ostrel3d", "is no name of an archive")]
    public void A_failed_download_fails_every_ticket_once_and_the_next_try_starts_again(string trouble, string file, string error)
    {
        game.Trouble(trouble);
        var errors = new List<string>();
        AssetBundleLoader[] tickets = [new(new(file)), new(new(file))];
        foreach (var ticket in tickets)
        {
            ticket.onError += errors.Add;
            ticket.Load();
        }
        game.Until(() => tickets.All(ticket => ticket.isDone), "the end");
        Assert.Equal(2, errors.Count);
        Assert.Equal(errors[0], errors[1]);
        Assert.Contains(error, errors[0]);
        Assert.Contains(game.TakeErrors(), line => line.Contains(error));
        Assert.True(tickets[0].isError);
        Assert.Null(tickets[0].getGameObject("sword"));

        game.Trouble("off");
        var again = new AssetBundleLoader(Weapons());
        again.Load();
        game.Until(() => again.isDone, "the archive");
        Assert.False(again.isError);
        again.Dispose();
    }

    [Theory]
    [InlineData("off", "items/weapons.ostrel3d", false, "there")]
    [InlineData("archives=broken", "items/weapons.ostrel3d", false, "failed")]
    [InlineData("off", null, false, "failed")]
    [InlineData("off", "items/weapons.ostrel3d", true, "unwanted")]
    public void An_awaited_ticket_always_ends(string trouble, string? file, bool isDisposed, string expected)
    {
        game.Expect("archive", "AssetBundle");
        game.Trouble(trouble);
        string? end = null;
        var ticket = new AssetBundleLoader(new() { Filename = file, VersionContent = 1 });
        async void Await() => end = await ticket.LoadAsync() ? "there" : ticket.isError ? "failed" : "unwanted";
        game.Do(Await);
        if (isDisposed) game.Do(ticket.Dispose);
        game.Until(() => end != null, "an end");
        Assert.Equal(expected, end);
        ticket.Dispose();
    }

    [Fact]
    public void A_failure_callback_can_request_the_archive_again_at_once()
    {
        game.Expect("404 Not Found");
        game.Trouble("archives=missing");
        var again = new AssetBundleLoader(Weapons());
        var first = new AssetBundleLoader(Weapons());
        first.onError += _ => again.Load();
        first.Load();
        game.Until(() => again.isDone, "the second end");
    }

    [Fact]
    public void An_emptied_cache_ignores_tickets_that_still_hold_an_old_archive()
    {
        var old = new AssetBundleLoader(Weapons());
        old.Load();
        game.Until(() => old.isDone, "the archive");
        Assert.True(ClearCache.Clear());
        Assert.False(AssetBundleManager.IsLoaded(old.FullUrl));

        var next = new AssetBundleLoader(Weapons());
        next.Load();
        game.Until(() => next.isDone, "the archive");
        old.Dispose();                          // it has no reference on the new one
        Assert.True(AssetBundleManager.IsLoaded(next.FullUrl));
        next.Dispose();
    }
}
