using Everglow.Assets;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Input;
using Everglow.PracticeServer;
using Everglow.SignIn;
using Everglow.Start;
using Everglow.Ui;

namespace Everglow.Client.Tests;

/// <summary>The whole game without window and sound, against a practice server of its own.</summary>
public sealed class GameRun : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("everglow-game-").FullName, before = Folders.Data;
    readonly List<string> errors = [], expected = [];
    readonly Action<LogLine> hear;
    readonly AutoResetEvent others = new(false);
    SynchronizationContext? context;
    int asked, received;

    public GameRun(string? scene = SceneInitializer.FirstScene)
    {
        Host = new(HostOptions.Headless);
        string content = Library.MountGame()!;
        Running = this;
        // Other processes play at the same time.
        Archives.Folder = Folders.Data = folder;
        AssetBundleManager.Reset();
        Log.ToConsole = false;
        hear = line =>
        {
            lock (errors)
                if (line.Level == LogLevel.Error) errors.Add(line.Text);
        };
        Log.Written.Add(hear);
        Wire.IsStrict = true;
        Server = PracticeHost.Start(new PracticeOptions { Trouble = "", ContentFolder = content, Log = _ => { } });
        Traffic = () => (Server.Traffic.Heard, Server.Traffic.Told);
        Tellum.RawRequestSent.Add(CountAsked);
        Tellum.RawResponseReceived.Add(CountReceived);
        Launch.PointAt(Server.Address.ToString(), Server.Key);
        if (scene != null) Scenes.Load(scene);
        Host.Post(() => context = SynchronizationContext.Current);
        Frames(3);
    }

    /// <summary>The one that has not ended.</summary>
    public static GameRun? Running { get; private set; }

    public Host Host { get; }
    public PracticeHost Server { get; }

    /// <summary>How many messages the game's server has dealt with, and how many it has sent.</summary>
    public Func<(int Heard, int Told)> Traffic { get; set; }

    /// <summary>Errors with one of these texts are expected; any other that the test does not take makes it fail at its end.</summary>
    public void Expect(params string[] texts) => expected.AddRange(texts);

    /// <summary>Returns the errors so far, and clears the list.</summary>
    public List<string> TakeErrors()
    {
        lock (errors)
        {
            var taken = errors.ToList();
            errors.Clear();
            return taken;
        }
    }

    void Frame()
    {
        const int Milliseconds = 20;
        Server.Advance(Milliseconds);
        Host.RunFrame(Milliseconds / 1000f);
        AwaitAnswers();
        // Awaited code of a test continues inside a frame, not on another thread.
        SynchronizationContext.SetSynchronizationContext(context);
    }

    static bool IsConnected => Tellum.Instance is { HasSocket: true };

    void CountAsked(string request)
    {
        if (IsConnected) asked++;
    }

    void CountReceived(string message) => Interlocked.Increment(ref received);

    /// <summary>
    /// Waits until no message is on its way between the game and its server, so that no test depends on how busy the machine is.
    /// </summary>
    void AwaitAnswers()
    {
        // A game that has much to do reads no more for a while, and a connection that ends takes messages with it.
        const int LongestWayMs = 1000;
        bool isDelivered = SpinWait.SpinUntil(() => Traffic() is var (heard, told) && asked <= heard && told <= received || !IsConnected,
            LongestWayMs);
        if (!isDelivered || !IsConnected) (asked, received) = Traffic();
    }

    public void Frames(int count)
    {
        for (; count > 0; count--) Frame();
    }

    /// <summary>Runs an action inside a frame, as the game runs everything.</summary>
    public void Do(Action work)
    {
        Host.Post(work);
        Frame();
    }

    public void Until(Func<bool> test, string what)
    {
        const int Most = 10_000;
        for (int frames = 0; !test(); frames++)
        {
            if (frames == Most) Assert.Fail($"{what} did not happen; {State} is shown, and the loader says '{UILoader.LoadingProgressMsg}'");
            Frame();
            // Servers and threads need real time, and on a busy machine more of it.
            ThreadPool.QueueUserWorkItem(_ => others.Set());
            others.WaitOne();
            Thread.Sleep(1);
        }
    }

    public void Trouble(string what)
    {
        // The game's time stands still meanwhile.
        Http.PostForm($"{Server.Address}practice/trouble?{what}", []).Wait();
    }

    public static string? State => Scenes.Find("StateManager")?.Get<StateMachine>()?.Current?.Name;

    /// <summary>Signs in and waits for the town.</summary>
    public void Enter(string name = "Rowan")
    {
        Until(() => Scenes.First<UILoginActions>() != null, "the login");
        Do(() => Scenes.First<UILoginActions>()!.Login(name, "lantern"));
        Until(() => State == "CharSelect", "the character");
        Do(() => Scenes.First<CharacterSelect>()!.GoPlay());
        Until(() => Scenes.Find("FootprintRing") != null, "the town");
        Until(() => Scenes.Find("LoadingFlame(Clone)") == null, "everybody's clothes");
        Until(() => !UIManager.IsShown("Loader"), "the view of the town");
        Until(() => InputManager.InputEnabled, "the way to be free");
    }

    public void Dispose()
    {
        SynchronizationContext.SetSynchronizationContext(null);        // no frame will run any more
        Visit.End();
        Tellum.Instance?.close();
        AssetBundleManager.Reset();
        Log.Written.Remove(hear);
        Tellum.RawRequestSent.Remove(CountAsked);
        Tellum.RawResponseReceived.Remove(CountReceived);
        Wire.IsStrict = false;
        Server.Dispose();
        others.Dispose();
        (Running, Folders.Data) = (null, before);
        try { Directory.Delete(folder, true); }
        catch (IOException) { }                // a download may still be writing
        if (TakeErrors().FindAll(error => !expected.Exists(error.Contains)) is { Count: > 0 } left)
            Assert.Fail("errors that nobody expected: " + string.Join("; ", left));
    }
}
