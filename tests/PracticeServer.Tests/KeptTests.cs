using System.Reflection;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>What is there again after the server has ended.</summary>
public sealed class KeptTests : IDisposable
{
    static readonly HttpClient web = new();

    readonly string folder = Directory.CreateTempSubdirectory("everglow-world-").FullName;
    readonly List<string> log = [];

    string State => Path.Combine(folder, "world.json");

    PracticeHost Start() =>
        PracticeHost.Start(new PracticeOptions { Trouble = "", WorldFolder = folder, Log = line => { lock (log) log.Add(line); } });

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public async Task A_hero_is_the_next_day_as_he_was()
    {
        JObject before;
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Staff Ada").Arrive();
            ada.Send("cmd", "item", "1081");
            await ada.Next("addItems");
            ada.Send("acceptQuest", "1");
            await ada.Next("QuestAccept");
            ada.Send("requestFriend", "Wrenna");
            await ada.Next("addFriend");
            ada.Send("gc", "The Early Risers");
            await ada.Next("newGuild");
            ada.Send("tfer", ada.Name, "mumblewood", "", "Enter", "Spawn");
            await ada.ToCell((string)(await ada.Next("AreaJoin"))["Frame"]!);
            using var again = new RawPlayer(host, "Staff Ada");
            before = await again.SignIn();
        }
        using (var host = Start())
        {
            using var ada = new RawPlayer(host, "Staff Ada");
            Assert.Equal(WithoutTime(before), WithoutTime(await ada.SignIn()));
            ada.Send("firstJoin");
            Assert.Equal("mumblewood", (string?)(await ada.Next("AreaJoin"))["strMapName"]);
        }
    }

    /// <summary>Each use is told twice, because the client may have missed the answer.</summary>
    [Theory]
    [InlineData(true, new[] { 61, 62 })]
    // In worlds that do not know which ones it were, all are dark.
    [InlineData(false, new int[0])]
    public async Task Lamps_that_have_counted_are_lit_the_next_day_and_whatever_can_be_lit_counts(bool isKnown, int[] lit)
    {
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Ada").Arrive();
            ada.Send("acceptQuest", "8");
            Assert.Equal((1, 2), (await Use(ada, "lamp-1"), await Use(ada, "lamp-2")));
        }
        var state = JObject.Parse(File.ReadAllText(State));
        var quests = state["Accounts"]![0]!["Hero"]!["Quests"]!;
        if (!isKnown) quests["Used"]!.Parent!.Remove();
        quests["Accepted"]!["14"] = new JObject();
        File.WriteAllText(State, state.ToString());

        using var next = Start();
        using var bea = await new RawPlayer(next, "Bea").Arrive();
        bea.Send("acceptQuest", "8");
        using var back = await new RawPlayer(next, "Ada").Arrive();
        Assert.Equal(lit, await Lit(back));
        Assert.Empty(await Lit(bea));
        // The first one only a client can light that has missed the news.
        var counts = new List<int>();
        foreach (int lamp in new[] { 1, 3, 4, 5 }) counts.Add(await Use(back, $"lamp-{lamp}"));
        Assert.Equal([3, 4, 5, 5], counts);

        // Who begins anew finds all of them dark.
        back.Send("qabandon", "8");
        await back.ToCell("Enter");
        Assert.Empty(await Lit(back));
        back.Send("acceptQuest", "8");
        Assert.Equal(1, await Use(back, "lamp-1"));

        // A chest closes again, and then counts again.
        back.Send("tfer", back.Name, "wickworks", "", "Enter", "Spawn");
        await back.Next("AreaJoin");
        await back.ToCell("R1-2", "Left");
        Assert.Equal(1, await Use(back, "gear-chest-1", 14));
        foreach (int[] open in new int[][] { [1], [] })
        {
            await back.ToCell("Start");
            await back.ToCell("R1-2", "Left");
            Assert.Equal(open, await Lit(back));
            next.Advance(300_000);
        }
        Assert.Equal(2, await Use(back, "gear-chest-1", 14));
    }

    static async Task<int> Use(RawPlayer player, string machine, int quest = 8)
    {
        for (int times = 0; times < 2; times++) player.Send("machineInteract", "0", machine);
        return (int)(await player.Next("questData"))["questObjectives"]!.First(one => (int)one["QuestID"]! == quest)["Quantity"]!;
    }

    /// <summary>What the player is told to show as used, until he has arrived.</summary>
    static async Task<int[]> Lit(RawPlayer player) =>
        [.. (await player.Heard()).Where(static told => (string?)told["Cmd"] == "machineInteract")
            .Select(static told => (int)told["machineID"]!)];

    /// <summary>Everybody begins on a pad of his map, and the record of a guild is as new as the message.</summary>
    static string WithoutTime(JObject hero)
    {
        (hero["user"]!["x"], hero["user"]!["y"], hero["playerInfo"]!["guild"]!["dateUpdated"]) = (null, null, null);
        return hero.ToString();
    }

    [Fact]
    public async Task What_somebody_earns_right_before_leaving_stays()
    {
        int Gold() => (int)JObject.Parse(File.ReadAllText(State))["Accounts"]!.Single()["Hero"]!["Gold"]!;
        int before;
        var quick = new PracticeOptions { Trouble = "", WorldFolder = folder, SavePause = TimeSpan.FromSeconds(0.5) };
        using (var host = PracticeHost.Start(quick))
        {
            using var ada = await new RawPlayer(host, "Staff Ada").Arrive();
            while (!File.Exists(State) || !File.ReadAllText(State).Contains(ada.Name)) await Task.Delay(10);
            before = Gold();
            ada.Send("cmd", "gold", "500");
            await ada.Next("rewardPlayer");
            await RawPlayer.Trouble(host, $"kick={ada.Name}");
        }
        Assert.Equal(before + 500, Gold());
    }

    /// <summary>Whoever adds a property marks it as [Kept], or enters it here because it begins anew with each start.</summary>
    [Theory]
    [InlineData(typeof(Hero), "Line PadEdits SawPads AwaitsMap Area Frame Pad LeftFrame LeftAt LostArea X Y DirectionX DirectionY "
        + "Facing Pose RushedAt Rushes RaceAt Aim Settled IsPlaced Spars HP RP Condition PvpTeam LastFight LastBlow LastStep Stats "
        + "Auras PendingHP Shape Opacity Party Shared Guild Skills IsCompanion IsDueling")]
    [InlineData(typeof(QuestBook), "UsedNow")]
    [InlineData(typeof(Thing), "")]
    [InlineData(typeof(Gem), "")]
    [InlineData(typeof(Guild), "Asked Members")]
    public void Every_property_stays_or_is_known_to_pass(Type type, string passing)
    {
        // What is only computed has no place of its own.
        var held = type.GetFields(BindingFlags.Instance | BindingFlags.NonPublic).Select(field => field.Name)
            .Where(name => name.EndsWith(">k__BackingField", StringComparison.Ordinal)).Select(name => name[1..name.IndexOf('>')]);
        var unmarked = held.Where(name => type.GetProperty(name)?.GetCustomAttribute<KeptAttribute>() == null);
        Assert.Equal([], unmarked.Except(passing.Split(' ')));
    }

    [Fact]
    public void Everything_that_stays_of_a_hero_comes_back()
    {
        var gem = new Gem(7, Pattern("Ember")) { Rolled = Pattern("Cinder") };
        var hero = new Hero(1, "Ada")
        {
            IsGuest = true, Email = "ada@example.org", HasArrived = true, IsGreeted = true, Access = 30, Gender = "F",
            Look = new JObject { ["HairID"] = 3 }, Title = "Lamplit", Portrait = 2, Stood = ("tallowby", "Fair", "Spawn"), Level = 4,
            Exp = 5, Gold = 6, Coins = 7, Dust = 8, UpgradeDays = 9, TasksAt = new DateTime(2026, 5, 1, 0, 0, 0, DateTimeKind.Utc),
            HouseItem = 1081, NextStatue = 10, NextWay = 12, Presents = 11,
            LastPresent = new DateTime(2026, 5, 2, 3, 4, 5, DateTimeKind.Utc),
            Preferences = { ["Duel"] = false }, Gems = { [7] = gem }, Loot = { [12] = (null, gem), [13] = (new Thing(1002, 0), null) },
            Things =
            {
                [1] = new Thing(1, 2) { Quantity = 0, Equipped = true, Banked = true, CharID = 3, Bought = DateTime.UtcNow, Gem = gem }
            },
            TaskCounts = { [1] = 2 }, TasksClaimed = { 1 }, Achievements = { ["a"] = 1 }, Counts = { ["b"] = 2 },
            Furniture = { ["cottage"] = new() { ["Enter"] = [new JObject { ["ItemID"] = 1 }] } }, ArmedAs = { 2 }, Friends = { 9001 },
            FriendAsks = { 102 }, LostAt = 103, PartyID = 104,
            Quests =
            {
                Accepted = { [1] = new() { [11] = 1 } }, Complete = { 2 }, Used = { (11, "lamp-1") }, MachineAgain = { ["wheel"] = 5 },
                Finished = { [2] = DateTime.UtcNow }, Last = (2, 99), Tracked = 1
            }
        };
        string stored = KeptRecords.Write(hero);
        var usual = JObject.Parse(KeptRecords.Write(new Hero(1, "Ada")));
        // A property that this test does not set would prove nothing.
        Assert.Equal([], JObject.Parse(stored).Properties().Where(it => JToken.DeepEquals(it.Value, usual[it.Name])).Select(it => it.Name));

        var back = new Hero(1, "Ada");
        KeptRecords.Read(stored, back, problem => Assert.Fail(problem));
        Assert.Equal(stored, KeptRecords.Write(back));
    }

    static GemPattern Pattern(string name) => new(name, 1, 2, EquipSpot.Weapon, 1, 2, 3, 4, 5, 6, 0.5f, 7, 8, 9, false, 1, 2, 3, 4, 5, 6, 7,
        [new Trait(1, "Warm", 2, "It is warm.", 1)], new GemStats(1, 2, 3, 4, 5, 6), null);

    static async Task SignUp(PracticeHost host, string name, string mail)
    {
        var form = new Dictionary<string, string> { ["UU"] = name, ["PP"] = "open sesame", ["EE"] = mail };
        using var answer = await RawPlayer.Web(host).PostAsync(new Uri(host.Address, "GameSignup/Morv"), new FormUrlEncodedContent(form));
        Assert.Contains("success", await answer.Content.ReadAsStringAsync());
    }

    [Theory]
    [InlineData("ada@example.org", false, false)]
    [InlineData("guest", false, false)]
    // In the game's own world, where nobody but the game knew the password.
    [InlineData("guest", true, true)]
    public async Task The_password_is_still_needed_and_cannot_be_read(string mail, bool knowsGuests, bool isOpen)
    {
        var options = new PracticeOptions { Trouble = "", WorldFolder = folder, KnowsGuests = knowsGuests };
        using (var host = PracticeHost.Start(options))
        {
            await SignUp(host, "Ada", mail);
        }
        Assert.DoesNotContain("open sesame", File.ReadAllText(State));
        using (var host = PracticeHost.Start(options))
        {
            using var ada = new RawPlayer(host, "Ada");
            Assert.Equal(isOpen, (bool)(await ada.WebSignIn(""))["bSuccess"]!);
            Assert.True((bool)(await ada.WebSignIn("open sesame"))["bSuccess"]!);
            Assert.Equal(isOpen, (bool)(await ada.WebSignIn("open barley"))["bSuccess"]!);
        }
    }

    [Fact]
    public async Task Who_forgot_his_password_gets_in_again_as_the_page_about_it_says()
    {
        string[] words;
        using (var host = Start())
        {
            foreach (string name in new[] { "Ada", "Wilmot" }) await SignUp(host, name, "them@example.org");
            string page = await web.GetStringAsync(new Uri(host.Address, "Login/Forgot"));
            words = [.. Regex.Matches(page, "<code>(.*?)</code>").Select(word => word.Groups[1].Value)];
        }
        var (file, hero, before, after) = (words[0], words[1], words[2], words[3]);
        string text = File.ReadAllText(file);
        int at = text.IndexOf(before, text.IndexOf(hero, StringComparison.Ordinal), StringComparison.Ordinal);
        File.WriteAllText(file, text[..at] + after + text[(at + before.Length)..]);
        using (var host = Start())
            foreach (string name in new[] { "Ada", "Wilmot" })
                Assert.Equal(name == "Wilmot", (bool)(await new RawPlayer(host, name).WebSignIn("open barley"))["bSuccess"]!);
    }

    [Theory]
    [InlineData(0.6, "")]
    [InlineData(0, "")]
    // Whatever reads, copies or compares that would end the game.
    [InlineData(1, "[")]
    public async Task After_a_state_that_cannot_be_read_comes_the_one_before(double whole, string nested)
    {
        for (int day = 0; day < 2; day++)
        {
            using var host = Start();
            using var ada = await new RawPlayer(host, "Ada").Arrive();
        }
        string text = File.ReadAllText(State);
        text = text[..(int)(text.Length * whole)];
        if (nested != "")
            text = text.Replace("\"Pieces\":{", $"\"Pieces\":{{\"weather\":{new string('[', 200_000)}{new string(']', 200_000)},");
        File.WriteAllText(State, text);
        for (int day = 0; day < 2; day++)
        {
            using var host = Start();
            using var ada = new RawPlayer(host, "Ada");
            await ada.SignIn();
            ada.Send("firstJoin");
            List<JObject> told = [.. await ada.Heard(), .. await ada.Within(100)];
            Assert.Equal(day == 0, told.Any(line => ((string?)line["msg"])?.StartsWith("Your world could not be read") == true));
            // Only a new hero gets the soup.
            Assert.DoesNotContain(told, line => (string?)line["Cmd"] == "setSpellstoneQuickslot");
        }
        Assert.Single(Directory.GetFiles(folder, "*-broken-*"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_state_that_another_program_holds_is_waited_for_and_never_written_over(bool letsGo)
    {
        foreach (string name in new[] { "Ada", "Wilmot" })
            using (var host = Start()) await new RawPlayer(host, name).SignIn();
        string[] files = [State, Path.Combine(folder, "world-before.json")];
        string[] left = [.. files.Select(File.ReadAllText)];
        using (var holder = new FileStream(State, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            using var host = Start();
            var asked = web.GetStringAsync(new Uri(host.Address, "api/Data/EverglowVars"));
            if (letsGo)
            {
                await Task.Delay(500);
                holder.Dispose();
            }
            Assert.Equal(!letsGo, (await asked).Contains("nothing that you do now will be kept"));
            // From now on nothing hinders the server.
            holder.Dispose();
            await new RawPlayer(host, "Bea").SignIn();
        }
        if (letsGo) Assert.All(["Ada", "Wilmot", "Bea"], name => Assert.Contains(name, File.ReadAllText(State)));
        else Assert.Equal(left, files.Select(File.ReadAllText));
    }

    [Fact]
    public async Task Only_its_owner_can_open_the_folder_also_when_an_older_game_has_made_it()
    {
        if (OperatingSystem.IsWindows()) return;            // there the folder around it has the rules
        string guard = Path.Combine(folder, "open.lock");
        File.WriteAllText(guard, "");
        foreach (string place in new[] { folder, guard }) File.SetUnixFileMode(place, (UnixFileMode)0b111_101_101);
        using (var host = Start()) await new RawPlayer(host, "Ada").SignIn();
        foreach (string place in Directory.GetFiles(folder).Append(folder))
            Assert.Equal(UnixFileMode.None, File.GetUnixFileMode(place) & (UnixFileMode)0b000_111_111);
    }

    [Fact]
    public async Task Of_two_servers_on_one_folder_the_second_says_that_it_forgets()
    {
        using var first = Start();
        using var ada = await new RawPlayer(first, "Ada").Arrive();
        using (var second = Start())
        {
            Assert.Contains("open already", await web.GetStringAsync(new Uri(second.Address, "api/Data/EverglowVars")));
            using var bea = new RawPlayer(second, "Bea");
            await bea.SignIn();
            bea.Send("firstJoin");
            await bea.Next("chatm", line => ((string)line["msg"]!).StartsWith("Everglow is open already"));
            // A film would seem to be published.
            using var film = new FormUrlEncodedContent(
                [new("staff", "Staff Bea"), new("s_key", "key"), new("json", """{"frames":[[]]}""")]);
            using var answer = await RawPlayer.Web(second).PostAsync(new Uri(second.Address, "api/tweak/DialoggerSave"), film);
            Assert.StartsWith("Another game has this world open", await answer.Content.ReadAsStringAsync());
        }
        first.Dispose();
        Assert.Contains("Ada", File.ReadAllText(State));
        Assert.DoesNotContain("Bea", File.ReadAllText(State));
    }

    [Fact]
    public async Task Daily_tasks_begin_anew_and_numbers_go_on()
    {
        static async Task<bool> Claim(RawPlayer player)
        {
            player.Send("claimTask", "1");
            return (bool)(await player.Next("taskClaim"))["Success"]!;
        }
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Ada").Arrive();
            Assert.True(await Claim(ada));
            Assert.False(await Claim(ada));
        }
        var state = JObject.Parse(File.ReadAllText(State));
        state["Accounts"]![0]!["Hero"]!["TasksAt"] = DateTime.UtcNow.Date.AddDays(-1);
        state["LastNumber"] = 8999;
        File.WriteAllText(State, state.ToString());

        using var next = Start();
        using var back = await new RawPlayer(next, "Ada").Arrive();
        Assert.True(await Claim(back));
        using var bea = await new RawPlayer(next, "Bea").Arrive();
        // The companions are 9001 and 9002, and crowds and clones follow.
        Assert.True(bea.Uid >= 30_000);
    }

    [Fact]
    public async Task What_does_not_exist_any_more_is_left_out()
    {
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Ada").Arrive();
            ada.Send("acceptQuest", "1");
            await ada.Next("QuestAccept");
        }
        var state = JObject.Parse(File.ReadAllText(State));
        var hero = state["Accounts"]![0]!["Hero"]!;
        hero["Things"]!["99999"] = new JObject { ["ID"] = 99999, ["CharItemID"] = 5, ["Equipped"] = true };
        hero["Quests"]!["Accepted"]!["250"] = new JObject();
        hero["Quests"]!["Accepted"]!["1"]!["777"] = 1;
        hero["Furniture"]!["tent"] = new JObject();
        hero["Stood"]!["Item1"] = "atlantis";
        hero["Level"] = "high";
        (hero["Wings"], state["Weather"]) = (2, "rain");
        state["Pieces"]!["tides"] = "low";
        File.WriteAllText(State, state.ToString());

        using var next = Start();
        using var back = await new RawPlayer(next, "Ada").Arrive();
        back.Send("acceptQuest", "1");
        Assert.Equal([1], (await back.Next("questData"))["questsAccepted"]!.Select(id => (int)id));
        lock (log)
            foreach (string gone in new[] { "item 99999", "quest 250", "step of quest 1 777", "house tent", "high" })
                Assert.Contains(log, line => line.Contains(gone));
        // What a game does not know at all, another one may.
        next.Dispose();
        Assert.Equal("low", (string?)JObject.Parse(File.ReadAllText(State))["Pieces"]!["tides"]);
    }

    [Theory]
    [InlineData("Version", "2", "A newer version")]
    [InlineData("Pieces", """{"guilds": [1]}""", "Some of your world could not be read: guilds")]
    public async Task What_is_taken_up_only_in_part_is_copied_first(string member, string value, string told)
    {
        using (var host = Start()) await new RawPlayer(host, "Ada").SignIn();
        var state = JObject.Parse(File.ReadAllText(State));
        state[member] = JToken.Parse(value);
        state["Pieces"]!["weather"] = "rain";
        File.WriteAllText(State, state.ToString());
        using (var host = Start())
        {
            Assert.Contains(told, await web.GetStringAsync(new Uri(host.Address, "api/Data/EverglowVars")));
            // Who ends the game at once has lost nothing.
            Assert.True(File.Exists(State));
        }
        Assert.Equal(state.ToString(), File.ReadAllText(Assert.Single(Directory.GetFiles(folder, "world-copy-*"))));
        // The newer game finds again what this one does not know.
        Assert.Equal("rain", (string?)JObject.Parse(File.ReadAllText(State))["Pieces"]!["weather"]);
    }

    [Fact]
    public async Task A_party_meets_again_in_its_dungeon_without_those_who_had_left_before()
    {
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Ada").Arrive();
            using var bea = await new RawPlayer(host, "Bea").Arrive();
            using var cid = await new RawPlayer(host, "Cid").Arrive();
            foreach (var other in (RawPlayer[])[bea, cid])
            {
                ada.Send("pi", other.Name);
                other.Send("pa", (string?)(await other.Next("pi"))["ownerID"] ?? "");
                await ada.Next("pa");
            }
            await RawPlayer.Trouble(host, "kick=Cid");
            host.Advance(301_000);
            foreach (var member in (RawPlayer[])[ada, bea])
            {
                member.Send("tfer", member.Name, "wickworks", "", "Enter", "Spawn");
                await member.Next("AreaJoin");
                await member.ToCell("Enter");
                await member.Heard();
            }
        }
        using var next = Start();
        using var first = await new RawPlayer(next, "Ada").Arrive();
        using var second = new RawPlayer(next, "Bea");
        await second.SignIn();
        second.Send("firstJoin");
        var dungeon = await second.Next("AreaJoin");
        Assert.Equal("wickworks", (string?)dungeon["strMapName"]);
        Assert.Contains("Ada", dungeon["uoBranch"]!.Select(static player => (string?)player["Name"]));
        Assert.Equal(2, (await first.Next("pa"))["members"]!.Count());
        using var third = await new RawPlayer(next, "Cid").Arrive();
        Assert.DoesNotContain(await first.Within(200), static line => (string?)line["Cmd"] == "pa");
    }

    [Fact]
    public async Task Who_ended_the_day_in_his_house_wakes_up_there_unless_he_has_sold_it()
    {
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Staff Ada").Arrive();
            ada.Send("cmd", "item", "1081");
            await ada.Next("equipHouse");
            ada.Send("house");
            await ada.ToCell((string)(await ada.Next("AreaJoin"))["Frame"]!);
            ada.Send("itemQuery", "1081");
            await ada.Next("itemQuery");
        }
        using (var host = Start())
        {
            using var ada = await WakesUp(host, "cottage");
            ada.Send("unequipItem", "1081");
            ada.Send("removeItem", "1081", "1");
            await ada.Next("turnIn");
        }
        using var next = Start();
        using var moved = await WakesUp(next, "tallowby");

        static async Task<RawPlayer> WakesUp(PracticeHost host, string place)
        {
            var ada = new RawPlayer(host, "Staff Ada");
            await ada.SignIn();
            ada.Send("firstJoin");
            Assert.Equal(place, (string?)(await ada.Next("AreaJoin"))["strMapName"]);
            return ada;
        }
    }

    [Fact]
    public async Task A_world_that_can_only_be_read_is_there_all_the_same()
    {
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Staff Ada").Arrive();
            ada.Send("gc", "The Early Risers");
            await ada.Next("newGuild");
        }
        // Nobody can write to a program that runs.
        File.Delete(Path.Combine(folder, "open.lock"));
        File.CreateSymbolicLink(Path.Combine(folder, "open.lock"), Environment.ProcessPath!);
        using (var host = Start())
        {
            using var ada = new RawPlayer(host, "Staff Ada");
            Assert.Contains("The Early Risers", (await ada.SignIn()).ToString());
        }
    }

    [Fact]
    public async Task A_state_that_cannot_be_replaced_is_tried_again()
    {
        // Windows replaces no file that another program reads; no system replaces a folder.
        Directory.CreateDirectory(State);
        using var world = new WorldFolder(folder);
        var writing = Task.Run(() => world.Write(file => file.WriteByte(1)));
        Assert.True(SpinWait.SpinUntil(() => File.Exists(Path.Combine(folder, "world-next.json")), 60_000));
        await Task.Delay(100);
        Directory.Delete(State);
        await writing;
        Assert.Equal([1], File.ReadAllBytes(State));
    }

    [Fact]
    public async Task While_nothing_can_be_written_the_world_goes_on_and_says_so()
    {
        using (Start()) { }
        // Where the new state would be written, there is something else.
        Directory.CreateDirectory(Path.Combine(folder, "world-next.json"));
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Ada").Arrive();
            await ada.Next("chatm", line => ((string)line["msg"]!).StartsWith("Your world cannot be saved"), patience: int.MaxValue / 2);
            Directory.Delete(Path.Combine(folder, "world-next.json"));
            await ada.Next("chatm", line => ((string)line["msg"]!).StartsWith("Your world is saved again"), patience: int.MaxValue / 2);
        }
        Assert.Contains("Ada", File.ReadAllText(State));
    }
}
