namespace Everglow.Core;

/// <summary>The server's clock, which players cannot change.</summary>
public static class ServerTime
{
    static DateTime serverTimeAtCapture;
    static double realtimeAtCapture;
    static bool captured, warnedNoServerTime;

    public static void CaptureFromLogin(DateTime? serverTime)
    {
        captured = serverTime.HasValue;
        if (serverTime is { } time) (serverTimeAtCapture, realtimeAtCapture) = (time, Host.Current.Clock.Real);
    }

    public static DateTime Now
    {
        get
        {
            if (captured) return serverTimeAtCapture.AddSeconds(Host.Current.Clock.Real - realtimeAtCapture);
            if (!warnedNoServerTime)
                Log.Warning("[ServerTime] No server time was received at login - "
                    + "falling back to the local device clock, which players can and do change.");
            warnedNoServerTime = true;
            return DateTime.Now;
        }
    }

    /// <summary>The time since a date that the server has sent. One that names no time zone is of the server's clock.</summary>
    public static TimeSpan Since(DateTime date) =>
        date.Kind == DateTimeKind.Unspecified ? Now - date : DateTime.UtcNow - date.ToUniversalTime();
}
