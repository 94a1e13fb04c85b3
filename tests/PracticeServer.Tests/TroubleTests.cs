using System.Net;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>Every fault that the trouble address offers can be switched on, and off again.</summary>
public sealed class TroubleTests : IDisposable
{
    static readonly HttpClient web = new();

    readonly List<string> log = [];
    readonly PracticeHost host;

    public TroubleTests() => host = PracticeHost.Start(new PracticeOptions { Trouble = "", Log = line => { lock (log) log.Add(line); } });

    Task<string> Make(string trouble) => RawPlayer.Trouble(host, trouble);

    [Fact]
    public async Task The_sign_in_is_refused_on_the_web_or_by_the_game()
    {
        using var nora = new RawPlayer(host, "Nora");
        await Make("refuse=Not+today");
        Assert.Equal("Not today", (string?)(await nora.WebSignIn())["sMsg"]);

        await Make("off=1&refusegame=Full");
        var account = (await nora.WebSignIn())["account"]!;
        await nora.Connect();
        nora.Send("Login", host.Key, "Nora", (string)account["sToken"]!);
        Assert.Equal("Full", (string?)(await nora.Next("loginResponse"))["failMessage"]);
    }

    [Fact]
    public async Task An_old_client_learns_that_it_is_too_old()
    {
        async Task<string?> Wanted() =>
            (string?)JArray.Parse(await web.GetStringAsync(new Uri(host.Address, "api/Data/EverglowVars"))).First(v =>
            (string?)v["sInfo"] == "everglowClientVersion")["test"];
        Assert.Equal("1", await Wanted());
        await Make("version=99.0.0");
        Assert.Equal("99.0.0", await Wanted());
    }

    [Fact]
    public async Task Messages_that_arrive_late_or_in_pieces_are_complete()
    {
        await Make("split=1&delay=60");
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        Assert.True(nora.Waited > 180);
        Assert.Empty(nora.Unreadable);
    }

    [Fact]
    public async Task New_players_wait_in_the_sign_in_queue()
    {
        await Make("queue=2");
        using var nora = new RawPlayer(host, "Nora");
        var account = (await nora.WebSignIn())["account"]!;
        await nora.Connect();
        nora.Send("Login", host.Key, "Nora", (string)account["sToken"]!);
        Assert.Equal(2, (int)(await nora.Next("loginQueue"))["ahead"]!);
        Assert.Equal(1, (int)(await nora.Next("loginQueue"))["ahead"]!);
        await nora.Next("initPlayer");
    }

    [Fact]
    public async Task A_silent_server_accepts_the_connection_and_sends_nothing()
    {
        using var nora = new RawPlayer(host, "Nora");
        var account = (await nora.WebSignIn())["account"]!;
        await Make("silent=1");
        await nora.Connect();
        nora.Send("Login", host.Key, "Nora", (string)account["sToken"]!);
        await Assert.ThrowsAsync<TimeoutException>(() => nora.Next(null, patience: 400));
        Assert.Null(nora.Ended);
    }

    [Fact]
    public async Task Connections_can_be_kicked_reset_or_closed()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        using var ida = await new RawPlayer(host, "Ida").Arrive();

        await Make("kick=Nora&text=Bed+time");
        Assert.Equal("Bed time", (string?)(await nora.Next("kicked"))["message"]);
        Assert.Equal("closed", await nora.End());
        await Make("reset=Finn");
        Assert.Equal("reset", await finn.End());
        await Make("close=Ida");
        Assert.Equal("closed", await ida.End());
    }

    [Fact]
    public async Task Who_loses_the_connection_goes_on_at_the_same_place_with_the_same_companion()
    {
        static string Names(JObject party) => string.Join(' ', party["members"]!.Select(static member => (string?)member["name"]).Order());
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("pi", "Tobin");
        Assert.Equal("Nora Tobin", Names(await nora.Next("pa")));
        nora.Send("tfer", "Nora", "mumblewood", "0", "Brambles", "Spawn");
        await nora.ToCell("Brambles");
        await Make("reset=Nora");
        await nora.End();

        using var again = new RawPlayer(host, "Nora");
        await again.SignIn();
        again.Send("firstJoin");
        var place = await again.Next("AreaJoin");
        Assert.Equal(("mumblewood", "Brambles"), ((string?)place["strMapName"], (string?)place["Frame"]));
        Assert.Equal("Nora Tobin", Names(await again.Next("pa")));
    }

    [Fact]
    public async Task A_leader_reads_who_comes_and_goes_and_stays_the_leader()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("pi", "Finn");
        finn.Send("pa", (string?)(await finn.Next("pi"))["ownerID"] ?? "");
        await nora.Next("chatm", static line => (string?)line["msg"] == "Finn has joined the party.");
        await Make("reset=Finn");
        await nora.Next("chatm", static line => (string?)line["msg"] == "Finn has gone offline.");
        using var again = await new RawPlayer(host, "Finn").Arrive();
        await nora.Next("chatm", static line => (string?)line["msg"] == "Finn is back in the party.");
        Assert.Equal("Nora", (string?)(await nora.Next("pa"))["owner"]);
    }

    [Fact]
    public async Task What_was_won_and_never_told_is_told_on_the_next_map()
    {
        using var nora = await new RawPlayer(host, "Staff Nora").Arrive();
        await Make("lose=addItems");
        nora.Send("cmd", "item", "1061", "2");
        await nora.Heard();
        await Make("off=1");
        nora.Send("tfer", "", "mumblewood", "0", "Enter", "Spawn");
        Assert.Equal(2, (int)(await nora.Next("addItems"))["items"]!.Single(static item => (int)item["ID"]! == 1061)["Quantity"]!);
    }

    [Fact]
    public async Task Unknown_and_broken_messages_and_ten_thousand_movements_can_be_sent()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        await Make("unknown=1&garbage=1");
        await nora.Next("practiceNonsense");
        await Make("burst=10000");
        for (int i = 0; i < 10_000; i++) await nora.Next("movement");
        Assert.Single(nora.Unreadable);
    }

    [Fact]
    public async Task What_it_does_not_understand_is_named_and_the_rest_counts()
    {
        using var reply = await RawPlayer.AskTrouble(host, "delay=soon&change={x&nonsense=1&queue=3");
        var answer = JObject.Parse(await reply.Content.ReadAsStringAsync());
        Assert.Equal((HttpStatusCode.BadRequest, "delay=soon, change={x, nonsense=1", 3),
            (reply.StatusCode, (string?)answer["unknown"], (int)answer["queue"]!));
    }

    [Fact]
    public async Task A_crowd_fills_the_square_and_goes_home()
    {
        await Make("crowd=60");
        using var nora = new RawPlayer(host, "Nora");
        await nora.SignIn();
        nora.Send("firstJoin");
        var people = (await nora.Next("AreaJoin"))["uoBranch"]!;
        Assert.Equal(62, people.Count());
        Assert.All(people.Skip(2), p => Assert.Equal(5, p["eqp"]!.Count()));
        await nora.ToCell("Enter");
        await nora.Next("movement", m => (int)m["PlayerID"]! > 10_000);
        await Make("crowd=0");
        for (int i = 0; i < 60; i++) await nora.Next("AreaRemove");
    }

    [Fact]
    public async Task Archives_break_or_are_missing()
    {
        string content = Directory.CreateTempSubdirectory("everglow-practice").FullName;
        try
        {
            var real = new DirectoryInfo(AppContext.BaseDirectory);
            while (!File.Exists(Path.Combine(real.FullName, "content", "Practice", "places.json"))) real = real.Parent!;
            Directory.CreateDirectory(Path.Combine(content, "Practice"));
            foreach (string file in Directory.GetFiles(Path.Combine(real.FullName, "content", "Practice"), "*.json"))
                File.Copy(file, Path.Combine(content, "Practice", Path.GetFileName(file)));
            string folder = Directory.CreateDirectory(Path.Combine(content, "Archives", "maps", "tallowby", "inner")).FullName;
            File.WriteAllText(Path.Combine(folder, "Tallowby.xml"), "<Object/>" + new string(' ', 500));

            using var other = PracticeHost.Start(new PracticeOptions { Trouble = "", ContentFolder = content });
            var address = new Uri(other.Address, "assetbundles/android/maps/tallowby/1/tallowby.ostrel3d");
            Task Trouble(string what) => RawPlayer.Trouble(other, what);

            byte[] whole = await RawPlayer.Web(other).GetByteArrayAsync(address);
            using (var zip = new System.IO.Compression.ZipArchive(new MemoryStream(whole))) Assert.Equal(["inner/Tallowby.xml"], zip.Entries
                .Select(e => e.FullName));
            await Trouble("archives=broken&archivename=tallow");
            Assert.Equal(whole.Length / 2, (await RawPlayer.Web(other).GetByteArrayAsync(address)).Length);
            await Trouble("archives=missing");
            Assert.Equal(HttpStatusCode.NotFound, (await RawPlayer.Web(other).GetAsync(address)).StatusCode);
            await Trouble("archivename=elsewhere");
            Assert.Equal(whole.Length, (await RawPlayer.Web(other).GetByteArrayAsync(address)).Length);
            Assert.Equal(HttpStatusCode.NotFound,
                (await RawPlayer.Web(other).GetAsync(new Uri(other.Address, "assetbundles/android/%2e%2e/Practice/1/x"))).StatusCode);
        }
        finally { Directory.Delete(content, true); }
    }

    [Fact]
    public async Task Invalid_requests_do_no_harm_and_secrets_are_not_logged()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var stranger = new RawPlayer(host, "Stranger");
        await stranger.Connect();
        foreach (string text in new[]
        {
            "\0\0{\0", "[1,2]\0", "{\"Cmd\":5}\0", "{\"Cmd\":\"mv\",\"Params\":{\"a\":1}}\0", new string('[', 5000) + "\0", "\xff\xfe\0",
                "{\"Cmd\":\"noSuchThing\"}\0"
        }) { stranger.SendRaw(text); nora.SendRaw(text); }
        foreach (string command in new[] { "mv", "gar", "gai", "gmah", "buyItem", "equipItem", "cmd", "house", "housesave",
            "tryQuestComplete", "getDrops", "machineInteract", "getApop", "changeColor" })
        {
            nora.Send(command);
            nora.Send(command, "NaN", "1e999", "-2147483649", "\u0001", "m:99999999999");
        }
        try { stranger.SendRaw(new string('x', 5 << 20)); }
        catch (IOException) { }         // the server has hung up before the end
        Assert.NotEqual("the line still stands", await stranger.End());

        nora.Send("message", "Still here", "zone");
        await nora.Next("chatm", m => (string?)m["msg"] == "Still here");
        lock (log)
        {
            Assert.DoesNotContain(log, line => line.Contains(host.Key) || line.Contains("secret") || line.Contains("Something failed"));
            Assert.Contains(log, line => line.Contains("noSuchThing"));
        }
    }

    public void Dispose() => host.Dispose();
}
