using Everglow.Audio;

namespace Everglow.Story;

/// <summary>The sounds that an animated film brings with it, for its own animations to call by name.</summary>
[ForArchives]
public sealed class CutsceneAudio : Component
{
    public List<MixerTrack> MusicTracks = [], SFXTracks = [];

    [Bindable]
    public void PlayMusicClip(string name)
    {
        if (MusicTracks.Find(track => track.Name == name) is { } track) AudioManager.Play(SoundChannel.Music, track.Clip, delay: 0);
    }

    [Bindable]
    public void PlaySFX(string name)
    {
        if (SFXTracks.Find(track => track.Name == name) is { } track) AudioManager.Play(SoundRequest.For(track).AsCinematic());
    }

    [Bindable] public void StopMusic() => AudioManager.Stop(SoundChannel.Music);
    [Bindable] public void StopSFX(string name) => AudioManager.StopAll(name);
}
