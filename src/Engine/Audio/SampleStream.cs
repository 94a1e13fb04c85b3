/*
 * Keeps a ring buffer filled with decoded samples so that playback need not wait for the decoder.
 * Started streams share one background thread that calls Fill in turn; without Start, the caller
 * has to call Fill itself. The decoding side advances written and the playing side reports read
 * through Advance. Both count samples since the start, and the mask turns them into buffer
 * positions.
 */
using Everglow.Engine.Core;

namespace Everglow.Engine.Audio;

/// <summary>Decodes a long sound ahead of the mixer, into a ring buffer.</summary>
sealed class SampleStream
{
    public const int Length = 1 << 16, Mask = Length - 1;      // 1.4 seconds
    static readonly List<SampleStream> Open = [];
    static readonly AutoResetEvent Wake = new(false);
    static Thread? thread;

    readonly Sound sound;
    readonly long from;
    SoundDecoder? reader;
    float[] buffer = [];
    long written, read;
    bool isEnded, isClosed;

    public readonly float[] Left = new float[Length];
    public readonly float[] Right;

    public SampleStream(Sound sound, long from, bool loops)
    {
        (this.sound, this.from, Loops) = (sound, from, loops);
        // A mono sound uses one array for both sides, so it is written only once.
        Right = sound.Channels > 1 ? new float[Length] : Left;
    }

    public bool Loops { get; set; }
    /// <summary>Samples decoded since the start.</summary>
    public long Written => Volatile.Read(ref written);
    /// <summary>
    /// Once set it stays set, so turning Loops on afterwards does not revive the stream.
    /// </summary>
    public bool IsEnded => Volatile.Read(ref isEnded);

    /// <summary>Tells how far the mixer has read, so that this part of the buffer can be overwritten.</summary>
    public void Advance(long to) => Volatile.Write(ref read, to);

    public void Start()
    {
        lock (Open) Open.Add(this);
        if (thread == null)
        {
            thread = new Thread(ReadAhead) { IsBackground = true, Name = "music", Priority = ThreadPriority.AboveNormal };
            thread.Start();
        }
        Wake.Set();
    }

    /// <summary>
    /// Only sets a flag, because the thread may be decoding with the reader just now; it disposes
    /// the reader itself on its next pass.
    /// </summary>
    public void Close() => Volatile.Write(ref isClosed, true);

    static void ReadAhead()
    {
        var busy = new List<SampleStream>();
        while (true)
        {
            lock (Open)
            {
                for (int i = Open.Count - 1; i >= 0; i--)
                    if (Volatile.Read(ref Open[i].isClosed))
                    {
                        Open[i].reader?.Dispose();
                        Open.RemoveAt(i);
                    }
                // Decoding works on a copy outside the lock, so Start does not have to wait for
                // it.
                busy.Clear();
                busy.AddRange(Open);
            }
            foreach (var stream in busy) stream.Fill(Length);
            // Tops up every 50 ms, far less than the buffer holds; without streams it sleeps until
            // Start wakes it.
            Wake.WaitOne(busy.Count > 0 ? 50 : Timeout.Infinite);
        }
    }

    /// <summary>
    /// Called from the first Fill, so a file that fails to open is handled by the catch there.
    /// </summary>
    SoundDecoder Begin()
    {
        var begun = sound.Open();
        buffer = new float[2048 * begun.Channels];
        if (from > 0) begun.Position = from;
        return begun;
    }

    /// <summary>Decodes until the buffer is full or that many samples have been read.</summary>
    public void Fill(int most)
    {
        try
        {
            var reader = this.reader ??= Begin();
            for (int done = 0; done < most && !isEnded && !Volatile.Read(ref isClosed);)
            {
                // With 70000 written and 10000 read, 65536 - 60000 - 1 = 5535 are free, of which
                // one pass decodes at most 2048.
                long free = Length - (written - Volatile.Read(ref read)) - 1;
                int frames = (int)Math.Min(free, buffer.Length / reader.Channels);
                if (frames < 64) return;
                int count = reader.Read(buffer, frames * reader.Channels);
                if (count <= 0)
                {
                    // A file that holds far less than it says would begin again without end.
                    if (Loops && reader.Position >= sound.Rate) reader.Position = 0;
                    else Volatile.Write(ref isEnded, true);
                    continue;
                }
                // The mask wraps within a block: from position 65530, the seventh sample lands at
                // 0.
                int got = Sound.Split(buffer, count, reader.Channels, Left, Right, (int)(written & Mask), frames, Mask);
                done += got;
                // Comes after the samples are stored, else the mixer could read positions not yet
                // filled.
                Volatile.Write(ref written, written + got);
            }
        }
        catch (Exception error)
        {
            Log.Error($"the music '{sound.Name}' cannot be read on: {error.Message}");
            Volatile.Write(ref isEnded, true);
        }
    }
}
