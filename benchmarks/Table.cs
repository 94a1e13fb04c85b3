using System.Diagnostics;

namespace Everglow.Benchmarks;

/// <summary>Prints the measurements, one per line.</summary>
/// <remarks>Because times vary on a shared machine, each is also given as a ratio to a plain loop that does the same work.</remarks>
static class Table
{
    const int Wide = 58;
    const string TooMuch = "  TOO MUCH";

    public static void Begin()
    {
        Console.WriteLine($"Memory answers in {MemoryDelay():0} ns. "
            + "On a quiet machine it takes about 15; with much more, all rows are slower.\n");
        Console.WriteLine($"{"",-Wide} {"measured",12} {"allowed",12} {"plain loop",12} {"ratio",8} {"garbage",9}");
        Console.WriteLine(new string('-', Wide + 58));
    }

    /// <summary>The time of one read from 4 MB in random order, in nanoseconds: other programs push them out of the shared cache.</summary>
    static double MemoryDelay()
    {
        const int Places = 1 << 20, Reads = Places * 4;
        int[] next = [.. Enumerable.Range(0, Places)];
        var random = new Random(1);
        // Exchanged like this, they form a single ring.
        for (int i = Places - 1; i > 0; i--)
        {
            int other = random.Next(i);
            (next[i], next[other]) = (next[other], next[i]);
        }
        int at = 0;
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Reads; i++) at = next[at];
        GC.KeepAlive(at);
        return Stopwatch.GetElapsedTime(start).TotalNanoseconds / Reads;
    }

    /// <param name="what">What was measured, with its quantity.</param>
    /// <param name="time">In milliseconds, like <paramref name="allowed"/> and <paramref name="plain"/>; 0 leaves those out.</param>
    /// <param name="garbage">Bytes per frame, where none are allowed.</param>
    public static void Add(string what, double time, double allowed = 0, double plain = 0, long? garbage = null)
    {
        string ratio = plain > 0 ? (time / plain).ToString("0.0") : "", bytes = garbage is { } count ? $"{count} B" : "";
        bool isOver = (allowed > 0 && time > allowed) || garbage > 0;
        Console.WriteLine($"{what,-Wide} {Text(time),12} {Text(allowed),12} {Text(plain),12} {ratio,8} {bytes,9}{Verdict(isOver)}");
    }

    /// <summary>Memory in megabytes; 0 allows any amount.</summary>
    public static void AddMemory(string what, long bytes, int allowed = 0)
    {
        long size = bytes >> 20;
        string limit = allowed > 0 ? $"{allowed} MB" : "";
        Console.WriteLine($"{what,-Wide} {$"{size} MB",12} {limit,12}{Verdict(allowed > 0 && size > allowed)}");
    }

    public static void Skip(string what, string why) => Console.WriteLine($"{what,-Wide} {"skipped",12} ({why})");

    static string Verdict(bool isOver) => isOver ? TooMuch : "";

    public static bool IsTooMuch(string row) => row.EndsWith(TooMuch);

    static string Text(double time) =>
        time switch { <= 0 => "", < 0.1 => $"{time * 1000:0.0} us", < 10 => $"{time:0.00} ms", _ => $"{time:0.0} ms" };
}
