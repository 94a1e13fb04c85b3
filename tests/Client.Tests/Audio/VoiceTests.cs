using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.World;
using static Everglow.Audio.SoundChannel;

namespace Everglow.Client.Tests.Audio;

/// <summary>Sounds that play once: which ones may play, which are cut, and how loud they are.</summary>
public sealed class VoiceTests : SoundTestBase
{
    readonly AudioChannelSettings before = AudioChannelSettings.Current;

    public override void Dispose()
    {
        AudioChannelSettings.Current = before;
        base.Dispose();
    }

    static void Table(params AudioChannelSettings.Channel[] channels) =>
        AudioChannelSettings.Current = new() { channels = [new() { channel = Master, parent = Master, mixerGroup = "Master", voices = 0 },
            .. channels] };

    static SoundRequest On(SoundChannel channel, Sound clip) => SoundRequest.For(clip, channel);

    [Theory]
    [InlineData(StealMode.Oldest, "b c")]
    [InlineData(StealMode.None, "a b")]
    [InlineData(StealMode.Farthest, "a c")]
    [InlineData(StealMode.Priority, "a c")]
    public void A_full_channel_cuts_a_sound_by_its_own_rule(StealMode steal, string left)
    {
        Table(new AudioChannelSettings.Channel { channel = SFX, parent = Master, voices = 2, steal = steal });
        AudioManager.Play(On(SFX, Flat("a")));
        Frames(1);
        AudioManager.Play(On(SFX, Flat("b")).At(new(20, 0, 0), 12, 35));
        Frames(1);
        AudioManager.Play(On(SFX, Flat("c")));
        Assert.Equal(left, Voices);
        Frames(3);
        Assert.Equal(2, ChannelPlayer.Live.Count);
    }

    [Fact]
    public void The_lowest_priority_is_cut_first_and_a_loop_only_for_a_loop()
    {
        Table(new AudioChannelSettings.Channel { channel = SFX, parent = Master, voices = 2, steal = StealMode.Priority, priority = 128 },
              new AudioChannelSettings.Channel { channel = UI, parent = SFX, voices = 0, priority = 100 });
        AudioManager.Play(On(UI, Flat("click")));
        AudioManager.Play(On(SFX, Flat("wheel")) with { Loop = true });
        Assert.False(AudioManager.Play(On(SFX, Flat("step"))).IsPlaying);
        Assert.Equal("click wheel", Voices);
        AudioManager.Play(On(SFX, Flat("mill")) with { Loop = true });
        Assert.Equal("click mill", Voices);
    }

    [Fact]
    public void One_clip_may_not_take_all_voices()
    {
        Table(new AudioChannelSettings.Channel { channel = SFX, parent = Master, voices = 4, maxPerClip = 1 });
        var coin = Flat("coin");
        var first = AudioManager.Play(On(SFX, coin));
        AudioManager.Play(On(SFX, Flat("step")));
        var second = AudioManager.Play(On(SFX, coin));
        Assert.Equal((false, true), (first.IsPlaying, second.IsPlaying));
        Assert.Equal("step coin", Voices);
        Frames(3);
        // The first player is used again; its old handle must not affect the new sound.
        var third = AudioManager.Play(On(SFX, Flat("door")));
        first.Stop();
        Assert.True(third.IsPlaying);
    }

    [Fact]
    public void Sounds_that_come_too_soon_are_not_played_on_the_channel_and_those_beneath()
    {
        Table(new AudioChannelSettings.Channel { channel = SFX, parent = Master, voices = 0, minGap = 0.1f },
            new AudioChannelSettings.Channel { channel = UI, parent = SFX, voices = 0 });
        Assert.True(AudioManager.Play(On(SFX, Flat("a"))).IsPlaying);
        Seconds(0.06f);
        Assert.False(AudioManager.Play(On(UI, Flat("b"))).IsPlaying);
        Seconds(0.06f);
        Assert.True(AudioManager.Play(On(UI, Flat("c"))).IsPlaying);
    }

    [Theory]
    [InlineData(60, 0, 0.4f, 1)]
    [InlineData(-60, 0, 0.4f, -1)]
    [InlineData(10, 0, 0.9f, 0.3f)]
    [InlineData(0, 40, 0.35f, 1)]
    [InlineData(0, 80, 0, 0)]
    public void A_distant_sound_is_fainter_and_more_to_one_side(float x, float y, float volume, float pan)
    {
        var camera = new SceneObject("Main Camera") { Tag = "MainCamera" };
        camera.Add<Camera>().Size = 36;                        // shows 64 units to each side
        camera.Transform.Position = new(0, 0, -10);
        var (hero, other) = (new SceneObject("hero"), new SceneObject("other"));
        other.Transform.Position = new(x, y, 0);
        Frames(1);
        var request = SoundRequest.For(Flat("blow"));
        Assert.Equal(volume > 0, request.PanBetween(other.Transform, hero.Transform));
        if (volume == 0) return;
        Assert.Equal((volume, pan), (MathF.Round(request.Volume, 3), MathF.Round(request.Pan, 3)));
        AudioManager.Play(request);
        Frames(2);
        Assert.Equal(0.1f * volume * MathF.Min(1, 1 - pan), left[^1], 4);
        Assert.Equal(0.1f * volume * MathF.Min(1, 1 + pan), right[^1], 4);
    }

    [Fact]
    public void A_placed_sound_fades_with_its_distance_from_the_middle_of_the_screen()
    {
        var camera = new SceneObject("Camera");
        camera.Add<Camera>();
        camera.Transform.Position = new(100, 50, -10);
        var ears = new SceneObject("Listener", camera.Transform);
        ears.Add<AudioListener>();
        ears.Add<MapPlaneListener>();
        Frames(2);
        Assert.Equal(new Vector3(100, 50, 0), ears.Transform.WorldPosition);
        AudioManager.Play(SoundRequest.For(Flat("fall")).At(new(120, 50, 0), 10, 30));
        Frames(2);
        Assert.Equal(0.5f, Loudness);
        // After a new sign-in there is another audio listener.
        camera.DestroyNow();
        new SceneObject("Listener").Add<AudioListener>().Transform.Position = new(115, 50, 0);
        Frames(2);
        Assert.Equal(1, Loudness);
    }

    [Fact]
    public void A_cutscene_mutes_the_world_but_not_itself()
    {
        Game.IsCutsceneRunning = true;
        Assert.False(AudioManager.Play(On(WorldSFX, Flat("door"))).IsPlaying);
        Assert.False(AudioManager.Play(On(SFX, Flat("blow")) with { Type = SFXType.NotMe }).IsPlaying);
        Assert.True(AudioManager.Play(On(WorldSFX, Flat("bell")).AsCinematic()).IsPlaying);
        AudioManager.MuteForCutsceneLoad = true;
        Assert.False(AudioManager.Play(On(Cinematic, Flat("bell"))).IsPlaying);
        Assert.False(AudioManager.Play(On(Master, Flat("all"))).IsPlaying);
        Assert.Equal("Nothing plays on the Master channel: it only sets a volume.", warnings[^1]);
    }

    [Fact]
    public void Every_named_sound_exists_at_full_volume_and_in_all_its_variants()
    {
        Assert.Equal(204, AudioManager.EngineSoundNames.Count);
        foreach (string name in AudioManager.EngineSoundNames)
        {
            var track = AudioManager.FindEngineSound(name)!;
            Assert.True(track.Clip.IsCalled(name) && track is { MinVolume: 1, MaxVolume: 1 }, name);
        }
        Assert.All(["SFX_Hit1", "SFX_Whoosh_Blade_A", "sfx_mage_explosion"],
            name => Assert.Equal(SFX, AudioManager.FindEngineSound(name)!.Channel));
        var steps = AudioManager.FindEngineSound("sfx_step_STONE")!;
        Sound? last = null;
        HashSet<Sound> heard = [];
        for (int i = 0; i < 60; i++)
        {
            var clip = steps.PickClip()!;
            Assert.NotSame(last, clip);
            heard.Add(last = clip);
        }
        Assert.Equal(3, heard.Count);
        Assert.Empty(warnings);
    }

    [Fact]
    public void A_missing_name_is_logged_once_and_the_last_of_several_names_is_played_anyway()
    {
        Assert.True(AudioManager.PlayFirst("SFX_Equip_Spoon", "SFX_Equip_Weapon", "SFX_Equip").IsPlaying);
        Assert.Equal("SFX_Equip_Weapon", Voices);
        Assert.False(AudioManager.PlayFirst("SFX_Spoon", "SFX_Fork").IsPlaying);
        Assert.Equal(["SoundFX missing! SFX_Fork"], warnings);
        AudioManager.StopAll("sfx_equip_weapon");
        Assert.Equal("", Voices);
    }

    [Fact]
    public void Starting_a_sound_allocates_nothing()
    {
        void Start()
        {
            AudioManager.Play("SFX_Hit1");
            AudioManager.Play("SFX_Coins");
            AudioManager.Play("SFX_Button_Click");
        }
        foreach (string name in (string[])["SFX_Hit1", "SFX_Coins", "SFX_Button_Click"])
            foreach (var clip in AudioManager.FindEngineSound(name)!.Variations.Prepend(AudioManager.FindEngineSound(name)!.Clip!))
                clip.Prepare();
        Mixer.Tape = null;
        for (int i = 0; i < 300; i++)
        {
            Start();
            Frames(2);
        }
        long allocated = 0;
        for (int i = 0; i < 100; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            Start();
            host.RunFrame(0.02f);
            allocated += GC.GetAllocatedBytesForCurrentThread() - before;
            Frames(1);
        }
        Assert.Equal(0, allocated);
    }
}
