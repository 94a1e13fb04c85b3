namespace Everglow.Engine.Platform;

/// <summary>Small values that outlive the process.</summary>
public static class Store
{
    public static string? GetText(string key) => null;
    public static void SetText(string key, string value) { }
    public static int? GetInt(string key) => null;
    public static void SetInt(string key, int value) { }
    public static float? GetFloat(string key) => null;
    public static void SetFloat(string key, float value) { }
    public static void Delete(string key) { }
    public static void Flush() { }
}
