using System.Runtime;
using Everglow.Audio;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.PracticeServer;
using Everglow.SignIn;
using Everglow.Ui;

namespace Everglow.Start;

/// <summary>Finds the servers and opens the first scene.</summary>
public static class Launch
{
    public const string CutsceneEditor = "Scenes/CutsceneEditor";
    const long MostMade = 64 << 20;                // bytes until the first screen is there; it is about half of that

    static readonly string[] FirstSeen =
        [SceneInitializer.FirstScene, "Compositor/OrthoCompositor", "GameAssets", "UI/UILogin", "UI/Login Animations/Login_Animation_00"];
    static readonly TaskCompletionSource firstScreen = new();
    static Task<PracticeHost>? practiceWorld;

    /// <summary>Begins what other threads can do while the main one opens the window.</summary>
    public static void Prepare(StartOptions options, string? content)
    {
        if (options.Server == null) practiceWorld = Task.Run(() => StartWorld(options, content));
        if (options.IsCutsceneEditor) return;
        // Most of what is made now stays, so the garbage collector would only delay the first screen.
        GC.TryStartNoGCRegion(MostMade, true);
        Ahead.Run(PrepareFirstScreen);
    }

    /// <summary>Loads what is shown first, in the order in which the main thread needs it.</summary>
    static void PrepareFirstScreen()
    {
        _ = AudioChannelSettings.Current;          // the settings wait for it
        foreach (string template in FirstSeen) Library.Prepare(template);
    }

    public static void Start(Host host, StartOptions options, string? content)
    {
        // What has been loaded before the window was there lacks its pictures.
        if (!options.IsCutsceneEditor) Ahead.Run(PrepareFirstScreen);
        FindServers(host, options, content);
        ServerStore.ForgetOthers();
        // Until the first screen is there, it would take time from what shows it. The editor has no curtain.
        if (options.IsCutsceneEditor) Warmup.Begin();
        else Curtain.Opened.Add(EndStart);
        Scenes.Load(options.IsCutsceneEditor ? CutsceneEditor : SceneInitializer.FirstScene);
    }

    static void EndStart()
    {
        firstScreen.TrySetResult();
        Warmup.Begin();
        if (GCSettings.LatencyMode != GCLatencyMode.NoGCRegion) return;
        try { GC.EndNoGCRegion(); }
        catch (InvalidOperationException) { }      // more was made than expected, in this moment
    }

    /// <summary>Points the game at a server.</summary>
    /// <param name="server">The base address of the game's services.</param>
    /// <param name="proof">The login key that the server expects from its clients; a secret.</param>
    /// <param name="account">The operator's account service, if it is not the server itself.</param>
    /// <param name="statues">The folder with the pictures of players as statues, if it is not on the server.</param>
    /// <param name="events">The address or file with the operator's events, if the server does not tell them.</param>
    public static void PointAt(string server, string proof, string? account = null, string? statues = null, string? events = null)
    {
        server = server.TrimEnd('/') + "/";
        foreach (var environment in Enum.GetValues<BuildEnvironment>()) Main.Hosts[environment] = server;
        Main.AccountService = account == null ? server : account.TrimEnd('/') + "/";
        Main.StatueURL = statues == null ? server + "statues/" : statues.TrimEnd('/') + "/";
        Main.EventsFeed = events ?? server + "api/Data/Events";
        Request.SKEY = proof;
    }

    /// <summary>Uses the server that the command line names; without one it starts the practice server.</summary>
    public static void FindServers(Host host, StartOptions options, string? content)
    {
        SecureLine.IsWanted = options.IsSecure;
        Main.StartedFor = options.Environment;
        if (options.Server != null)
        {
            PointAt(options.Server, options.Key, options.Account, options.Statues, options.Events);
            return;
        }
        var practice = practiceWorld == null ? StartWorld(options, content) : practiceWorld.GetAwaiter().GetResult();
        SecureLine.OnlyTrusted = practice.Certificate;
        Archives.AreKept = false;              // they are on this disk already
        host.Quitting.Add(practice.Dispose);
        OwnNetwork.Inside = practice.Connect;
        // If frames are run by hand, so is the server's clock, so that a busy machine slows both alike.
        if (!host.Options.RealTime) host.At(FrameStep.Clock, () => practice.Advance(host.Clock.UnscaledDelta * 1000));
        PointAt(practice.Address.ToString(), practice.Key, options.Account, options.Statues, options.Events);
        (ServerStore.OwnWorld, ServerStore.OwnWorldStays) = (practice.Address.ToString(), null);
        Learn(host, practice, options.HasPlayer);
        WebEditButton.BaseURL = new Uri(practice.Address, "staff/").ToString();     // for the cutscene editor, where nobody signs in
    }

    /// <summary>The world is still loading, and the first screen does not wait for it.</summary>
    static async void Learn(Host host, PracticeHost practice, bool hasPlayer)
    {
        try
        {
            string? loss = await practice.Loss();
            host.Post(() => ServerStore.OwnWorldStays = loss == null);
            if (!hasPlayer || string.IsNullOrEmpty(loss)) return;
            await firstScreen.Task;
            host.Post(() => UIManager.ShowLater(loss, true, () => OfferToQuit(loss)));
        }
        catch (Exception error) { Log.Error($"it is not known whether the world stays: {error}"); }
    }

    /// <summary>Tells the player that nothing is kept here. Mostly he has started the game twice.</summary>
    public static void OfferToQuit(string why)
    {
        Window.StepAside();
        // Keys give an answer at once, unless he is typing.
        if (TextInput.Active is { } field && Math.Abs(field.Caret - field.Anchor) == field.Text.Length) field.Deactivate();
        UIConfirmation.Ask("Nothing is kept here", why, "Quit", Host.Current.Quit, "Play here");
    }

    static PracticeHost StartWorld(StartOptions options, string? content)
    {
        // A player finds his world also when his settings cannot be read. The gallery tries things out in one of its own.
        bool isKept = options.Gallery == null && (options.Host.Mode == HostMode.Window || options.Drive != null && Folders.AreOwn);
        bool isTest = options.Drive != null || options.Gallery != null;
        return PracticeHost.Start(new PracticeOptions
        {
            ContentFolder = content ?? ".", WorldFolder = isKept ? Path.Combine(Folders.Data, "world") : null,
            KnowsGuests = true, Trouble = options.Trouble ?? (isTest ? "" : null), IsSecure = options.IsSecure, Log = _ => { },
            Warning = Log.Warning,
        });
    }
}
