using Everglow.Audio;
using Everglow.Engine.Scene;
using Everglow.World;

namespace Everglow.Client.Tests.Audio;

/// <summary>The music from the login screen through the maps and back, with music from the server.</summary>
public sealed class MusicTests : IDisposable
{
    const int Town = 2, Forest = 3, Shop = 5;
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    static string Heard =>
        string.Join(" ", ChannelPlayer.Live.Where(it => it.IsTrack && !it.IsFadingOut && !it.IsSuspended).Select(it => it.Clip!.Name));
    static ChannelPlayer Player(string clip) =>
        ChannelPlayer.Live.Single(it => it.IsTrack && it.Clip!.Name.EndsWith(clip, StringComparison.Ordinal));

    /// <summary>Joins the same map again, with other music.</summary>
    void Join(int soundtrack)
    {
        var (old, data) = (Area.currentArea!, Area.areaData!);
        data.SoundtrackID = soundtrack;
        game.Do(() => Area.setupMap(data));
        game.Until(() => !old.IsAlive() && Area.currentArea?.CurrentCell != null && Scenes.Find("FootprintRing") != null, "the next map");
    }

    [Fact]
    public void Each_map_has_its_music_and_the_same_music_goes_on_without_a_break()
    {
        game.Until(() => Heard == "title", "the title piece");
        game.Enter();
        game.Until(() => Heard == "town", "the music of the town");
        game.Frames(100);
        var town = Player("town");
        var birds = ChannelPlayer.Live.Single(it => it.Channel == SoundChannel.AmbientBed);
        int at = town.Source.Sample, frame = game.Host.Clock.Frame, count = town.PlayCount, birdsAt = birds.Source.Sample;
        Join(Town);
        game.Frames(200);
        Assert.Same(birds, ChannelPlayer.Live.Single(it => it.Channel == SoundChannel.AmbientBed));
        Assert.Equal((birdsAt + (game.Host.Clock.Frame - frame) * 960) % birds.Clip!.Samples, birds.Source.Sample);
        Assert.Equal(("town", count, 1), (Heard, town.PlayCount, town.Source.Volume));
        Assert.Equal(at + (game.Host.Clock.Frame - frame) * 960, town.Source.Sample);

        Join(Forest);
        game.Until(() => Heard == "forest", "the music of the forest");
        game.Frames(100);
        Assert.Equal(0, ChannelPlayer.Live.Count(it => it == town && it.SoundtrackID == Town));

        game.Do(() => Music.PlayOver(Shop));
        game.Until(() => Heard == "shop", "the music of the shop");
        game.Do(() => Music.Play(Town, asAreaMusic: true));
        game.Until(() => ChannelPlayer.Live.Exists(it => it.SoundtrackID == Town), "music beneath the shop's");
        Assert.Equal(("shop", Town), (Heard, Area.currentArea!.SoundtrackID));
        game.Do(() => Music.EndOver(Forest));
        Assert.Equal("shop", Heard);
        game.Do(() => Music.EndOver(Shop));
        Assert.Equal("town", Heard);
        Assert.Empty(game.TakeErrors());
    }

    [Fact]
    public void After_leaving_the_world_none_of_its_music_plays_even_if_it_was_still_loading()
    {
        game.Enter();
        game.Until(() => Heard == "town", "the music of the town");
        game.Do(() => Music.PlayOver(Shop));
        game.Until(() => Heard == "shop", "the music of the shop");
        game.Do(() =>
        {
            Music.PlayOver(Forest);
            Game.Instance!.Logout();
        });
        game.Until(() => Heard == "title", "the title piece");
        game.Frames(100);
        Assert.Equal("title", string.Join(" ", ChannelPlayer.Live.Select(it => it.Clip!.Name)));
        game.Enter();
        game.Until(() => Heard == "town", "the music of the town");
    }

    [Fact]
    public void The_latest_music_wins_and_one_that_was_ended_while_loading_never_starts()
    {
        game.Enter();
        game.Until(() => Heard == "town", "the music of the town");
        game.Do(() =>
        {
            Music.Play(7);
            Music.Play(Town);
        });
        game.Until(() => Music.Instance!.Tracks.ContainsKey(7), "the piece that nobody wants any more");
        game.Frames(5);
        Assert.Equal("town", Heard);
        game.Do(() =>
        {
            Music.PlayOver(Shop);
            Music.PlayOver(Forest);
        });
        game.Until(() => Heard == "forest" && Music.Instance!.Tracks.ContainsKey(Shop), "both pieces");
        game.Do(() => Music.EndOver(Forest));
        game.Do(() =>
        {
            Music.PlayOver(4);
            Music.EndOver(4);
        });
        game.Until(() => Music.Instance!.Tracks.ContainsKey(4), "the last piece");
        Assert.Equal("town", Heard);
    }
}
