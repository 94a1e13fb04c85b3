namespace Everglow.Audio;

/// <summary>A sound that the game knows by the name of its object. In a map it is a step that plays the sound.</summary>
[ForArchives]
public sealed class EngineSound : ActionScript
{
    public const string LibraryPath = "Engine Sounds";

    public MixerTrack track = new();
    /// <summary>Its place in the library; below 1 it comes after the others.</summary>
    public int order;
    SoundHandle loop;

    public override string CustomInspectorName() => track.Clip is { } clip ? $"Play Sound: <b>{clip.Name}</b>" : "Play Sound ( NULL!! )";

    public override void StartAction()
    {
        if (track.Clip == null) return;
        var played = AudioManager.Play(SoundRequest.For(track) with { Loop = track.Loop });
        if (!track.Loop) return;
        loop.Stop();
        loop = played;
    }

    public override void InturruptAction() => loop.Stop();
    protected override void OnDisabled() => loop.Stop();
}
