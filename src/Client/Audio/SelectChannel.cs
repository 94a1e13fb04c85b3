using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>Sits beside a map's audio source and says on which channel it plays.</summary>
/// <remarks>A source that plays by itself is then faded, limited and carried into the next map like all others.</remarks>
[ForArchives]
public sealed class SelectChannel : Component
{
    /// <summary>The five channels of older maps.</summary>
    public enum LegacyChannel { Master, SFX, Music, Cinematic, Ambient }

    static readonly SoundChannel[] FromLegacy =
    [
        SoundChannel.Master, SoundChannel.SFX, SoundChannel.Music, SoundChannel.Cinematic, SoundChannel.Ambient
    ];

    [PlayableChannel] public SoundChannel channel = SoundChannel.Ambient;
    public LegacyChannel legacyChannel;
    /// <summary>Off in older maps, which use <see cref="legacyChannel"/>.</summary>
    public bool usesChannel = true;

    AudioSource? source;
    bool startsItself;

    public SoundChannel Channel => usesChannel ? channel : FromLegacy[(int)legacyChannel];

    protected override void OnCreated()
    {
        source = Object.Get<AudioSource>();
        if (source == null) return;
        source.Group = AudioManager.ChannelGroup(AudioManager.ChannelOf(source));
        (startsItself, source.PlaysByItself) = (source.PlaysByItself, false);
    }

    protected override void OnEnabled()
    {
        if (startsItself && source.IsAlive()) AudioManager.Play(source, null, volume: source.Volume, pitch: source.Pitch);
    }
}
