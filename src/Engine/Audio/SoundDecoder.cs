using NVorbis;
using NVorbis.Contracts;
using NVorbis.Ogg;
using IPacketProvider = NVorbis.Contracts.IPacketProvider;

namespace Everglow.Engine.Audio;

/// <summary>Decodes an OGG file.</summary>
/// <remarks>
/// The library believes all that a file says of itself: a few bytes could ask for gigabytes, or keep it busy without end.
/// So it gets every part from here.
/// </remarks>
sealed class SoundDecoder : IPacketProvider, IDisposable
{
    const int Headers = 3;
    static readonly byte[] NoComments = [3, .. "vorbis"u8, 0, 0, 0, 0, 0, 0, 0, 0];

    readonly ContainerReader file;
    readonly StreamDecoder decoder;
    readonly long samples;
    IPacketProvider? packets;
    long position;
    int headers;

    /// <param name="file">Closed together with the decoder.</param>
    /// <param name="samples">The length of the sound; what comes behind it is left out.</param>
    public SoundDecoder(Stream file, long samples)
    {
        this.samples = samples;
        this.file = new(file, true) { NewStreamCallback = TakeFirst };
        try
        {
            if (!this.file.TryInit()) throw new InvalidDataException("it holds no sound");
            decoder = new(this);
        }
        catch
        {
            this.file.Dispose();
            throw;
        }
    }

    public int Channels => decoder.Channels;

    /// <summary>The sample to be read next.</summary>
    public long Position
    {
        get => position;
        set => decoder.SamplePosition = position = value;
    }

    /// <summary>Reads samples of all channels in turn; returns how many, 0 at the end.</summary>
    public int Read(float[] into, int count)
    {
        count = (int)Math.Min(count, (samples - position) * Channels);
        if (count <= 0) return 0;
        int read = decoder.Read(into, 0, count);
        position += read / Channels;
        return read;
    }

    public void Dispose() => file.Dispose();

    bool TakeFirst(IPacketProvider found)
    {
        if (packets != null) return false;
        packets = found;
        return true;
    }

    bool IPacketProvider.CanSeek => packets!.CanSeek;
    int IPacketProvider.StreamSerial => packets!.StreamSerial;
    long IPacketProvider.GetGranuleCount() => packets!.GetGranuleCount();
    IPacket? IPacketProvider.PeekNextPacket() => headers == 0 && packets!.PeekNextPacket() is { } first ? new Header(first) : null;

    long IPacketProvider.SeekTo(long sample, int before, GetPacketGranuleCount count) => packets!.SeekTo(sample, before, count);

    IPacket? IPacketProvider.GetNextPacket()
    {
        var packet = packets!.GetNextPacket();
        if (packet == null) return null;
        if (headers < Headers) return ++headers == 2 ? new Header(NoComments) : new Header(packet);
        // At the end the library would leave out more than it has, and never come back.
        if (packet is DataPacket { IsEndOfStream: true } last) last.IsEndOfStream = false;
        return packet;
    }

    /// <summary>A part that tells how to decode the sound. It must be whole, and its books of a usual size.</summary>
    sealed class Header(byte[] content) : DataPacket, IPacket
    {
        const int BookBegins = 0x564342, MostValues = 1 << 20;
        int at, values;

        ulong last, beforeLast;

        public Header(IPacket packet) : this(Copy(packet)) { }

        static byte[] Copy(IPacket packet)
        {
            var content = new List<byte>();
            while (packet.TryPeekBits(8, out int bits) is var next && bits == 8)
            {
                content.Add((byte)next);
                packet.SkipBits(8);
            }
            packet.Reset();
            return [.. content];
        }

        protected override int TotalBits => content.Length * 8;

        protected override int ReadNextByte() =>
            at < content.Length ? content[at++] : throw new InvalidDataException("its beginning is not whole");

        public override void Reset()
        {
            at = 0;
            base.Reset();
        }

        ulong IPacket.ReadBits(int count)
        {
            ulong value = TryPeekBits(count, out _);
            SkipBits(count);
            // A book begins with its mark, the length of its entries and their number.
            if (count == 24 && beforeLast == BookBegins
                && (values += (int)Math.Min(value * Math.Max(last, 1), MostValues + 1)) > MostValues)
                throw new InvalidDataException("its books are too large");
            (beforeLast, last) = (last, value);
            return value;
        }
    }
}
