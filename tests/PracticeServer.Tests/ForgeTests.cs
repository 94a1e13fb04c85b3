using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>The skill forge: staff save skills, and players use them.</summary>
public sealed class ForgeTests : IDisposable
{
    const string Strike = """{"Name": "Damage", "Target": "Hostile", "Power": 2}, {"Name": "PlayerAnimation", "Animation": "Attack1"}""";

    static readonly WorldData data = new(ContentFolder.Find(null), new Uri("http://localhost/"));

    readonly List<string> log = [];
    readonly PracticeHost host;

    public ForgeTests() => host = PracticeHost.Start(new PracticeOptions { Trouble = "", Log = line => { lock (log) log.Add(line); } });

    public void Dispose()
    {
        host.Dispose();
        lock (log) Assert.DoesNotContain(log, line => line.Contains("Something failed"));
    }

    /// <summary>A graph that begins with the first press, as the last two words of a request.</summary>
    internal static string[] Graph(string nodes, string header = "\"Value\": 0")
    {
        var (made, layout) = SkillGraph.Write(data.Forge, [JObject.Parse($$"""{"Name": "Index", {{header}}, "Next": [{{nodes}}]}""")]);
        return [made.ToString(Formatting.None), layout.ToString(Formatting.None)];
    }

    async Task<RawPlayer> Smith() => await new RawPlayer(host, "StaffNora").Arrive();

    static async Task<JObject> Strikes(RawPlayer player, string slot)
    {
        player.Send("gar", slot, "m:1");
        return await player.Next("Attack", attack => (string?)attack["Slot"] == slot);
    }

    [Fact]
    public void Every_skill_does_the_same_after_its_way_through_the_forge()
    {
        foreach (var skill in data.Skills.Values)
        {
            var (nodes, layout) = SkillGraph.Write(data.Forge, skill.Text.graph);
            var (before, after) = (new JArray(skill.Text.graph), new JArray(SkillGraph.Read(data.Forge, nodes, layout)));
            Assert.True(JToken.DeepEquals(before, after), $"{before}\nbecame\n{after}");
        }
    }

    [Fact]
    public async Task A_saved_skill_is_played_at_once_by_everybody_of_the_class()
    {
        using var nora = await Smith();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("sfInit");
        var forge = await nora.Next("sfInit");
        Assert.Equal(data.Skills.Count, forge["skills"]!.Count());
        Assert.Equal(103, (int)forge["classes"]!["Hearthguard"]!["Skills"]!["2"]!);
        Assert.Contains("Hit-Spark, ", (string)forge["guides"]!["effects"]!["Body"]!);
        Assert.Contains("SFX_Miss, SFX_Miss_A/B/C, ", (string)forge["guides"]!["sounds"]!["Body"]!);
        Assert.DoesNotContain(forge["guides"]!, guide => ((string)guide.First!["Body"]!).StartsWith('@'));

        using var owen = await new RawPlayer(host, "StaffOwen").Arrive();
        nora.Send("sfSave", ["1", "2", "3", "103", "0", "Shut the Door", "", "door", .. Graph(Strike, "\"Value\": 0, \"Cost\": 7")]);
        var saved = await nora.Next("sfUpdate");
        saved["By"] = "StaffNora";
        Assert.True(JToken.DeepEquals(saved, await owen.Next("sfUpdate")));
        Assert.Equal((2, 3, "Shut the Door"), ((int)saved["OldSlot"]!, (int)saved["Slot"]!, (string)saved["Data"]!["Name"]!));
        var bar = (await finn.Next("sAct"))["skillList"]!;
        Assert.Null(bar["2"]);
        Assert.Equal(("Shut the Door", -7), ((string)bar["3"]!["nam"]!, (int)bar["3"]!["regMana"]!));

        var attack = await Strikes(finn, "3");
        Assert.Equal((1, true), ((int)attack["StatusCode"]!, (bool)attack["Wait"]!));
        Assert.Equal(["Damage", "PlayerAnimation"], attack["Nodes"]!.Select(node => (string)node["Name"]!));
        Assert.Equal(0, (int)(await Strikes(finn, "2"))["StatusCode"]!);

        // Somebody who has not heard of that still finds it in its former slot.
        nora.Send("sfSave", ["1", "2", "5", "103", "0", "Shut the Door", "", "door", .. Graph(Strike)]);
        Assert.Equal(["0", "1", "4", "5"], (await finn.Next("sAct"))["skillList"]!.Select(static skill => ((JProperty)skill).Name).Order());

        // Who edits skills too knows which slots are taken.
        nora.Send("sfNew", "1", "0", "Think", "", "", "6", "[]", "[]");
        var made = await owen.Next("sfUpdate", static it => (int)it["Slot"]! == 6);
        Assert.Equal(("Hearthguard", "Think"), ((string)made["Name"]!, (string)made["Data"]!["Name"]!));
        nora.Send("sfDel", "1", "6");
        Assert.Equal(6, (int)(await owen.Next("sfRemove"))["Slot"]!);
    }

    [Fact]
    public async Task A_held_skill_that_becomes_another_one_does_not_strike_at_the_next_press()
    {
        using var nora = await Smith();
        await Strikes(nora, "2");
        nora.Send("sfSave", ["1", "2", "2", "103", "0", "Shut the Door", "", "", .. Graph(Strike)]);
        await nora.Next("sfUpdate");
        Assert.Equal(["Damage", "PlayerAnimation"], (await Strikes(nora, "2"))["Nodes"]!.Select(node => (string)node["Name"]!));
    }

    [Fact]
    public async Task A_press_that_is_broken_off_before_it_strikes_can_be_repeated()
    {
        using var nora = await Smith();
        async Task<string> Press(string slot, bool strikes)
        {
            nora.Send("gar", slot, "");
            var asked = await nora.Next("igai");
            string question = (string)asked["Response"]!["Name"]!;
            nora.Send("gai", slot, (string)asked["ContextId"]!, strikes ? question : "__inputcancel__");
            Assert.Equal(strikes ? 1 : 0, (int)(await nora.Next("Attack"))["StatusCode"]!);
            return question;
        }
        Assert.Equal("AnimationHitbox", await Press("3", false));
        Assert.Equal("AnimationHitbox", await Press("3", true));
        Assert.Equal("Hitbox", await Press("3", false));
        Assert.Equal("Hitbox", await Press("3", true));

        nora.Send("sfSave", ["1", "2", "2", "103", "0", "Two Doors", "", "", .. Graph("""
            {"Name": "Hitbox", "X": 0, "Y": 0, "Width": 2, "Height": 2}, {"Name": "Charges", "Max": 2, "Recharge": 60000}
            """)]);
        await nora.Next("sfUpdate");
        foreach (bool strikes in (bool[])[false, false, true, false, true]) await Press("2", strikes);
        nora.Send("gar", "2", "");
        Assert.Equal(0, (int)(await nora.Next("Attack"))["StatusCode"]!);
    }

    [Fact]
    public async Task New_skills_are_empty_first_and_can_have_hundreds_of_nodes()
    {
        using var nora = await Smith();
        nora.Send("sfNew", "1", "0", "Think", "You think.", "brain", "4", "[]", "[]");
        string id = (string)(await nora.Next("sfNew"))["Skill"]!;
        Assert.Equal("It does nothing yet.", (string?)(await Strikes(nora, "4"))["Error"]);

        string steps = string.Join(',', Enumerable.Repeat("""{"Name": "Particle", "Particle": "Slash", "X": 0, "Y": 0}""", 300));
        nora.Send("sfEdit", [id, "0", "Think", "You think.", "brain", .. Graph(steps)]);
        await nora.Next("sfEdit");
        Assert.Equal(300, (await Strikes(nora, "4"))["Nodes"]!.Count());
        nora.Send("sfInit");
        Assert.Equal(300, (await nora.Next("sfInit"))["skills"]![id]!["Data"]![1]!.Count());
    }

    [Theory]
    [InlineData("""{"Name": "PlayerAnimation", "Animation": "Attack1"}, {"Name": "Damage"}""",
        "Ember Cut: Damage must stand before the PlayerAnimation that shows it")]
    [InlineData("""{"Name": "Particle", "Particle": "Soup", "X": 0, "Y": 0}""", "Ember Cut: Particle: there is no effect Soup")]
    [InlineData("""{"Name": "Afterwards", "Time": 10}, {"Name": "Cast", "Time": 10}""",
        "Ember Cut: Cast comes too late: nothing can be asked there any more")]
    [InlineData("""{"Name": "PlayerAnimation", "Animation": ""}""", "Ember Cut: PlayerAnimation needs Animation")]
    [InlineData("""{"Name": "Cooldown", "CD": "soon"}""", "Ember Cut: Cooldown: Time (ms) cannot be soon")]
    [InlineData("""{"Name": "SetSkillIndex", "Index": 4}""", "Ember Cut: there is no Index with the step 5")]
    public async Task What_cannot_be_played_is_refused_with_the_reason_and_the_old_skill_stays(string nodes, string why)
    {
        using var nora = await Smith();
        nora.Send("sfSave", ["1", "0", "0", "101", "1", "Ember Cut", "", "", .. Graph(nodes)]);
        Assert.Equal(why, (string?)(await nora.Next("sfError"))["msg"]);
        nora.Send("gar", "0", "m:1");
        Assert.Equal("Range", (string?)(await nora.Next("igai"))["Response"]!["Name"]);
    }

    [Theory, InlineData("[{}", "[]"), InlineData("[3, 4]", "[5, 6]"), InlineData("""[{"0": 1}, {}]""", "[{}, 2]")]
    [InlineData("""[{"0": {"Name": "Index"}}, {}]""", """[{}, {"0": {"Next": {"id": "7"}}}]""")]
    [InlineData("""[{"0": {"Name": "Index"}, "1": {"Name": "Index"}}, {}]""", "[{}, {}]")]
    public async Task Broken_graphs_are_refused(string nodes, string layout)
    {
        using var nora = await Smith();
        nora.Send("sfEdit", "101", "1", "Ember Cut", "", "", nodes, layout);
        Assert.StartsWith("Ember Cut: ", (string?)(await nora.Next("sfError"))["msg"]);
    }

    [Fact]
    public async Task A_chain_that_is_too_long_to_be_kept_is_refused()
    {
        using var nora = await Smith();
        string chain = string.Concat(Enumerable.Repeat("{\"Next\": ", 1500)) + "{}" + new string('}', 1500);
        nora.Send("sfEdit", "101", "1", "Ember Cut", "", "", "[{}, {}]", $"[{{}}, {{\"0\": {chain}}}]");
        Assert.Equal("Ember Cut: too many steps follow each other", (string?)(await nora.Next("sfError"))["msg"]);
    }

    [Fact]
    public void Chains_may_meet_but_not_go_round()
    {
        const string Nodes = """
            [{"0": {"Name": "Index"}},
             {"1": {"Name": "Conditional", "Condition": []}, "2": {"Name": "Channel"}, "3": {"Name": "StopChannel"}}]
            """;
        SkillText Read(string chain) => data.Skills[101].Text with
        {
            graph = SkillGraph.Read(data.Forge, JArray.Parse(Nodes), JArray.Parse($"[{{}}, {{\"0\": {{\"Next\": {chain}}}}}]"))
        };
        var met = Read("""{"id": "1", "True": {"id": "2", "Next": {"id": "3"}}, "False": {"id": "2"}}""").graph[0]["Next"]![0]!;
        Assert.Equal(2, met["False"]!.Count());
        Assert.True(JToken.DeepEquals(met["True"], met["False"]));
        var ring = Assert.Throws<InvalidDataException>(() => Read("""{"id": "2", "Next": {"id": "3", "Next": {"id": "2"}}}"""));
        Assert.Equal("Channel leads back to itself", ring.Message);
    }

    [Fact]
    public async Task Ways_conditions_and_helpers_decide_what_happens()
    {
        using var nora = await Smith();
        nora.Send("sfSave", ["1", "3", "3", "104", "0", "Choose", "", "", .. Graph("""
            {"Name": "Conditional", "Target": "Self", "Condition": [{"Name": "HealthBelow", "Percent": 50}],
             "True": [{"Name": "CrowdEmote", "Emotes": "/cheer"}],
             "False": [{"Name": "Random", "Ways": [[
              {"Name": "Aura", "AuraName": "Brave", "Target": "Self", "Lasts": 60000, "Hide": false, "Triggers": [{"Name": "OnHitTaken"}]},
              {"Name": "InstantDamage", "Target": "Friend Or Self", "OnlyIf": [{"Name": "HasAura", "AuraName": "Brave"}]}
             ]]}]}
            """)]);
        await nora.Next("sfUpdate");
        async Task<string[]> Happens() => [.. (await Strikes(nora, "3"))["Nodes"]!.Select(node => (string)node["Name"]!)];
        Assert.Equal(["Aura"], await Happens());
        Assert.Equal(["Aura", "InstantDamage"], await Happens());

        await RawPlayer.Trouble(host, "spar=101&player=StaffNora");
        await RawPlayer.Trouble(host, "strike=Bump&player=StaffNora");
        await nora.Next("AuraChange", ended => (string?)ended["nam"] == "Brave", 5000);
    }

    [Fact]
    public async Task A_copy_is_a_skill_of_its_own_and_a_shared_one_changes_for_all()
    {
        using var nora = await Smith();
        nora.Send("sfClone", "2", "101");
        var copy = await nora.Next("sfClone");
        nora.Send("sfLink", "2", "101");
        var shared = await nora.Next("sfLink");
        Assert.Equal((5, 6), ((int)copy["Slot"]!, (int)shared["Slot"]!));

        nora.Send("equipItem", "1042");
        await nora.Next("sEAct");
        nora.Send("sfEdit", ["101", "1", "Cold Cut", "", "", .. Graph(Strike)]);
        var bar = (await nora.Next("sAct"))["skillList"]!;
        Assert.Equal(("Ember Cut", "Cold Cut"), ((string)bar["5"]!["nam"]!, (string)bar["6"]!["nam"]!));
        nora.Send("sfDel", "2", "6");
        Assert.Null((await nora.Next("sAct"))["skillList"]!["6"]);
        nora.Send("sfLink", "2", "101");
        Assert.Equal("Cold Cut", (string?)(await nora.Next("sAct"))["skillList"]!["6"]?["nam"]);
    }
}
