using System.Runtime.InteropServices;

namespace Everglow.Engine.Graphics;

/// <summary>Unpacked colours on their way to the graphics card. They lie outside the collector's memory: it would stop the game to make room for them.</summary>
sealed unsafe class Pixels : IDisposable
{
    const int Large = 1 << 18;
    readonly int length;
    byte* start;

    public Pixels(int length, bool isClear = false)
    {
        this.length = length;
        start = (byte*)(isClear ? NativeMemory.AllocZeroed((nuint)length) : NativeMemory.Alloc((nuint)length));
    }

    ~Pixels() => Free();

    public byte* Start => start;
    public Span<byte> Bytes => new(start, length);

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        // The system takes its time to take a large piece back, up to a whole frame.
        if (length < Large) Free();
        else ThreadPool.UnsafeQueueUserWorkItem(static pixels => pixels.Free(), this, false);
    }

    void Free()
    {
        NativeMemory.Free(start);
        start = null;
    }
}
