namespace Everglow.Core;

/// <summary>Writes coloured lines into the log.</summary>
public static class DebugLog
{
    public enum Colors
    {
        black, blue, brown, cyan, darkblue, green, grey, lightblue, lime, magenta, maroon, navy, olive, orange, purple, red, silver,
        teal, white, yellow
    }

    public static Colors defaultColor { get; set; } = Colors.orange;

    public static void Log(string s, Colors color) => Engine.Core.Log.Info($"<color={color}>{s}</color>");

    /// <summary>Lines without a colour are dropped.</summary>
    public static void Log(string s) { }
}
