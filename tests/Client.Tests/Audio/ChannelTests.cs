using Everglow.Audio;
using Everglow.Core;
using Everglow.Engine.Audio;
using Everglow.Settings;
using static Everglow.Audio.SoundChannel;

namespace Everglow.Client.Tests.Audio;

/// <summary>The tree of channels and what the player's sliders do to it.</summary>
public sealed class ChannelTests : SoundTestBase
{
    const SoundChannel Music = SoundChannel.Music;

    static AudioChannelSettings.Channel Entry(SoundChannel channel, SoundChannel parent, string group = "") =>
        new() { channel = channel, parent = parent, mixerGroup = group };

    [Fact]
    public void Every_channel_is_below_the_master_channel()
    {
        var settings = AudioChannelSettings.Current;
        Assert.Equal(Enum.GetValues<SoundChannel>().Order(), settings.channels.Select(entry => entry.channel).Order());
        foreach (var channel in Enum.GetValues<SoundChannel>())
        {
            Assert.True(AudioChannelSettings.IsWithin(channel, Master));
            Assert.Equal(channel.ToString(), AudioManager.ChannelGroup(channel)?.Name);
            // The mixer must multiply along the same tree, or a slider would not change the channels beneath its own.
            if (channel == Master) continue;
            Assert.Equal(AudioChannelSettings.Get(channel).parent.ToString(), Mixer.Group(channel.ToString()).Parent?.Name);
            // Whoever wants silence, but not from everything, finds a slider for it.
            Assert.Contains(AudioChannelSettings.Lineage(channel).ToArray(), static it => it is SFX or Music or Ambient or Cinematic);
        }
        Assert.Equal("JingleVolume", AudioChannelSettings.VolumeKey(Jingle));
    }

    [Theory]
    [InlineData(SFX, SFXType.Me, CombatSelf)]
    [InlineData(SFX, SFXType.NotMe, CombatOthers)]
    [InlineData(SFX, SFXType.NotClassified, SFX)]
    [InlineData(SFX, SFXType.Cinematic, SFX)]
    [InlineData(UI, SFXType.Me, UI)]
    [InlineData(SFX, null, SFX)]
    public void A_sound_type_only_leads_to_a_channel_beneath_the_given_one(SoundChannel channel, SFXType? type, SoundChannel expected) =>
        Assert.Equal(expected, AudioChannelSettings.Refine(channel, type));

    [Fact]
    public void A_channel_table_with_gaps_and_cycles_still_works()
    {
        var before = AudioChannelSettings.Current;
        try
        {
            AudioChannelSettings.Current = new()
            {
                channels =
                [
                    Entry(SFX, Master, "Effects"), Entry(Master, Master, "All"), Entry(Ambient, AmbientBed), Entry(AmbientBed, Ambient),
                    new() { channel = Music, parent = Master, overrideStreams = true, streams = new() { fadeIn = 3 } },
                    Entry(Jingle, Music),
                ],
            };
            Assert.Equal([Ambient, AmbientBed], AudioChannelSettings.Lineage(Ambient).ToArray());
            Assert.Equal([UI], AudioChannelSettings.Lineage(UI).ToArray());
            Assert.Equal(SFX, AudioChannelSettings.Get(UI).channel);
            Assert.Equal("Effects", AudioChannelSettings.GroupOf(UI)?.Name);
            Assert.Equal("All", AudioChannelSettings.GroupOf(Music)?.Name);
            Assert.Equal(3, AudioChannelSettings.StreamsOf(Jingle).fadeIn);
            Assert.Equal(SFX, AudioChannelSettings.ForGroup(Mixer.Group("All")).channel);
        }
        finally { AudioChannelSettings.Current = before; }
    }

    [Fact]
    public void Volumes_multiply_up_the_tree_and_apply_at_once()
    {
        new Engine.Scene.SceneObject("Settings").Add<LoadAudioSettings>();
        try
        {
            SettingsManager.ChannelVolume(Master).Set(0.5f, false, false, true);
            SettingsManager.ChannelVolume(SFX).Set(0.5f, false, false, true);
            SettingsManager.ChannelVolume(CombatSelf).Set(0.5f, false, false, true);
            AudioManager.Play(SoundRequest.For(Flat("blow")) with { Type = SFXType.Me });
            Frames(2);
            Assert.Equal(0.125f, Loudness);
            SettingsManager.ChannelVolume(CombatSelf).Set(1, false, false, true);
            Frames(2);
            Assert.Equal(0.25f, Loudness);
            SettingsManager.ChannelVolume(Master).Set(0, false, false, true);
            Frames(2);
            Assert.Equal(0, Loudness);
            SettingsManager.ChannelVolume(CombatOthers).Set(0.25f, false, false, true);
            Assert.Equal(0.25f, AudioManager.GetMixerVolume(CombatOthers), 4);
        }
        finally { SettingsManager.Restart(); }
    }

    [Theory]
    [InlineData(null, SFX)]
    [InlineData(Master, SFX)]
    [InlineData(AmbientBed, Ambient)]
    public void A_source_of_a_map_is_as_loud_as_the_players_sliders_allow(SoundChannel? channel, SoundChannel slider)
    {
        var place = new Engine.Scene.SceneObject("Air", null) { IsActive = false };
        var source = place.Add<AudioSource>();
        (source.Sound, source.Loop, source.PlaysByItself, source.Volume) = (Flat("wind"), true, true, 5000);
        if (channel is { } chosen) place.Add<SelectChannel>().channel = chosen;
        place.IsActive = true;
        Seconds(3);
        Assert.Equal(1, Loudness);
        AudioManager.SetMixerVolume(slider, 0.5f);
        AudioManager.SetMixerVolume(Master, 0.5f);
        Frames(2);
        Assert.Equal(0.25f, Loudness);
        AudioManager.SetMixerVolume(slider, 0);
        Frames(2);
        Assert.Equal(0, Loudness);
    }

    [Fact]
    public void New_players_get_the_default_volumes_of_the_table()
    {
        foreach (var channel in Enum.GetValues<SoundChannel>())
            Assert.Equal(AudioChannelSettings.Get(channel).defaultVolume, SettingsManager.ChannelVolume(channel).Default);
        Assert.All([WorldSFX, AmbientBed, Jingle], channel => Assert.Equal(1, SettingsManager.ChannelVolume(channel).Default));
    }

    [Fact]
    public void Music_is_lowered_while_a_jingle_plays()
    {
        new Engine.Scene.SceneObject("Settings").Add<LoadAudioSettings>();
        foreach (var channel in Enum.GetValues<SoundChannel>()) AudioManager.SetMixerVolume(channel, 1);
        AudioManager.Play(Music, Flat("town", 60));
        Seconds(2);
        var reward = AudioManager.Play(SoundRequest.For(Flat("reward"), Jingle));
        Seconds(1);
        Assert.Equal(1.63f, Loudness);
        reward.Stop();
        Seconds(2);
        Assert.Equal(1, Loudness);
    }

    [Fact]
    public void A_scene_that_begins_while_the_sound_comes_back_is_not_left_quiet()
    {
        var settings = new Engine.Scene.SceneObject("Settings");
        settings.Add<LoadAudioSettings>();
        host.FocusChanged.Raise(false);
        Seconds(0.6f);
        host.FocusChanged.Raise(true);
        Frames(2);
        settings.DestroyNow();
        new Engine.Scene.SceneObject("Next settings").Add<LoadAudioSettings>();
        Assert.Equal(1, Mixer.Volume);
    }

    [Fact]
    public void Sound_fades_out_when_the_window_loses_the_focus_and_fades_back_in()
    {
        new Engine.Scene.SceneObject("Settings").Add<LoadAudioSettings>();
        foreach (var channel in Enum.GetValues<SoundChannel>()) AudioManager.SetMixerVolume(channel, 1);
        AudioManager.Play(SoundRequest.For(Flat("tone")));
        host.FocusChanged.Raise(false);
        Seconds(0.26f);
        Assert.InRange(Loudness, 0.4f, 0.6f);
        host.FocusChanged.Raise(true);
        Frames(1);
        Assert.InRange(Loudness, 0.4f, 0.6f);
        Seconds(0.6f);
        Assert.Equal(1, Loudness);
        host.FocusChanged.Raise(false);
        Seconds(0.6f);
        Assert.Equal(0, Loudness);
        Platform.Pretend("android");
        try
        {
            Mixer.Volume = 1;
            host.FocusChanged.Raise(false);
            Seconds(0.6f);
            Assert.Equal(1, Loudness);
        }
        finally { Platform.Pretend(null); }
    }
}
