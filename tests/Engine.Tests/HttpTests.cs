/*
 * Checks the HTTP client against a small server on the loopback address that sends back raw text,
 * so that broken answers can be tested as well as proper ones. The constructor starts the listener
 * and declares its port the one chosen server, since the client refuses other addresses of the
 * player's own network. A test calls Answer with the reply it wants, makes its request, and may
 * then look in heard for what the server received. IsChosen, ServerKey.Of and the default proxy
 * are static, so they reach beyond a single test instance.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class HttpTests : IDisposable
{
    /// <summary>
    /// Port 0 lets the system pick a free port, which the constructor reads back after Start.
    /// </summary>
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly string address;
    /// <summary>
    /// The latest request as the server read it. It is set before the reply goes out, so a test
    /// that has its reply can read it.
    /// </summary>
    string heard = "";

    public HttpTests()
    {
        listener.Start();
        int chosen = ((IPEndPoint)listener.LocalEndpoint).Port;
        address = $"http://127.0.0.1:{chosen}/";
        OwnNetwork.IsChosen = (_, port) => port == chosen;
    }

    /// <summary>
    /// Stopping the listener makes the waiting accept fail, which ends the loop in Answer.
    /// </summary>
    public void Dispose() => listener.Stop();

    /// <summary>Answers each request with these bytes, then waits before it closes the connection.</summary>
    void Answer(string reply, int holds = 0) => _ = Task.Run(async () =>
    {
        // Serves one connection after another, so a test may make several requests, but the next
        // one is not accepted while a reply is being held.
        while (true)
        {
            // Disposed at the end of each round. That closes the connection, which tells the
            // client that no more will come.
            using var line = await listener.AcceptTcpClientAsync();
            var stream = line.GetStream();
            byte[] buffer = new byte[65536];
            int read = await stream.ReadAsync(buffer);
            heard = Encoding.UTF8.GetString(buffer, 0, read);
            await stream.WriteAsync(Encoding.UTF8.GetBytes(reply));
            if (holds > 0) await Task.Delay(holds);
        }
    });

    /// <summary>
    /// An error status still yields its status and body. An answer that breaks off or makes no
    /// sense yields status 0 and no body: 4 bytes where 50 were promised, a length above the limit
    /// of 1000, a chunk of ffff bytes holding one, text that is not HTTP, or nothing at all.
    /// </summary>
    [Theory]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello", HttpOutcome.Ok, 200, "hello")]
    [InlineData("HTTP/1.1 404 Gone\r\nContent-Length: 4\r\n\r\nlost", HttpOutcome.Protocol, 404, "lost")]
    [InlineData("HTTP/1.1 500 Oh\r\nContent-Length: 3\r\n\r\nwhy", HttpOutcome.Protocol, 500, "why")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nhalf", HttpOutcome.Connection, 0, "")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 999999\r\n\r\n", HttpOutcome.Connection, 0, "")]
    [InlineData("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\nffff\r\nx", HttpOutcome.Connection, 0, "")]
    [InlineData("no web server at all\r\n\r\n", HttpOutcome.Connection, 0, "")]
    [InlineData("", HttpOutcome.Connection, 0, "")]
    public async Task Every_answer_becomes_a_reply(string answer, HttpOutcome outcome, int status, string body)
    {
        Answer(answer);
        var reply = await Http.Get(address, 5, 1000);
        Assert.Equal((outcome, status, body), (reply.Outcome, reply.Status, Encoding.UTF8.GetString(reply.Body)));
        Assert.Equal(outcome == HttpOutcome.Ok, reply.Error == null);
    }

    [Fact]
    public async Task Posts_are_refused_without_encryption()
    {
        // The address is reserved for documentation, and the refusal has to come from the plain
        // http scheme. The chosen local server is exempt, as the other tests post to it over http.
        var reply = await Http.PostForm("http://192.0.2.1/login", [new("pass", "secret")]);
        Assert.Equal(HttpOutcome.Unsafe, reply.Outcome);
        Assert.Contains("not encrypted", reply.Error);
    }

    [Theory]
    [InlineData("302 Found")]
    [InlineData("307 Temporary Redirect")]
    [InlineData("308 Permanent Redirect")]
    public async Task Posts_do_not_follow_redirects(string status)
    {
        using var other = new TcpListener(IPAddress.Loopback, 0);
        other.Start();
        Answer($"HTTP/1.1 {status}\r\nLocation: http://127.0.0.1:{((IPEndPoint)other.LocalEndpoint).Port}/\r\nContent-Length: 0\r\n\r\n");
        var reply = await Http.PostForm(address, [new("pass", "secret")]);
        // The error is the status line of the redirect itself, so the request ended with the first
        // answer and the form went no further.
        Assert.Equal((HttpOutcome.Protocol, "HTTP/1.1 " + status), (reply.Outcome, reply.Error));
        // Nobody accepts on this listener, so a connection made to it would still be waiting here.
        Assert.False(other.Pending());
    }

    [Theory]
    [InlineData("0.0.0.0 127.0.0.1 10.1.2.3 100.64.0.1 100.127.255.255 169.254.169.254 172.16.0.1 172.31.255.255 192.168.1.1", true)]
    [InlineData(":: ::1 ::ffff:192.168.1.1 ::127.0.0.1 64:ff9b::10.0.0.1 2002:c0a8:101::1 fe80::1 fec0::1 fc00::1 fd12::1 ff02::1", true)]
    [InlineData("1.1.1.1 9.255.255.255 11.0.0.1 100.63.255.255 100.128.0.1 172.15.255.255 172.32.0.1 192.167.1.1", false)]
    [InlineData("::ffff:1.1.1.1 64:ff9b::1.1.1.1 2606:4700::1111", false)]
    public void The_players_own_network_is_known_by_its_addresses(string addresses, bool isOwn) =>
        Assert.All(addresses.Split(' '), one => Assert.Equal(isOwn, OwnNetwork.Contains(IPAddress.Parse(one))));

    [Theory]
    [InlineData("127.0.0.1 2130706433 127.1 0x7f.1 127.0.0.1. localhost LOCALHOST. router.localhost", true)]
    [InlineData("192.168.1.1:8080 [::1] me@10.0.0.1", true)]
    [InlineData("example.com 127.0.0.1@example.com 127.0.0.1.example.com 1.1.1.1 [2606:4700::1111]", false)]
    public void Pages_of_the_players_own_network_are_known_however_they_are_written(string hosts, bool isOwn) =>
        Assert.All(hosts.Split(' '), host => Assert.Equal(isOwn, OwnNetwork.Has(new($"http://{host}/"))));

    [Fact]
    public void An_address_names_its_host_as_servers_are_named_and_not_as_a_browser_might_read_it()
    {
        string? Read(string host) => Http.IsAddress($"https://{host}/?a=%2F#b", out var page) ? page.AbsoluteUri : null;
        Assert.Equal("https://xn--apek-fua.example:8080/?a=%2F#b", Read("čapek.example:8080"));
        // Wide digits, and a name that only has too many signs that browsers leave out.
        Assert.StartsWith("https://xn--", Read("\uff11\uff12\uff17.0.0.1"));
        // With the soft hyphens dropped this would read localhost. With them the label has 5 + 60
        // + 4 = 69 characters, more than the 63 that DNS allows.
        Assert.Null(Read("local" + new string('\u00ad', 60) + "host"));
        // Each label has the permitted 63 characters, but the whole name has 4 * 63 + 3 + 4 = 259,
        // above the limit of 253.
        Assert.Null(Read(string.Join('.', Enumerable.Repeat(new string('a', 63), 4)) + ".com"));
        // The prefix marks a label as already encoded, so it may hold nothing but ASCII.
        Assert.Null(Read("xn--\u00e9.com"));
    }

    [Theory]
    [InlineData("127.0.0.1")]
    [InlineData("localhost")]
    [InlineData("2130706433")]
    [InlineData("[::ffff:127.0.0.1]")]
    public async Task Only_chosen_servers_of_the_players_own_network_are_asked(string host)
    {
        using var other = new TcpListener(IPAddress.Loopback, 0);
        other.Start();
        string inside = $"http://{host}:{((IPEndPoint)other.LocalEndpoint).Port}/";
        Answer($"HTTP/1.1 302 Found\r\nLocation: {inside}\r\nContent-Length: 0\r\n\r\n");
        // Asks for the inner address directly, then through a redirect from the chosen server: the
        // rule has to hold for each hop and not just for the first address.
        foreach (string way in (string[])[inside, address]) Assert.Contains("own network", (await Http.Get(way, 5)).Error);
        Assert.False(other.Pending());
    }

    /// <summary>Its name may have other addresses too, but an address says where it lies.</summary>
    [Theory, InlineData("games.example", true), InlineData("10.0.0.5", false)]
    public async Task A_name_that_a_proxy_has_reached_does_not_count_as_the_players_own_network(string host, bool isOutside)
    {
        Answer("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello");
        var usual = HttpClient.DefaultProxy;
        // The listener now plays the proxy and answers for whatever host is asked for, so
        // games.example need not exist.
        HttpClient.DefaultProxy = new WebProxy(address);
        try
        {
            var server = new UriBuilder(address) { Host = host }.Uri;
            Assert.Equal("hello", (await Http.Get(server.AbsoluteUri, 5)).Text);
            Assert.Equal(isOutside, OwnNetwork.IsOutside(server));
        }
        finally { HttpClient.DefaultProxy = usual; }
    }

    [Fact]
    public async Task A_servers_key_does_not_follow_a_redirect()
    {
        string? asked = null;
        using var other = new LocalWeb(static (_, to) => LocalWeb.Send(to, "there"u8.ToArray()), request => asked = request);
        // Gives a key for the first server's port alone. If the second server saw one, it would
        // have been carried along by the redirect.
        ServerKey.Of = page => page.Port == new Uri(address).Port ? "schlüssel" : null;
        try
        {
            Answer($"HTTP/1.1 302 Found\r\nLocation: {other.AddressOf("")}\r\nContent-Length: 0\r\n\r\n");
            Assert.Equal("there", (await Http.Get(address)).Text);
            Assert.Contains("Authorization: Basic OnNjaGzDvHNzZWw=", heard);
            Assert.DoesNotContain("OnNjaGzDvHNzZWw=", asked);
        }
        finally { ServerKey.Of = static _ => null; }
    }

    [Fact]
    public async Task An_endless_answer_ends_at_the_limit()
    {
        // Without a Content-Length the body lasts until the connection closes, which is 60 seconds
        // away. The limit of 10,000 has to end it earlier, and also before the timeout of 20
        // seconds.
        Answer("HTTP/1.1 200 OK\r\n\r\n" + new string('x', 200_000), 60_000);
        var watch = Stopwatch.StartNew();
        var reply = await Http.Get(address, 20, 10_000);
        Assert.Equal(HttpOutcome.Connection, reply.Outcome);
        Assert.InRange(watch.Elapsed.TotalSeconds, 0, 20);
    }

    [Fact]
    public async Task A_silent_server_causes_a_timeout()
    {
        Answer("", 60_000);
        var watch = Stopwatch.StartNew();
        Assert.Equal("Request timeout", (await Http.Get(address, 0.3f)).Error);
        // The server is still holding the first connection, so this request waits unanswered until
        // the token cancels it after 100 ms, long before its own timeout. The two endings are told
        // apart by their messages.
        using var cancel = new CancellationTokenSource(100);
        Assert.Equal("Request aborted", (await Http.Get(address, 20, cancel: cancel.Token)).Error);
        Assert.InRange(watch.Elapsed.TotalSeconds, 0.3, 30);
    }

    /// <summary>
    /// Unusable addresses give a reply with an outcome and do not throw. The last one is well
    /// formed, but its port is not the chosen one.
    /// </summary>
    [Theory]
    [InlineData("file:///etc/hostname")]
    [InlineData("ftp://127.0.0.1/")]
    [InlineData("/only/a/path")]
    [InlineData("")]
    [InlineData("http://")]
    [InlineData("http://127.0.0.1:1/")]
    public async Task Only_http_and_https_addresses_are_requested(string wrong) =>
        Assert.Equal(HttpOutcome.Connection, (await Http.Get(wrong, 5)).Outcome);

    [Fact]
    public async Task Form_fields_keep_their_order_and_special_characters()
    {
        Answer("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        await Http.PostForm(address, [new("name", "Čapek & Co"), new("a", "1"), new("name", "+")]);
        // A space becomes +, so a real plus has to become %2B. The repeated name stays twice and
        // in its place, which is why the fields are a list of pairs.
        Assert.EndsWith("name=%C4%8Capek+%26+Co&a=1&name=%2B", heard);
        await Http.PostJson(address, "{\"a\":1}", "Bearer word");
        Assert.Contains("Authorization: Bearer word", heard);
        Assert.EndsWith("{\"a\":1}", heard);
    }

    [Fact]
    public void The_caller_continues_at_the_start_of_a_frame()
    {
        var host = new Host(HostOptions.Headless);
        Answer("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        int thread = 0, main = Environment.CurrentManagedThreadId;
        async Task Ask()
        {
            await Http.Get(address);
            thread = Environment.CurrentManagedThreadId;
        }
        // Starts the request from inside a frame. The rest of Ask has to run on this thread again,
        // although the answer arrives elsewhere.
        host.Post(() => _ = Ask());
        // Sleeps between frames to give the server time, and gives up after 500. In that case
        // thread is still 0 and the assertion fails.
        for (int i = 0; i < 500 && thread == 0; i++)
        {
            host.RunFrame(0.02f);
            Thread.Sleep(5);
        }
        Assert.Equal(main, thread);
    }
}
