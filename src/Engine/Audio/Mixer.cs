using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Audio;

/// <summary>Mixes all voices into one stream. The mixing thread never waits and never allocates.</summary>
public static class Mixer
{
    /// <summary>Samples per second, for each of the two channels.</summary>
    public const int Rate = 48000;
    /// <summary>How many samples of each channel are mixed at once.</summary>
    internal const int Longest = 4096;
    const int Audible = 64, Most = 512, MostStreams = 64, Queue = 1024, Block = 1024;
    // Several sounds at once are louder than one. A map that starts hundreds may not use that to get past the player's volumes.
    const float MostTogether = 2;

    static readonly Voice?[] Starting = new Voice?[Queue];
    static readonly Voice[] Playing = new Voice[Most];
    static readonly MixerGroup[] Heard = new MixerGroup[64];
    static readonly float[] Scratch = new float[Block * 2];
    static readonly List<(AudioSource Source, Voice Voice)> Sources = [];
    static readonly List<Voice> Leaving = [], Spare = [];
    static readonly Dictionary<string, MixerGroup> Groups = new(StringComparer.OrdinalIgnoreCase);
    static readonly Dictionary<string, MixerSnapshot> Snapshots = new(StringComparer.OrdinalIgnoreCase);
    static long mixed, startWritten, startRead;
    static double owed, snapshotBegan, snapshotLength;
    static volatile float loudest = 1;
    static float formerLoudest = 1;
    static int playing, heard;
    static Speakers? speakers;

    /// <summary>The audio clock in seconds.</summary>
    public static double Now => Volatile.Read(ref mixed) / (double)Rate;

    /// <summary>The master volume.</summary>
    public static float Volume { get; set; } = 1;

    /// <summary>The group of sources that have none of their own.</summary>
    /// <remarks>
    /// All sounds of a group together never get louder than twice its volume, and all sounds than twice the top of this one's tree.
    /// </remarks>
    public static MixerGroup? Usual { get; set; }

    internal static float SnapshotShare { get; private set; } = 1;

    /// <summary>Receives the mixed samples, on the mixing thread.</summary>
    internal static Action<ReadOnlySpan<float>>? Tape { get; set; }

    internal static void Join(Host host)
    {
        speakers?.Dispose();
        speakers = host.Options.HasSpeakers ? Speakers.Open() : null;
        Array.Clear(Starting);
        Array.Clear(Playing);
        Sources.Clear();
        Leaving.Clear();
        Spare.Clear();
        Groups.Clear();
        Snapshots.Clear();
        (mixed, startWritten, startRead, owed, playing, Volume, SnapshotShare) = (0, 0, 0, 0, 0, 1, 1);
        (loudest, formerLoudest) = (1, 1);
        (Tape, AudioListener.Current, Usual) = (null, null, null);
        host.At(FrameStep.LateUpdate, () =>
        {
            // The last frame goes on after the speakers are gone, and the thread that decodes music still reads the same files.
            if (!host.IsQuitting) Update(host.Clock);
        });
        host.Quitting.Add(() =>
        {
            speakers?.Dispose();
            speakers = null;
        });
    }

    /// <summary>The group of that name; a new one is created without a parent.</summary>
    public static MixerGroup Group(string name)
    {
        if (!Groups.TryGetValue(name, out var group)) Groups[name] = group = new(name);
        return group;
    }

    /// <summary>Sets up the groups and snapshots of a game.</summary>
    public static void Use(MixerLayout layout)
    {
        foreach (var entry in layout.Groups)
        {
            var group = Group(entry.Name);
            group.Parent = entry.Parent == "" || entry.Parent == entry.Name ? null : Group(entry.Parent);
            group.Decibels = entry.Decibels;
        }
        foreach (var snapshot in layout.Snapshots) Snapshots[snapshot.Name] = snapshot;
    }

    public static bool HasSnapshot(string name) => Snapshots.ContainsKey(name);

    /// <summary>Fades the groups to a snapshot's volumes and low-pass filters.</summary>
    public static void Snapshot(string name, float seconds)
    {
        if (!Snapshots.TryGetValue(name, out var snapshot))
        {
            Log.Warning($"there is no snapshot '{name}' of the mixer");
            return;
        }
        foreach (var group in Groups.Values)
        {
            var entry = snapshot.Settings.Find(setting => setting.Group.Equals(group.Name, StringComparison.OrdinalIgnoreCase));
            group.Aim(entry == null ? 1 : MathF.Pow(10, entry.Decibels / 20), entry?.LowPass ?? 0);
        }
        (snapshotBegan, snapshotLength, SnapshotShare) = (Host.Current.Clock.ExactUnscaled, seconds, seconds > 0 ? 0 : 1);
    }

    static void Update(Clock clock)
    {
        if (SnapshotShare < 1) SnapshotShare = Num.Clamp01((float)((clock.ExactUnscaled - snapshotBegan) / snapshotLength));
        for (int i = Sources.Count - 1; i >= 0; i--)
        {
            var (source, voice) = Sources[i];
            if (!voice.IsDone)
            {
                source.Refresh();
                continue;
            }
            source.Forget();
            Sources.RemoveAt(i);
            Recycle(voice);
        }
        for (int i = Leaving.Count - 1; i >= 0; i--)
            if (Leaving[i].IsDone)
            {
                Recycle(Leaving[i]);
                Leaving.RemoveAt(i);
            }
        MuteLeastImportant();
        foreach (var group in Groups.Values) group.Loudest = MostTogether * Volume * group.Loudness;
        loudest = Math.Min(1, MostTogether * Volume * (Usual?.Top.Loudness ?? 1));
        if (speakers == null) RunSilently(clock.UnscaledDelta);
    }

    /// <summary>Mutes the least important sounds when too many play; they keep running.</summary>
    static void MuteLeastImportant()
    {
        if (Sources.Count <= Audible)
        {
            foreach (var (_, voice) in Sources) voice.IsSilent = false;
            return;
        }
        // Nearly sorted already. The sort must be stable: sounds of equal priority would otherwise take turns at being muted.
        for (int i = 1; i < Sources.Count; i++)
            for (int at = i; at > 0 && Sources[at].Source.Priority < Sources[at - 1].Source.Priority; at--)
                (Sources[at], Sources[at - 1]) = (Sources[at - 1], Sources[at]);
        int heard = 0;
        long now = Volatile.Read(ref mixed);
        foreach (var (_, voice) in Sources) voice.IsSilent = !voice.IsPaused && voice.StartAt <= now && ++heard > Audible;
    }

    static void Recycle(Voice voice)
    {
        voice.Stream?.Close();
        (voice.Stream, voice.Sound) = (null, null!);           // else a spare voice would keep a whole piece of music in memory
        Spare.Add(voice);
    }

    /// <summary>A voice for a sound; null if too many play.</summary>
    internal static Voice? Take(AudioSource source, Sound sound, long startAt, long from)
    {
        if (Sources.Count >= Most || sound.IsStreamed && Streams() >= MostStreams) return null;
        var voice = Spare.Count > 0 ? Spare[^1] : new Voice();
        if (Spare.Count > 0) Spare.RemoveAt(Spare.Count - 1);
        // Without a device it is decoded here, so that the clock does not run on meanwhile; with
        // one the sound starts as soon as it is decoded.
        if (!sound.IsReady)
        {
            if (speakers == null) sound.Prepare();
            else sound.PrepareSoon();
        }
        var stream = sound.IsStreamed ? new SampleStream(sound, from, source.Loop) : null;
        if (speakers != null) stream?.Start();
        voice.Prepare(sound, stream, startAt, from);
        Sources.Add((source, voice));
        return voice;
    }

    static int Streams()
    {
        int count = 0;
        foreach (var (_, voice) in Sources)
            if (voice.Stream != null) count++;
        return count;
    }

    internal static void Release(AudioSource source, Voice voice)
    {
        Sources.Remove((source, voice));
        Leaving.Add(voice);
    }

    internal static void Start(Voice voice)
    {
        if (startWritten - Volatile.Read(ref startRead) >= Queue)
        {
            voice.IsDone = true;
            return;
        }
        Starting[startWritten % Queue] = voice;
        Volatile.Write(ref startWritten, startWritten + 1);
    }

    /// <summary>Advances the clock with the frames when there is no device.</summary>
    static void RunSilently(float seconds)
    {
        owed += seconds * (double)Rate;
        while (owed >= 1)
        {
            int frames = (int)Math.Min(owed + 0.001, Block);
            owed -= frames;
            foreach (var (_, voice) in Sources) voice.Stream?.Fill(SampleStream.Length);
            Mix(Scratch.AsSpan(0, frames * 2));
        }
    }

    /// <summary>Mixes the next samples, interleaved stereo.</summary>
    internal static void Mix(Span<float> into)
    {
        into.Clear();
        while (startRead < Volatile.Read(ref startWritten))
        {
            var voice = Starting[startRead % Queue]!;
            Volatile.Write(ref startRead, startRead + 1);
            if (playing < Most) Playing[playing++] = voice;
            else voice.IsDone = true;
        }
        long now = mixed;
        for (int i = 0; i < playing;)
        {
            var voice = Playing[i];
            try { voice.Mix(SumOf(voice.Group, into), now); }
            catch (Exception error)
            {
                voice.HasEnded = true;
                Log.Error($"the sound '{voice.Sound.Name}' cannot be played on: {error.Message}");
            }
            if (voice.HasEnded)
            {
                Playing[i] = Playing[--playing];
                voice.IsDone = true;
            }
            else i++;
        }
        while (heard > 0) AddDeepest(into);
        Limit(into, loudest, ref formerLoudest);
        Tape?.Invoke(into);
        Volatile.Write(ref mixed, now + into.Length / 2);
    }

    /// <summary>Where the sounds of a group are added up.</summary>
    static Span<float> SumOf(MixerGroup? group, Span<float> all)
    {
        if (group == null) return all;
        var sum = group.Sum.AsSpan(0, all.Length);
        if (Heard.AsSpan(0, heard).Contains(group)) return sum;
        if (heard == Heard.Length) return all;
        Heard[heard++] = group;
        if (group.HeardUntil != mixed) group.FormerLoudest = 0;
        group.HeardUntil = mixed + all.Length / 2;
        sum.Clear();
        return sum;
    }

    /// <summary>Adds the sum of a group to that of the group that contains it, once all of its own are in it.</summary>
    static void AddDeepest(Span<float> all)
    {
        int at = 0;
        for (int i = 1; i < heard; i++)
            if (Heard[i].Level > Heard[at].Level) at = i;
        var group = Heard[at];
        Heard[at] = Heard[--heard];
        var sum = group.Sum.AsSpan(0, all.Length);
        Limit(sum, group.Loudest, ref group.FormerLoudest);
        var into = SumOf(group.Parent, all);
        for (int i = 0; i < into.Length; i++) into[i] += sum[i];
    }

    static void Limit(Span<float> samples, float now, ref float former)
    {
        // The voices need a moment to fade to a lower volume.
        float most = Math.Max(now, former);
        former = now;
        foreach (ref float sample in samples) sample = Math.Clamp(sample, -most, most);
    }
}
