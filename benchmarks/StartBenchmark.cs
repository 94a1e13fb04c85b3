/*
 * Starts the game five times as a separate process, with a script that waits for the sign-in and
 * then looks, and reports the median time. The clock runs from before the process starts until its
 * first line of output, so shutting down is not counted.
 */
using System.Diagnostics;

namespace Everglow.Benchmarks;

/// <summary>How long a player waits from starting the program until he can sign in.</summary>
static class StartBenchmark
{
    const int Tries = 5;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("everglow-start-");
        try
        {
            string script = Path.Combine(folder.FullName, "script");
            File.WriteAllText(script, "wait text \"Enter the world\"\nwait no object \"Curtain\"\nlook\n");
            var times = Enumerable.Range(0, Tries).Select(_ => Start(folder.FullName, script)).Order().ToList();
            Table.Add("from the start of the program until the sign-in is clear", times[Tries / 2], 600);
        }
        finally { folder.Delete(true); }
    }

    static double Start(string folder, string script)
    {
        long start = Stopwatch.GetTimestamp();
        string program = Path.Combine(AppContext.BaseDirectory, "Everglow");
        var how = new ProcessStartInfo(program, ["--offscreen", "--real-time", "--drive", script])
        {
            RedirectStandardOutput = true, RedirectStandardError = true,
        };
        // The five starts share this folder, so later ones may find what earlier ones left there.
        how.Environment["EVERGLOW_DATA"] = folder;
        using var game = Process.Start(how)!;
        game.StandardOutput.ReadLine();            // what is on the screen
        double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        // Reads the rest before waiting, or the game could block on a full pipe and never exit.
        game.StandardOutput.ReadToEnd();
        game.WaitForExit();
        if (game.ExitCode != 0)
            throw new InvalidOperationException("the game did not reach the sign-in: " + game.StandardError.ReadToEnd());
        return time;
    }
}
