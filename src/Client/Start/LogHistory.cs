namespace Everglow.Start;

/// <summary>Keeps the last lines of the log for consoles that are opened later.</summary>
public static class LogHistory
{
    const int Most = 200;
    static readonly Queue<LogLine> Lines = new();
    static bool isListening;

    /// <summary>Incremented with each line.</summary>
    public static int Version { get; private set; }

    public static void Begin()
    {
        if (isListening) return;
        isListening = true;
        Log.Written.Add(Add);
    }

    // Lines arrive on any thread.
    static void Add(LogLine line)
    {
        lock (Lines)
        {
            if (Lines.Count == Most) Lines.Dequeue();
            Lines.Enqueue(line);
            Version++;
        }
    }

    public static LogLine[] Read()
    {
        lock (Lines) return [.. Lines];
    }

    public static void Clear()
    {
        lock (Lines)
        {
            Lines.Clear();
            Version++;
        }
    }
}
