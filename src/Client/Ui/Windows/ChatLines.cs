namespace Everglow.Ui;

/// <summary>A line of the chat, and when it came.</summary>
public sealed record ChatLine(DateTime Time, string Text);

/// <summary>The newest lines for the chat, whether its window is open or not.</summary>
public static class ChatLines
{
    public const int Most = 100;
    [PerVisit] static readonly Queue<ChatLine> lines = new();

    /// <summary>All that ever came; a window sees by it what is new.</summary>
    public static int Total { get; private set; }
    public static IReadOnlyCollection<ChatLine> Kept => lines;
    public static IEnumerable<string> All => lines.Select(line => line.Text);

    public static void Add(string line)
    {
        if (line == "") return;
        if (lines.Count == Most) lines.Dequeue();
        lines.Enqueue(new(DateTime.Now, line));
        Total++;
    }

    /// <summary>Raised for what the game itself has to say, with the channel that colours it.</summary>
    public static Signal<(string Text, string Channel)> Told { get; } = new();
    public static void Warn(string text) => Told.Raise((text, "warning"));
    public static void Notice(string text) => Told.Raise((text, "server"));

    public static void Clear() => lines.Clear();
}
