namespace Everglow.Start;

/// <summary>Remembers the last lines of the log for those who look later.</summary>
public static class LogHistory
{
    const int Most = 200;
    static readonly Queue<LogLine> Lines = new();
    static bool isListening;

    /// <summary>Grows with each line.</summary>
    public static int Version { get; private set; }

    public static void Begin()
    {
        if (isListening) return;
        isListening = true;
        Log.Written.Add(Add);
    }

    // Lines come from every thread.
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
