namespace Everglow.PracticeServer;

/// <summary>Where a practice server finds its world, and how it can be reached.</summary>
public sealed record PracticeOptions
{
    /// <summary>The folder that holds "Practice" and "Archives"; looked for beside and above the program when null.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>The port of the web services; 0 takes a free one.</summary>
    public int Port { get; init; }

    /// <summary>The port of the game protocol; 0 takes a free one.</summary>
    public int GamePort { get; init; }

    /// <summary>The proof that clients must send when they sign in; made at random when null.</summary>
    public string? Key { get; init; }

    /// <summary>Trouble to start with, written like the query of the trouble address: "split=1&amp;delay=200".</summary>
    public string? Trouble { get; init; }

    /// <summary>Takes the server's log lines; without it nothing is logged.</summary>
    public Action<string>? Log { get; init; }

    /// <summary>Names the options without the key.</summary>
    public override string ToString() => $"PracticeOptions {{ Port = {Port}, GamePort = {GamePort} }}";
}
