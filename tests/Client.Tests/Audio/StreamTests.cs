using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.Engine.Scene;
using Everglow.World;
using static Everglow.Audio.SoundChannel;

namespace Everglow.Client.Tests.Audio;

/// <summary>Music and other long sounds, alone and from map to map.</summary>
public sealed class StreamTests : SoundTestBase
{
    const SoundChannel Music = SoundChannel.Music;

    static Sound Ramp(string name, int samples, float from) =>
        new(name, Mixer.Rate, [.. Enumerable.Range(0, samples).Select(i => from + i / 100000f)]);

    static ChannelPlayer Playing(string name) => ChannelPlayer.Live.Single(it => it.Clip?.Name == name && !it.IsFadingOut);

    [Fact]
    public void Queued_clips_follow_each_other_without_a_gap_and_only_the_last_one_loops()
    {
        var ended = new List<string>();
        Action<(SoundChannel, Sound? Clip)> hear = it => ended.Add(it.Clip!.Name);
        AudioManager.TrackEnded.Add(hear);
        AudioManager.Queue(Music, Ramp("a", 90001, 0.01f));
        Seconds(1.6f);                                         // the first fades in
        AudioManager.Queue(Music, Ramp("b", 7003, 0.2f));
        AudioManager.Queue(Music, Ramp("c", 5000, 0.4f));
        Seconds(1);
        int b = left.FindIndex(value => MathF.Abs(value - 0.2f) < 1e-6f);
        Assert.Equal(0.01f + 90000 / 100000f, left[b - 1], 5);
        for (int i = 0; i < 7003; i++) Assert.Equal(0.2f + i / 100000f, left[b + i], 5);
        for (int i = 0; i < 12000; i++) Assert.Equal(0.4f + i % 5000 / 100000f, left[b + 7003 + i], 5);
        Assert.Equal(["a", "b"], ended);
        Assert.Equal("c", Voices);
        AudioManager.TrackEnded.Remove(hear);
    }

    [Fact]
    public void Music_asked_for_again_while_it_fades_out_rises_again()
    {
        AudioManager.Play(Music, Flat("a"));
        Seconds(1.6f);
        AudioManager.Play(Music, Flat("b"));
        Seconds(0.3f);
        AudioManager.Play(Music, Flat("a"));
        Frames(2);
        Assert.Single(ChannelPlayer.Live, it => it.Clip?.Name == "a");
        Assert.False(ChannelPlayer.Live.Single(it => it.Clip?.Name == "a").IsFadingOut);
        Seconds(2);
        Assert.Equal("a", string.Join(" ", ChannelPlayer.Live.Select(it => it.Clip!.Name)));
    }

    [Fact]
    public void New_music_fades_in_while_the_old_fades_out_and_the_same_music_goes_on()
    {
        AudioManager.Play(Music, Flat("a"));
        Seconds(1.6f);
        Assert.Equal(1, Loudness);
        int at = Playing("a").Source.Sample;
        AudioManager.Play(Music, Flat("a"));
        Frames(5);
        Assert.Equal(at + 5 * 960, Playing("a").Source.Sample);
        AudioManager.Play(Music, Flat("b"));
        Seconds(0.76f);
        Assert.Equal(2, ChannelPlayer.Live.Count);
        Assert.InRange(Loudness, 0.95f, 1.05f);
        Seconds(1);
        Assert.Equal("b", string.Join(" ", ChannelPlayer.Live.Select(it => it.Clip!.Name)));
        AudioManager.Stop(Master, 0);
        Frames(2);
        Assert.Empty(ChannelPlayer.Live);
        Assert.Equal(0, Loudness);
    }

    [Fact]
    public void Paused_music_goes_on_where_it_paused()
    {
        AudioManager.Play(Music, Flat("town"), null, 2);
        Seconds(2);
        AudioManager.PlayOver(Music, Flat("shop"), null, 5);
        Seconds(1.6f);
        Assert.Equal("shop", Voices);
        int paused = Playing("town").Source.Sample;
        Seconds(3);
        AudioManager.PlayOver(Music, Flat("shop"), null, 5);
        Assert.Equal(2, ChannelPlayer.Live.Count);
        AudioManager.EndOver(Music);
        Frames(1);
        Assert.Equal(paused + 960, Playing("town").Source.Sample);
        Seconds(1.6f);
        Assert.Equal("town", Voices);
        Assert.Equal(1, Loudness);
    }

    [Fact]
    public void Music_played_on_a_covered_channel_waits_for_its_turn()
    {
        AudioManager.Play(Music, Flat("town"));
        AudioManager.PlayOver(Music, Flat("shop"));
        AudioManager.PlayUnder(Music, Flat("night"));
        Seconds(2);
        Assert.Equal(("shop", 1), (Voices, Loudness));
        AudioManager.PlayOver(Music, Flat("fight"));
        Seconds(2);
        Assert.Equal(("fight", 1), (Voices, Loudness));
        AudioManager.EndOver(Music);
        Seconds(2);
        Assert.Equal(("night", 1), (Voices, Loudness));
        Assert.Single(ChannelPlayer.Live);
    }

    [Theory]
    [InlineData(2, false, "town bed")]
    [InlineData(3, false, "bed")]
    [InlineData(0, false, "bed")]
    [InlineData(2, true, "town bed")]
    [InlineData(5, true, "shop bed")]
    [InlineData(0, true, "bed")]
    public void Only_music_of_the_next_map_goes_on_there(int next, bool isCovered, string left)
    {
        AudioManager.Play(Music, Flat("town", 60), null, 2);
        AudioManager.Play(AmbientBed, Flat("bed", 60));
        AudioManager.Play(Ambient, Flat("wind", 60));
        AudioManager.Play(Jingle, Flat("song", 60));
        Seconds(2);
        if (isCovered) AudioManager.PlayOver(Music, Flat("shop", 60), null, 5);
        Seconds(2);
        AudioManager.LeaveArea();
        AudioManager.CarryOverStreams(next);
        Seconds(1);
        AudioManager.Play(AmbientBed, Flat("bed", 60));        // the next map asks for it
        AudioManager.ReleaseUnclaimed();
        Seconds(2);
        Assert.Equal(left, string.Join(" ", ChannelPlayer.Live.OrderByDescending(it => it.Channel == Music).Select(it => it.Clip!.Name)));
        Assert.False(AudioManager.IsHeld(Music));
        Assert.Equal(left.Split(' ').Length, Loudness);
    }

    static AudioSource Wind(SceneObject cell, Sound sound, SoundChannel channel = AmbientBed)
    {
        var wind = new SceneObject("Wind", cell.Transform);
        var source = wind.Add<AudioSource>();
        (source.Sound, source.Loop, source.PlaysByItself) = (sound, true, true);
        wind.Add<SelectChannel>().channel = channel;
        return source;
    }

    [Fact]
    public void A_maps_own_audio_source_loops_and_goes_on_in_the_next_cell()
    {
        var wind = Flat("wind", 0.5f);
        SceneObject first = new("First") { IsActive = false }, second = new("Second") { IsActive = false };
        var source = Wind(first, wind);
        Wind(second, wind);
        first.IsActive = true;
        Seconds(3);
        Assert.Equal(1, Loudness);
        Assert.False(source.IsPlaying);
        var player = Assert.Single(ChannelPlayer.Live);
        (first.IsActive, second.IsActive) = (false, true);
        Seconds(1);
        Assert.Same(player, Assert.Single(ChannelPlayer.Live));
        Assert.Equal(1, Loudness);
        second.DestroyNow();
        AudioManager.LeaveArea();
        AudioManager.ReleaseUnclaimed();
        Seconds(2);
        Assert.Empty(ChannelPlayer.Live);
    }

    [Fact]
    public void A_placed_sound_ends_with_its_source_if_the_channel_keeps_nothing()
    {
        var cell = new SceneObject("Cell") { IsActive = false };
        var source = Wind(cell, Flat("mill", 0.5f), WorldSFX);
        (source.SpatialBlend, source.Rolloff, source.MinDistance, source.MaxDistance) = (1, Rolloff.Linear, 0, 10);
        new SceneObject("Ears").Add<AudioListener>();
        cell.IsActive = true;
        Seconds(2);
        source.Transform.WorldPosition = new(5, 0, 0);
        Frames(3);
        Assert.Equal(0.5f, Loudness);
        cell.IsActive = false;
        Seconds(2);
        Assert.Empty(ChannelPlayer.Live);
        // The player that was used for the map must play the next sound without a position.
        AudioManager.Play(SoundRequest.For(Flat("click")));
        Frames(2);
        Assert.Equal(1, Loudness);
    }

    [Fact]
    public void The_music_of_a_new_map_is_not_stopped_by_leaving_the_old_one()
    {
        var old = new SceneObject("Old map").Add<Music>();
        var next = new SceneObject("New map").Add<Music>();
        old.Object.DestroyNow();
        Assert.Same(next, Everglow.World.Music.Instance);
        next.Object.DestroyNow();
        Assert.Null(Everglow.World.Music.Instance);
    }

    [Fact]
    public void A_snapshot_changes_the_mix_by_name_and_ends_when_the_map_is_left()
    {
        AudioManager.Play(SoundRequest.For(Flat("tone", 60)));
        AudioManager.TransitionTo("Underwater", 0.5f);
        Seconds(1);
        Assert.Equal(0.708f, Loudness);
        AudioManager.TransitionTo("Moon");
        Assert.Equal("No mixer snapshot named \"Moon\" (see Audio > Channels).", warnings[^1]);
        AudioManager.LeaveArea();
        Frames(3);
        Assert.Equal(1, Loudness);
    }
}
