using System.Net;
using System.Net.Sockets;
using System.Text;
using Everglow.Core;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests;

/// <summary>
/// A game server without rules: it lets one player into the square, and says else only what a test tells it. So answers can be
/// refusals, come late, twice, in another order, or never.
/// </summary>
/// <remarks>
/// Like any thrifty server it leaves out members that equal their default. Sign-in and archives come from
/// the practice server of the <see cref="GameRun"/>.
/// </remarks>
public sealed class BareServer : IDisposable
{
    /// <summary>The player, a person to talk to, and a monster.</summary>
    public const string Hero = "p:5", Keeper = "m:1", Mirelet = "m:2";

    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly Dictionary<string, Func<string[], IEnumerable<string>>> answers = [];
    readonly List<(string Cmd, string[] Words)> heard = [];
    readonly Lock door = new();
    Socket? player;
    int taken, told;

    /// <param name="game">The game whose next sign-in leads here.</param>
    public BareServer(GameRun game)
    {
        listener.Start();
        Answer("Login", _ =>
            ["""{"Cmd":"loginResponse","Success":true,"UserID":5,"Username":"Rowan","serverTime":"2026-06-01 01:02:03 PM"}""", Arrival]);
        Answer("firstJoin", _ => [Square]);
        Answer("moveToCell",
            words =>
                [$$"""{"Cmd":"CellJoin","Frame":"{{words[0]}}","Pad":"{{words[1]}}","entities":[{"targetString":"{{Keeper}}","x":-4,"y":-5.5,"HP":99,"State":1},{"targetString":"{{Mirelet}}","x":4,"y":-9,"HP":90,"State":1}]}"""]);
        game.Traffic = () => (taken, told);
        _ = Task.Run(Listen);
        game.Trouble($$$"""change={"signin":{"servers":[{"Port":{{{((IPEndPoint)listener.LocalEndpoint).Port}}}}]}}""");
    }

    /// <summary>The character as the server describes it. Change it before the player signs in.</summary>
    public string Arrival { get; set; } = """
        {"Cmd":"initPlayer","user":{"charid":905,"uid":5,"Name":"Rowan","strGender":"M","intLevel":3,"intState":1,"intRP":100,"intRPMax":100,"intHP":300,"intHPMax":300,"sClass":"Hearthguard","customization":{"SkinColor":15251852,"HairID":1,"HairBundle":{"ID":41,"Filename":"hair/tousled.ostrel3d","VersionContent":1},"HairPrefab":"HelmGO"},"strFrame":"Enter","strPad":"Spawn",
         "eqp":{"7":{"ID":1021,"PrefabName":"ArmorBones","EquipSpot":7,"ItemType":22,"Bundle":{"ID":20,"Filename":"items/wayfarer.ostrel3d","VersionContent":1}}}},
         "playerInfo":{"CharID":905,"ClassID":1,"ExpToLevel":100,"Age":30,"Gold":50,"BankSlots":10,"BagSlots":10},
         "items":[{"ID":1051,"Name":"Small Soup","ItemType":44,"EquipSpot":1,"Icon":"health-potion","Level":1,"StackSize":50,"Cost":8,"CharItemID":9,"Quantity":3}]}
        """;

    /// <summary>The first map. Change it before the player signs in.</summary>
    public string Square { get; set; } = """
        {"Cmd":"AreaJoin","areaName":"tallowby-1","strMapName":"tallowby","DisplayName":"Tallowby","Bundle":{"ID":1,"Filename":"maps/tallowby.ostrel3d","VersionContent":1},"PrefabName":"tallowby","intType":1,"areaId":1,"Frame":"Enter","Pad":"Spawn","x":-8,"y":-11,
         "monBranch":[
          {"MonID":201,"MonMapID":1,"strMonName":"Keeper","strLinkage":"Mirelet","Bundle":{"ID":10,"Filename":"monsters/mirelets.ostrel3d","VersionContent":1},"Level":1,"intHP":99,"intHPMax":99,"intState":1,"Scale":1,"reactionType":2,"strFrame":"Enter","x":-4,"y":-5.5},
          {"MonID":101,"MonMapID":2,"strMonName":"Mirelet","strLinkage":"Mirelet","Bundle":{"ID":10,"Filename":"monsters/mirelets.ostrel3d","VersionContent":1},"Level":1,"intHP":90,"intHPMax":90,"intState":1,"bRed":1,"Scale":1,"strFrame":"Enter","x":4,"y":-9}]}
        """;

    /// <summary>Another player, dressed, who comes into the square.</summary>
    public static string Guest(int id, string name, float x, float y) => $$$"""
        {"Cmd":"AreaAdd","userData":{"uid":{{{id}}},"Name":"{{{name}}}","strGender":"F","intLevel":3,"intState":1,"intHP":300,"intHPMax":300,"x":{{{x}}},"y":{{{y}}},
         "customization":{"HairID":1,"HairBundle":{"ID":41,"Filename":"hair/tousled.ostrel3d","VersionContent":1}},
         "eqp":{"7":{"Bundle":{"ID":20,"Filename":"items/wayfarer.ostrel3d","VersionContent":1},"ID":1021,"PrefabName":"ArmorBones","EquipSpot":7,"ItemType":22}},"strFrame":"Enter","strPad":"Spawn"}}
        """;

    /// <summary>What the client has asked, in order, except where it walks.</summary>
    /// <remarks>Nor is it here what a silent server is asked, because that depends on real time.</remarks>
    public List<(string Cmd, string[] Words)> Heard
    {
        get { lock (door) return heard.FindAll(static one => one.Cmd != "getItemSponsors"); }
    }

    /// <summary>How often the client has asked this.</summary>
    public int Times(string cmd)
    {
        lock (door) return heard.Count(one => one.Cmd == cmd);
    }

    public bool HasHeard(string cmd) => Times(cmd) > 0;

    /// <summary>From now on that request gets these messages; without any, it is never answered.</summary>
    public void Answer(string cmd, params string[] messages) => Answer(cmd, _ => messages);

    public void Answer(string cmd, Func<string[], IEnumerable<string>> answer)
    {
        lock (door) answers[cmd] = answer;
    }

    public void Send(params IEnumerable<string> messages)
    {
        foreach (string message in messages)
        {
            player!.Send(Encoding.UTF8.GetBytes(message + '\0'));
            Interlocked.Increment(ref told);
        }
    }

    async Task Listen()
    {
        try
        {
            player = await listener.AcceptSocketAsync();
            using var stream = new NetworkStream(player);
            using var reader = new StreamReader(stream);
            var line = new StringBuilder();
            char[] one = new char[1];
            while (await reader.ReadAsync(one) > 0)
                if (one[0] != '\0') line.Append(one[0]);
                else
                {
                    Take(JObject.Parse(line.ToString()));
                    line.Clear();
                }
        }
        // The player or the test has gone.
        catch (Exception error) when (error is SocketException or IOException or ObjectDisposedException) { }
    }

    void Take(JObject request)
    {
        string cmd = (string)request["Cmd"]!;
        string[] words = [.. (request["Params"] as JArray ?? []).Select(static word => (string?)word ?? "")];
        // Whoever sees that it was heard can rely on it that the answer goes before what he sends then.
        lock (door)
        {
            if (cmd != "mv") heard.Add((cmd, words));
            Send(answers.GetValueOrDefault(cmd)?.Invoke(words) ?? []);
            taken++;
        }
    }

    public void Dispose()
    {
        listener.Dispose();
        player?.Dispose();
    }
}
