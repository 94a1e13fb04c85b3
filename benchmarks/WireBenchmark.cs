using System.Diagnostics;
using Everglow.Assets;
using Everglow.Core;
using Everglow.Core.Comm;
using Everglow.Core.States;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.PracticeServer;
using Newtonsoft.Json.Linq;

namespace Everglow.Benchmarks;

/// <summary>Ten thousand movements that reach the game in the town at once, against a plain loop that parses the same texts.</summary>
static class WireBenchmark
{
    const int Messages = 10000, Rounds = 5;

    public static void Run()
    {
        string content = Library.MountGame() ?? throw new InvalidOperationException("there is no content folder");
        string archives = Directory.CreateTempSubdirectory("everglow-archives-").FullName;
        var host = new Host(HostOptions.Offscreen);
        using var server = PracticeHost.Start(new PracticeOptions { ContentFolder = content });
        try
        {
            Log.ToConsole = false;
            Archives.Folder = archives;
            Request.SKEY = server.Key;
            foreach (var environment in Enum.GetValues<BuildEnvironment>()) Main.Hosts[environment] = server.Address.ToString();
            Scenes.Load(SceneInitializer.FirstScene);
            EnterTown(host);
            Measure(host, server);
        }
        finally
        {
            host.Quit();
            host.RunFrame(0.02f);
            Directory.Delete(archives, true);
        }
    }

    static void EnterTown(Host host)
    {
        Until(host, () => Scenes.First<UILoginActions>() != null, "the login");
        host.Post(() => Scenes.First<UILoginActions>()!.Login("Rowan", "lantern"));
        Until(host, () => Scenes.Find("StateManager")?.Get<StateMachine>()?.Current?.Name == "CharSelect", "the character");
        host.Post(() => Scenes.First<CharacterSelect>()!.GoPlay());
        Until(host, () => Scenes.Find("FootprintRing") != null && Scenes.Find("LoadingFlame(Clone)") == null, "the town");
        for (int i = 0; i < 200; i++) host.RunFrame(0.02f);
    }

    static void Until(Host host, Func<bool> test, string what)
    {
        for (long start = Stopwatch.GetTimestamp(); !test(); Thread.Sleep(1))
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > 30) throw new TimeoutException($"{what} did not come");
            host.RunFrame(0.02f);
        }
    }

    static void Measure(Host host, PracticeHost server)
    {
        var texts = new List<string>(Messages * (Rounds + 1));
        long first = 0, last = 0;
        int count = 0;
        void Hear(string text)
        {
            if (!text.StartsWith("{\"Cmd\":\"movement\"")) return;
            texts.Add(text);
            last = Stopwatch.GetTimestamp();
            if (count == 0) first = last;
            Volatile.Write(ref count, count + 1);
        }
        Tellum.RawResponseReceived += Hear;
        using var http = new HttpClient();
        double read = double.MaxValue;
        for (int round = 0; round <= Rounds; round++)
        {
            Volatile.Write(ref count, 0);
            var asked = http.GetAsync(new Uri(server.Address, $"practice/trouble?burst={Messages}"));
            double slowest = 0;
            for (int after = 0; after < 20; after += Volatile.Read(ref count) < Messages ? 0 : 1)
            {
                long start = Stopwatch.GetTimestamp();
                host.RunFrame(0.02f);
                slowest = Math.Max(slowest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            asked.GetAwaiter().GetResult().Dispose();
            double time = Stopwatch.GetElapsedTime(first, last).TotalMilliseconds;
            read = Math.Min(read, time);
            if (round > 0) continue;
            // Players meet their first crowd before the runtime has made the code fast.
            Table.Add($"{Messages:N0} messages at once: read, built, queued", time, 100);
            Table.Add("the slowest frame in the town meanwhile", slowest, 33);
        }
        Tellum.RawResponseReceived -= Hear;

        double plain = double.MaxValue;
        for (int round = 0; round < Rounds; round++)
        {
            long start = Stopwatch.GetTimestamp();
            for (int i = 0; i < Messages; i++) JObject.Parse(texts[i]);
            plain = Math.Min(plain, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Table.Add("the same when it has happened before", read, 100, plain);
    }
}
