using System.Runtime.InteropServices;

namespace Everglow.Engine.Platform;

/// <summary>Configures the memory allocator of the C library.</summary>
static partial class NativeHeap
{
    const int TrimThreshold = -1, MapThreshold = -3, MostHeaps = -8;

    /// <summary>Allocates each large texture separately, so that its memory returns to the system when it is freed.</summary>
    /// <remarks>By default the allocator soon keeps it.</remarks>
    public static void KeepPicturesApart()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            SetOption(MapThreshold, 1 << 18);
            SetOption(TrimThreshold, 1 << 23);     // keep what the next frame needs again
            SetOption(MostHeaps, 4);               // each thread would otherwise get its own heap
        }
        // Another C library, with another allocator.
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { }
    }

    /// <summary>Returns unused memory between allocated blocks to the system. It takes some milliseconds, on any thread.</summary>
    public static void GiveBack()
    {
        if (!OperatingSystem.IsLinux()) return;
        try { Trim(0); }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { }
    }

    [LibraryImport("libc.so.6", EntryPoint = "malloc_trim")]
    private static partial int Trim(nint rest);

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int name, int value);
}
