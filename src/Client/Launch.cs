/*
 * Settles the addresses for requests before the warm-up and the first scene begin. The server
 * comes from the options, or else from a practice server started here, which also provides the key
 * for requests.
 */
using Everglow.Engine.Platform;
using Everglow.PracticeServer;

namespace Everglow;

/// <summary>Finds the servers and opens the first scene.</summary>
static class Launch
{
    public static void Start(Host host, StartOptions options, string? content)
    {
        FindServers(host, options, content);
        Warmup.Begin();
        Scenes.Load(SceneInitializer.FirstScene);
    }

    public static void FindServers(Host host, StartOptions options, string? content)
    {
        Core.Platform.Pretend(options.Platform);
        string server = options.Server ?? StartPractice(host, options, content);
        // Addresses end with a slash, so that paths can be appended.
        if (!server.EndsWith('/')) server += "/";
        // Every environment gets the same server, whichever one is chosen later.
        foreach (var environment in Enum.GetValues<BuildEnvironment>()) Main.Hosts[environment] = server;
        Main.AccountService = options.Account is { } account ? account.TrimEnd('/') + "/" : server;
    }

    /// <summary>Without a server of its own the game brings a small one along.</summary>
    static string StartPractice(Host host, StartOptions options, string? content)
    {
        var practice = PracticeHost.Start(new PracticeOptions { ContentFolder = content ?? ".", Trouble = options.Trouble ?? "", Log = _ => { } });
        // The practice server runs until the host quits.
        host.Quitting.Add(practice.Dispose);
        Request.SKEY = practice.Key;
        return practice.Address.ToString();
    }
}
