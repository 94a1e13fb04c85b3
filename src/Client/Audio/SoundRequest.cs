using System.Numerics;
using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>A sound to be played once, or in a loop that its caller stops.</summary>
public record struct SoundRequest
{
    /// <summary>The distance at which a panned sound has faded out.</summary>
    public const float PannedRange = 100;
    /// <summary>The volume of a panned sound whose origin is outside the camera's view.</summary>
    public const float OffscreenVolume = 0.75f;

    public Sound? Clip;
    public SoundChannel Channel;
    public SFXType? Type;
    public float Volume;
    public float MinPitch, MaxPitch;
    public float Pan;
    public float Delay;
    public bool Loop;
    public bool Is3D;
    public Vector3 Position;
    public float SpatialBlend;
    public float MinDistance, MaxDistance;
    public Rolloff Rolloff;

    public static SoundRequest For(Sound? clip, SoundChannel channel = SoundChannel.SFX) =>
        new() { Clip = clip, Channel = channel, Volume = 1, MinPitch = 1, MaxPitch = 1 };

    public static SoundRequest For(MixerTrack track) =>
        new()
        {
            Clip = track.PickClip(),
            Channel = track.Channel,
            Volume = track.Volume,
            MinPitch = track.MinPitch,
            MaxPitch = track.MaxPitch,
            Pan = track.Pan,
        };

    /// <summary>The same sound at a position in the world.</summary>
    public readonly SoundRequest At(Vector3 position, float minDistance, float maxDistance, Rolloff rolloff = Rolloff.Linear,
        float spatialBlend = 1) => this with
    {
        Is3D = true, Position = position, MinDistance = minDistance, MaxDistance = MathF.Max(minDistance, maxDistance), Rolloff = rolloff,
        SpatialBlend = spatialBlend,
    };

    /// <summary>The same sound for a cutscene, which silences the other channels.</summary>
    public readonly SoundRequest AsCinematic() =>
        AudioChannelSettings.IsWithin(Channel, SoundChannel.Cinematic) ? this : this with { Channel = SoundChannel.Cinematic };

    /// <summary>Sets pan and volume by the distance from the listener to the target.</summary>
    /// <returns>Whether it is near enough to be heard.</returns>
    public bool PanBetween(Transform target, Transform listener)
    {
        Vector3 from = listener.WorldPosition, to = target.WorldPosition;
        float distance = Vector2.Distance(new(from.X, from.Y), new(to.X, to.Y)) / PannedRange;
        float share = (Util.isSeenByCamera(target.Object) ? 1 : OffscreenVolume) - distance;
        if (share <= 0) return false;
        Volume *= share;
        Pan = Num.Clamp01(distance * 3) * (to.X < from.X ? -1 : 1);
        return true;
    }

    public readonly float PickPitch() => AudioManager.Between(MinPitch, MaxPitch);
}

/// <summary>One play of a sound. Players are used again; the handle knows when its own play is over.</summary>
public readonly record struct SoundHandle
{
    readonly ChannelPlayer? player;
    readonly int playCount;

    public SoundHandle(ChannelPlayer player) => (this.player, playCount) = (player, player.PlayCount);

    /// <summary>The player, while it still plays this.</summary>
    public ChannelPlayer? Player => player is { IsLive: true } && player.PlayCount == playCount ? player : null;
    public bool IsPlaying => Player is { IsFadingOut: false, IsPlaying: true };

    public void Stop()
    {
        if (IsPlaying) player!.Stop(0);
    }
}
