using Everglow.Engine.Audio;

namespace Everglow.AudioFx;

/// <summary>One sound of a template.</summary>
public sealed class MixerTrack
{
    public Sound? clip;
}

/// <summary>Holds the sounds that belong to a template.</summary>
public sealed class SFXPlayer : Component
{
    public List<MixerTrack> mixerTracks = [];
}
