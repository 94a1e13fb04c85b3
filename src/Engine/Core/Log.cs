using System.Runtime.CompilerServices;
using System.Text;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Core;

public enum LogLevel { Debug, Info, Warning, Error }

/// <summary>One written line.</summary>
public readonly record struct LogLine(LogLevel Level, string Text, DateTime Time)
{
    public override string ToString() => $"{Time:HH:mm:ss.fff} {Level.ToString().ToLowerInvariant()}: {Text}";
}

/// <summary>The engine's log. Messages below the filter are not even formatted.</summary>
public static class Log
{
    const int LongestLine = 20_000;
    static readonly Lock Gate = new();

    /// <summary>The lowest level that is written.</summary>
    public static LogLevel Filter { get; set; } = LogLevel.Info;

    /// <summary>Whether lines also go to the process's error output.</summary>
    public static bool ToConsole { get; set; } = true;

    /// <summary>Raised with each line that passes the filter, on the thread that writes it.</summary>
    public static Signal<LogLine> Written { get; } = new();
    [ThreadStatic] static bool isTelling;

    public static void Debug(string text) => Write(LogLevel.Debug, text);
    public static void Info(string text) => Write(LogLevel.Info, text);
    public static void Warning(string text) => Write(LogLevel.Warning, text);
    public static void Error(string text) => Write(LogLevel.Error, text);
    public static void Debug(ref DebugText text) { if (text.IsOn) Write(LogLevel.Debug, text.Take()); }
    public static void Info(ref InfoText text) { if (text.IsOn) Write(LogLevel.Info, text.Take()); }

    public static void Write(LogLevel level, string text)
    {
        if (level < Filter) return;
        if (text.Length > LongestLine) text = $"{text.AsSpan(0, LongestLine)}… ({text.Length} characters)";
        var line = new LogLine(level, text, DateTime.Now);
        if (ToConsole)
            lock (Gate)
            {
                // The console may be closed, or the disk full that its output goes to.
                try { Console.Error.WriteLine(line.ToString()); }
                catch (Exception error) when (error is IOException or UnauthorizedAccessException or ObjectDisposedException) { }
            }
        // Listeners may log too, and their exceptions are logged: without this check they would be called again without end.
        if (isTelling) return;
        isTelling = true;
        Written.Raise(line);
        isTelling = false;
    }

    [InterpolatedStringHandler]
    public ref struct DebugText
    {
        readonly StringBuilder? text;
        public DebugText(int length, int holes, out bool isOn) =>
            text = (isOn = LogLevel.Debug >= Filter) ? new StringBuilder(length + holes * 8) : null;
        internal readonly bool IsOn => text != null;
        internal readonly string Take() => text!.ToString();
        public readonly void AppendLiteral(string part) => text!.Append(part);
        public readonly void AppendFormatted<T>(T part) => text!.Append(part);
        public readonly void AppendFormatted<T>(T part, string format) where T : IFormattable => text!.Append(part.ToString(format, null));
    }

    [InterpolatedStringHandler]
    public ref struct InfoText
    {
        readonly StringBuilder? text;
        public InfoText(int length, int holes, out bool isOn) =>
            text = (isOn = LogLevel.Info >= Filter) ? new StringBuilder(length + holes * 8) : null;
        internal readonly bool IsOn => text != null;
        internal readonly string Take() => text!.ToString();
        public readonly void AppendLiteral(string part) => text!.Append(part);
        public readonly void AppendFormatted<T>(T part) => text!.Append(part);
        public readonly void AppendFormatted<T>(T part, string format) where T : IFormattable => text!.Append(part.ToString(format, null));
    }
}
