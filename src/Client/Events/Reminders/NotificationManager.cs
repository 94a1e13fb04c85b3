using Everglow.Engine.Platform;

namespace Everglow.Events;

/// <summary>Reminds players who have left to come back, where the system can do so.</summary>
public sealed class NotificationManager : Component
{
    const string PermissionAskedKey = "Notifications_PermissionAsked";

    /// <summary>Taken from the content if the scene names none.</summary>
    public NotificationCatalog? catalog;
    public bool requestPermissionOnStart = true;

    IMobileNotificationPlatform? platform;
    bool hasPaused;

    /// <summary>The one that reminds players; any other does nothing.</summary>
    public static NotificationManager? instance { get; private set; }

    /// <summary>Finds what shows reminders on this system.</summary>
    public static Func<IMobileNotificationPlatform> FindPlatform { get; set; } =
        static () => Platform.isAndroid ? new PretendedNotificationPlatform() : new NullNotificationPlatform(Platform.Name);

    /// <summary>The reminder that brought the player here: its id in the catalog and its number; empty and 0 if none did.</summary>
    [CodeOnly] public string LaunchPayload { get; private set; } = "";
    [CodeOnly] public int LaunchNotificationId { get; private set; }

    internal static void Tell(string text) => Log.Warning("[Notifications] " + text);
    static void TellError(string text) => Log.Error("[Notifications] " + text);

    protected override void OnStart()
    {
        if (instance.IsAlive()) return;
        instance = this;
        catalog ??= Library.Load<NotificationCatalog>(NotificationCatalog.ResourcePath);
        if (catalog == null) Tell($"there is no catalog {NotificationCatalog.ResourcePath}, so nobody is reminded.");
        else if (catalog.ValidateIds() is { } problems) TellError(problems);
        platform = StartPlatform();
        if (platform.GetLaunchData() is { } launch) (LaunchPayload, LaunchNotificationId) = (launch.Payload, launch.Id);
        if (requestPermissionOnStart) RequestPermission();
        Hear(Host.Current.PauseChanged, OnPause);
        Hear(Host.Current.Quitting, ScheduleReturnReminders);
    }

    IMobileNotificationPlatform StartPlatform()
    {
        var channel = (catalog ?? new()).ChannelConfig;
        var found = catalog == null ? new NullNotificationPlatform("no catalog") : FindPlatform();
        if (found.Initialize(channel)) return found;
        found = new NullNotificationPlatform(found.Name + " init failed");
        found.Initialize(channel);
        return found;
    }

    /// <summary>Lets the system ask the player whether he wants reminders, but never twice.</summary>
    public void RequestPermission()
    {
        if (platform?.PermissionState is not (NotificationPermissionState.NotRequested or NotificationPermissionState.Unknown
            or NotificationPermissionState.Pending))
            return;
        if (Store.GetInt(PermissionAskedKey) is > 0) return;
        Store.SetInt(PermissionAskedKey, 1);
        Store.Save();
        platform.RequestPermission();
    }

    /// <param name="definition">The reminder.</param>
    /// <param name="delayOverride">When it comes, if not after its own delay.</param>
    /// <returns>Whether it will come.</returns>
    public bool Schedule(NotificationDefinition definition, TimeSpan? delayOverride = null)
    {
        if (platform == null || !definition.enabled) return false;
        if (definition.id == "")
        {
            TellError($"'{definition.title}' has a blank id and cannot be scheduled.");
            return false;
        }
        platform.Schedule(new(definition.NotificationId, definition.title, definition.ResolveBody(), definition.id,
            DateTime.Now + (delayOverride ?? definition.Delay)));
        return true;
    }

    public bool ScheduleById(string definitionId)
    {
        if (catalog?.Get(definitionId) is { } definition) return Schedule(definition);
        Tell($"no notification definition with id '{definitionId}' in the catalog.");
        return false;
    }

    public void Cancel(NotificationDefinition definition) => platform?.Cancel(definition.NotificationId);

    public void CancelById(string definitionId)
    {
        if (catalog?.Get(definitionId) is { } definition) Cancel(definition);
    }

    public void CancelAllNotifications() => platform?.CancelAll();

    void OnPause(bool isPaused)
    {
        if (isPaused) ScheduleReturnReminders();
        // Reminders of an earlier run stay until the player leaves this one.
        else if (hasPaused) CancelReturnReminders();
        hasPaused |= isPaused;
    }

    void ScheduleReturnReminders()
    {
        foreach (var one in catalog?.notifications ?? []) Schedule(one);
    }

    void CancelReturnReminders()
    {
        foreach (var one in catalog?.notifications ?? []) Cancel(one);
    }
}
