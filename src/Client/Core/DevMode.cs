namespace Everglow.Core;

/// <summary>Shows the staff what others do not see: numbers, places, and the names of those who have none.</summary>
public static class DevMode
{
    [field: PerVisit] public static Signal Changed { get; } = new();
    [field: PerVisit] public static bool IsOn { get; private set; }

    public static void Switch(bool on)
    {
        IsOn = on;
        Changed.Raise();
    }
}
