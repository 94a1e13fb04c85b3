namespace Everglow.Events;

public enum NotificationPermissionState { Unknown, NotRequired, NotRequested, Pending, Allowed, Denied, BlockedInSystemSettings }

/// <summary>A reminder as the phone keeps it, also while the game does not run. The payload comes back with the player.</summary>
public readonly record struct NotificationRequest(int Id, string Title, string Body, string Payload, DateTime FireTime);

/// <summary>The reminder that the player touched to open the game.</summary>
public sealed record NotificationLaunchData(int Id, string Payload, string Title, string Body);

/// <summary>What shows reminders on a phone.</summary>
public interface IMobileNotificationPlatform
{
    string Name { get; }
    /// <returns>Whether it can be used.</returns>
    bool Initialize(NotificationChannelConfig channel);
    NotificationPermissionState PermissionState { get; }
    /// <summary>Lets the system ask the player.</summary>
    void RequestPermission();
    /// <summary>Sets a reminder in place of the one with the same number.</summary>
    void Schedule(NotificationRequest request);
    void Cancel(int id);
    void CancelAll();
    /// <summary>Null if the player opened the game himself.</summary>
    NotificationLaunchData? GetLaunchData();
}

/// <summary>For systems that cannot remind anybody.</summary>
public sealed class NullNotificationPlatform(string reason) : IMobileNotificationPlatform
{
    public string Name => $"None ({reason})";

    public bool Initialize(NotificationChannelConfig channel)
    {
        NotificationManager.Tell($"nobody is reminded to come back ({reason})");
        return true;
    }

    public NotificationPermissionState PermissionState => NotificationPermissionState.NotRequired;
    public void RequestPermission() { }
    public void Schedule(NotificationRequest request) { }
    public void Cancel(int id) { }
    public void CancelAll() { }
    public NotificationLaunchData? GetLaunchData() => null;
}

/// <summary>Stands in for a phone while the game only pretends to run on one: the log tells what the phone would show.</summary>
public sealed class PretendedNotificationPlatform : IMobileNotificationPlatform
{
    public string Name => "Pretended phone";
    public bool Initialize(NotificationChannelConfig channel) => true;
    public NotificationPermissionState PermissionState { get; private set; } = NotificationPermissionState.NotRequested;
    public void RequestPermission() => PermissionState = NotificationPermissionState.Allowed;
    public void Schedule(NotificationRequest request) =>
        NotificationManager.Tell($"{request.FireTime:MMM d, HH:mm}: {request.Title}. {request.Body}");
    public void Cancel(int id) => NotificationManager.Tell($"{id} is called off");
    public void CancelAll() => NotificationManager.Tell("all are called off");
    public NotificationLaunchData? GetLaunchData() => null;
}
