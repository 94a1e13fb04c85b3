namespace Everglow.Core;

/// <summary>Developer mode shows staff the ids, pads and names that other players do not see.</summary>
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
