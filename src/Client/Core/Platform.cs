namespace Everglow.Core;

/// <summary>Which system the game runs on; the start option makes it take itself for a phone.</summary>
public static class Platform
{
    public static bool isIOS { get; private set; }
    public static bool isAndroid { get; private set; }
    public static bool isPC { get; private set; } = OperatingSystem.IsWindows();
    public static bool isMac { get; private set; } = OperatingSystem.IsMacOS();
    public static bool isLinux { get; private set; } = OperatingSystem.IsLinux();
    public static bool isWebGL => false;
    public static bool isEditor => false;

    public static bool IsIOS => isIOS;
    public static bool IsAndroid => isAndroid;
    public static bool IsPC => isPC;
    public static bool IsMac => isMac;
    public static bool IsLinux => isLinux;
    public static bool IsWebGL => isWebGL;
    public static bool IsEditor => isEditor;
    public static bool IsMobile => isAndroid || isIOS;
    public static bool IsDesktop => isPC || isMac || isLinux;
    public static string Name => isAndroid ? "Android" : isIOS ? "iOS" : isPC ? "Windows" : isMac ? "macOS" : "Linux";

    /// <summary>The systems that the game can pretend to run on.</summary>
    public static readonly IReadOnlyList<string> Names = ["android", "ios", "windows", "mac", "linux"];

    /// <summary>Pretends to run on another system; null goes back to the real one.</summary>
    public static void Pretend(string? system)
    {
        if (system != null && !Names.Contains(system)) throw new FormatException($"there is no platform '{system}'");
        isAndroid = system == "android";
        isIOS = system == "ios";
        isPC = system == null ? OperatingSystem.IsWindows() : system == "windows";
        isMac = system == null ? OperatingSystem.IsMacOS() : system == "mac";
        isLinux = system == null ? OperatingSystem.IsLinux() : system == "linux";
    }
}
