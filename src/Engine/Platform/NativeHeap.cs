using System.Runtime.InteropServices;

namespace Everglow.Engine.Platform;

/// <summary>How the system's library hands out memory beside the collector's.</summary>
static partial class NativeHeap
{
    const int TrimThreshold = -1, MapThreshold = -3, MostHeaps = -8;

    /// <summary>Gives pictures pieces of their own, which go back to the system with them. By itself the library soon keeps the room of pictures that are gone.</summary>
    public static void KeepPicturesApart()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            SetOption(MapThreshold, 1 << 18);
            SetOption(TrimThreshold, 1 << 23);     // what a frame needs stays for the next one
            SetOption(MostHeaps, 4);               // each thread would keep as much for itself
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { }     // another library, with ways of its own
    }

    /// <summary>Gives back what lies free between pieces that are still in use. It takes some milliseconds, on any thread.</summary>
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
