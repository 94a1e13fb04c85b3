using System.Diagnostics;
using System.Net.Sockets;
using System.Text;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.PracticeServer;
using Everglow.Social;
using Everglow.Start;
using Everglow.Story;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Client.Tests.Core;

/// <summary>The real socket client against the practice server.</summary>
public sealed class TellumTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly PracticeHost server = PracticeHost.Start(new PracticeOptions { Trouble = "", ContentFolder = FindContent() });
    readonly Tellum tellum;
    readonly List<string> said = [], received = [], logged = [];

    public TellumTests()
    {
        Log.ToConsole = false;
        Launch.PointAt(server.Address.ToString(), server.Key);
        Log.Written.Add(Hear);
        tellum = new SceneObject("Tellum").Add<Tellum>();
        Tellum.IsLogEnabled = false;
        Tellum.Connected.Add(text => said.Add("connected: " + text));
        Tellum.Disconnected.Add(text => said.Add("disconnected: " + text));
        Tellum.RawResponseReceived.Add(Note);
        host.RunFrame(0.02f);
    }

    void Hear(LogLine line)
    {
        lock (logged)
            if (line.Level >= LogLevel.Warning) logged.Add(line.Text);
    }

    void Note(string text)
    {
        lock (received) received.Add(text);
    }

    public void Dispose()
    {
        Tellum.ClearStaticEvents();
        Tellum.RawResponseReceived.Remove(Note);
        Log.Written.Remove(Hear);
        tellum.Object.DestroyNow();
        server.Dispose();
    }

    static string FindContent()
    {
        var at = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(at.FullName, "content", "Practice"))) at = at.Parent!;
        return Path.Combine(at.FullName, "content");
    }

    void Until(Func<bool> test, int seconds = 15)
    {
        for (var watch = Stopwatch.StartNew(); !test(); Thread.Sleep(2))
        {
            Assert.True(watch.Elapsed.TotalSeconds < seconds,
                $"waited in vain; heard {string.Join(" | ", said)}; log {string.Join(" | ", logged)}");
            host.RunFrame(0.02f);
        }
    }

    bool Got(string cmd)
    {
        lock (received) return received.Exists(text => Wire.CommandOf(Encoding.UTF8.GetBytes(text)) == cmd);
    }

    async Task Trouble(string query)
    {
        query = Uri.EscapeDataString(query).Replace("%3D", "=").Replace("%26", "&");
        Assert.Equal(HttpOutcome.Ok, (await Http.PostForm($"{server.Address}practice/trouble?{query}", [])).Outcome);
    }

    async Task SignIn(string name = "Hero")
    {
        var reply = await Http.PostForm($"{server.Address}api/login/noweverglow",
            [new("user", name), new("pass", "x"), new("option", "2"), new("everglowVersion", "9999")]);
        var login = JsonConvert.DeserializeObject<LoginData>(reply.Text)!;
        Assert.True(login.bSuccess, login.sMsg);
        tellum.connect(login.servers![0].IP!, login.servers[0].Port, 1);
        tellum.sendRequest(new RequestLogin(login.account!.unm!, login.account.sToken!));
        Until(() => Got("initPlayer"));
        tellum.sendRequest(new RequestFirstJoin());
        Until(() => Got("AreaJoin"));
    }

    [Fact]
    public async Task The_client_signs_in_and_understands_all_messages()
    {
        await Trouble("split=1");
        await SignIn();
        Assert.Equal("connected: Success", said[0]);
        string join;
        lock (received) join = received.Find(text => text.Contains("\"AreaJoin\""))!;
        var area = (ResponseAreaJoin)Wire.Read(join, typeof(ResponseAreaJoin))!;
        Assert.NotEqual("", area.strMapName);
        Assert.NotEmpty(area.monBranch!);
        Assert.DoesNotContain(logged, line => line.Contains("dropped") || line.Contains("failed"));
        tellum.connect("127.0.0.1", server.GamePort, 1);
        Until(() => said.Contains("connected: Failure: Socket had already been connected."));
    }

    [Theory]
    [InlineData("unknown=Hero", "No Response Class defined")]
    [InlineData("garbage=Hero", "is dropped")]
    [InlineData("send={\"Cmd\":\"hpmp\",\"HP\":[1]}", "is dropped")]
    [InlineData("send={\"Cmd\":\"movement\",\"position\":7}", "is dropped")]
    [InlineData("send={\"Cmd\":5}", "No Response Class defined")]
    [InlineData("send=\0\ufffd\0[[[", "is dropped")]
    public async Task Invalid_messages_are_dropped_and_the_connection_stays_open(string trouble, string wanted)
    {
        await SignIn();
        await Trouble(trouble);
        Until(() => { lock (logged) return logged.Exists(line => line.Contains(wanted)); });
        received.Clear();
        tellum.sendRequest(new RequestGetQuests([1]));
        Until(() => Got("getQuests"));
        Assert.DoesNotContain(said, text => text.StartsWith("disconnected"));
    }

    [Fact]
    public void A_list_of_servers_does_not_lead_into_the_players_own_network()
    {
        Launch.PointAt("http://93.184.215.14/game/", "");
        tellum.connect("127.0.0.1", server.GamePort, 1);
        lock (logged) Assert.Contains(logged, static line => line.Contains("own network"));
    }

    [Theory]
    [InlineData("localhost", "127.0.0.1")]
    [InlineData("127.0.0.1", "localhost")]
    [InlineData("[::1]", "127.0.0.1")]
    [InlineData("192.168.1.20", "127.0.0.1")]
    public void A_server_at_home_may_name_any_machine_there(string web, string game)
    {
        Launch.PointAt($"http://{web}:7000/game/", "");
        tellum.connect(game, server.GamePort, 1);
        Until(() => said.Contains("connected: Success"));
    }

    [Fact]
    public async Task A_lost_connection_is_reported()
    {
        await SignIn();
        await Trouble("close=Hero");
        Until(() => said.Contains("disconnected: Connection closed by server!"));
        Assert.False(tellum.HasSocket);
        tellum.connect("127.0.0.1", 1, 1);
        Until(() => said.Contains("connected: Failure: Could not connect to the server."));
        foreach (string host in (string[])["no.such.host.invalid", "0.0.0.0", new('a', 300)])
        {
            said.Clear();
            tellum.connect(host, 1, 1);
            Until(() => said.Contains("connected: Failure: Hostname could not be resolved."));
        }
    }

    [Theory]
    [InlineData(2000, 20_000, 0, 850)]
    [InlineData(100, 1, 60_000, 10)]
    public async Task A_server_that_sends_faster_than_the_game_works_has_to_wait_and_nothing_is_lost(int messages, int letters,
        int records, int most)
    {
        await SignIn();
        int read = 0, done = 0, longest = 0;
        void Read(string text)
        {
            if (text.Contains("chatm", StringComparison.Ordinal)) longest = Math.Max(longest, ++read - Volatile.Read(ref done));
        }
        void Work(ResponseChat _)
        {
            if (Interlocked.Increment(ref done) == 1) Thread.Sleep(300);       // a slow frame
        }
        Tellum.RawResponseReceived.Add(Read);
        ResponseChat.ChatUpdate.Add(Work);
        await Trouble($$"""times={{messages}}&send={"Cmd":"Attack","Nodes":[{}(({{records}}:,{}))]}{{'\0'}}{"Cmd":"chatm","msg":"{{new string('a', letters)}}"}""");
        await Trouble("close=Hero");
        Until(() => said.Contains("disconnected: Connection closed by server!") && done >= messages, 60);
        ResponseChat.ChatUpdate.Remove(Work);
        Tellum.RawResponseReceived.Remove(Read);
        Assert.InRange(longest, 1, most);
    }

    [Theory]
    [InlineData(true, true, "localhost", null)]
    [InlineData(true, true, "127.0.0.1", null)]
    [InlineData(true, true, "game.example", "cannot prove")]
    [InlineData(true, false, "localhost", "cannot prove")]
    [InlineData(false, true, "localhost", "no secure connection")]
    public async Task Only_a_server_with_a_trusted_certificate_for_its_name_gets_a_secure_line(
        bool isSecure, bool isTrusted, string name, string? refusal)
    {
        using var other = PracticeHost.Start(new PracticeOptions { Trouble = "", ContentFolder = FindContent(), IsSecure = isSecure });
        SecureLine.OnlyTrusted = isTrusted ? other.Certificate : null;
        using var client = new TcpClient("127.0.0.1", other.GamePort);
        using var patience = new CancellationTokenSource(isSecure ? 15_000 : 100);         // who does not know the question never answers
        var opened = SecureLine.Open(client.GetStream(), name, patience.Token);
        if (refusal == null) await (await opened).DisposeAsync();
        else Assert.Contains(refusal, (await Assert.ThrowsAsync<UnsafeServerException>(() => opened)).Message);
        SecureLine.OnlyTrusted = null;
    }

    [Fact]
    public async Task Quick_changes_of_preferences_are_sent_one_at_a_time_with_the_latest_value()
    {
        await SignIn();
        var sent = new List<string>();
        void Keep(string text)
        {
            if (text.Contains("savePrefs")) sent.Add(text);
        }
        Tellum.RawRequestSent.Add(Keep);
        tellum.queuePrefSave("Duel", true);
        tellum.queuePrefSave("Party", true);
        tellum.queuePrefSave("Duel", false);
        for (int i = 0; i < 27; i++) host.RunFrame(0.02f);
        Assert.Equal(["""{"Cmd":"savePrefs","Params":["Party","True"]}"""], sent);
        for (int i = 0; i < 3; i++) host.RunFrame(0.02f);
        Assert.Equal("""{"Cmd":"savePrefs","Params":["Duel","False"]}""", sent[^1]);
        Tellum.RawRequestSent.Remove(Keep);
    }
}
