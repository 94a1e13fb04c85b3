using System.Runtime.InteropServices;
using Everglow.Engine.Platform;

namespace Everglow.Start;

/// <summary>Writes the log of this run into a file beside the settings, so that a player can send it to somebody who helps him.</summary>
public static class LogFile
{
    public const string Name = "last.log";
    const int Longest = 8 << 20;

    static readonly Lock Gate = new();
    static StreamWriter? file;

    public static void Begin()
    {
        try
        {
            Directory.CreateDirectory(Folders.Data);
            // Another running game keeps its own. Only on Windows do these locks concern other programs,
            // and there the player may read along.
            var shared = OperatingSystem.IsWindows() ? FileShare.Read : FileShare.None;
            var stream = new FileStream(Path.Combine(Folders.Data, Name), FileMode.Create, FileAccess.Write, shared);
            file = new(stream) { AutoFlush = true };
            file.WriteLine($"Everglow {Main.Version}, {RuntimeInformation.OSDescription}, {DateTime.Now:yyyy-MM-dd HH:mm}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return; }
        Log.Written.Add(Write);
        AppDomain.CurrentDomain.UnhandledException += static (_, crash) =>
            Write(new(LogLevel.Error, $"{crash.ExceptionObject}", DateTime.Now));
    }

    static void Write(LogLine line)
    {
        lock (Gate)
        {
            if (file == null) return;
            try
            {
                file.WriteLine(line.ToString());
                if (file.BaseStream.Position < Longest) return;
                file.WriteLine("The rest is left out.");
            }
            catch (IOException) { }
            // What is left in its buffer may not fit on the disk.
            try { file.Dispose(); }
            catch (IOException) { }
            file = null;
        }
    }
}
