namespace Everglow.Social;

/// <summary>The newest lines for the chat, whether its window is open or not.</summary>
public static class ChatLines
{
    const int Most = 100;
    static readonly Queue<string> lines = new();

    public static Signal<string> Added { get; } = new();
    public static IReadOnlyCollection<string> All => lines;

    static ChatLines() => Visit.AtEnd(Clear);

    public static void Add(string line)
    {
        if (lines.Count == Most) lines.Dequeue();
        lines.Enqueue(line);
        Added.Raise(line);
    }

    public static void Clear() => lines.Clear();
}
