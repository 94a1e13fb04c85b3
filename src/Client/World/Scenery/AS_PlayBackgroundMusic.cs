using Everglow.Audio;

namespace Everglow.World;

/// <summary>Changes the music of the map.</summary>
public sealed class AS_PlayBackgroundMusic : ActionScript
{
    public int soundTrackID = 1;
    [PlayableChannel] public SoundChannel channel = SoundChannel.Music;

    public override string CustomInspectorName() =>
        channel == SoundChannel.Music ? $"Play Background Music ({soundTrackID})" : $"Play {channel} Track ({soundTrackID})";

    public override void StartAction() => Music.Play(soundTrackID, channel, true);
}
