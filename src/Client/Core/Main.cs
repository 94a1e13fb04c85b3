using System.Reflection;

namespace Everglow.Core;

public enum BuildEnvironment { CONTENT, STAGE, LIVE }

/// <summary>The first component of the game: it loads the settings and knows the servers.</summary>
[RunOrder(-400)]
public sealed class Main : Component
{
    /// <summary>The content server's base address for each environment, ending in "/game/"; set at start.</summary>
    public static Dictionary<BuildEnvironment, string> Hosts { get; } = [];
    /// <summary>The account service of the game's operator, ending in a slash; set at start.</summary>
    public static string AccountService { get; set; } = "";
    /// <summary>The folder with the pictures of players as statues, ending in a slash; set at start.</summary>
    public static string StatueURL { get; set; } = "";
    /// <summary>The address or file with the operator's events; set at start.</summary>
    public static string EventsFeed { get; set; } = "";
    /// <summary>A web API on a developer's own machine.</summary>
    public static string LocalWebApi { get; set; } = "http://localhost:5000/api/";

    public static Main? Instance { get; private set; }
    /// <summary>Raised before anything else of the game runs.</summary>
    public static Signal<Main> Opened { get; } = new();

    /// <summary>What the program was started for; null leaves what the scene says.</summary>
    public static BuildEnvironment? StartedFor { get; set; }

    public BuildEnvironment Environment;
    public bool ShowTellumLog;
    public bool LocalHostWebApi;
    public bool DebugSkillCount;

    /// <summary>The version that the servers compare.</summary>
    public static string Version { get; } = Assembly.GetExecutingAssembly().GetName().Version!.ToString(3);

    public static string BaseURL =>
        Hosts.GetValueOrDefault(Instance?.Environment ?? BuildEnvironment.CONTENT) ?? Hosts.GetValueOrDefault(BuildEnvironment.CONTENT, "");
    public static string AssetBundleURL => BaseURL;
    public static string WebApiURL => Instance is { LocalHostWebApi: true } ? LocalWebApi : BaseURL + "api/";

    /// <summary>Whether the game was started with a server of that name and port; asked on any thread.</summary>
    public static bool IsServer(string host, int port)
    {
        foreach (string address in (string[])[BaseURL, WebApiURL, AccountService, StatueURL, EventsFeed])
            if (Uri.TryCreate(address, UriKind.Absolute, out var server) && server.IdnHost == host && server.Port == port) return true;
        return false;
    }

    /// <summary>The login key, for web requests to the game's server if that runs on this machine; asked on any thread.</summary>
    /// <remarks>There, other users could ask it too. Servers elsewhere get the key only when the player enters.</remarks>
    public static string? KeyFor(Uri page) => page.IsLoopback && Request.SKEY != ""
        && Uri.TryCreate(BaseURL, UriKind.Absolute, out var server) && server.IdnHost == page.IdnHost && server.Port == page.Port
        ? Request.SKEY : null;

    protected override void OnCreated()
    {
        Instance = this;
        Environment = StartedFor ?? Environment;
        Opened.Raise(this);
        Visit.Prepare();
        Log.Filter = LogLevel.Warning;
    }

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }
}
