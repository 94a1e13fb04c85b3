using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.RegularExpressions;

namespace Everglow.PracticeServer.Tests;

/// <summary>What other clients than ours may send to the web services.</summary>
public sealed class WebTests : IDisposable
{
    readonly PracticeHost host = PracticeHost.Start(new PracticeOptions { Trouble = "" });

    [Theory]
    [InlineData("GET /game/api/data/Servers HTTP/1.1\r\n\r\n", 200)]
    [InlineData("GET /GAME/api/Data/servers?x=%zz HTTP/1.0\r\n\r\n", 200)]
    [InlineData("POST /game/api/data/Servers HTTP/1.1\r\nContent-Length: 0\r\n\r\n", 404)]
    [InlineData("GET /game/images/../places.json HTTP/1.1\r\n\r\n", 404)]
    [InlineData("GET /game/images/%2e%2e%2fplaces.json HTTP/1.1\r\n\r\n", 404)]
    [InlineData("GET /game/assetbundles/android/../../Practice/1/x HTTP/1.1\r\n\r\n", 404)]
    [InlineData("GET /game/staff/Everglow/ApopEdit?ID=201 HTTP/1.1\r\n\r\n", 200)]
    [InlineData("GET /game/staff/Everglow/QuestEdit?ID=1 HTTP/1.1\r\n\r\n", 200)]
    [InlineData("GET /game/staff/Everglow/Monsters HTTP/1.1\r\n\r\n", 200)]
    [InlineData("GET /game/staff/Everglow/MonsterEdit?monID=101 HTTP/1.1\r\n\r\n", 200)]
    [InlineData("GET /game/staff/Everglow/MapEdit?ID=1 HTTP/1.1\r\n\r\n", 200)]
    [InlineData("GET /game/staff/Shop/Edit?shopID=10 HTTP/1.1\r\n\r\n", 200)]
    [InlineData("GET /game/staff/Item/Edit?itemID=1021 HTTP/1.1\r\n\r\n", 200)]
    [InlineData("GET /game/staff/Item/Edit?itemID=x HTTP/1.1\r\n\r\n", 404)]
    [InlineData("Good evening\r\n\r\n", 400)]
    [InlineData("POST /game/GameSignup/Morv HTTP/1.1\r\nContent-Length: -5\r\n\r\n", 400)]
    [InlineData("POST /game/GameSignup/Morv HTTP/1.1\r\nContent-Length: 99999999999\r\n\r\n", 413)]
    [InlineData("POST /game/GameSignup/Morv HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", 411)]
    public async Task Only_sound_requests_reach_the_services(string request, int status) =>
        Assert.StartsWith($"HTTP/1.1 {status} ", await Ask(request));

    [Theory]
    [InlineData("POST", "Host: 127.0.0.1:PORT", 200)]
    [InlineData("POST", "Host: localhost:PORT\r\nOrigin: http://localhost:PORT", 200)]
    [InlineData("POST", "Host: [::1]:PORT", 200)]
    [InlineData("POST", "Host: 127.0.0.1:PORT\r\nOrigin: https://page.example", 403)]
    [InlineData("POST", "Host: 127.0.0.1:PORT\r\nOrigin: http://localhost:1", 403)]
    [InlineData("POST", "Host: 127.0.0.1:PORT\r\nOrigin: null", 403)]
    [InlineData("POST", "Host: page.example:PORT\r\nOrigin: http://page.example:PORT", 403)]
    [InlineData("POST", "Host: 127.0.0.1.page.example:PORT", 403)]
    [InlineData("POST", "Host: 127.0.0.1", 403)]
    [InlineData("GET", "Host: 127.0.0.1:PORT", 404)]                   // as a picture in a page would ask, without any origin
    public async Task Web_pages_from_elsewhere_cannot_command_the_world(string method, string headers, int status)
    {
        headers = headers.Replace("PORT", $"{host.Address.Port}");
        Assert.StartsWith($"HTTP/1.1 {status} ", await Ask($"{method} /practice/trouble?lucky=1 HTTP/1.1\r\n{headers}\r\n\r\n"));
    }

    [Fact]
    public async Task Who_does_not_know_the_key_reads_only_pages_and_locks_nobody_out()
    {
        using var strangers = new HttpClient { BaseAddress = host.Address };
        strangers.DefaultRequestHeaders.Authorization = new("Basic", "OmtleQ==");
        async Task<string> Post(string path)
        {
            var form = new FormUrlEncodedContent([new("user", "Rowan"), new("staff", "Staff Odo"), new("s_key", "x"), new("UU", "Ada"),
                new("PP", "x"), new("json", "{}")]);
            using var answer = await strangers.PostAsync(path, form);
            return answer.IsSuccessStatusCode ? await answer.Content.ReadAsStringAsync() : answer.StatusCode.ToString();
        }
        foreach (string path in (string[])["practice/trouble?lucky=1", "/practice/trouble?lucky=1", "GameSignup/Morv",
            "api/tweak/DialoggerSave", "api/Login/NewUserValidateName"]) Assert.Equal("Forbidden", await Post(path));
        Assert.DoesNotContain("sToken", await Post("api/login/noweverglow"));
        Assert.Contains("sign in again", await Post("webapi/Register/Now"));
        Assert.Equal(HttpStatusCode.Forbidden, (await strangers.GetAsync("api/data/Servers")).StatusCode);

        using var rowan = await new RawPlayer(host, "Rowan").Arrive();
        Assert.DoesNotContain("Rowan", await strangers.GetStringAsync($"staff/account?id={rowan.Uid}"));

        var silent = new List<TcpClient>();
        for (int i = 0; i < 1100; i++)
            foreach (int port in (int[])[host.GamePort, host.Address.Port]) silent.Add(new TcpClient("127.0.0.1", port));
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        rowan.Send("message", "Still here", "zone");
        await rowan.Next("chatm");
        silent.ForEach(static line => line.Dispose());
    }

    [Fact]
    public async Task Requests_on_one_connection_are_answered_in_turn_however_they_are_cut()
    {
        const string Check = "POST /game/api/Login/NewUserValidateName HTTP/1.1\r\nContent-Length: 11\r\n";
        string answers = await Ask(Check + "\r\nname=+%20++", Check + "Connec", "tion: close\r\n\r\nname=", "Nora+L");
        Assert.Matches("(?s)^HTTP/1.1 200 .*Please type a name\\.HTTP/1.1 200 .*success$", answers);
    }

    [Fact]
    public async Task Endless_headers_are_refused() =>
        Assert.StartsWith("HTTP/1.1 431 ", await Ask("GET / HTTP/1.1\r\nX: ".PadRight((32 << 10) + 1, 'x')));

    [Theory]
    [InlineData("Rowan", "key", "", "CutToBlack", "This is not the login of anybody from staff.")]
    [InlineData("Staff Odo", "", "", "CutToBlack", "This is not the login of anybody from staff.")]
    [InlineData("Staff Odo", "key", "x", "CutToBlack", "'x' is no number of a film.")]
    [InlineData("Staff Odo", "key", "", "Redirect{away}", "It would not play. page 1: no page is called 'away'.")]
    [InlineData("Staff Odo", "key", "", "Actor{1|Walk#Snore|1}", "It would not play. page 1: there is no pose Snore.")]
    [InlineData("Staff Odo", "key", "", "Actor{1|Walk#Rest|1}", "1000")]
    [InlineData("Staff Odo", "key", "3", "CutToBlack", "3")]
    public async Task Staff_save_films_that_can_play_and_everybody_sees_them_at_once(string name, string key, string id, string line,
        string expected)
    {
        var web = RawPlayer.Web(host);
        string film = $$$"""{"frames":[["Load{1|1,FilmGoose|actor}"],["{{{line}}}"]]}""";
        async Task<string> Send(string path, string number, string json)
        {
            using var form = new FormUrlEncodedContent(new Dictionary<string, string> { ["staff"] = name, ["s_key"] = key, ["id"] = number,
                ["json"] = json });
            using var answer = await web.PostAsync(new Uri(host.Address, "api/tweak/" + path), form);
            Assert.Equal(path == "DialoggerLoad" || int.TryParse(expected, out _), answer.IsSuccessStatusCode);
            return await answer.Content.ReadAsStringAsync();
        }
        Assert.Equal(expected, await Send("DialoggerSave", id, film));
        if (!int.TryParse(expected, out _)) return;
        Assert.Equal(film, await Send("DialoggerLoad", expected, ""));
        using var player = new RawPlayer(host, "Rowan");
        await player.SignIn();
        player.Send("getDialog", expected);
        Assert.Equal(film, (string?)(await player.Next("getDialog"))["data"]!["JsonText"]);
    }

    [Fact]
    public async Task Whoever_tries_many_passwords_holds_nobody_else_up()
    {
        Task<string> Post(string path, string form) => Ask($"POST /game/{path} HTTP/1.1\r\nContent-Length: {form.Length}\r\n\r\n{form}");
        Assert.Contains("success", await Post("GameSignup/Morv", "UU=Ada&PP=open+sesame&EE=ada@example.org"));
        var tries = Enumerable.Range(0, 20 * Environment.ProcessorCount)
            .Select(number => Post("api/login/noweverglow", $"user=Ada&pass={number}")).ToList();
        await Task.WhenAny(tries);
        await Ask("GET /game/api/data/Servers HTTP/1.1\r\n\r\n");
        Assert.True(tries.Count(static it => it.IsCompleted) < tries.Count / 2);
    }

    async Task<string> Ask(params string[] pieces)
    {
        using var client = new TcpClient { NoDelay = true };
        await client.ConnectAsync(IPAddress.Loopback, host.Address.Port);
        var stream = client.GetStream();
        foreach (string piece in pieces)
        {
            string known = Regex.Replace(piece, "(?<= HTTP/1.[01]\r\n)", $"Authorization: Basic {RawPlayer.Proof(host)}\r\n");
            await stream.WriteAsync(Encoding.ASCII.GetBytes(known));
            await Task.Delay(20);
        }
        client.Client.Shutdown(SocketShutdown.Send);
        using var reader = new StreamReader(stream);
        return await reader.ReadToEndAsync();
    }

    public void Dispose() => host.Dispose();
}
