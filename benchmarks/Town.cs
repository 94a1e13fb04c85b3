using System.Diagnostics;
using System.Runtime.InteropServices;
using Everglow.Assets;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.PracticeServer;
using Everglow.Settings;
using Everglow.SignIn;
using Everglow.Start;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Benchmarks;

/// <summary>The whole game with a player in the town, and its own practice server.</summary>
sealed class Town : IDisposable
{
    readonly string archives = Directory.CreateTempSubdirectory("everglow-archives-").FullName;
    readonly PracticeHost server;

    /// <param name="crowd">The number of other players that are there already.</param>
    public Town(int crowd = 0, int width = 1280, int height = 720)
    {
        string content = Library.MountGame() ?? throw new InvalidOperationException("there is no content folder");
        Host = new(HostOptions.Offscreen with { Width = width, Height = height, HasSpeakers = true });
        Log.ToConsole = false;
        Archives.Folder = archives;
        server = PracticeHost.Start(new PracticeOptions { ContentFolder = content, Trouble = $"crowd={crowd}" });
        Launch.PointAt(server.Address.ToString(), server.Key);
        Warmup.Begin().Join();                     // a real player does not sign in before this is done either
        Scenes.Load(SceneInitializer.FirstScene);
        Enter();
    }

    void Enter()
    {
        Until(() => Scenes.First<UILoginActions>() != null, "the login");
        Host.Post(() => Scenes.First<UILoginActions>()!.Login("Rowan", "lantern"));
        Until(() => Scenes.Find("StateManager")?.Get<StateMachine>()?.Current?.Name == "CharSelect", "the character");
        Host.Post(() => Scenes.First<CharacterSelect>()!.GoPlay());
        HardestArrival = Math.Max(Until(() => Scenes.Find("FootprintRing") != null, "the town"),
            Until(() => Scenes.Find("LoadingFlame(Clone)") == null, "everybody's clothes"));
        for (int i = 0; i < 200; i++) Host.RunFrame(0.02f);
    }

    /// <summary>Signs out, and in again.</summary>
    public void EnterAgain()
    {
        Host.Post(static () => Game.Instance!.Logout());
        Until(static () => Scenes.Find("StateManager")?.Get<StateMachine>()?.Current?.Name == "Login", "the way out");
        Enter();
    }

    public Host Host { get; }

    /// <summary>
    /// The slowest frame from leaving the character selection until all players are there with their clothes, in milliseconds.
    /// </summary>
    public double HardestArrival { get; private set; }

    /// <summary>Sends a request to the server's trouble address.</summary>
    public Task<HttpReply> Trouble(string what) => Http.PostForm($"{server.Address}practice/trouble?{what}", []);

    /// <summary>Lets that many players arrive at once; returns the slowest frame until all have their clothes, in milliseconds.</summary>
    public double Receive(int people)
    {
        int before = Entity.playersByID.Count;
        _ = Trouble($"crowd={people}");
        return Math.Max(Until(() => Entity.playersByID.Count >= before + people, "the strangers"),
            Until(() => Scenes.Find("LoadingFlame(Clone)") == null, "their clothes"));
    }

    /// <summary>Adds that many wolves, with name and health bar.</summary>
    public void BringMonsters(int count)
    {
        SettingsManager.ShowNameTagHealthBars.Set(true, false, false, true);
        Host.Post(() =>
        {
            for (int i = 0; i < count; i++)
                Area.currentArea!.addNewMonster(new()
                {
                    MonID = 103, MonMapID = 1000 + i, strMonName = "Bramblewolf", strLinkage = "Bramblewolf", Bundle = WolfBundle,
                    Level = 4, intHPMax = 200, intState = 1, Scale = 1, reactionType = Entity.ReactionType.Hostile,
                    strFrame = Entity.mainPlayer!.Frame, x = i % 10 * 4 - 18, y = -i / 10 * 2 - 2,
                }).spawnMonster();
        });
        Until(() => Area.currentArea!.Monsters.Values.Count(static it => it.nameTag.IsAlive() && it.isHostile) == count, "the monsters");
    }

    static readonly AssetBundleData WolfBundle = new("monsters/bramblewolf.ostrel3d") { ID = 11 };

    /// <summary>Runs frames until the condition is true; returns the main thread's time in the slowest frame, in milliseconds.</summary>
    public double Until(Func<bool> test, string what)
    {
        double hardest = 0;
        for (long start = Stopwatch.GetTimestamp(); !test(); Thread.Sleep(1))
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > 30) throw new TimeoutException($"{what} did not come");
            double before = Worked;
            Host.RunFrame(0.02f);
            hardest = Math.Max(hardest, Worked - before);
        }
        return hardest;
    }

    /// <summary>
    /// Runs that many frames: the time that the share <paramref name="at"/> of them stays below, and the median of
    /// their garbage, which a rare event does not change.
    /// </summary>
    /// <param name="before">Gets the number of the frame; not measured itself.</param>
    public (double Time, long Garbage) Measure(int frames, Action<int> before, double at = 0.5)
    {
        (times.Capacity, garbage.Capacity) = (Math.Max(times.Capacity, frames), Math.Max(garbage.Capacity, frames));
        times.Clear();
        garbage.Clear();
        for (int i = 0; i < frames; i++)
        {
            before(i);
            double start = Worked;
            long held = GC.GetAllocatedBytesForCurrentThread();
            Host.RunFrame(0.016f);
            times.Add(Worked - start);
            garbage.Add(GC.GetAllocatedBytesForCurrentThread() - held);
        }
        times.Sort();
        garbage.Sort();
        return (times[(int)(frames * at)], garbage[frames / 2]);
    }

    readonly List<double> times = [];
    readonly List<long> garbage = [];

    /// <summary>
    /// CPU time of this thread, where the system provides it: on a shared machine threads are sometimes paused for 40 ms.
    /// </summary>
    public static double Worked => OperatingSystem.IsLinux() && clock_gettime(OfThread, out var at) == 0
        ? at.Seconds * 1e3 + at.Nanoseconds / 1e6 : Stopwatch.GetElapsedTime(0).TotalMilliseconds;

    const int OfThread = 3;
    [DllImport("libc")] static extern int clock_gettime(int clock, out Moment time);
    struct Moment { public nint Seconds, Nanoseconds; }

    public void Dispose()
    {
        Host.Quit();
        Host.RunFrame(0.02f);
        Visit.End();
        server.Dispose();
        Directory.Delete(archives, true);
    }
}
