using System.Diagnostics;
using Everglow.Engine.Platform;

namespace Everglow.Staff;

/// <summary>Another player in a script: a game in a process of its own, on the same server, which gets its steps one by one.</summary>
sealed class OtherPlayer
{
    /// <summary>The other game's answer to a step that succeeded.</summary>
    public const string Done = "done";
    /// <summary>Comes before, with the reason, when the step failed.</summary>
    public const string Failed = "failed: ";
    /// <summary>Tells the other game to run its next frame, and is its answer afterwards.</summary>
    public const string Tick = "tick";

    readonly string name;
    readonly Process game;
    bool isDone;
    string? fault;

    public OtherPlayer(string name)
    {
        this.name = name;
        var start = new ProcessStartInfo(Environment.ProcessPath!,
            ["--offscreen", "--server", Main.BaseURL, "--account", Main.AccountService, "--drive", "-"])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true,
        };
        start.Environment["EVERGLOW_KEY"] = Request.SKEY;
        start.Environment["EVERGLOW_DATA"] = Path.Combine(Folders.Data, "players", name);
        if (SecureLine.IsWanted) start.ArgumentList.Add("--secure");
        if (SecureLine.OnlyTrusted is { } certificate)
        {
            string file = Path.Combine(Directory.CreateDirectory(Folders.Data).FullName, "practice.pem");
            File.WriteAllText(file, certificate.ExportCertificatePem());
            start.Environment["SSL_CERT_FILE"] = file;
        }
        game = Process.Start(start)!;
    }

    /// <summary>Runs a step there, while this game goes on.</summary>
    public void Play(string step, Action frame)
    {
        Tell(step);
        for ((isDone, fault) = (false, null); !isDone;) frame();
        if (fault != null) throw new IOException($"{name}: {fault}");
    }

    /// <summary>Starts a frame there: all games of a script share the same time, however busy the machine is.</summary>
    public void BeginFrame() => Tell(Tick);

    public void EndFrame()
    {
        while (game.StandardOutput.ReadLine() is var said && said != Tick)
            if (said == Done) isDone = true;
            else if (said?.StartsWith(Failed) == true) fault = said[Failed.Length..];
            else Console.WriteLine(said != null ? $"{name}: {said}" : throw new IOException($"{name}'s game has ended"));
    }

    void Tell(string line)
    {
        game.StandardInput.WriteLine(line);
        game.StandardInput.Flush();
    }

    /// <summary>The other game exits when its input is closed.</summary>
    /// <returns>Whether it did so without an error.</returns>
    public bool End()
    {
        game.StandardInput.Close();
        game.WaitForExit();
        using (game) return game.ExitCode == 0;
    }
}
