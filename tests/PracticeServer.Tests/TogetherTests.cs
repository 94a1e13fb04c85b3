using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>What several players at one place are told of each other.</summary>
public sealed class TogetherTests : IDisposable
{
    readonly PracticeHost host = PracticeHost.Start(new PracticeOptions { Trouble = "" });

    public void Dispose() => host.Dispose();

    [Fact]
    public async Task Who_arrives_is_told_who_dances_there_but_not_who_has_walked_on()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("emotea", "Em_Dance");
        finn.Send("emotea", "Em_Rest");
        finn.Send("mv", "0", "-12", "1", "0", "1");
        await finn.Next("emotea", by => (int)by["userID"]! == nora.Uid);
        await nora.Next("movement");
        using var ida = await new RawPlayer(host, "Ida").Arrive();
        var told = (await ida.Within(500))
            .Where(static message => (string?)message["Cmd"] == "emotea" && (string?)message["strEmote"] != "Em_Point").ToList();
        Assert.Equal((nora.Uid, "Em_Dance"), ((int)Assert.Single(told)["userID"]!, (string?)told[0]["strEmote"]));
    }

    [Fact]
    public async Task Friends_who_arrive_at_the_same_moment_do_not_hide_each_other()
    {
        var friends = Enumerable.Range(1, 20).Select(number => new RawPlayer(host, $"Friend {number}")).ToList();
        foreach (var friend in friends) await friend.SignIn();
        await ArriveApart(friends, "AreaJoin", "firstJoin");
        await ArriveApart(friends, "AreaJoin", "tfer", "", "mumblewood", "", "Enter", "Spawn");
        await ArriveApart(friends, "CellJoin", "moveToCell", "Brambles", "Spawn");
        // The one whom all others visit stays where he is.
        friends[0].Send("moveToCell", "Ring", "Spawn");
        await friends[0].Next("CellJoin");
        await ArriveApart(friends[1..], "CellJoin", "GoToPlayer", friends[0].Name);
        // Whoever has left leaves his place to the next.
        friends[0].Dispose();
        await friends[1].Next("AreaRemove");
        Assert.Equal((-4, -11), At(await friends[1].ToCell("Ring")));
        friends.ForEach(static friend => friend.Dispose());
    }

    static (float X, float Y) At(JObject joined) => ((float)joined["x"]!, (float)joined["y"]!);

    static async Task ArriveApart(List<RawPlayer> friends, string answer, string request, params string[] words)
    {
        foreach (var friend in friends) friend.Send(request, words);
        var places = new List<(float X, float Y)>();
        foreach (var friend in friends)
        {
            var joined = await friend.Next(answer);
            var (x, y) = At(joined);
            // While his map loads, his place stays his.
            if (answer == "AreaJoin") Assert.Equal((x, y), At(await friend.ToCell((string)joined["Frame"]!, (string)joined["Pad"]!)));
            Assert.DoesNotContain(places, other => MathF.Abs(other.X - x) / 4 + MathF.Abs(other.Y - y) / 5 < 0.99f);
            places.Add((x, y));
        }
    }

    [Fact]
    public async Task Others_see_a_new_title_and_no_pet_that_is_hidden()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("mv", "-10", "-8", "1", "0", "1");
        await finn.Next("movement");
        host.Advance(400);
        nora.Send("savePlayerTitle", "Lamplit");
        var seen = (await finn.Next("AreaAdd"))["userData"]!;
        Assert.Equal("Lamplit", (string?)seen["Title"]);
        // She walks on from where she is by now.
        Assert.InRange((float)seen["x"]!, -6, -3);
        Assert.Equal(1, (int)(await finn.Next("movement"))["direction"]!["x"]!);
        nora.Send("cmd", "item", "1031");
        nora.Send("equipItem", "1031");
        await finn.Next("equipItem");
        nora.Send("savePrefs", "ShowPet", "False");
        Assert.Equal(1031, (int)(await finn.Next("unequipItem"))["ItemID"]!);
        using var ida = new RawPlayer(host, "Ida");
        await ida.SignIn();
        ida.Send("firstJoin");
        Assert.DoesNotContain("\"ID\": 1031", (await ida.Next("AreaJoin"))["uoBranch"]!.ToString());
        nora.Send("savePrefs", "ShowPet", "True");
        await finn.Next("equipItem");
    }

    [Fact]
    public async Task What_is_said_to_the_party_is_answered_there_and_by_nobody_else()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("message", "follow me", "party");
        Assert.DoesNotContain(await nora.Within(2500), static line => IsAnswer(line));
        nora.Send("pi", "Tobin");
        await nora.Next("pa");
        nora.Send("message", "follow me", "party");
        var answer = await nora.Next("chatm", static line => IsAnswer(line));
        Assert.Equal(("Tobin", "party"), ((string?)answer["Name"], (string?)answer["channel"]));

        static bool IsAnswer(JObject line) => ((string?)line["msg"])?.Contains("Forest", StringComparison.OrdinalIgnoreCase) == true;
    }

    [Theory]
    [InlineData("requestFriend", "addFriend", "addFriend")]
    [InlineData("pi", "pa", "pa")]
    [InlineData("gi", "gia", "newGuild")]
    public async Task Who_has_missed_the_answer_to_his_yes_gets_it_after_the_next_invitation(string invite, string accept,
        string answer)
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("gc", "The Standing Order");
        await nora.Next("newGuild");
        await RawPlayer.Trouble(host, "lose=" + answer);
        Assert.DoesNotContain(await Join(), IsAnswer);
        await RawPlayer.Trouble(host, "off");
        Assert.Contains(await Join(), IsAnswer);

        bool IsAnswer(JObject message) => (string?)message["Cmd"] == answer;

        async Task<IEnumerable<JObject>> Join()
        {
            nora.Send(invite, "Finn");
            await nora.Heard();
            var told = await finn.Within(100);
            finn.Send(accept, accept == "pa" ? $"{nora.Uid}" : "Nora");
            return [.. told, .. await finn.Heard(), .. await finn.Within(100)];
        }
    }

    [Fact]
    public async Task Who_has_missed_the_end_of_a_party_sees_it_when_he_leaves_again()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("pi", "Tobin");
        await nora.Next("pa");
        await RawPlayer.Trouble(host, "lose=pr");
        nora.Send("pl");
        nora.Send("pl");
        await nora.Next("pc");
    }

    [Fact]
    public async Task The_wheel_stops_at_one_field_for_all_and_the_race_has_one_winner()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        foreach (var player in (RawPlayer[])[nora, finn]) await player.ToCell("Fair");
        finn.Send("getItemSponsors", "1");                    // answered once he has arrived, or he would also hear what newcomers hear
        await finn.Next("getItemSponsors");
        nora.Send("cmd", "turn", "fortune-wheel");
        int field = (int)(await nora.Next("machineInteract", IsWheel))["machineID"]!;
        finn.Send("cmd", "turn", "fortune-wheel");
        Assert.Equal([field], Turns([.. await finn.Heard(), .. await finn.Within(1000)]).Where(static number => number < 51));

        using var ida = await new RawPlayer(host, "Ida").Arrive();
        await ida.ToCell("Fair");
        Assert.Equal(field + 5, (int)(await ida.Next("machineInteract", IsWheel))["machineID"]!);

        // The planks go round by themselves, for all at once. Whoever comes in the middle of a round hears at once where they are.
        Assert.Contains(Turns(await ida.Within(800)), static number => number > 50);
        foreach (var player in (RawPlayer[])[nora, ida]) await player.Within(0);
        int[] rounds = Turns(await nora.Within(4300));
        Assert.Equal(51, rounds.Distinct().Single());
        Assert.Equal(rounds, Turns(await ida.Within(0)));

        foreach (var player in (RawPlayer[])[nora, finn]) player.Send("mv", "-20", "-10", "1", "0", "1");
        foreach (var player in (RawPlayer[])[nora, finn, ida]) player.Send("cmd", "race", "start");
        await nora.Within(3000);
        ida.Send("cmd", "race", "sign");                      // stands and types
        Assert.DoesNotContain(await finn.Within(300), static line => (string?)line["msg"] == "Ida has won the race.");
        finn.Send("cmd", "race", "sign");
        await nora.Next("chatm", static line => (string?)line["msg"] == "Finn has won the race.");
        nora.Send("cmd", "race", "sign");
        Assert.DoesNotContain(await finn.Within(500), static line => (string?)line["msg"] == "Nora has won the race.");

        static int[] Turns(List<JObject> told) =>
            [.. told.Where(static it => (string?)it["Cmd"] == "machineInteract").Select(static it => (int)it["machineID"]!)];
        static bool IsWheel(JObject message) => (int)message["machineID"]! is > 20 and <= 30;
    }

    [Fact]
    public async Task The_stage_opens_and_closes_for_all_and_whoever_comes_finds_it_as_it_is()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        RawPlayer[] both = [nora, finn];
        foreach (var player in both)
        {
            await player.ToCell("Fair");
            await player.Heard();
        }
        foreach (var player in both) player.Send("cmd", "turn", "stage");
        foreach (var player in both) Assert.Equal(71, Stage([.. await player.Heard(), .. await player.Within(1000)]).Single());

        // Whoever has opened it may leave.
        await nora.ToCell("Enter");
        await nora.ToCell("Fair");
        Assert.Equal(72, Stage(await nora.Heard()).Single());
        await finn.Within(14_000);
        using var ida = await new RawPlayer(host, "Ida").Arrive();
        await ida.ToCell("Fair");
        Assert.Empty(Stage(await ida.Heard()));
        finn.Send("cmd", "turn", "stage");
        await finn.Heard();
        Assert.Equal("73 71", string.Join(" ", Stage(await nora.Within(1000))));

        static IEnumerable<int> Stage(List<JObject> told) => told.Where(static it => (string?)it["Cmd"] == "machineInteract")
            .Select(static it => (int)it["machineID"]!).Where(static number => number > 70);
    }

    [Fact]
    public async Task Friends_see_the_same_statues()
    {
        var seen = new HashSet<string>();
        var players = new List<RawPlayer>();
        foreach (string name in (string[])["Nora", "Finn", "Ida", "Gus", "Elsa"])
        {
            players.Add(await new RawPlayer(host, name).Arrive());
            players[^1].Send("getRandomStatues", "1", "2", "0", "0");
            seen.Add((await players[^1].Next("getRandomStatues"))["Names"]!.ToString());
        }
        foreach (var player in players) player.Dispose();
        Assert.Single(seen);
    }

    [Fact]
    public async Task A_friend_falls_for_the_others_when_the_bite_lands()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        foreach (var player in (RawPlayer[])[nora, finn])
        {
            player.Send("tfer", player.Name, "mumblewood", "0", "Enter", "Spawn");
            await player.Next("AreaJoin");
            await player.ToCell("Brambles");
        }
        await RawPlayer.Trouble(host, "strong=200");
        nora.Send("mv", "-13", "-9", "0", "0", "1");
        nora.Send("gar", "0", "m:6");
        nora.Send("gai", "0", (string)(await nora.Next("igai"))["ContextId"]!, "Range", "validate", "true", "m:6");
        bool hasFallen = false;
        for (int i = 0; !hasFallen && i < 300; i++)
            foreach (var message in await nora.Within(100))
            {
                hasFallen |= (string?)message["Cmd"] == "PlayerDeath";
                if ((string?)message["Cmd"] == "MonReq")
                    nora.Send("gmai", (string)message["TargetString"]!, (string)message["Response"]!["Name"]!, "-13", "-9", "-13", "-9");
            }
        Assert.True(hasFallen);
        Assert.DoesNotContain(await finn.Within(200), static message => (string?)message["Cmd"] is "PlayerDeath" or "entityDeath");
        await finn.Next("entityDeath", death => (string?)death["targetString"] == $"p:{nora.Uid}", 1000);
    }

    [Theory]
    [InlineData("AnimationHitbox", "AnimationHitbox, then Damage Particle SetSkillIndex IndexReset AnimationHitbox after 0.4")]
    [InlineData("__inputcancel__", "AnimationHitbox, then AnimationCancel")]
    public async Task Others_see_a_pose_begin_with_the_player_and_its_hits_when_it_strikes(string answer, string seen)
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("gar", "3", "");
        var question = await nora.Next("igai");
        string begun = await Sees();
        nora.Send("gai", "3", (string)question["ContextId"]!, answer);
        Assert.Equal(seen, $"{begun}, then {await Sees()}");

        async Task<string> Sees()
        {
            var attack = await finn.Next("Attack", by => (string?)by["Caster"] == $"p:{nora.Uid}");
            return string.Join(' ', attack["Nodes"]!.Select(static node => (string?)node["Name"] == "AnimationHitbox"
                && node["Time"] is { } time ? $"AnimationHitbox after {time}" : $"{node["Name"]}"));
        }
    }
}
