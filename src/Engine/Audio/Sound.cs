using NVorbis;

namespace Everglow.Engine.Audio;

/// <summary>A recorded sound. Long ones stay packed and are read ahead while they play.</summary>
public sealed class Sound
{
    const int AtOnce = 1, Unpacked = 10;                       // seconds
    readonly byte[]? packed;
    readonly Task? unpacking;

    /// <summary>Makes a sound from samples; without a right side it is heard on both.</summary>
    public Sound(string name, int rate, float[] left, float[]? right = null)
    {
        (Name, Rate, Samples) = (name, rate, left.Length);
        (Left, Right) = (left, right ?? left);
    }

    Sound(string name, byte[] file)
    {
        Name = name;
        var reader = new VorbisReader(new MemoryStream(file, false));
        (Rate, Samples) = (reader.SampleRate, (int)reader.TotalSamples);
        if (Samples > Rate * Unpacked)
        {
            packed = file;
            reader.Dispose();
        }
        else if (Samples <= Rate * AtOnce) Unpack(reader);
        else unpacking = Task.Run(() => Unpack(reader));
    }

    /// <summary>Reads an OGG file.</summary>
    public static Sound Read(Stream file, string name)
    {
        using var copy = new MemoryStream();
        file.CopyTo(copy);
        return new(name, copy.ToArray());
    }

    public string Name { get; }
    /// <summary>Its length, counted once for both sides.</summary>
    public int Samples { get; }
    /// <summary>Samples for each second.</summary>
    public int Rate { get; }

    internal float[]? Left { get; private set; }
    internal float[]? Right { get; private set; }
    internal bool IsStreamed => packed != null;

    internal VorbisReader Open() => new(new MemoryStream(packed!, false));

    /// <summary>Waits until a sound that is being unpacked can be heard from its first sample.</summary>
    internal void WaitUntilReady() => unpacking?.Wait();

    void Unpack(VorbisReader reader)
    {
        using (reader)
        {
            var left = new float[Samples];
            var right = reader.Channels > 1 ? new float[Samples] : left;
            var buffer = new float[4096 * reader.Channels];
            int at = 0;
            for (int read; at < Samples && (read = reader.ReadSamples(buffer, 0, buffer.Length)) > 0;)
                at += Split(buffer, read, reader.Channels, left, right, at, Samples - at);
            Right = right;
            Left = left;                                       // last: the mixing thread looks here
        }
    }

    /// <summary>Parts interleaved samples into two sides; returns how many there were for each.</summary>
    internal static int Split(float[] from, int count, int channels, float[] left, float[] right, int at, int most, int mask = int.MaxValue)
    {
        int frames = Math.Min(count / channels, most);
        for (int i = 0; i < frames; i++)
        {
            left[at + i & mask] = from[i * channels];
            if (channels > 1) right[at + i & mask] = from[i * channels + 1];
        }
        return frames;
    }
}
