using System.Net.Sockets;
using System.Runtime.CompilerServices;
using System.Text;
using System.Threading.Channels;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>A player without a client: signs in over the web, then sends and receives messages of the game protocol directly.</summary>
/// <remarks>The world's clock advances while it waits.</remarks>
sealed class RawPlayer(PracticeHost host, string name) : IDisposable
{
    const int Step = 5;
    static readonly ConditionalWeakTable<PracticeHost, HttpClient> clients = [];

    readonly TcpClient socket = new();
    readonly Channel<JObject> incoming = Channel.CreateUnbounded<JObject>();

    public string Name => name;
    public int Uid { get; private set; }

    /// <summary>Milliseconds of the world's time that it has spent waiting.</summary>
    public int Waited { get; private set; }

    /// <summary>Why the connection was closed; null while it is open.</summary>
    public string? Ended { get; private set; }

    public List<string> Unreadable { get; } = [];

    /// <summary>Sends web requests with the server's key, as the game does.</summary>
    public static HttpClient Web(PracticeHost host) =>
        clients.GetValue(host, static it => new() { DefaultRequestHeaders = { Authorization = new("Basic", Proof(it)) } });

    public static string Proof(PracticeHost host) => Convert.ToBase64String(Encoding.UTF8.GetBytes(":" + host.Key));

    /// <summary>Switches faults of the server; returns those that are on.</summary>
    public static async Task<string> Trouble(PracticeHost host, string what)
    {
        using var answer = await AskTrouble(host, what);
        return await answer.EnsureSuccessStatusCode().Content.ReadAsStringAsync();
    }

    public static Task<HttpResponseMessage> AskTrouble(PracticeHost host, string what) =>
        Web(host).PostAsync(new Uri(host.Address, "practice/trouble?" + what), null);

    public async Task<JObject> WebSignIn(string password = "secret")
    {
        var form = new FormUrlEncodedContent(new Dictionary<string,
            string> { ["user"] = name, ["pass"] = password, ["option"] = "2", ["everglowVersion"] = "1.0" });
        var asked = Web(host).PostAsync(new Uri(host.Address, "api/login/noweverglow"), form);
        while (!asked.IsCompleted) await Pass();
        using var answer = await asked;
        return JObject.Parse(await answer.Content.ReadAsStringAsync());
    }

    public async Task Connect()
    {
        await socket.ConnectAsync("127.0.0.1", host.GamePort);
        _ = Task.Run(Read);
    }

    /// <summary>Signs in over web and game socket and waits for the character.</summary>
    public async Task<JObject> SignIn()
    {
        var account = (await WebSignIn())["account"]!;
        Uid = (int)account["userid"]!;
        await Connect();
        Send("Login", host.Key, (string)account["unm"]!, (string)account["sToken"]!);
        return await Next("initPlayer");
    }

    /// <summary>Signs in and enters the first cell.</summary>
    public async Task<RawPlayer> Arrive()
    {
        await SignIn();
        Send("firstJoin");
        var area = await Next("AreaJoin");
        await ToCell((string)area["Frame"]!, (string)area["Pad"]!);
        return this;
    }

    public async Task<JObject> ToCell(string cell, string pad = "Spawn")
    {
        Send("moveToCell", cell, pad);
        var joined = await Next("CellJoin");
        Send("MoveOK");
        return joined;
    }

    public void Send(string command, params string[] words) =>
        SendRaw(new JObject { ["Cmd"] = command, ["Params"] = new JArray(words) }.ToString(Formatting.None) + '\0');

    public void SendRaw(string text) => socket.GetStream().Write(Encoding.UTF8.GetBytes(text));

    /// <summary>Advances the world's clock, and gives messages on their way a little real time.</summary>
    async Task Pass()
    {
        host.Advance(Step);
        Waited += Step;
        await Task.Delay(1);
    }

    /// <summary>Waits for a message and skips others before it. Without a command any message will do.</summary>
    public async Task<JObject> Next(string? command, Func<JObject, bool>? which = null, int patience = 60_000)
    {
        for (int end = Waited + patience; Waited < end;)
            if (incoming.Reader.TryRead(out var message))
            {
                if ((command == null || (string?)message["Cmd"] == command) && which?.Invoke(message) != false) return message;
            }
            else if (incoming.Reader.Completion.IsCompleted) break;
            else await Pass();
        throw new TimeoutException($"{name} never got '{command ?? "anything"}' ({Ended ?? "the line still stands"}).");
    }

    /// <summary>Presses the key of a skill, and finds its target wherever the server asks.</summary>
    public async Task<JObject> Use(int slot, string target)
    {
        Send("gar", $"{slot}", target);
        while (true)
        {
            var line = await Next(null, it => (string?)it["Cmd"] == "igai" || (int?)it["Slot"] == slot && (int?)it["StatusCode"] != 2);
            if ((string?)line["Cmd"] == "Attack") return line;
            var question = line["Response"]!;
            string[] found = (string?)question["Name"] switch
            {
                "Cast" => [],
                "Range" => ["validate", "true", target],
                _ => [target == "" ? "true" : target]
            };
            if (found.Length > 0) Send("gai", [$"{slot}", (string)line["ContextId"]!, (string)question["Name"]!, .. found]);
        }
    }

    /// <summary>All messages that arrive until the server has carried out what this player has sent.</summary>
    public async Task<List<JObject>> Heard()
    {
        Send("getItemSponsors", "1");
        var messages = new List<JObject>();
        while (await Next(null) is var message && (string?)message["Cmd"] != "getItemSponsors") messages.Add(message);
        return messages;
    }

    /// <summary>All messages that arrive within a time.</summary>
    public async Task<List<JObject>> Within(int milliseconds)
    {
        const string Last = "practiceNonsense";
        host.Advance(milliseconds);
        await Trouble(host, $"unknown={name}");
        var messages = new List<JObject>();
        while (await incoming.Reader.ReadAsync() is var message && (string?)message["Cmd"] != Last) messages.Add(message);
        return messages;
    }

    public async Task<string> End()
    {
        for (int waited = 0; Ended == null && waited < 10_000; waited += 20) await Task.Delay(20);
        return Ended ?? "the line still stands";
    }

    async Task Read()
    {
        byte[] buffer = new byte[8192];
        var message = new MemoryStream();
        try
        {
            while (true)
            {
                int count = await socket.GetStream().ReadAsync(buffer);
                if (count == 0) { Ended = "closed"; break; }
                foreach (byte b in buffer.AsSpan(0, count))
                {
                    if (b != 0) { message.WriteByte(b); continue; }
                    Take(Encoding.UTF8.GetString(message.ToArray()));
                    message.SetLength(0);
                }
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException or InvalidOperationException) { Ended = "reset"; }
        incoming.Writer.TryComplete();
    }

    void Take(string text)
    {
        // Every node of a long skill adds a level.
        using var reader = new JsonTextReader(new StringReader(text)) { MaxDepth = 4096 };
        try { incoming.Writer.TryWrite(JObject.Load(reader)); }
        catch (JsonException) { Unreadable.Add(text); }
    }

    public void Dispose() => socket.Dispose();
}
