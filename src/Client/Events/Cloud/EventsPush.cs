using Everglow.World;

namespace Everglow.Events;

/// <summary>Lets the operator's messages reach phones of developers. Each message reads the events anew.</summary>
public static class EventsPush
{
    static ICloudServices? registered;

    /// <summary>The address of this phone. It is a secret: nothing may log, show or store it.</summary>
    public static string DeviceToken { get; private set; } = "";

    internal static async void RegisterForDevelopment()
    {
        var cloud = EventsService.Cloud;
        if (registered == cloud || Game.IsLiveClient || !Platform.isAndroid) return;
        registered = cloud;
        cloud.Pushed.Add(OnPushReceived);
        try
        {
            DeviceToken = await cloud.RegisterForPush();
            Log.Warning("[Push] DEV BUILD registered.");
        }
        catch (Exception error) { Log.Warning($"[Push] registration failed: {error.Message}"); }
    }

    static void OnPushReceived(int fields)
    {
        Log.Warning($"[Push] notification received while running ({fields} fields) - refreshing events.");
        EventsService.Refresh(true);
    }
}
