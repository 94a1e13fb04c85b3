using System.Buffers.Binary;
using Everglow.Engine.Core;

namespace Everglow.Engine.Audio;

/// <summary>A recorded sound. Long ones are read and decoded while they play, others when they are played for the first time.</summary>
public sealed class Sound
{
    const int Unpacked = 10;                                   // seconds
    const int LeastRate = 4000, MostRate = 192000;
    readonly Lock unpacking = new();
    readonly Func<Stream> file = static () => Stream.Null;
    bool ready, isPreparing;

    /// <summary>Makes a sound from samples; without a right channel the left one plays on both.</summary>
    public Sound(string name, int rate, float[] left, float[]? right = null)
    {
        (Name, Rate, Samples) = (name, rate, left.Length);
        (Left, Right, ready) = (left, right ?? left, true);
    }

    Sound(string name, Func<Stream> file)
    {
        (Name, this.file) = (name, file);
        using var stream = file();
        (Rate, Channels, Samples) = Measure(stream);
        IsStreamed = Samples > Rate * Unpacked;
    }

    /// <summary>Reads only the first and the last page: decoding it all would take too long for the frame that loads the sound.</summary>
    static (int Rate, int Channels, int Samples) Measure(Stream file)
    {
        const int start = 28, identity = 30;
        Span<byte> first = stackalloc byte[start + identity];
        if (file.ReadAtLeast(first, first.Length, false) < first.Length || !first.StartsWith("OggS"u8)
            || !first[(start + 1)..].StartsWith("vorbis"u8))
            throw new InvalidDataException("it is no OGG sound");
        int channels = first[start + 11];
        uint rate = BinaryPrimitives.ReadUInt32LittleEndian(first[(start + 12)..]);
        long samples = LastSample(file);
        if (channels == 0 || rate is < LeastRate or > MostRate || samples is < 0 or > int.MaxValue)
            throw new InvalidDataException("it is damaged or no sound that can be played");
        return ((int)rate, channels, (int)samples);
    }

    /// <summary>The sample at which the last page ends; -1 if no page says it.</summary>
    static long LastSample(Stream file)
    {
        const int longestPage = 1 << 16;
        for (long length = longestPage; ; length *= 2)
        {
            byte[] tail = new byte[Math.Min(length, file.Length)];
            file.Position = file.Length - tail.Length;
            file.ReadExactly(tail);
            long sample = -1;
            // A page in which no packet ends does not say at which sample it ends.
            for (int end = tail.Length; sample < 0 && (end = tail.AsSpan(0, end).LastIndexOf("OggS"u8)) >= 0;)
                if (end + 14 <= tail.Length) sample = BinaryPrimitives.ReadInt64LittleEndian(tail.AsSpan(end + 6));
            if (sample >= 0 || tail.Length == file.Length) return sample;
        }
    }

    /// <summary>Reads an OGG file.</summary>
    /// <param name="file">Opens it, on any thread, whenever it is needed.</param>
    internal static Sound Read(Func<Stream> file, string name) => new(name, file);

    public string Name { get; }
    /// <summary>Its length in samples of one channel.</summary>
    public int Samples { get; }
    /// <summary>Samples per second.</summary>
    public int Rate { get; }

    internal int Channels { get; } = 1;
    internal float[]? Left { get; private set; }
    internal float[]? Right { get; private set; }
    internal bool IsStreamed { get; }

    internal SoundDecoder Open() => new(file(), Samples);

    internal bool IsReady => IsStreamed || Volatile.Read(ref ready);

    /// <summary>Decodes it on this thread, so that playing it for the first time takes no time.</summary>
    public void Prepare()
    {
        lock (unpacking)
            if (!IsReady) Unpack();
    }

    /// <summary>The same on another thread. Many sources may ask for one sound at once.</summary>
    internal void PrepareSoon()
    {
        if (!Interlocked.Exchange(ref isPreparing, true)) Task.Run(Prepare);
    }

    void Unpack()
    {
        float[] left = [], right = [];
        try
        {
            left = new float[Samples];
            right = Channels > 1 ? new float[Samples] : left;
            using var reader = Open();
            float[] buffer = new float[4096 * reader.Channels];
            int at = 0;
            for (int read; at < Samples && (read = reader.Read(buffer, buffer.Length)) > 0;)
                at += Split(buffer, read, reader.Channels, left, right, at, Samples - at);
        }
        catch (Exception error) { Log.Error($"the sound '{Name}' is damaged and ends early: {error.Message}"); }
        (Right, Left) = (right, left);
        Volatile.Write(ref ready, true);                       // last: the mixing thread checks this
    }

    /// <summary>Splits interleaved samples into two channels; returns how many each one got.</summary>
    internal static int Split(float[] from, int count, int channels, float[] left, float[] right, int at, int most, int mask = int.MaxValue)
    {
        int frames = Math.Min(count / channels, most);
        for (int i = 0; i < frames; i++)
        {
            left[at + i & mask] = Number(from[i * channels]);
            if (channels > 1) right[at + i & mask] = Number(from[i * channels + 1]);
        }
        return frames;

        // A damaged file may hold samples that are no number, which would spread to all other sounds.
        static float Number(float sample) => float.IsNaN(sample) ? 0 : sample;
    }
}
