namespace Everglow.Settings;

/// <summary>Lowers the power consumption of a phone that gets hot.</summary>
public static class DeviceThermalWatch
{
    const float OverheatCelsius = 45, PollSeconds = 10, ReapplyCooldownSeconds = 60;

    static float nextPollTime, nextApplyTime;

    /// <summary>Raised when the phone is too hot and the game has switched to saving power.</summary>
    public static Signal Overheated { get; } = new();

    /// <summary>Checks the temperature now and then; called each frame.</summary>
    public static void Tick()
    {
        if (!Platform.IsMobile || !SettingsManager.PerformanceBasedFps) return;
        float now = Host.Current.Clock.Unscaled;
        if (now < nextPollTime) return;
        nextPollTime = now + PollSeconds;
        if (SettingsManager.PerformanceMode == SettingsManager.PerformanceMode_BatterySaver) return;
        if (!AndroidDeviceTemperature.TryGetBatteryCelsius(out float celsius) || celsius < OverheatCelsius || now < nextApplyTime) return;
        nextApplyTime = now + ReapplyCooldownSeconds;
        Log.Info($"[DeviceTemp] {celsius:0.0}C - applying Battery Saver.");
        ApplyBatterySaver();
    }

    public static void ApplyBatterySaver()
    {
        SettingsManager.PerformanceMode.Set(SettingsManager.PerformanceMode_BatterySaver, true, true, true);
        Overheated.Raise();
    }

    /// <summary>Resets the state for tests.</summary>
    internal static void Reset() => (nextPollTime, nextApplyTime) = (0, 0);
}
