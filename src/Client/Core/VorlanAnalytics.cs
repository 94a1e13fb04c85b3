namespace Everglow.Core;

/// <summary>How grave an error is, with the numbers that services for analytics use.</summary>
public enum ErrorSeverity { Undefined, Debug, Info, Warning, Error, Critical }

/// <summary>How far somebody has come with something, with the numbers of such services.</summary>
public enum ProgressionStatus { Undefined, Start, Complete, Fail }

/// <summary>A service that counts for the operator how far players come, and what goes wrong.</summary>
public interface IAnalyticsService
{
    /// <param name="build">The version of the game.</param>
    void Start(string build);
    void SendProgression(ProgressionStatus status, string name, int score);
    void SendError(ErrorSeverity severity, string message);
}

/// <summary>Stands in for such a service: the events go to the log, which the game keeps only from warnings on.</summary>
public sealed class LocalAnalytics : IAnalyticsService
{
    public void Start(string build) => Log.Info("analytics for version " + build);
    public void SendProgression(ProgressionStatus status, string name, int score) => Log.Info($"analytics {status}: {name} {score}");
    public void SendError(ErrorSeverity severity, string message) => Log.Info($"analytics {severity}: {message}");
}

/// <summary>Starts the service for analytics with the game, and tells it what happens. What happens before is not counted.</summary>
public sealed class VorlanAnalytics : Component
{
    public static bool Initialized { get; private set; }

    /// <summary>Another one has to be started first.</summary>
    public static IAnalyticsService Service
    {
        get;
        set => (field, Initialized) = (value, false);
    } = new LocalAnalytics();

    protected override void OnStart()
    {
        if (!Initialized) Initialized = Try(static () => Service.Start(Main.Version));
    }

    public static void SendQuestCompleteEvent(string? name, int id) => SendProgression(name ?? "", id);
    public static void SendLevelUpEvent(int level) => SendProgression("LevelUp", level);

    static void SendProgression(string name, int score)
    {
        if (Initialized) Try(() => Service.SendProgression(ProgressionStatus.Complete, name, score));
    }

    public static void SendErrorEvent(ErrorSeverity severity, string message)
    {
        if (Initialized) Try(() => Service.SendError(severity, message));
    }

    /// <summary>Counting must never stop the player.</summary>
    static bool Try(Action act)
    {
        try { act(); }
        catch (Exception error)
        {
            Log.Warning($"analytics failed: {error.Message}");
            return false;
        }
        return true;
    }
}
