using System.Numerics;
using Everglow.Assets;
using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>One voice of the game.</summary>
/// <remarks>It plays a sound for a channel, as a one-shot, as a track or for a map's audio source, and is then used again.</remarks>
public sealed class ChannelPlayer : Component
{
    const string TemplateName = "Audio Objects/Channel Player";
    // The next clip is started this long ahead, so that a slow frame leaves no gap.
    const double Ahead = 1;
    // A sound that fades out no longer ends with its map.
    const float LongestFadeOut = 60;
    const int MadeAhead = 16;

    /// <summary>What the running fade ends in.</summary>
    enum Goal { Sound, Pause, End }

    readonly record struct Queued(Sound Clip, bool Loop, AssetBundleLoader? BundleRef, int SoundtrackID);

    static readonly Stack<ChannelPlayer> idle = new();
    static AudioSource? defaults;

    readonly Queue<Queued> queue = new();
    AssetBundleLoader? bundleRef;
    Goal goal;
    bool isFading, paused;
    float fadeFrom, fadeTo, fadeTime, fadeElapsed, fadeIn, wait, level, volume = 1, pitch = 1;

    /// <summary>The players in use, the oldest first.</summary>
    public static List<ChannelPlayer> Live { get; } = [];

    public AudioSource Source { get; private set; } = null!;
    public Sound? Clip { get; private set; }
    public SoundChannel Channel { get; private set; }
    /// <summary>The map's audio source that this player plays for.</summary>
    public AudioSource? PlacedSource { get; private set; }
    public bool IsPlaced { get; private set; }
    public bool IsTrack { get; private set; }
    /// <summary>0 for sounds that are not in the game's list of music.</summary>
    public int SoundtrackID { get; private set; }
    /// <summary>Fading out; it no longer counts as a voice.</summary>
    public bool IsFadingOut { get; private set; }
    /// <summary>Paused beneath a track that plays over its channel; it no longer counts as a voice.</summary>
    public bool IsSuspended { get; private set; }
    /// <summary>Goes on after a change of the map until the next one asks for the same sound.</summary>
    public bool AwaitingClaim { get; internal set; }
    public float StartTime { get; private set; }
    public int PlayCount { get; private set; }
    public bool IsLive { get; private set; }

    public bool IsOneShot => !IsTrack && !IsPlaced;
    public bool IsWaitingToStart { get; private set; }
    public bool IsPlaying => IsWaitingToStart || Source.IsPlaying;
    public AudioChannelSettings.StreamSettings Streams => AudioChannelSettings.StreamsOf(Channel);
    /// <summary>Whether it takes one of its channels' voices.</summary>
    internal bool IsVoice => !IsFadingOut && !IsSuspended;
    internal int QueueLength => queue.Count;
    internal float Level => level;

    /// <summary>Forgets the players of an earlier scene and makes some in advance for the first sounds.</summary>
    internal static void Reset(Transform parent)
    {
        Live.Clear();
        idle.Clear();
        defaults = Copy(parent, false).Get<AudioSource>();
        for (int i = 0; i < MadeAhead; i++) idle.Push(Make(parent));
    }

    static SceneObject Copy(Transform parent, bool active) =>
        Library.Load<Template>(TemplateName)?.Instantiate(parent, false, active) ?? new SceneObject("Channel Player", parent);

    static ChannelPlayer Make(Transform parent)
    {
        var made = Copy(parent, true);
        var player = made.Get<ChannelPlayer>() ?? made.Add<ChannelPlayer>();
        player.Source = made.Get<AudioSource>() ?? made.Add<AudioSource>();
        return player;
    }

    public static ChannelPlayer Take(SoundChannel channel, Transform parent)
    {
        ChannelPlayer? player = null;
        while (player == null && idle.TryPop(out var next)) player = next.OrNull();
        player ??= Make(parent);
        var entry = AudioChannelSettings.Get(channel);
        (player.Channel, player.StartTime, player.IsLive) = (channel, player.Clock.Unscaled, true);
        player.PlayCount++;
        player.Source.Group = AudioManager.ChannelGroup(channel);
        player.Source.Priority = entry.priority;
        player.Source.ReverbMix = entry.ignoreReverb ? 0 : 1;
        Live.Add(player);
        return player;
    }

    public static ChannelPlayer OneShot(in SoundRequest request, Transform parent)
    {
        var player = Take(request.Channel, parent);
        var source = player.Source;
        player.Transform.Position = request.Is3D ? request.Position : default;
        source.SpatialBlend = request.Is3D ? request.SpatialBlend : 0;
        if (request.Is3D)
            (source.Rolloff, source.MinDistance, source.MaxDistance) = (request.Rolloff, request.MinDistance, request.MaxDistance);
        (source.Pan, source.Loop) = (request.Pan, request.Loop);
        return player;
    }

    /// <summary>A player for music and other long sounds; it releases the archive's reference when it is done.</summary>
    public static ChannelPlayer Track(SoundChannel channel, Transform parent, bool loop, AssetBundleLoader? bundleRef, int soundtrackID)
    {
        var player = Take(channel, parent);
        (player.bundleRef, player.IsTrack, player.SoundtrackID) = (bundleRef, true, soundtrackID);
        player.Transform.Position = default;
        (player.Source.SpatialBlend, player.Source.Pan, player.Source.Loop) = (0, 0, loop);
        return player;
    }

    public static ChannelPlayer Placed(AudioSource placedSource, SoundChannel channel, Transform parent)
    {
        var player = Take(channel, parent);
        (player.PlacedSource, player.IsPlaced) = (placedSource, true);
        return player;
    }

    public static ChannelPlayer? For(AudioSource placedSource)
    {
        foreach (var player in Live)
            if (player.IsPlaced && player.PlacedSource == placedSource) return player;
        return null;
    }

    /// <summary>Plays a clip, or goes on with the present one. Without a fade it uses the channel's own.</summary>
    public void Play(Sound? clip, float? fadeIn = null, float volume = 1, float pitch = 1, float delay = 0, bool restart = true)
    {
        Clip = clip ?? Clip ?? PlacedSource.OrNull()?.Sound;
        (this.volume, this.pitch, this.fadeIn) = (volume, pitch == 0 ? 1 : pitch, fadeIn ?? Streams.fadeIn);
        (IsFadingOut, AwaitingClaim, isFading) = (false, false, false);
        SetLevel(level);
        (IsWaitingToStart, wait) = (restart || !Source.IsPlaying, delay);
        if (!IsWaitingToStart) FadeTo(1, this.fadeIn, Goal.Sound);
        else if (delay <= 0) Begin();
    }

    void Begin()
    {
        IsWaitingToStart = false;
        if (IsPlaced)
        {
            if (!PlacedSource.IsAlive()) return;
            CopySettings(PlacedSource);
            Transform.WorldPosition = PlacedSource.Transform.WorldPosition;
        }
        (Source.Sound, Source.Pitch) = (Clip, pitch);
        SetLevel(fadeIn > 0 ? 0 : 1);
        Source.Play();
        FadeTo(1, fadeIn, Goal.Sound);
    }

    /// <summary>Lets the sound end, and drops the clips queued behind it.</summary>
    public void Stop(float? fadeOut = null)
    {
        if (IsFadingOut || !IsLive) return;
        (IsWaitingToStart, IsFadingOut) = (false, true);
        ClearQueue();
        FadeTo(0, Source.IsPlaying ? MathF.Min(fadeOut ?? Streams.fadeOut, LongestFadeOut) : 0, Goal.End);
    }

    /// <summary>Fades out and pauses at that position.</summary>
    public void Suspend(float? fadeOut = null)
    {
        if (IsSuspended || IsFadingOut) return;
        (IsWaitingToStart, IsSuspended, isFading) = (false, true, false);
        if (Source.IsPlaying) FadeTo(0, fadeOut ?? Streams.fadeOut, Goal.Pause);
    }

    public void Resume(float? fadeIn = null)
    {
        if (!IsSuspended || IsFadingOut) return;
        IsSuspended = false;
        if (!paused && !Source.IsPlaying)
        {
            Play(null, fadeIn, volume, pitch);
            return;
        }
        paused = false;
        Source.Resume();
        FadeTo(1, fadeIn ?? Streams.fadeIn, Goal.Sound);
    }

    /// <summary>Goes on with a sound that was fading out.</summary>
    public void FadeBackIn()
    {
        (IsFadingOut, AwaitingClaim) = (false, false);
        FadeTo(1, Streams.fadeIn, Goal.Sound);
    }

    /// <summary>Queues a clip behind this one; it begins with the sample after the last.</summary>
    public void Enqueue(Sound clip, bool loop, AssetBundleLoader? clipBundleRef, int soundtrackID)
    {
        queue.Enqueue(new(clip, loop, clipBundleRef, soundtrackID));
        Source.Loop = false;
    }

    /// <summary>Plays for another audio source from now on.</summary>
    public void Follow(AudioSource placedSource) => PlacedSource = placedSource;

    public float SqrDistanceTo(Vector3 point)
    {
        var source = PlacedSource.OrNull() ?? Source;
        return source.SpatialBlend <= 0 ? 0 : Vector3.DistanceSquared(source.Transform.WorldPosition, point);
    }

    void FadeTo(float to, float time, Goal then)
    {
        (isFading, goal, fadeFrom, fadeTo, fadeTime, fadeElapsed) = (true, then, level, to, time, 0);
        if (!(time > 0)) EndFade();
    }

    void EndFade()
    {
        isFading = false;
        SetLevel(fadeTo);
        if (goal == Goal.Pause)
        {
            Source.Pause();
            paused = true;
        }
        else if (goal == Goal.End) Source.Stop();
    }

    void SetLevel(float value)
    {
        level = value;
        Source.Volume = volume * value;
    }

    protected override void OnUpdate()
    {
        if (!IsLive) return;
        if (IsPlaced) StayWithSource();
        if (IsWaitingToStart && (wait -= Clock.Delta) <= 0) Begin();
        if (isFading)
        {
            fadeElapsed += Clock.Delta;
            if (fadeElapsed >= fadeTime) EndFade();
            else SetLevel(Num.Lerp(fadeFrom, fadeTo, fadeElapsed / fadeTime));
        }
        if (IsSuspended && !IsFadingOut) return;
        if (queue.Count > 0 && !IsFadingOut && Source.EndsAt is { } end && end - Mixer.Now < Ahead) HandOffQueue(end);
        if (IsPlaying || isFading && IsFadingOut) return;
        if (IsTrack && !IsFadingOut)
        {
            AudioManager.EndTrack(Channel, Clip);
            if (queue.Count > 0) HandOffQueue(Mixer.Now);
        }
        Retire();
    }

    void StayWithSource()
    {
        if (PlacedSource is { IsRunning: true } placed) Transform.WorldPosition = placed.Transform.WorldPosition;
        else if (Streams.onAreaChange == AreaChange.Stop) Stop();
    }

    void HandOffQueue(double startTime)
    {
        var next = queue.Dequeue();
        var player = Track(Channel, Transform.Parent!, next.Loop && queue.Count == 0, next.BundleRef, next.SoundtrackID);
        while (queue.TryDequeue(out var later)) player.queue.Enqueue(later);
        (player.Clip, player.volume, player.pitch) = (next.Clip, volume, 1);
        (player.Source.Sound, player.Source.Pitch) = (next.Clip, 1);
        player.SetLevel(1);
        player.Source.PlayAt(startTime);
    }

    void CopySettings(AudioSource from)
    {
        var to = Source;
        to.Loop = from.Loop;
        to.Pan = from.Pan;
        to.SpatialBlend = from.SpatialBlend;
        to.ReverbMix = from.ReverbMix;
        to.Doppler = from.Doppler;
        to.Spread = from.Spread;
        to.Rolloff = from.Rolloff;
        to.RolloffCurve = from.RolloffCurve;
        to.MinDistance = from.MinDistance;
        to.MaxDistance = from.MaxDistance;
    }

    void ClearQueue()
    {
        while (queue.TryDequeue(out var next)) next.BundleRef?.Dispose();
    }

    void ReleaseBundle()
    {
        bundleRef?.Dispose();
        bundleRef = null;
    }

    void Retire()
    {
        if (!Live.Remove(this)) return;
        Source.Stop();
        ClearQueue();
        ReleaseBundle();
        if (IsPlaced && defaults.IsAlive()) CopySettings(defaults);
        Source.Sound = null;
        (Clip, PlacedSource, IsPlaced, IsTrack, SoundtrackID, IsLive) = (null, null, false, false, 0, false);
        IsFadingOut = IsSuspended = AwaitingClaim = IsWaitingToStart = isFading = paused = false;
        level = 0;
        idle.Push(this);
    }

    protected override void OnDestroyed()
    {
        IsLive = false;
        Live.Remove(this);
        ClearQueue();
        ReleaseBundle();
    }
}
