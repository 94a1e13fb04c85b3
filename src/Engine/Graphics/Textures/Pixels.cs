using System.Runtime.InteropServices;

namespace Everglow.Engine.Graphics;

/// <summary>Decoded pixels on their way to the GPU.</summary>
/// <remarks>They are outside the managed heap: allocating them there would start garbage collections that stop the game.</remarks>
sealed unsafe class Pixels : IDisposable
{
    const int Large = 1 << 18;
    static long allBytes;
    readonly int length;
    byte* start;

    public Pixels(int length, bool isClear = false)
    {
        this.length = length;
        Interlocked.Add(ref allBytes, length);
        start = (byte*)(isClear ? NativeMemory.AllocZeroed((nuint)length) : NativeMemory.Alloc((nuint)length));
    }

    ~Pixels() => Free();

    /// <summary>The memory of all that are on their way.</summary>
    public static long AllBytes => Interlocked.Read(ref allBytes);

    public byte* Start => start;
    public Span<byte> Bytes => new(start, length);

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        // Freeing a large block can take the system up to a whole frame.
        if (length < Large) Free();
        else ThreadPool.UnsafeQueueUserWorkItem(static pixels => pixels.Free(), this, false);
    }

    void Free()
    {
        NativeMemory.Free(start);
        start = null;
        Interlocked.Add(ref allBytes, -length);
    }
}
