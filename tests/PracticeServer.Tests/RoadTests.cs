using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>Signing in, arriving in the town, and meeting other players there.</summary>
public sealed class RoadTests : IDisposable
{
    readonly PracticeHost host = PracticeHost.Start(new PracticeOptions { Trouble = "" });

    [Fact]
    public async Task A_new_player_arrives_in_town_with_the_gear_of_a_beginner()
    {
        using var nora = new RawPlayer(host, "Nora");

        var character = await nora.SignIn();
        Assert.Equal(["1002", "1021", "1051"], character["items"]!.Select(i => i["ID"]!.ToString()).Order());
        Assert.Equal(4, character["classItems"]!.Count());
        Assert.Equal(20, (int)character["playerInfo"]!["Gold"]!);
        Assert.Equal(["0", "1", "2", "3", "4"], ((JObject)character["Actions"]!["skillList"]!).Properties().Select(s => s.Name));

        nora.Send("firstJoin");
        await nora.Next("questData");
        var area = await nora.Next("AreaJoin");
        Assert.Equal("tallowby", (string?)area["strMapName"]);
        Assert.Contains(area["monBranch"]!, m => (string?)m["strMonName"] == "Marla");
        Assert.Equal(["Tobin", "Wrenna"], area["uoBranch"]!.Select(u => (string)u["Name"]!).Order());

        var cell = await nora.ToCell("Enter");
        Assert.Contains(cell["entities"]!, e => (string?)e["targetString"] == "m:1");
    }

    [Fact]
    public async Task A_hero_who_signed_up_has_a_password_and_a_guest_gets_an_account_once()
    {
        var web = RawPlayer.Web(host);
        async Task<string?> SignUp(string password, string name = "Nora")
        {
            var form = new FormUrlEncodedContent(new Dictionary<string, string> { ["UU"] = name, ["PP"] = password, ["EE"] = "guest",
                ["ClassID"] = "3" });
            return (string?)JObject.Parse(await (await web.PostAsync(new Uri(host.Address, "GameSignup/Morv"), form)).Content
                .ReadAsStringAsync())["status"];
        }
        Assert.Equal(("error", "success", "error"), (await SignUp(""), await SignUp("secret"), await SignUp("other")));
        Assert.Equal("error", await SignUp("secret", "lamps.gg/abc"));

        using var nora = new RawPlayer(host, "Nora");
        Assert.False((bool)(await nora.WebSignIn("other"))["bSuccess"]!);
        Assert.True((bool)(await nora.SignIn())["playerInfo"]!["IsGuest"]!);

        var account = (await nora.WebSignIn())["account"]!;
        async Task<bool> Upgrade(string password)
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, new Uri(host.Address, "webapi/Register/Now"));
            request.Headers.Authorization = new("Bearer", $"{account["chars"]![0]!["charid"]}:{account["sToken"]}");
            request.Content = new StringContent(new JObject { ["email"] = "nora@lamps.example", ["pass"] = password }.ToString());
            return (bool)JObject.Parse(await (await web.SendAsync(request)).Content.ReadAsStringAsync())["success"]!;
        }
        Assert.Equal((false, true, false), (await Upgrade(""), await Upgrade("lantern"), await Upgrade("thief")));
        Assert.Equal((false, true), ((bool)(await nora.WebSignIn())["bSuccess"]!, (bool)(await nora.WebSignIn("lantern"))["bSuccess"]!));
    }

    [Fact]
    public async Task Two_players_see_each_other_walk_talk_and_leave()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        Assert.Equal("Finn", (string?)(await nora.Next("AreaAdd"))["userData"]!["Name"]);

        finn.Send("mv", "3.5", "-7.25", "1", "0", "-1");
        var step = await nora.Next("movement", m => (int)m["PlayerID"]! == finn.Uid);
        Assert.Equal((3.5f, -7.25f, 1f), ((float)step["position"]!["x"]!, (float)step["position"]!["y"]!, (float)step["direction"]!["x"]!));

        finn.Send("message", "Good evening, \"Cmd\":\"kicked\"", "zone");
        var line = await nora.Next("chatm", m => (string?)m["Name"] == "Finn");
        Assert.Equal("Good evening, \"Cmd\":\"kicked\"", (string?)line["msg"]);

        finn.Send("message", "Psst", "whisper", "nora");
        Assert.Equal("Nora", (string?)(await nora.Next("chatm", m => (string?)m["channel"] == "whisper"))["tName"]);

        finn.Send("message", "Psst", "whisper", "norra");
        Assert.Equal("norra", (string?)(await finn.Next("chatm", m => (string?)m["channel"] == "warning"))["tName"]);

        finn.Send("emotea", "Em_Wave");
        Assert.Equal(finn.Uid,
            (int)(await nora.Next("emotea", m => (string?)m["strEmote"] == "Em_Wave" && (int)m["userID"]! < 9000))["userID"]!);

        // The second newcomer looks like a woman; hair for men makes a man of him.
        finn.Send("changeColor", "1", "2", "3", "4", "5", "6", "2");
        Assert.Equal("M", (string?)(await nora.Next("genderSwap"))["gender"]);
        Assert.Equal(2, (int)(await nora.Next("changeColor"))["hairID"]!);

        await finn.ToCell("Fair");
        Assert.Equal("Fair", (string?)(await nora.Next("CellMove", m => (string?)m["unm"] == "Finn"))["Frame"]);
        finn.Dispose();
        Assert.Equal(finn.Uid, (int)(await nora.Next("AreaRemove"))["uid"]!);

        nora.Send("message", "Psst", "whisper", "finn");
        Assert.Null((await nora.Next("chatm", m => (string?)m["channel"] == "warning"))["tName"]);
    }

    [Fact]
    public async Task Players_can_travel_to_other_maps_and_are_told_if_one_does_not_exist()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();

        nora.Send("tfer", "Nora", "atlantis", "0", "Enter", "Spawn");
        Assert.Matches("Map .* does not exist", (string?)(await nora.Next("chatm", m => (string?)m["channel"] == "warning"))["msg"]);

        nora.Send("tfer", "Nora", "mumblewood", "0", "Brambles", "Spawn");
        Assert.Equal("Brambles", (string?)(await nora.Next("AreaJoin"))["Frame"]);

        nora.Send("tfer", "Nora", "buyhouse", "0", "Enter", "Spawn");
        Assert.Equal("Lane", (string?)(await nora.Next("AreaJoin"))["Frame"]);
    }

    [Fact]
    public async Task Companions_greet_a_newcomer_and_answer_when_they_are_spoken_to()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();

        nora.Send("message", "Who are you, Wrenna?", "zone");
        Assert.Contains("Wrenna", (string?)(await nora.Next("chatm", m => (string?)m["Name"] == "Wrenna"))["msg"]);

        nora.Send("message", "Tobin, where is the forest?", "zone");
        await nora.Next("movement", m => (int)m["PlayerID"]! == 9002);
    }

    [Fact]
    public async Task Progress_is_kept_when_a_player_comes_back()
    {
        using (var nora = await new RawPlayer(host, "Nora").Arrive())
        {
            nora.Send("savePrefs", "ShowHelm", "False");
            await nora.Next("visChange");
            nora.Send("loadShop", "11");
            await nora.Next("loadShop");
            nora.Send("buyItem", "1051", "11", "129");
            Assert.True((bool)(await nora.Next("buyItem"))["Success"]!);
        }

        using var again = new RawPlayer(host, "nora");
        var character = await again.SignIn();
        Assert.Equal(12, (int)character["playerInfo"]!["Gold"]!);
        Assert.Equal(4, (int)character["items"]!.First(i => (int)i["ID"]! == 1051)["Quantity"]!);
        Assert.False((bool)character["userPrefs"]!["ShowHelm"]!);
    }

    [Fact]
    public async Task The_game_server_refuses_clients_without_the_key_or_a_valid_token()
    {
        using var nora = new RawPlayer(host, "Nora");
        var account = (await nora.WebSignIn())["account"]!;
        foreach (string[] request in (string[][])[["firstJoin"], ["Login", "WRONGKEYWRONGKEY00", "Nora", (string)account["sToken"]!]])
        {
            using var stranger = new RawPlayer(host, "Nora");
            await stranger.Connect();
            stranger.Send(request[0], request[1..]);
            Assert.False((bool)(await stranger.Next(null))["Success"]!);
            Assert.Equal("closed", await stranger.End());
        }
        await nora.Connect();
        nora.Send("Login", host.Key, "Nora", "guessed");
        Assert.False((bool)(await nora.Next("loginResponse"))["Success"]!);
        nora.Send("Login", host.Key, "Nora", (string)account["sToken"]!);
        Assert.True((bool)(await nora.Next("loginResponse"))["Success"]!);
    }

    public void Dispose() => host.Dispose();
}
