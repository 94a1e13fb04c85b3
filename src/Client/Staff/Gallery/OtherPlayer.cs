using System.Diagnostics;
using Everglow.Engine.Platform;

namespace Everglow.Staff;

/// <summary>Another player of a script: a game in a process of its own, on the same server, that is told one step after the other.</summary>
sealed class OtherPlayer : IDisposable
{
    /// <summary>What the other game says after each step that held.</summary>
    public const string Done = "done";

    readonly string name;
    readonly Process game;

    public OtherPlayer(string name)
    {
        this.name = name;
        var start = new ProcessStartInfo(Environment.ProcessPath!, ["--offscreen", "--server", Main.BaseURL, "--account", Main.AccountService, "--drive", "-"])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true,
        };
        start.Environment["EVERGLOW_KEY"] = Request.SKEY;
        start.Environment["EVERGLOW_DATA"] = Path.Combine(Folders.Data, "players", name);
        game = Process.Start(start)!;
    }

    /// <summary>Plays a step there; the game here goes on meanwhile.</summary>
    public void Play(string step, Action frame)
    {
        game.StandardInput.WriteLine(step);
        game.StandardInput.Flush();
        while (true)
        {
            var answer = game.StandardOutput.ReadLineAsync();
            while (!answer.IsCompleted) frame();
            if (answer.Result == Done) return;
            Console.WriteLine(answer.Result is { } said ? $"{name}: {said}" : throw new IOException($"{name}'s game has ended"));
        }
    }

    /// <summary>A game that is told nothing more ends.</summary>
    public void Dispose()
    {
        game.StandardInput.Close();
        game.WaitForExit();
        game.Dispose();
    }
}
