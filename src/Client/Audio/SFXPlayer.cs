/*
 * Turns a name, a track or a ready request into a sound played by AudioManager. Names are looked
 * up among the tracks held here first, then among the engine's sounds. Each way of playing ends in
 * the overload that takes a request, which puts sounds of a cutscene on the cinematic channel.
 */
namespace Everglow.Audio;

/// <summary>Holds the sounds that belong to a template, and plays them by name.</summary>
[ForArchives]
public sealed class SFXPlayer : Component
{
    public List<MixerTrack> MixerTracks = [];

    /// <summary>Whether it belongs to an actor of a cutscene.</summary>
    [CodeOnly] public bool InCutscene { get; set; }

    protected override void OnStart()
    {
        foreach (var track in MixerTracks)
            if (track.AutoPlay) Play(track);
    }

    public void Play(string name)
    {
        if (Find(name) is { } track) Play(track);
    }

    public void Play(MixerTrack track) => Play(SoundRequest.For(track) with { Type = SFXType.NotClassified });
    public SoundHandle Play(SoundRequest request) => AudioManager.Play(InCutscene ? request.AsCinematic() : request);

    public MixerTrack? FindTrack(string name) => MixerTracks.Named(name);
    /// <summary>
    /// Untagged tracks carry NONE, so asking for NONE gives null rather than the first of them.
    /// </summary>
    public MixerTrack? FindTrack(MixerTrack.TagType tag) =>
        tag == MixerTrack.TagType.NONE ? null : MixerTracks.Find(track => track.Tag == tag);
    /// <summary>
    /// Skips the engine's sounds, so Play may still find a name for which this is false.
    /// </summary>
    public bool HasMixerTrack(string name) => FindTrack(name) != null;

    MixerTrack? Find(string name) => FindTrack(name) ?? AudioManager.FindEngineSound(name);

    /// <summary>Called by animations.</summary>
    [Bindable]
    public void Animation2DSoundEvent(string name)
    {
        if (Find(name) is { } track) Play(SoundRequest.For(track));
    }

    /// <inheritdoc cref="Animation2DSoundEvent"/>
    [Bindable]
    public void Animation3DSoundEvent(string name)
    {
        if (Find(name) is { } track) Play(SoundRequest.For(track) with { Type = SFXType.Ambient });
    }
}
