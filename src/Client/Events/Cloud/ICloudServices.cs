using Everglow.Engine.Platform;

namespace Everglow.Events;

public enum AnalyticsConsent { Unspecified, Granted, Denied }

/// <summary>What the game's operator runs beside the game's own server.</summary>
public interface ICloudServices
{
    bool IsReady { get; }
    /// <param name="environment">Which of the operator's settings count.</param>
    Task Start(string environment);
    bool IsSignedIn { get; }
    Task SignInAnonymously();
    /// <summary>Reads what the operator has set under a name.</summary>
    Task<string> ReadKey(string key);
    /// <summary>Whether the player lets the operator count what he does.</summary>
    AnalyticsConsent Consent { get; set; }
    void Record(string name, IEnumerable<(string Key, string Value)> values);
    /// <summary>Raised when a message arrives while the game runs, with the number of its fields.</summary>
    Signal<int> Pushed { get; }
    /// <summary>Lets messages come to this device.</summary>
    /// <returns>The device's address, a secret.</returns>
    Task<string> RegisterForPush();
}

/// <summary>
/// Stands in for the services: the game's server knows the events, the log is told what players press, and nobody sends messages.
/// </summary>
public sealed class LocalCloudServices : ICloudServices
{
    const int LargestFeed = 1 << 20;

    public bool IsReady { get; private set; }
    public bool IsSignedIn { get; private set; }
    public AnalyticsConsent Consent { get; set; }
    public Signal<int> Pushed { get; } = new();

    public Task Start(string environment)
    {
        IsReady = true;
        return Task.CompletedTask;
    }

    public Task SignInAnonymously()
    {
        IsSignedIn = true;
        return Task.CompletedTask;
    }

    public async Task<string> ReadKey(string key)
    {
        string source = Main.EventsFeed;
        if (!source.StartsWith("http", StringComparison.OrdinalIgnoreCase)) return await File.ReadAllTextAsync(source);
        var reply = await Http.Get(source, maxBytes: LargestFeed);
        if (reply.Outcome != HttpOutcome.Ok) throw new IOException(reply.Error);
        using var text = new StreamReader(new MemoryStream(reply.Body));
        return text.ReadToEnd();
    }

    public void Record(string name, IEnumerable<(string Key, string Value)> values)
    {
        // The game's log leaves out everything below a warning.
        if (Consent == AnalyticsConsent.Granted) Log.Warning($"analytics {name}: {string.Join(", ", values)}");
    }

    public Task<string> RegisterForPush() => throw new NotSupportedException("nobody sends messages here");
}
