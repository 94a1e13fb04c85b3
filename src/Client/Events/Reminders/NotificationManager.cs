using Everglow.Engine.Platform;

namespace Everglow.Events;

/// <summary>Reminds players who have left to come back, where the system can do so.</summary>
public sealed class NotificationManager : Component
{
    const string PermissionAskedKey = "Notifications_PermissionAsked";

    NotificationCatalog catalog = new();
    IMobileNotificationPlatform platform = null!;
    bool hasPaused;

    /// <summary>Finds what shows reminders on this system.</summary>
    public static Func<IMobileNotificationPlatform> FindPlatform { get; set; } =
        static () => Platform.isAndroid ? new PretendedNotificationPlatform()
            : new NullNotificationPlatform($"{Platform.Name} has no reminders");

    /// <summary>The reminder that brought the player here: its id in the catalog and its number; empty and 0 if none did.</summary>
    [CodeOnly] public string LaunchPayload { get; private set; } = "";
    [CodeOnly] public int LaunchNotificationId { get; private set; }

    internal static void Tell(string text) => Log.Warning("[Notifications] " + text);

    protected override void OnStart()
    {
        catalog = Library.Load<NotificationCatalog>("Notifications/NotificationCatalog") ?? catalog;
        if (catalog.ValidateIds() is { } problems) Log.Error("[Notifications] " + problems);
        platform = FindPlatform();
        if (!platform.Initialize(catalog.ChannelConfig))
        {
            platform = new NullNotificationPlatform("the system's reminders do not start");
            platform.Initialize(catalog.ChannelConfig);
        }
        if (platform.GetLaunchData() is { } launch) (LaunchPayload, LaunchNotificationId) = (launch.Payload, launch.Id);
        AskOnce();
        Hear(Host.Current.PauseChanged, OnPause);
        Hear(Host.Current.Quitting, ScheduleReturnReminders);
    }

    void AskOnce()
    {
        if (platform.PermissionState is not (NotificationPermissionState.NotRequested or NotificationPermissionState.Unknown
            or NotificationPermissionState.Pending))
            return;
        if (Store.GetInt(PermissionAskedKey) is > 0) return;
        Store.SetInt(PermissionAskedKey, 1);
        Store.Save();
        platform.RequestPermission();
    }

    void OnPause(bool isPaused)
    {
        if (isPaused) ScheduleReturnReminders();
        // Reminders of an earlier run stay until the player leaves this one.
        else if (hasPaused) CancelReturnReminders();
        hasPaused |= isPaused;
    }

    void ScheduleReturnReminders()
    {
        foreach (var one in catalog.notifications)
            if (one is { enabled: true, id: not "" })
                platform.Schedule(new(one.NotificationId, one.title, one.ResolveBody(), one.id, DateTime.Now + one.Delay));
    }

    void CancelReturnReminders()
    {
        foreach (var one in catalog.notifications) platform.Cancel(one.NotificationId);
    }
}
