namespace Everglow.Settings;

/// <summary>Reads the temperature of the battery.</summary>
public static class AndroidDeviceTemperature
{
    const string LogPrefix = "[DeviceTemp] ";
    const string Supplies = "/sys/class/power_supply";

    static bool nativeFailed;

    /// <summary>Tenths of a degree as the system reports them; 0 and below is no reading.</summary>
    public static Func<int> ReadTenths { get; set; } = AskSystem;

    /// <summary>After a first failure it is not read again until the next start.</summary>
    public static bool TryGetBatteryCelsius(out float celsius)
    {
        celsius = 0;
        if (nativeFailed) return false;
        try
        {
            int tenths = ReadTenths();
            if (tenths <= 0) return false;
            celsius = tenths / 10f;
            return true;
        }
        catch (Exception error)
        {
            nativeFailed = true;
            Log.Warning($"{LogPrefix}battery temperature unavailable, monitoring disabled. {error.Message}");
            return false;
        }
    }

    static int AskSystem()
    {
        string? battery = Directory.GetDirectories(Supplies).Select(supply => Path.Combine(supply, "temp")).FirstOrDefault(File.Exists);
        return battery != null ? int.Parse(File.ReadAllText(battery)) : throw new IOException("There is no battery that tells it.");
    }

    /// <summary>Resets the state for tests.</summary>
    internal static void Reset() => (nativeFailed, ReadTenths) = (false, AskSystem);
}
