using System.Diagnostics;
using Everglow.Assets;
using Everglow.Core;
using Everglow.Core.Comm;
using Everglow.Core.States;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.PracticeServer;

namespace Everglow.Client.Tests;

/// <summary>The whole game without window and sound, against a practice server of its own.</summary>
public sealed class GameRun : IDisposable
{
    readonly string archives = Directory.CreateTempSubdirectory("everglow-archives-").FullName;
    readonly List<string> errors = [];
    readonly Action<LogLine> hear;

    public GameRun(string? scene = SceneInitializer.FirstScene)
    {
        Host = new(HostOptions.Headless);
        string content = Library.MountGame()!;
        Archives.Folder = archives;
        AssetBundleManager.Reset();
        Log.ToConsole = false;
        hear = line =>
        {
            lock (errors)
                if (line.Level == LogLevel.Error) errors.Add(line.Text);
        };
        Log.Written.Add(hear);
        Wire.IsStrict = true;
        Server = PracticeHost.Start(new PracticeOptions { ContentFolder = content, Log = _ => { } });
        Launch.PointAt(Server.Address.ToString(), Server.Key);
        if (scene != null) Scenes.Load(scene);
        Frames(3);
    }

    /// <summary>For tests that make trouble on purpose; all others fail when an error is left at their end.</summary>
    public bool ExpectsErrors { get; init; }
    public Host Host { get; }
    public PracticeHost Server { get; }

    /// <summary>The errors so far. Whoever expects one takes it: any that is left fails the test at its end.</summary>
    public List<string> TakeErrors()
    {
        lock (errors)
        {
            var taken = errors.ToList();
            errors.Clear();
            return taken;
        }
    }

    public void Frames(int count)
    {
        for (; count > 0; count--) Host.RunFrame(0.02f);
    }

    /// <summary>Does something inside a frame, where the game does everything.</summary>
    public void Do(Action work)
    {
        Host.Post(work);
        Host.RunFrame(0.02f);
    }

    public void Until(Func<bool> test, string what)
    {
        for (var watch = Stopwatch.StartNew(); !test(); Thread.Sleep(1))
        {
            if (watch.Elapsed.TotalSeconds > 15) Assert.Fail($"{what} did not happen");
            Host.RunFrame(0.02f);
        }
    }

    public void Trouble(string what)
    {
        using var http = new HttpClient();
        var request = http.GetStringAsync(new Uri(Server.Address, "practice/trouble?" + what));
        Until(() => request.IsCompleted, "trouble");
    }

    public static string? State => Scenes.Find("StateManager")?.Get<StateMachine>()?.Current?.Name;

    /// <summary>Signs in and waits for the town.</summary>
    public void Enter(string name = "Rowan")
    {
        Until(() => Scenes.First<UILoginActions>() != null, "the login");
        Do(() => Scenes.First<UILoginActions>()!.Login(name, "lantern"));
        Until(() => State == "CharSelect", "the character");
        Scenes.First<CharacterSelect>()!.GoPlay();
        Until(() => Scenes.Find("FootprintRing") != null, "the town");
        Until(() => Scenes.Find("LoadingFlame(Clone)") == null, "everybody's clothes");
        Until(() => Everglow.Ui.Input.InputManager.InputEnabled, "the way to be free");
    }

    public void Dispose()
    {
        Everglow.World.Area.currentAreaGO?.DestroyNow();
        Visit.End();
        AssetBundleManager.Reset();
        Log.Written.Remove(hear);
        Wire.IsStrict = false;
        Server.Dispose();
        try { Directory.Delete(archives, true); }
        catch (IOException) { }                // a download may just be ending
        if (!ExpectsErrors && TakeErrors() is { Count: > 0 } left) Assert.Fail("errors that nobody expected: " + string.Join("; ", left));
    }
}
