namespace Everglow.Ui;

/// <summary>A line of the chat with its time.</summary>
public sealed record ChatLine(DateTime Time, string Text);

/// <summary>The newest lines for the chat, whether its window is open or not.</summary>
public static class ChatLines
{
    public const int maxMessages = 100;
    const int Longest = 8000;
    [PerVisit] static readonly Queue<ChatLine> messages = new();

    /// <summary>The number of lines since the start of the game, by which a window finds the new ones.</summary>
    public static int Total { get; private set; }
    public static IReadOnlyCollection<ChatLine> Kept => messages;
    public static IEnumerable<string> All => messages.Select(line => line.Text);

    public static void Add(string line)
    {
        if (line == "") return;
        if (line.Length > Longest) line = TextTags.Cut(line, Longest);
        if (messages.Count == maxMessages) messages.Dequeue();
        messages.Enqueue(new(DateTime.Now, line));
        Total++;
    }

    /// <summary>Raised for messages of the game itself, with the channel that sets their colour.</summary>
    public static Signal<(string Text, string Channel)> Told { get; } = new();
    public static void Warn(string text) => Told.Raise((text, "warning"));
    public static void Notice(string text) => Told.Raise((text, "server"));

    public static void Clear() => messages.Clear();
}
