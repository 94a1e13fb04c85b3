using System.Diagnostics;
using Everglow.Engine.Platform;

namespace Everglow.Staff;

/// <summary>Another player of a script: a game in a process of its own, on the same server, that is told one step after the other.</summary>
sealed class OtherPlayer : IDisposable
{
    /// <summary>What the other game says after each step that held.</summary>
    public const string Done = "done";
    /// <summary>Asks the other game for its next frame, and says that it has run.</summary>
    public const string Tick = "tick";

    readonly string name;
    readonly Process game;
    bool isDone;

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
        Tell(step);
        for (isDone = false; !isDone;) frame();
    }

    /// <summary>Begins a frame there: all games of a script have the same time, however busy the machine is.</summary>
    public void BeginFrame() => Tell(Tick);

    public void EndFrame()
    {
        while (game.StandardOutput.ReadLine() is var said && said != Tick)
            if (said == Done) isDone = true;
            else Console.WriteLine(said != null ? $"{name}: {said}" : throw new IOException($"{name}'s game has ended"));
    }

    void Tell(string line)
    {
        game.StandardInput.WriteLine(line);
        game.StandardInput.Flush();
    }

    /// <summary>A game that is told nothing more ends.</summary>
    public void Dispose()
    {
        game.StandardInput.Close();
        game.WaitForExit();
        game.Dispose();
    }
}
