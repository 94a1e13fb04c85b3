using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Everglow.Engine.Resources;

/// <summary>A file of a downloaded archive, in memory for as long as anything can still read it.</summary>
/// <remarks>It is outside the managed heap, which would keep a large file for long after its last use.</remarks>
sealed unsafe class UnpackedFile : SafeBuffer
{
    /// <summary>What the files of all archives together may take.</summary>
    internal static long MostBytes { get; set; } = 512 << 20;
    static StrongBox<long> all = new();

    readonly StrongBox<long> sum = all;
    readonly long length;

    /// <summary>Throws if there is no room for it.</summary>
    public UnpackedFile(long length) : base(true)
    {
        Reserve(sum, length);
        this.length = length;
        SetHandle((nint)NativeMemory.Alloc((nuint)length));
        Initialize((ulong)length);
    }

    public Span<byte> Content => new((void*)handle, (int)length);

    public Stream Open() => new UnmanagedMemoryStream(this, 0, length);

    /// <summary>Frees it when the stream is closed.</summary>
    public Stream OpenOnce() => new OnlyStream(this);

    sealed class OnlyStream(UnpackedFile file) : UnmanagedMemoryStream(file, 0, file.length)
    {
        protected override void Dispose(bool isDisposing)
        {
            base.Dispose(isDisposing);
            if (isDisposing) file.Dispose();
        }
    }

    /// <summary>Starts to count anew, for a new host.</summary>
    internal static void Reset() => all = new();

    static void Reserve(StrongBox<long> sum, long bytes)
    {
        if (Interlocked.Add(ref sum.Value, bytes) <= MostBytes) return;
        // What is unused goes first: unloaded archives wait here for their collection.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        if (Interlocked.Read(ref sum.Value) <= MostBytes) return;
        Interlocked.Add(ref sum.Value, -bytes);
        throw new InvalidDataException($"all archives together unpack to more than {MostBytes >> 20} MB");
    }

    protected override bool ReleaseHandle()
    {
        NativeMemory.Free((void*)handle);
        Interlocked.Add(ref sum.Value, -length);
        return true;
    }
}
