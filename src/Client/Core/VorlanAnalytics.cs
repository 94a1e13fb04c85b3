namespace Everglow.Core;

/// <summary>Reports game events for analytics. No service is connected: the events go to the log.</summary>
public static class VorlanAnalytics
{
    /// <summary>Each event as it is sent: its kind and its value.</summary>
    public static Signal<(string Kind, string Value)> Sent { get; } = new();

    public static void SendErrorEvent(LogLevel severity, string message) => Send("error:" + severity, message);
    public static void SendQuestCompleteEvent(string? name, int id) => Send("quest complete", $"{name} {id}");
    public static void SendLevelUpEvent(int level) => Send("levelup", level.ToString());

    static void Send(string kind, string value)
    {
        Log.Info($"analytics {kind}: {value}");
        Sent.Raise((kind, value));
    }
}
