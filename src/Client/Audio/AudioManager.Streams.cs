using Everglow.Assets;
using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>
/// Music and other long sounds: they follow each other, pause while another track plays over them, and may go on in the next map.
/// </summary>
public static partial class AudioManager
{
    /// <summary>A track that plays over a channel, and those that wait beneath it.</summary>
    sealed class Hold
    {
        public SoundHandle over;
        public readonly List<SoundHandle> under = [];
    }

    static readonly Dictionary<SoundChannel, Hold> holds = [];

    /// <summary>Plays a track. If it plays already, it just goes on.</summary>
    public static void Play(SoundChannel channel, Sound? clip, AssetBundleLoader? source = null, int soundtrackID = 0, float? delay = null,
        bool? loop = null)
    {
        if (clip == null || Parent == null || !CanPlay(channel)) return;
        if (Continuing(channel, clip) is { IsFadingOut: false } playing)
        {
            playing.AwaitingClaim = false;
            return;
        }
        if (TakeBundleRef(clip, source, out var bundleRef)) StartTrack(channel, clip, bundleRef, soundtrackID, delay, loop);
    }

    static ChannelPlayer? StartTrack(SoundChannel channel, Sound clip, AssetBundleLoader? bundleRef, int soundtrackID, float? delay = null,
        bool? loop = null)
    {
        var streams = AudioChannelSettings.StreamsOf(channel);
        bool loops = loop ?? streams.loop;
        // Asked for again before its end has faded, a piece rises again instead of starting over itself.
        var ending = Continuing(channel, clip) is { IsFadingOut: true } fading ? fading : null;
        bool hasRoom = MakeRoom(channel, AudioChannelSettings.Get(channel).priority, loops, clip);
        if (hasRoom && ending == null) return BeginTrack(channel, clip, bundleRef, soundtrackID, loops, delay);
        bundleRef?.Dispose();
        if (hasRoom) ending?.FadeBackIn();
        return hasRoom ? ending : null;
    }

    static ChannelPlayer BeginTrack(SoundChannel channel, Sound clip, AssetBundleLoader? bundleRef, int soundtrackID,
        bool loops, float? delay)
    {
        var player = ChannelPlayer.Track(channel, Parent!, loops, bundleRef, soundtrackID);
        player.Play(clip, delay: delay ?? player.Streams.startDelay);
        return player;
    }

    /// <summary>Plays a track after the one that the channel plays now, without a gap.</summary>
    public static void Queue(SoundChannel channel, Sound? clip, AssetBundleLoader? source = null, int soundtrackID = 0, bool? loop = null)
    {
        if (ChannelPlayer.Live.FindLast(player => player.IsTrack && player.Channel == channel && player.IsVoice) is not { } last)
        {
            Play(channel, clip, source, soundtrackID, null, loop);
            return;
        }
        if (clip != null && TakeBundleRef(clip, source, out var bundleRef))
            last.Enqueue(clip, loop ?? AudioChannelSettings.StreamsOf(channel).loop, bundleRef, soundtrackID);
    }

    /// <summary>Fades out the tracks of a channel and of those beneath it.</summary>
    public static void Stop(SoundChannel channel, float? fadeOut = null)
    {
        foreach (var player in ChannelPlayer.Live)
            if (player.IsTrack && AudioChannelSettings.IsWithin(player.Channel, channel)) player.Stop(fadeOut);
    }

    public static bool IsPlaying(SoundChannel channel, int soundtrackID)
    {
        foreach (var player in ChannelPlayer.Live)
            if (player is { IsTrack: true, IsFadingOut: false, IsPlaying: true } && player.Channel == channel
                && player.SoundtrackID == soundtrackID)
                return true;
        return false;
    }

    /// <summary>The player that already plays that clip. Clips are compared by name, since an archive may have been loaded anew.</summary>
    static ChannelPlayer? Continuing(SoundChannel channel, Sound? clip)
    {
        if (clip == null) return null;
        foreach (var player in ChannelPlayer.Live)
            if (!player.IsOneShot && player.Channel == channel && player.IsPlaying && player.Clip?.Name == clip.Name) return player;
        return null;
    }

    /// <summary>Takes a reference of its own on the archive of a clip, so that it stays while the clip plays.</summary>
    static bool TakeBundleRef(Sound clip, AssetBundleLoader? source, out AssetBundleLoader? bundleRef)
    {
        bundleRef = null;
        if (source == null) return true;
        if (source.Bundle != null && AssetBundleManager.GetBundle(source.FullUrl) == source.Bundle)
        {
            bundleRef = new(source.BundleData);
            bundleRef.Load();
            if (bundleRef.Bundle != null) return true;
            bundleRef.Dispose();
            bundleRef = null;
        }
        Log.Warning(clip.Name + " not played: its bundle is no longer loaded.");
        return false;
    }

    /// <summary>The channel of a map's own audio source.</summary>
    public static SoundChannel ChannelOf(AudioSource placedSource) =>
        placedSource.Object.Get<SelectChannel>() is { } chosen && !AudioChannelSettings.IsVolumeOnly(chosen.Channel)
            ? chosen.Channel : AudioChannelSettings.ForGroup(placedSource.Group).channel;

    /// <summary>The player of a map's own audio source. A sound of the last map that goes on here belongs to the new source.</summary>
    public static ChannelPlayer? PlayerOf(AudioSource? placedSource)
    {
        if (!placedSource.IsAlive()) return null;
        if (ChannelPlayer.For(placedSource) is { } player) return player;
        var channel = ChannelOf(placedSource);
        return AudioChannelSettings.StreamsOf(channel).onAreaChange == AreaChange.Stop ? null : Continuing(channel, placedSource.Sound);
    }

    /// <summary>Plays a map's own audio source through its channel.</summary>
    public static void Play(AudioSource? placedSource, Sound? clip, float delay = 0, float? fadeIn = null, float volume = 1,
        float pitch = 1, bool restart = false)
    {
        if (!placedSource.IsAlive() || Parent is not { } parent) return;
        var player = PlayerOf(placedSource);
        if (player == null && clip == null && placedSource.Sound == null) return;
        var channel = player?.Channel ?? ChannelOf(placedSource);
        if (player is not { IsFadingOut: false }
            && (!CanPlay(channel)
                || !MakeRoom(channel, AudioChannelSettings.Get(channel).priority, placedSource.Loop, clip ?? placedSource.Sound)))
                return;
        if (player == null) player = ChannelPlayer.Placed(placedSource, channel, parent);
        else if (player.IsPlaced) player.Follow(placedSource);
        if (placedSource.IsPlaying) placedSource.Stop();
        player.Play(clip, fadeIn, volume, pitch, delay, restart);
    }

    public static void Stop(AudioSource? placedSource, float? fadeOut = null) => PlayerOf(placedSource)?.Stop(fadeOut);
    public static bool IsPlaying(AudioSource? placedSource) => PlayerOf(placedSource) is { IsPlaying: true };

    /// <summary>Plays a track over a channel, whose own tracks pause until it ends.</summary>
    public static void PlayOver(SoundChannel channel, Sound? clip, AssetBundleLoader? source = null, int soundtrackID = 0)
    {
        if (clip == null || Parent == null || !CanPlay(channel)) return;
        bool isNew = !holds.TryGetValue(channel, out var hold);
        if (hold == null) holds[channel] = hold = new();
        var former = hold.over.Player;
        if (former is { IsFadingOut: false } && former.Clip?.Name == clip.Name) return;
        foreach (var player in ChannelPlayer.Live)
        {
            if (player.IsOneShot || !player.IsVoice || player == former || !AudioChannelSettings.IsWithin(player.Channel, channel))
                continue;
            if (isNew)
            {
                player.Suspend();
                hold.under.Add(new(player));
            }
            else player.Stop();
        }
        former?.Stop();
        if (TakeBundleRef(clip, source, out var bundleRef) && StartTrack(channel, clip, bundleRef, soundtrackID) is { } over)
            hold.over = new(over);
    }

    /// <summary>Changes the track that is paused beneath the one that plays over a channel.</summary>
    public static void PlayUnder(SoundChannel channel, Sound? clip, AssetBundleLoader? source = null, int soundtrackID = 0)
    {
        if (!holds.TryGetValue(channel, out var hold))
        {
            Play(channel, clip, source, soundtrackID);
            return;
        }
        if (clip == null || hold.under.Exists(it => it.Player is { IsSuspended: true } held && held.Clip?.Name == clip.Name)) return;
        if (!TakeBundleRef(clip, source, out var bundleRef)) return;
        foreach (var handle in hold.under)
            if (handle.Player is { IsTrack: true } held && held.Channel == channel) held.Stop(0);
        var player = BeginTrack(channel, clip, bundleRef, soundtrackID, AudioChannelSettings.StreamsOf(channel).loop, null);
        player.Suspend(0);
        hold.under.Add(new(player));
    }

    /// <summary>Ends the track over a channel; the paused one beneath it goes on.</summary>
    public static void EndOver(SoundChannel channel, float? fade = null)
    {
        if (!holds.Remove(channel, out var hold)) return;
        hold.over.Player?.Stop(fade);
        foreach (var handle in hold.under)
        {
            if (handle.Player is not { IsSuspended: true, IsFadingOut: false } held) continue;
            if (MakeRoom(held.Channel, held.Source.Priority, held.Source.Loop, held.Clip)) held.Resume(fade);
            else held.Stop(0);
        }
    }

    static void EndHolds()
    {
        foreach (var channel in holds.Keys.ToList()) EndOver(channel);
    }

    public static bool IsHeld(SoundChannel channel) => holds.ContainsKey(channel);

    /// <summary>The player leaves the map. Sounds that the next one may ask for as well go on for now.</summary>
    public static void LeaveArea()
    {
        EndHolds();
        foreach (var player in ChannelPlayer.Live)
        {
            if (player.IsOneShot) continue;
            var then = player.Streams.onAreaChange;
            if (then == AreaChange.Stop && player.IsTrack) player.Stop();
            else if (then == AreaChange.KeepSameTrack && player.SoundtrackID == 0) player.AwaitingClaim = true;
        }
        TransitionTo(null);
    }

    /// <summary>The next map is loaded: only music that it plays too goes on. 0 stands for a map without music.</summary>
    public static void CarryOverStreams(int nextSoundtrackID)
    {
        EndHolds();
        foreach (var player in ChannelPlayer.Live)
        {
            if (!player.IsTrack || player.SoundtrackID == 0 || player.Streams.onAreaChange != AreaChange.KeepSameTrack) continue;
            if (nextSoundtrackID < 1 || player.SoundtrackID != nextSoundtrackID || !player.IsPlaying) player.Stop();
            else if (player.IsFadingOut) player.FadeBackIn();
        }
    }

    /// <summary>The next map is shown: sounds that it has not asked for by now end.</summary>
    public static void ReleaseUnclaimed()
    {
        foreach (var player in ChannelPlayer.Live)
            if (player.AwaitingClaim) player.Stop();
    }

    /// <summary>Moves the mix to a snapshot; without a name, to the normal one.</summary>
    public static void TransitionTo(string? snapshotName, float fade = 0)
    {
        string name = string.IsNullOrEmpty(snapshotName) ? AudioChannelSettings.Current.defaultSnapshot : snapshotName;
        if (Mixer.HasSnapshot(name)) Mixer.Snapshot(name, fade);
        else if (!string.IsNullOrEmpty(snapshotName)) Log.Warning($"No mixer snapshot named \"{snapshotName}\" (see Audio > Channels).");
    }
}
