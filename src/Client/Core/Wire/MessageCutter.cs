namespace Everglow.Core;

/// <summary>Cuts a stream of bytes into messages, each ended by a zero byte.</summary>
/// <remarks>A message over the limit is dropped up to its end, so that no server can fill the memory.</remarks>
public sealed class MessageCutter(Action<ReadOnlySpan<byte>> take, int largest = 16 << 20)
{
    const int StartingCapacity = 16384;
    byte[] kept = new byte[StartingCapacity];
    int length;
    bool isTooLong;

    public void Add(ReadOnlySpan<byte> bytes)
    {
        for (int end; (end = bytes.IndexOf((byte)0)) >= 0; bytes = bytes[(end + 1)..])
        {
            if (length == 0 && !isTooLong) take(bytes[..end]);
            else
            {
                Keep(bytes[..end]);
                if (!isTooLong) take(kept.AsSpan(0, length));
            }
            (length, isTooLong) = (0, false);
            if (kept.Length > StartingCapacity * 64) kept = new byte[StartingCapacity];
        }
        Keep(bytes);
    }

    void Keep(ReadOnlySpan<byte> bytes)
    {
        if (isTooLong || bytes.IsEmpty) return;
        if (length + bytes.Length > largest)
        {
            isTooLong = true;
            Log.Error($"a message of more than {largest >> 20} MB is dropped");
            return;
        }
        if (length + bytes.Length > kept.Length) Array.Resize(ref kept, Math.Clamp(kept.Length * 2, length + bytes.Length, largest));
        bytes.CopyTo(kept.AsSpan(length));
        length += bytes.Length;
    }
}
