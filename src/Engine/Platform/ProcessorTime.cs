using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Everglow.Engine.Platform;

/// <summary>How long the processor has worked for the present thread. While other programs have their turn, no such time passes.</summary>
static partial class ProcessorTime
{
    const int LinuxClock = 3, MacClock = 16;

    static readonly Func<double> Read = Find();

    /// <summary>In seconds, from any point.</summary>
    public static double Now => Read();

    static Func<double> Find()
    {
        Func<double> read = OperatingSystem.IsLinux() ? OnLinux : OperatingSystem.IsMacOS() ? OnMac
            : OperatingSystem.IsWindows() ? OnWindows : OnWall;
        try { read(); }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { return OnWall; }
        return read;
    }

    static double OnWall() => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;
    static double OnLinux() => GetTime(LinuxClock, out var time) == 0 ? time.Seconds + time.Nanoseconds * 1e-9 : OnWall();
    static double OnMac() => GetNanoseconds(MacClock) * 1e-9;

    static double OnWindows() =>
        GetThreadTimes(GetCurrentThread(), out _, out _, out long system, out long own) != 0 ? (system + own) * 1e-7 : OnWall();

    [StructLayout(LayoutKind.Sequential)]
    struct Span
    {
        public nint Seconds, Nanoseconds;
    }

    [LibraryImport("libc.so.6", EntryPoint = "clock_gettime")] private static partial int GetTime(int clock, out Span time);
    [LibraryImport("libSystem.dylib", EntryPoint = "clock_gettime_nsec_np")] private static partial ulong GetNanoseconds(int clock);
    [LibraryImport("kernel32.dll")] private static partial nint GetCurrentThread();
    [LibraryImport("kernel32.dll")]
    private static partial int GetThreadTimes(nint thread, out long created, out long ended, out long system, out long own);
}
