namespace Everglow.PracticeServer;

/// <summary>Settings of a practice server.</summary>
public sealed record PracticeOptions
{
    /// <summary>The folder that contains "Practice" and "Archives"; if null, it is searched beside and above the program.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>The folder in which the world stays when the server has ended; if null, it forgets everything.</summary>
    public string? WorldFolder { get; init; }

    /// <summary>How long the world rests between two times that it is saved.</summary>
    public TimeSpan SavePause { get; init; } = TimeSpan.FromSeconds(3);

    /// <summary>Whether guests can come back without their password, which only their game knew.</summary>
    public bool KnowsGuests { get; init; }

    /// <summary>The port of the web services; 0 chooses a free one.</summary>
    public int Port { get; init; }

    /// <summary>The port of the game protocol; 0 chooses a free one.</summary>
    public int GamePort { get; init; }

    /// <summary>Encrypts the game protocol with TLS, with a certificate that the server makes for itself.</summary>
    public bool IsSecure { get; init; }

    /// <summary>The secret that clients must send; random if null or empty.</summary>
    public string? Key { get; init; }

    /// <summary>
    /// Faults that are on from the start, written like the query of the trouble address: "split=1&amp;delay=200". If null, there is no
    /// such address.
    /// </summary>
    public string? Trouble { get; init; }

    /// <summary>Receives the server's log messages; without it nothing is logged.</summary>
    public Action<string>? Log { get; init; }

    /// <summary>Receives what could not be read or saved of a world that stays; if null, it goes to the log.</summary>
    public Action<string>? Warning { get; init; }

    /// <summary>Omits the key, because options may be logged.</summary>
    public override string ToString() => $"PracticeOptions {{ Port = {Port}, GamePort = {GamePort} }}";
}
