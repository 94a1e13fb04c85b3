using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.Engine.Physics;

namespace Everglow.Scripts;

/// <summary>A step that takes something back when the player walks out of its area.</summary>
public abstract class LeavableSound : ActionScript, ITrigger
{
    void ITrigger.Enter(Collider other) { }
    void ITrigger.Stay(Collider other) { }

    void ITrigger.Exit(Collider other)
    {
        if (ActionState.MainPlayerName() is { } name && other.Object.Name == name) OnPlayerLeaves();
    }

    protected abstract void OnPlayerLeaves();
}

/// <summary>Plays sources that stand in the map.</summary>
static class PlacedSound
{
    public static void Play(AudioSource? source, List<Sound>? clips, ListSelectionMode mode, ref int lastIndex, float delay, float? fadeIn,
        float volume, float minPitch, float maxPitch, bool restart)
    {
        if (source == null) return;
        var clip = restart || !AudioManager.IsPlaying(source) ? ListUtil.GetNext(clips, mode, ref lastIndex) : null;
        AudioManager.Play(source, clip, delay, fadeIn, volume, Chance.Between(minPitch, maxPitch), restart);
    }
}
