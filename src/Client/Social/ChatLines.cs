namespace Everglow.Social;

/// <summary>The newest lines for the chat, whether its window is open or not.</summary>
public static class ChatLines
{
    const int Most = 100;
    static readonly Queue<string> lines = new();

    public static event Action<string>? Added;
    public static IReadOnlyCollection<string> All => lines;

    public static void Add(string line)
    {
        if (lines.Count == Most) lines.Dequeue();
        lines.Enqueue(line);
        Added?.Invoke(line);
    }

    public static void Clear() => lines.Clear();
}
