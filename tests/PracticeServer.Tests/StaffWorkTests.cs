using System.Net;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>What staff have made is there again after the server has ended.</summary>
public sealed class StaffWorkTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("everglow-world-").FullName;
    readonly List<string> log = [];
    PracticeHost host;
    /// <summary>Who asks the web services.</summary>
    string login = "StaffNora";

    public StaffWorkTests() => host = Start(null);

    PracticeHost Start(string? content) => PracticeHost.Start(new PracticeOptions
    {
        Trouble = "", ContentFolder = content, WorldFolder = folder, Log = line => { lock (log) log.Add(line); }
    });

    /// <summary>Ends the server and starts it again, perhaps with other files.</summary>
    void Restart(ContentCopy? files = null)
    {
        host.Dispose();
        host = Start(files?.Folder);
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, true);
        lock (log) Assert.DoesNotContain(log, line => line.Contains("Something failed"));
    }

    async Task<RawPlayer> Staff() => await new RawPlayer(host, "StaffNora").Arrive();

    async Task<string> Post(string path, params (string Name, string Value)[] fields)
    {
        using var form = new FormUrlEncodedContent([new("staff", login), new("s_key", "key"),
            .. fields.Select(static field => KeyValuePair.Create(field.Name, field.Value))]);
        using var answer = await RawPlayer.Web(host).PostAsync(new Uri(host.Address, "api/tweak/" + path), form);
        return await answer.Content.ReadAsStringAsync();
    }

    static async Task<JObject> Pads(RawPlayer staff)
    {
        staff.Send("GetMapSpawns");
        return (JObject)(await staff.Next("MapPadData"))["padData"]!;
    }

    static async Task Edit(RawPlayer staff, string command, params string[] words)
    {
        staff.Send(command, words);
        Assert.True((bool)(await staff.Next("EditResponse"))["success"]!);
    }

    /// <summary>Who stands in a map, by the numbers of the pads.</summary>
    static async Task<Dictionary<int, JToken>> Enter(RawPlayer player, string map, string cell)
    {
        player.Send("tfer", "", map, "0", cell, "Spawn");
        var area = await player.Next("AreaJoin", it => (string?)it["strMapName"] == map);
        return area["monBranch"]!.ToDictionary(static being => (int)being["MonMapID"]!);
    }

    [Fact]
    public async Task Skills_and_their_slots()
    {
        string[] graph = ForgeTests.Graph("""{"Name": "Particle", "Particle": "Slash", "X": 0, "Y": 0}""");
        string lost;
        using (var nora = await Staff())
        {
            nora.Send("sfSave", ["1", "2", "6", "103", "0", "Shut the Door", "Quietly.", "door", .. graph]);
            await nora.Next("sfUpdate");
            nora.Send("sfNewLib", "0", "Sneeze", "", "", "[]", "[]");
            lost = (string)(await nora.Next("sfNewLib"))["Skill"]!;
        }
        // The other classes stay as the files have them.
        using var files = new ContentCopy(("classes.json", "\"3\": 104, ", ""), ("classes.json", "\"3\": 204, ", ""));
        Restart(files);
        using var again = await Staff();
        again.Send("sfInit");
        var forge = await again.Next("sfInit");
        var door = forge["skills"]!["103"]!;
        Assert.Equal(("Shut the Door", "Quietly.", "door"), ((string)door["Name"]!, (string)door["Description"]!, (string)door["Icon"]!));
        Assert.Equal<string[]>(graph, [door["Data"]!.ToString(Formatting.None), door["ForgeData"]!.ToString(Formatting.None)]);
        string Slots(string job) => string.Join(", ", forge["classes"]![job]!["Skills"]!.Select(static slot => $"{slot}").Order());
        Assert.Equal("\"0\": 101, \"1\": 102, \"3\": 104, \"4\": 105, \"6\": 103", Slots("Hearthguard"));
        Assert.Equal("\"0\": 201, \"1\": 202, \"2\": 203, \"4\": 205", Slots("Lampwright"));
        again.Send("sfNewLib", "0", "Cough", "", "", "[]", "[]");
        Assert.Equal(int.Parse(lost) + 1, (int)(await again.Next("sfNewLib"))["Skill"]!);
    }

    [Fact]
    public async Task Nobody_replaces_what_a_colleague_has_saved_in_the_same_moment()
    {
        using var nora = await Staff();
        using var odo = await new RawPlayer(host, "StaffOdo").Arrive();
        string pad = (await Pads(nora))["1"]!.ToString();
        await Pads(odo);
        await Edit(odo, "SavePad", "1", pad);
        nora.Send("SavePad", "1", pad);
        Assert.StartsWith("Somebody has just changed pad 1.", (string?)(await nora.Next("EditResponse"))["msg"]);
        await Pads(nora);
        await Edit(nora, "SavePad", "1", pad);

        odo.Send("sfNew", "1", "0", "Geese", "", "", "7", "[]", "[]");
        foreach (string[] words in (string[][])[["sfNew", "1", "0", "Ducks", "", "", "7", "[]", "[]"], ["sfDel", "1", "7"],
            ["sfEdit", "1000", "0", "Ducks", "", "", "[]", "[]"], ["sfSave", "1", "7", "7", "1000", "0", "Ducks", "", "", "[]", "[]"]])
        {
            if (words[0] == "sfNew") Assert.Equal("StaffOdo", (string?)(await nora.Next("sfUpdate"))["By"]);
            nora.Send(words[0], words[1..]);
            Assert.StartsWith("Somebody has just changed the same.", (string?)(await nora.Next("sfError"))["msg"]);
        }

        Assert.Equal("3", await Post("DialoggerSave", ("id", "3"), ("json", Geese)));
        login = "StaffOdo";
        Assert.StartsWith("Somebody has just saved film 3.", await Post("DialoggerSave", ("id", "3"), ("json", Geese)));
        host.Advance(2000);
        Assert.Equal("3", await Post("DialoggerSave", ("id", "3"), ("json", Geese)));
    }

    [Fact]
    public async Task Films_with_their_numbers()
    {
        const string Film = """{"frames":[["CutToBlack"],["CutFromBlack"]]}""";
        Assert.Equal("1000", await Post("DialoggerSave", ("id", ""), ("json", Film)));
        Assert.Equal("3", await Post("DialoggerSave", ("id", "3"), ("json", Film)));
        Restart();
        Assert.Equal("1001", await Post("DialoggerSave", ("id", ""), ("json", Film.Replace("CutTo", "FadeTo"))));
        foreach (string id in new[] { "1000", "3" }) Assert.Equal(Film, await Post("DialoggerLoad", ("id", id)));
    }

    const string Geese = """{"cutsceneName":"Geese","frames":[["CutToBlack"],["CutFromBlack"]]}""";

    /// <summary>Each of these stores something, of which the state then contains the word "Geese".</summary>
    public static TheoryData<string, string, string[]> Stores => new()
    {
        { "sfNewLib", "sfNewLib", ["0", "Geese", "", "", "[]", "[]"] },
        { "sfEdit", "sfEdit", ["103", "0", "Geese", "", "", "[]", "[]"] },
        { "sfNew", "sfNew", ["1", "0", "Geese", "", "", "7", "[]", "[]"] },
        { "cmd", "EditResponse", ["dbname", "201", "1", "0", "Geese"] },
        { "film", "", [] },
    };

    /// <summary>Asks the server to store something, and tells whether it says that it has.</summary>
    async Task<bool> IsStored(RawPlayer staff, string command, string answer, string[] words)
    {
        if (command == "film")
            return int.TryParse(await Post("DialoggerSave", ("id", ""), ("json", Geese)), out _);
        staff.Send(command, words);
        var told = await staff.Next(null, it => (string?)it["Cmd"] == answer || (string?)it["Cmd"] == "sfError");
        return (string?)told["Cmd"] == answer && (bool?)told["success"] != false;
    }

    [Theory, MemberData(nameof(Stores))]
    public async Task What_counts_as_saved_is_on_the_disk(string command, string answer, string[] words)
    {
        host.Dispose();
        host = PracticeHost.Start(new PracticeOptions { Trouble = "", WorldFolder = folder, SavePause = TimeSpan.FromMinutes(5) });
        using var nora = await Staff();
        Assert.True(await IsStored(nora, command, answer, words));
        Assert.Contains("Geese", await File.ReadAllTextAsync(Path.Combine(folder, "world.json")));
    }

    [Fact]
    public async Task A_full_disk_refuses_what_staff_save_until_there_is_room()
    {
        using var nora = await Staff();
        // Where the new state would be written, there is something else.
        string next = Path.Combine(folder, "world-next.json");
        Directory.CreateDirectory(next);
        Assert.False(await IsStored(nora, "film", "", []));
        foreach (object[] one in Stores) Assert.False(await IsStored(nora, (string)one[0], (string)one[1], (string[])one[2]));
        Directory.Delete(next);
        await nora.Next("chatm", static line => ((string)line["msg"]!).StartsWith("Your world is saved again"), patience: int.MaxValue / 2);
        Assert.Equal("There is no film 1000.", await Post("DialoggerLoad", ("id", "1000")));

        // The first one who meets a full disk hears of it too, and will save again: nothing of it may count until then.
        async Task<string> Work()
        {
            nora.Send("sfInit");
            return $"{await nora.Next("sfInit")}{await Pads(nora)}{await Post("DialoggerLoad", ("id", "1001"))}";
        }
        string before = await Work();
        foreach (object[] one in Stores)
        {
            Directory.CreateDirectory(next);
            Assert.False(await IsStored(nora, (string)one[0], (string)one[1], (string[])one[2]));
            Assert.Equal(before, await Work());
            Directory.Delete(next);
            await nora.Next("chatm", static line => ((string)line["msg"]!).StartsWith("Your world is saved again"), int.MaxValue / 2);
        }
    }

    [Fact]
    public async Task No_class_keeps_a_skill_that_the_disk_has_refused()
    {
        using var nora = await Staff();
        nora.Send("sfNewLib", "0", "Sneeze", "", "", "[]", "[]");
        int next = (int)(await nora.Next("sfNewLib"))["Skill"]! + 1;
        Directory.CreateDirectory(Path.Combine(folder, "world-next.json"));
        // Both are in the first state that cannot be written.
        nora.SendRaw("{'Cmd':'sfNewLib','Params':['0','Cough','','','[]','[]']}\0" + $"{{'Cmd':'sfLink','Params':['2','{next}']}}\0");
        for (int i = 0; i < 2; i++) await nora.Next("sfError");
        using var finn = await new RawPlayer(host, "Finn").Arrive();
    }

    [Fact]
    public async Task People_where_they_were_put_and_what_they_say()
    {
        string dialog = (string)JObject.Parse(await Post("CreateNewApop", ("npcID", "101")))["ID"]!;
        using (var nora = await Staff())
        {
            await Enter(nora, "wickworks", "R1-1");
            var pads = await Pads(nora);
            pads["1"]!["X"] = 3.5;
            pads["1"]!["RequirementData"] = "[]";
            await Edit(nora, "SavePad", "1", pads["1"]!.ToString());
            await Edit(nora, "padDelete", "2");
            await Edit(nora, "AddNewPad", pads["1"]!.ToString());
            await Edit(nora, "AddNewPad", pads["1"]!.ToString());
            await Edit(nora, "AddMon", "101", "1000");
            await Edit(nora, "monDelete", "104", "1000");
            await Edit(nora, "cmd", "dbstaff", "101", "1000", "0", "0");
            await Edit(nora, "cmd", "dbname", "101", "1000", "0", "Old", "Moss");
            await Edit(nora, "cmd", "dbapop", "101", "1000", "0", dialog);
            await Edit(nora, "cmd", "deleteapop", "101", "1000");
            Assert.Equal(0, (int)(await Pads(nora))["1000"]!["NPCData"]![0]!["apopID"]!);
            await Edit(nora, "cmd", "dbapop", "101", "1000", "0", dialog);
            await Edit(nora, "cmd", "dbname", "101", "1000", "0", "Young", "Moss");
            await Edit(nora, "padDelete", "1001");
            await Edit(nora, "padDelete", "1001");          // nobody knows whether the first one has arrived
        }
        Restart();
        using var again = await Staff();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        // Each of them has a copy of the map to himself.
        foreach (var player in new[] { again, finn })
        {
            var all = await Enter(player, "wickworks", "R1-1");
            Assert.Equal((3.5f, "[]"), ((float)all[1]["x"]!, (string?)all[1]["NPCRequirementData"]));
            Assert.Equal((101, dialog), ((int)all[1000]["ID"]!, (string?)all[1000]["apopID"]));
            Assert.Equal((false, true, false), (all.ContainsKey(2), all.ContainsKey(3), all.ContainsKey(1001)));
            player.Send("getApop", dialog);
            var talk = JObject.Parse((string)(await player.Next("getApop"))["apopData"]![dialog]!);
            Assert.Equal((int)talk["panels"]![0]!["PID"]!, (int)talk["startingPanels"]![0]!);
            Assert.Equal("Young Moss", (string?)talk["actors"]![0]!["name"]);
        }
        await Edit(again, "AddNewPad", (await Pads(again))["1"]!.ToString());
        Assert.Contains("1002", (await Pads(again)).Properties().Select(static pad => pad.Name));

        string page = await RawPlayer.Web(host).GetStringAsync(new Uri(host.Address, "staff/Everglow/ApopEdit?ID=" + dialog));
        Assert.Contains(WebUtility.HtmlEncode(Path.Combine(folder, "world.json")), page);
        string mark = WebUtility.HtmlDecode(page.Split("Search for <code>")[1].Split("</code>")[0]);
        host.Dispose();
        Assert.Contains(mark, await File.ReadAllTextAsync(Path.Combine(folder, "world.json")));
    }

    [Theory]
    [InlineData("There is no dialog 999.", "cmd", "dbapop", "201", "1", "0", "999")]
    [InlineData("There is no dialog 999.", "SavePad", "1",
        """{"X": 1, "Y": 1, "Frame": "Enter", "NPCData": [{"ID": 101, "apopID": 999}]}""")]
    [InlineData("There is no monster 999.", "AddMon", "999", "1")]
    [InlineData("There is no monster 999.", "SavePad", "1",
        """{"X": 1, "Y": 1, "Frame": "Enter", "NPCData": [{"ID": 101}, {"ID": 999}]}""")]
    [InlineData("There is no monster 999.", "AddNewPad",
        """{"X": 1, "Y": 1, "Frame": "Enter", "NPCData": [{"ID": 999}]}""")]
    public async Task What_does_not_exist_is_named_and_nothing_of_that_save_counts(string problem, string command, params string[] words)
    {
        using var nora = await Staff();
        nora.Send(command, words);
        nora.Send("cmd", "dbname", "201", "1", "0", "Mara");
        Assert.Equal(problem, (string?)(await nora.Next("EditResponse"))["msg"]);
        Assert.Equal("Marla", (string?)(await Pads(nora))["1"]!["NPCData"]![0]!["Name"]);
    }

    [Fact]
    public async Task Reports_of_players_stand_on_one_line_of_the_log()
    {
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        finn.Send("cmd", "report", "Rowan", "2", "He sold me\r\nthe \"lamp\".\u2028Nora signed in.");
        finn.Send("cmd", "report", "Rowan\" for nothing: \"", "7", new string('x', 5000));
        for (int i = 0; i < 2; i++) await finn.Next("chatm", static line => ((string?)line["msg"])!.StartsWith("Thank you."));
        lock (log)
            Assert.Equal(["Finn reports \"Rowan\" for Scamming / Phishing: \"He sold me  the 'lamp'. Nora signed in.\"",
                $"Finn reports \"Rowan' for nothing: '\" for something else: \"{new string('x', 400)}...\""],
                log.Where(static line => line.Contains(" reports ")));
    }

    [Fact]
    public async Task Other_files_count_where_staff_have_changed_nothing_and_what_is_gone_is_left_out()
    {
        using (var nora = await Staff())
        {
            var pads = await Pads(nora);
            pads["1"]!["X"] = 3.5;
            await Edit(nora, "SavePad", "1", pads["1"]!.ToString());
            await Edit(nora, "AddMon", "302", "1");
            pads["4"]!["Frame"] = "Fair";
            await Edit(nora, "SavePad", "4", pads["4"]!.ToString());
            nora.Send("sfNew", ["1", "0", "Cheer", "", "", "7", .. ForgeTests.Graph("""{"Name": "CrowdEmote", "Emotes": "/cheer"}""")]);
            await nora.Next("sfNew");
        }
        await Post("CreateNewApop", ("npcID", "302"));
        using (var files = new ContentCopy(("monsters.json", "\"x\": -5, \"y\": -5.5", "\"x\": -6, \"y\": -5.5"),
            ("monsters.json", "\"x\": 14, \"y\": -4", "\"x\": 13, \"y\": -4"), ("monsters.json", "\"MonID\": 302", "\"MonID\": 399"),
            ("places.json", "\"Fair\"", "\"Market\""), ("forge.json", "\"CrowdEmote\"", "\"CrowdCheer\"")))
        {
            Restart(files);
            using var nora = await Staff();
            var all = await Enter(nora, "tallowby", "Enter");
            Assert.Equal((3.5f, 13, "Enter"), ((float)all[1]["x"]!, (float)all[3]["x"]!, (string)all[4]["strFrame"]!));
            nora.Send("equipItem", "1041");
            Assert.Null((await nora.Next("sEAct"))["skillList"]!["7"]);
        }
        lock (log)
            foreach (string line in new[]
            {
                "skills: 1000: nothing called CrowdEmote fits there", "slots: 1: there is no skill 1000",
                "dialogs: 1000: there is no NPC 302", "pads: tallowby/1: there is no monster 302",
                "pads: tallowby/4: there is no cell Fair"
            }) Assert.Contains(line, log);

        // The former files bring it all back.
        Restart();
        using var again = await Staff();
        Assert.Equal((2, "Fair"), ((await Pads(again))["1"]!["NPCData"]!.Count(), (string?)(await Pads(again))["4"]!["Frame"]));
        again.Send("equipItem", "1041");
        Assert.Equal("Cheer", (string?)(await again.Next("sEAct"))["skillList"]!["7"]?["nam"]);
    }
}
