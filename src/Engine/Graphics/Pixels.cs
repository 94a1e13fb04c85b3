using System.Runtime.InteropServices;

namespace Everglow.Engine.Graphics;

/// <summary>Unpacked colours on their way to the graphics card. They lie outside the collector's memory: it would stop the game to make room for them.</summary>
sealed unsafe class Pixels : IDisposable
{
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
        Free();
        GC.SuppressFinalize(this);
    }

    void Free()
    {
        NativeMemory.Free(start);
        start = null;
    }
}
