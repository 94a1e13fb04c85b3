using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>Quests, shops, fights, houses and guilds.</summary>
public sealed class PlayTests : IDisposable
{
    readonly List<string> log = [];
    readonly PracticeHost host;

    public PlayTests() => host = PracticeHost.Start(new PracticeOptions { Trouble = "", Log = line => { lock (log) log.Add(line); } });

    [Fact]
    public async Task A_new_hero_finds_soup_in_the_sixth_slot_and_later_what_the_player_put_there()
    {
        using (var first = new RawPlayer(host, "Nora"))
        {
            await first.SignIn();
            first.Send("firstJoin");
            Assert.Equal(1051, (int)(await first.Next("setSpellstoneQuickslot"))["itemID"]!);
        }
        using var again = new RawPlayer(host, "Nora");
        await again.SignIn();
        again.Send("firstJoin");
        again.Send("setSpellstoneQuickslot", "1002");
        Assert.Equal(1002, (int)(await again.Next("setSpellstoneQuickslot"))["itemID"]!);
    }

    [Fact]
    public async Task Whoever_has_eaten_all_finds_the_next_soup_in_the_sixth_slot_but_nothing_takes_the_place_of_another()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        await RawPlayer.Trouble(host, "lose=turnIn");
        nora.Send("removeItem", "1051", "3");
        await nora.Heard();
        await RawPlayer.Trouble(host, "off");
        // The player still sees them, until he wants to eat one.
        nora.Send("useSpellstone", "1051", "");
        Assert.True((int)(await nora.Next("turnIn"))["items"]![0]!["Qty"]! >= 3);
        nora.Send("cmd", "item", "1052", "2");
        Assert.Equal(1052, (int)(await nora.Next("setSpellstoneQuickslot", static it => (int)it["itemID"]! != 1051))["itemID"]!);
        nora.Send("cmd", "item", "1052", "1");
        nora.Send("cmd", "item", "1051", "1");
        Assert.DoesNotContain(await nora.Within(200), static line => (string?)line["Cmd"] == "setSpellstoneQuickslot");
    }

    [Fact]
    public async Task The_first_quest_can_be_accepted_completed_and_rewarded()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("tryQuestComplete", "1", "1056");
        nora.Send("acceptQuest", "2");
        nora.Send("acceptQuest", "1");
        Assert.Equal(1, (int)(await nora.Next("QuestAccept"))["QuestID"]!);

        nora.Send("cmd", "hear", "11");
        nora.Send("cmd", "hear", "12");
        nora.Send("tryQuestComplete", "1", "1056");
        Assert.False((bool)(await nora.Next("QComp"))["Success"]!);
        nora.Send("machineInteract", "13", "square-sign");
        nora.Send("machineInteract", "13", "square-sign");
        Assert.Equal(1,
            (int)(await nora.Next("rewardPlayer",
                r => r["questObjectives"]?[0]!["ID"]!.ToString() == "13"))["questObjectives"]![0]!["Quantity"]!);
        nora.Send("tryQuestComplete", "1", "1014");
        Assert.False((bool)(await nora.Next("QComp"))["Success"]!);

        nora.Send("tryQuestComplete", "1", "1056");
        Assert.True((bool)(await nora.Next("QComp"))["Success"]!);
        Assert.Equal(30, (int)(await nora.Next("rewardPlayer", r => r["Gold"] != null))["Gold"]!["val"]!);
        Assert.Equal(1056, (int)(await nora.Next("addItems"))["items"]![0]!["ID"]!);

        nora.Send("equipItem", "1002");
        Assert.Equal(nora.Uid, int.Parse(((string)(await nora.Next("equipItem"))["player"]!)[2..]));
        nora.Send("acceptQuest", "1");
        nora.Send("acceptQuest", "2");
        Assert.Equal(2, (int)(await nora.Next("QuestAccept"))["QuestID"]!);
        Assert.Equal("Tobin", (string?)(await nora.Next("pi"))["leaderName"]);
        // Whom she does not follow, she may still lead.
        nora.Send("pd", "9002");
        nora.Send("pi", "Tobin");
        Assert.Equal(["Nora", "Tobin"], (await nora.Next("pa"))["members"]!.Select(m => (string)m["name"]!));
    }

    [Fact]
    public async Task Everybody_hears_of_a_new_statue_wherever_they_are()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        finn.Send("tfer", finn.Name, "mumblewood", "0", "Enter", "Spawn");
        await finn.Next("AreaJoin");
        nora.Send("generateStatue");
        Assert.True((bool)(await nora.Next("generateStatue", patience: 5000))["Success"]!);
        int made = (int)(await finn.Next("statueVersion", patience: 5000))["cid"]!;
        nora.Send("loadShop", "2744");
        var statue = (await nora.Next("loadShop"))["shop"]!["items"]!.Single(i => (int)i["ID"]! == 1087);
        Assert.Equal($"NoSell,cid:{made}", (string?)statue["Meta"]);
        finn.Send("loadShop", "2744", $"{made}");
        Assert.Contains("Statue of Nora", (await finn.Next("loadShop"))["shop"]!["items"]!.Select(i => (string?)i["Name"]));
        nora.Send("generateStatue");
        Assert.False((bool)(await nora.Next("generateStatue"))["Success"]!);
    }

    [Fact]
    public async Task The_level_that_counts_is_that_of_the_gem()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("cmd", "item", "1012");
        nora.Send("equipItem", "1012");
        Assert.Equal("Patient Candle is for level 7.", (string?)(await nora.Next("chatm", m => (string?)m["channel"] == "warning"))["msg"]);
        nora.Send("itemdefaultpattern", "1012");
        Assert.Equal(1, (int)(await nora.Next("UpdatePattern"))["pattern"]!["Level"]!);
        nora.Send("equipItem", "1012");
        Assert.Equal(1012, (int)(await nora.Next("equipItem"))["equippedItem"]!["ID"]!);
    }

    [Fact]
    public async Task A_mirelet_dies_after_enough_hits_and_gives_a_reward()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("cmd", "level", "10");
        nora.Send("cmd", "item", "1014");
        nora.Send("equipItem", "1014");
        nora.Send("cmd", "item", "1018");
        await RawPlayer.Trouble(host, "lucky=1");
        nora.Send("tfer", nora.Name, "mumblewood", "0", "Enter", "Spawn");
        await nora.Next("AreaJoin");
        await nora.ToCell("Enter");
        nora.Send("mv", "-13", "-6", "0", "0", "1");

        JObject? reward = null;
        for (int attacks = 0; reward == null && attacks < 40; attacks++)
        {
            nora.Send("gar", "0", "m:1");
            var asked = await nora.Next("igai");
            Assert.Equal("m:1", (string?)asked["Response"]!["target"]);
            nora.Send("gai", "0", (string)asked["ContextId"]!, "Range", "validate", "true", "m:1");
            var attack = await nora.Next("Attack", a => (int)a["Slot"]! == 0);
            Assert.Equal(1, (int)attack["StatusCode"]!);
            var damage = attack["Nodes"]!.First(n => (string?)n["Name"] == "Damage");
            if ((int)damage["TargetHPs"]![0]! > 0) { host.Advance(1800); continue; }
            Assert.Equal("m:1", (string?)(await nora.Next("entityDeath"))["targetString"]);
            reward = await nora.Next("rewardPlayer", r => (int)r["monMapID"]! == 1);
        }

        Assert.Equal(12, (int)reward!["Exp"]!["val"]!);
        Assert.Equal(5, (int)reward["CP"]!["val"]!);
        // It leaves all that it can, but no second sword.
        Assert.NotEmpty(reward["items"]!);
        Assert.DoesNotContain(reward["items"]!, found => (int)found["ID"]! == 1018);
        // Jelly, which quests want, goes into the bag by itself.
        Assert.Equal(1061, (int)(await nora.Next("getLoot"))["ItemID"]!);
        Assert.Equal(1061, (int)(await nora.Next("addItems"))["items"]![0]!["ID"]!);
        foreach (var found in reward["items"]!.Where(static found => (int)found["ID"]! != 1061))
        {
            nora.Send("getDrop", found["ID"]!.ToString(), found["LootID"]!.ToString());
            Assert.True((bool)(await nora.Next("getLoot"))["bSuccess"]!);
        }
    }

    [Fact]
    public async Task A_held_skill_asks_for_targets_when_the_key_is_released_and_an_expensive_one_needs_energy()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        // The skill has no target, so it costs nothing.
        nora.Send("gar", "1", "");
        var question = await nora.Next("igai");
        // Without a selected target, the client is asked for the nearest one.
        Assert.Equal("find", (string?)question["Response"]!["mode"]);
        nora.Send("gai", "1", (string)question["ContextId"]!, "Range", "find", "false");
        await nora.Next("hpmp", m => (int)m["RP"]! == 100);

        nora.Send("gar", "2", "");
        Assert.Contains((await nora.Next("Attack", a => (int)a["Slot"]! == 2))["Nodes"]!, n => (string?)n["Name"] == "MaxSkillHold");
        nora.Send("gar", "2", "");
        var asked = await nora.Next("igai");
        Assert.Equal("Hitbox", (string?)asked["Response"]!["Name"]);
        nora.Send("gai", "2", (string)asked["ContextId"]!, "Hitbox");
        Assert.Contains((await nora.Next("Attack"))["Nodes"]!, n => (string?)n["Name"] == "RestrictRelease");

        // Nobody changes the class in a fight.
        nora.Send("equipItem", "1042");
        Assert.Contains("in combat", (string?)(await nora.Next("chatm", m => (string?)m["channel"] == "warning"))["msg"]);
        await nora.Next("ChangeState", m => (int)m["State"]! == 1);
        nora.Send("equipItem", "1042");
        Assert.Equal("Lampwright", (string?)(await nora.Next("equipItem"))["sClass"]);
        nora.Send("gar", "3", "");
        await nora.Next("Attack", a => (int)a["Slot"]! == 3);
        nora.Send("gar", "4", "");
        var puddle = await nora.Next("Attack", a => (int)a["Slot"]! == 4);
        Assert.Equal("monsters/mirelets.ostrel3d",
            (string?)puddle["Nodes"]!.First(n => (string?)n["Name"] == "MonTransform")["Bundle"]!["Filename"]);
        using (var finn = new RawPlayer(host, "Finn"))
        {
            await finn.SignIn();
            finn.Send("firstJoin");
            var others = (await finn.Next("AreaJoin"))["uoBranch"]!;
            Assert.Equal("Mirelet", (string?)others.First(o => (string?)o["Name"] == "Nora")["monTransformLinkage"]);
        }
        nora.Send("gar", "4", "");
        Assert.Contains((await nora.Next("Attack", a => (int)a["Slot"]! == 4))["Nodes"]!, n => (bool?)n["detransform"] == true);
        for (int slot = 1; slot <= 2; slot++) nora.Send("gar", slot.ToString(), "m:1");
        nora.Send("gar", "2", "");
        nora.Send("gar", "3", "");
        Assert.Equal(0, (int)(await nora.Next("Attack", a => (int)a["Slot"]! == 3))["StatusCode"]!);
    }

    [Fact]
    public async Task Held_skills_can_be_cancelled_and_later_parts_of_an_attack_name_the_first()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        for (int again = 0; again < 2; again++)
        {
            nora.Send("gar", "2", "");
            Assert.Contains((await nora.Next("Attack"))["Nodes"]!, n => (string?)n["Name"] == "MaxSkillHold");
            nora.Send("cancelCharge", "2");
        }

        // Leaving the map ends a held skill and its stance.
        static IEnumerable<string> Stances(JObject attack) =>
            attack["Nodes"]!.Where(n => (string?)n["Name"] == "UpdateAnimation").Select(n => (string)n["Value"]!);
        nora.Send("equipItem", "1042");
        nora.Send("gar", "2", "");
        Assert.Equal(["Castcharge"], Stances(await nora.Next("Attack")));
        nora.Send("tfer", nora.Name, "mumblewood", "0", "Enter", "Spawn");
        Assert.Equal(["2H_Fight"], Stances(await nora.Next("Attack")));
        await nora.Next("AreaJoin");
        nora.Send("gar", "2", "");
        Assert.Equal(["Castcharge"], Stances(await nora.Next("Attack")));

        nora.Send("equipItem", "1043");
        nora.Send("gar", "3", "");
        nora.Send("gai", "3", (string)(await nora.Next("igai"))["ContextId"]!, "RangeMulti", "true", "m:1");
        var first = await nora.Next("Attack", a => (int)a["StatusCode"]! == 1);
        var second = await nora.Next("Attack", a => (int)a["StatusCode"]! == 3);
        Assert.Equal(((int)first["Seq"]!, 0), ((int)second["AfterSeq"]!, (int)second["Seq"]!));
        Assert.NotEqual(0, (int)first["Seq"]!);
    }

    [Fact]
    public async Task An_archer_holds_a_bow_and_nobody_else_does()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        async Task Take(int job, int weapon)
        {
            nora.Send("equipItem", job.ToString());
            await nora.Next("equipItem", m => (int)m["equippedItem"]!["ID"]! == job);
            Assert.Equal(weapon, (int)(await nora.Next("equipItem", m => (int)m["equipSpot"]! == 2))["equippedItem"]!["ID"]!);
        }
        await Take(1043, 1004);
        await Take(1041, 1002);
        // The bow is a present, but not an income.
        nora.Send("removeItem", "1004", "1");
        await nora.Next("turnIn");
        nora.Send("equipItem", "1043");
        await nora.Next("updateClass");
        Assert.DoesNotContain(await nora.Within(1000), m => (string?)m["Cmd"] == "addItems");
    }

    [Fact]
    public async Task An_effect_is_shown_on_the_enemy_and_hurts_every_second_until_it_ends()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("equipItem", "1042");
        await RawPlayer.Trouble(host, "spar=101&player=Nora");
        string foe = "m:" + (await nora.Next("spawnMob"))["monBranch"]!["MonMapID"];
        nora.Send("gar", "1", foe);
        nora.Send("gai", "1", (string)(await nora.Next("igai"))["ContextId"]!, "Range", "validate", "true", foe);
        await nora.Next("AuraIcon", m => (string?)m["Target"] == foe && (string?)m["entries"]![0]!["nam"] == "Still Ringing");
        var later = await nora.Within(5000);
        Assert.InRange(later.Count(m => (string?)m["Cmd"] == "DoTTick" && (string?)m["targetString"] == foe), 3, 4);
        Assert.Contains(later, m => (string?)m["Cmd"] == "AuraChange" && (string?)m["nam"] == "Still Ringing");
    }

    [Fact]
    public async Task A_map_that_staff_have_changed_loads_again_for_those_who_fight_when_they_are_done()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        await RawPlayer.Trouble(host, "spar=101&player=Finn");
        string foe = "m:" + (await finn.Next("spawnMob"))["monBranch"]!["MonMapID"];
        finn.Send("gar", "0", foe);
        finn.Send("gai", "0", (string)(await finn.Next("igai"))["ContextId"]!, "Range", "validate", "true", foe);
        await finn.Next("ChangeState", static m => (int)m["State"]! == 2);
        nora.Send("reloadmap", "tallowby");
        nora.Send("reloadmap", "tallowby");
        await nora.Next("reloadmap");
        static bool Reloads(JObject message) => (string?)message["Cmd"] == "reloadmap";
        Assert.DoesNotContain(await finn.Within(3000), Reloads);
        Assert.Single(await finn.Within(9000), Reloads);
    }

    [Fact]
    public async Task A_wolf_stops_hurting_players_when_its_run_is_over()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        await RawPlayer.Trouble(host, "spar=103&player=Nora");
        string wolf = "m:" + (await nora.Next("spawnMob"))["monBranch"]!["MonMapID"];
        await RawPlayer.Trouble(host, "strike=Run Round&player=Nora");
        await nora.Next("MonReq");
        // The run ends beside the player, so the client never reports that the player has left its area.
        nora.Send("gmah", wolf, "TileMove");
        static bool Hurts(JObject message) =>
            (string?)message["Cmd"] == "Attack" && message["Nodes"]!.Any(n => (string?)n["Name"] == "InstantDamage");
        await nora.Next("Attack", Hurts);
        Assert.InRange((await nora.Within(4500)).Count(Hurts), 4, 8);
        Assert.DoesNotContain(await nora.Within(1200), Hurts);
    }

    [Theory, InlineData(0, true), InlineData(4, false)]
    public async Task Who_steps_off_the_bar_before_the_blow_falls_is_not_hit(int aside, bool isHit)
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        await RawPlayer.Trouble(host, "spar=104&player=Nora");
        string warden = "m:" + (await nora.Next("spawnMob"))["monBranch"]!["MonMapID"];
        nora.Send("mv", "0", "-10", "0", "0", "1");
        await RawPlayer.Trouble(host, "strike=Measured Blow&player=Nora");
        await nora.Next("MonReq");
        nora.Send("gmai", warden, "MonsterRetreat", "4", "-10", "0", "-10");
        await nora.Next("Attack", a => a["Nodes"]!.Any(n => (string?)n["Name"] == "AimTelegraph"));
        await nora.Within(1300);
        nora.Send("mv", "0", $"{-10 + aside}", "0", "0", "1");
        var blow = (await nora.Next("Attack"))["Nodes"]!.First(n => (string?)n["Name"] == "InstantDamage");
        Assert.Equal(isHit, blow["Targets"]!.Any());
    }

    [Fact]
    public async Task A_player_who_dies_while_transformed_changes_back_when_revived()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("equipItem", "1042");
        nora.Send("gar", "4", "");
        await nora.Next("Attack");
        nora.Send("tKill", $"p:{nora.Uid}");
        await nora.Next("PlayerDeath");
        Assert.DoesNotContain(await nora.Within(5500), m => (string?)m["Cmd"] == "Attack");
        nora.Send("resPlayerTimed", nora.Uid.ToString());
        await nora.Next("playerRes");
        Assert.Equal(1, (float)(await nora.Next("statUpdate"))["sta"]!["tms"]!);
        Assert.Contains((await nora.Next("Attack"))["Nodes"]!, n => (string?)n["Name"] == "DisableSkill" && !(bool)n["Disabled"]!);
    }

    [Fact]
    public async Task A_transformed_player_who_attacks_has_his_own_form_and_skills_again()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("equipItem", "1042");
        nora.Send("gar", "4", "");
        await nora.Next("Attack", a => (int)a["Slot"]! == 4);
        nora.Send("gar", "0", "m:1");
        nora.Send("gai", "0", (string)(await nora.Next("igai"))["ContextId"]!, "Range", "validate", "true", "m:1");
        var end = (await nora.Next("Attack", a => (int)a["Slot"]! == 4))["Nodes"]!;
        Assert.Contains(end, n => (string?)n["Name"] == "AuraOpacity" && (float)n["Opacity"]! == 1);
        Assert.Equal(2, end.Count(n => (string?)n["Name"] == "DisableSkill" && !(bool)n["Disabled"]!));
    }

    [Fact]
    public async Task Other_players_see_the_speed_and_opacity_of_a_transformed_player()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        static bool Moves(JObject message, float speed) => Math.Abs((float)message["speed"]! - speed) < 0.01f;
        nora.Send("mv", "1", "-8", "1", "0", "1");
        await finn.Next("movement", m => (int)m["PlayerID"]! == nora.Uid && Moves(m, 1));
        nora.Send("equipItem", "1042");
        nora.Send("gar", "4", "");
        await finn.Next("movement", m => (int)m["PlayerID"]! == nora.Uid && Moves(m, 1.3f));

        async Task<JToken?> Opacity() =>
            (await finn.ToCell("Enter"))["entities"]!.First(e => (string?)e["targetString"] == $"p:{nora.Uid}")["auraOpacity"];
        Assert.Equal(0.6f, (float)(await Opacity())!["Puddle"]!);
        // The changed form ends with the class whose skill caused it.
        nora.Send("equipItem", "1041");
        await finn.Next("movement", m => (int)m["PlayerID"]! == nora.Uid && Moves(m, 1));
        Assert.Null(await Opacity());
    }

    [Fact]
    public void Monsters_that_attack_the_same_player_stand_around_him()
    {
        var data = new WorldData(ContentFolder.Find(null), host.Address);
        var (area, nora) = (new Area(data.Maps["tallowby"], null), new Hero(1, "Nora") { X = 28, Y = -10 });
        for (int id = 1; id <= 6; id++)
        {
            var mirelet = new Creature(data.Kinds[101], new Spawn("tallowby", "Enter", id, 101, 24, -10)) { Prey = nora };
            (mirelet.X, mirelet.Y) = Monsters.PlaceAround(area, mirelet, nora, (nora.X, nora.Y));
            Assert.True(MonsterAttacks.Reaches(mirelet, nora));
            Assert.DoesNotContain(area.Creatures.Values, other => Monsters.Distance(other, (mirelet.X, mirelet.Y)) < 0.8f);
            area.Creatures[id] = mirelet;
        }
        Assert.Equal(3, area.Creatures.Values.Count(mirelet => mirelet.X < nora.X));
    }

    [Fact]
    public async Task Monsters_can_kill_a_player_who_is_then_revived()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        string boss = await Provoke(nora);

        // The client reports a hit for every attack of the monster.
        bool ended = false;
        for (int i = 0; !ended && i < 600; i++)
            foreach (var message in await nora.Within(100))
                switch ((string?)message["Cmd"])
                {
                    case "MonReq" when ((string)message["Response"]!["Name"]!).StartsWith("Monster", StringComparison.Ordinal):
                        nora.Send("gmai", boss, (string)message["Response"]!["Name"]!, "0", "-9", "-8", "-11");
                        break;
                    case "MonReq": nora.Send("gmah", boss, (string)message["Response"]!["Name"]!); break;
                    case "PlayerDeath": ended = (int)message["userID"]! == nora.Uid; break;
                }
        Assert.True(ended);

        nora.Send("resPlayerTimed", nora.Uid.ToString());
        var revived = await nora.Next("playerRes");
        Assert.Equal((int)revived["MaxHP"]!, (int)revived["HP"]!);
        Assert.Equal(100, (int)(await nora.Next("hpmp", static it => (string?)it["unm"] == "StaffNora"))["RP"]!);
    }

    [Fact]
    public async Task A_monster_that_has_just_strolled_about_fights_back_at_once()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("cmd", "spawn", "105");
        string boss = "m:" + (await nora.Next("spawnMob"))["monBranch"]!["MonMapID"];
        await nora.Next("monWalk", walk => "m:" + walk["monMapID"] == boss);
        await Hit(nora, boss);
        // It comes nearer, asks the client where the player stands, or strikes: long before its next stroll, even if it had just begun
        // an attack of its own.
        Assert.Contains(await nora.Within(4000), message => (string?)message["Cmd"] is "MonReq" or "monWalk"
            || (string?)message["Cmd"] == "Attack" && (string?)message["Caster"] == boss);
    }

    [Fact]
    public async Task Whoever_walks_to_a_way_out_is_let_go()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        string boss = await Provoke(nora);
        await nora.Heard();                    // the blow lands first
        await nora.Within(1000);
        nora.Send("mv", "-28", "-8", "-1", "0", "-1");
        Assert.Equal(boss, "m:" + (await nora.Next("monLeash"))["monMapID"]);
    }

    [Fact]
    public async Task A_monster_does_not_rest_while_a_friend_fights_on()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        string boss = await Provoke(nora);
        await Hit(finn, boss);
        await nora.Within(1000);
        nora.Send("mv", "-28", "-8", "-1", "0", "-1");
        Assert.DoesNotContain(await finn.Within(8000), message => (string?)message["Cmd"] == "monLeash");
    }

    [Theory]
    [InlineData("tKill", "$")]
    [InlineData("moveToCell", "Lane", "Spawn")]
    [InlineData("tfer", "", "mumblewood", "0", "Enter", "Spawn")]
    [InlineData(null)]
    public async Task A_monster_recovers_when_its_last_enemy_has_fallen_or_gone(string? request, params string[] words)
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        using var ida = await new RawPlayer(host, "Ida").Arrive();
        string boss = await Provoke(nora);
        await Hit(finn, boss);
        await ida.Within(500);

        void End(RawPlayer player)
        {
            if (request == null) player.Dispose();
            else player.Send(request, [.. words.Select(word => word == "$" ? $"p:{player.Uid}" : word)]);
        }
        End(nora);
        Assert.DoesNotContain(await ida.Within(3000), static message => (string?)message["Cmd"] == "mtls");
        End(finn);
        var health = await ida.Next("mtls", patience: 3000);
        Assert.Equal((boss, 1400), ("m:" + health["monMapID"], (int)health["HP"]!));
    }

    [Fact]
    public async Task A_dungeon_belongs_to_the_whole_party()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("pi", finn.Name);
        await finn.Next("pi");
        finn.Send("pa", nora.Uid.ToString());
        await nora.Next("pa");
        foreach (var player in new[] { nora, finn })
        {
            player.Send("tfer", player.Name, "wickworks", "0", "Enter", "Spawn");
            await player.Next("AreaJoin");
            await player.ToCell("Enter");
        }

        // Whoever is thrown to the end of the hall fights on.
        string boss = await Provoke(nora);
        nora.Send("mv", "-15", "-8", "0", "0", "-1");
        nora.Send("mvtgt", boss, "-40", "-8");
        Assert.DoesNotContain(await nora.Within(2000), message => (string?)message["Cmd"] == "monLeash");

        // The one who is in another room has won, too.
        await finn.ToCell("Start");
        nora.Send("tKill", boss);
        Assert.Equal(boss, (string?)(await finn.Next("mKill"))["targetString"]);
    }

    static async Task<string> Provoke(RawPlayer player)
    {
        player.Send("cmd", "spawn", "105");
        string boss = "m:" + (await player.Next("spawnMob"))["monBranch"]!["MonMapID"];
        await Hit(player, boss);
        return boss;
    }

    static async Task Hit(RawPlayer player, string target)
    {
        player.Send("gar", "0", target);
        player.Send("gai", "0", (string)(await player.Next("igai"))["ContextId"]!, "Range", "validate", "true", target);
    }

    [Fact]
    public async Task Shops_sell_what_one_can_pay_and_buy_it_back_for_a_quarter()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("loadShop", "10");
        Assert.Equal([119], (await nora.Next("loadShop"))["shop"]!["lockedItems"]!.Select(l => (int)l));
        foreach (var (item, offer) in new[] { ("1010", "110"), ("1014", "119"), ("1002", "999") })
        {
            nora.Send("buyItem", item, "10", offer);
            Assert.False((bool)(await nora.Next("buyItem"))["Success"]!);
        }
        nora.Send("buyItem", "1001", "10", "101");
        Assert.Equal(12, (int)(await nora.Next("buyItem"))["Cost"]!);
        nora.Send("bankFromInv", "1001");
        await nora.Next("InvToBank");
        nora.Send("sellItem", "1001", "1");
        Assert.False((bool)(await nora.Next("sellItem"))["Success"]!);
        nora.Send("bankToInv", "1001");
        nora.Send("sellItem", "1001", "1");
        Assert.Equal(3, (int)(await nora.Next("sellItem"))["Amount"]!);
    }

    [Fact]
    public async Task More_of_what_lies_in_the_bank_brings_all_of_it_into_the_bag()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("bankFromInv", "1051");
        await nora.Next("InvToBank");
        nora.Send("cmd", "item", "1051", "2");
        Assert.Equal(1051, (int)(await nora.Next("BankToInv"))["bankID"]!);
        Assert.Equal(5, (int)(await nora.Next("addItems"))["items"]![0]!["Quantity"]!);
    }

    [Fact]
    public async Task A_letter_that_lies_in_the_bank_comes_out_of_its_chest_again()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("cmd", "level", "2");
        nora.Send("acceptQuest", "8");
        nora.Send("qobjective", "8");
        nora.Send("tryQuestComplete", "8");
        nora.Send("acceptQuest", "9");
        await nora.ToCell("Fair");
        nora.Send("cmd", "item", "1064");
        nora.Send("bankFromInv", "1064");
        await nora.Next("InvToBank");
        nora.Send("machineInteract", "0", "letter-chest");
        Assert.Equal(1064, (int)(await nora.Next("addItems"))["items"]![0]!["ID"]!);
    }

    [Fact]
    public async Task What_is_swapped_with_the_bank_lies_there_alone()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("cmd", "item", "1001");
        nora.Send("bankFromInv", "1051");
        nora.Send("bankSwapInv", "1001", "1051");
        nora.Send("loadBank");
        Assert.Equal([1001], (await nora.Next("LoadBank"))["items"]!.Select(item => (int)item["ID"]!));
    }

    [Fact]
    public async Task A_house_is_bought_furnished_and_visited()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("house");
        Assert.Contains("need a house", (string?)(await nora.Next("chatm", m => (string?)m["channel"] == "warning"))["msg"]);
        nora.Send("cmd", "gold", "500");
        nora.Send("buyItem", "1081", "2744", "139");
        Assert.Equal(1081, (int)(await nora.Next("buyItem"))["houseItem"]!["ID"]!);
        // Nobody pays for a second one, which he would not get.
        nora.Send("buyItem", "1081", "2744", "139");
        Assert.False((bool)(await nora.Next("buyItem"))["Success"]!);
        nora.Send("buyItem", "1084", "2744", "142");
        nora.Send("house");
        await nora.Next("AreaJoin");
        await nora.ToCell("Enter");

        nora.Send("housesave", "1081", "Enter", """[{"ItemID":1084,"x":1,"y":-8,"scaleX":1,"scaleY":1},{"ItemID":1084,"x":2,"y":-8}]""");
        Assert.False((bool)(await nora.Next("houseSave"))["success"]!);
        nora.Send("housesave", "1081", "Enter", """[{"ItemID":1084,"x":1.5,"y":-8,"scaleX":1,"scaleY":1}]""");
        Assert.True((bool)(await nora.Next("houseSave"))["success"]!);

        finn.Send("house", "StaffNora");
        var house = (await finn.Next("AreaJoin"))["houseData"]!;
        Assert.Equal("StaffNora", (string?)house["unm"]);
        Assert.Equal(1.5f, (float)JObject.Parse((string)house["sHouseInfo"]!)["Enter"]![0]!["x"]!);
        await finn.ToCell("Enter");
        nora.Send("housesave", "1081", "Enter", """[{"ItemID":1084,"x":2.5,"y":-8,"scaleX":1,"scaleY":1}]""");
        house = (await finn.Next("houseSave"))["houseData"]!;
        Assert.Equal(2.5f, (float)JObject.Parse((string)house["sHouseInfo"]!)["Enter"]![0]!["x"]!);

        // Who moves finds another house, and the first one later as it was.
        nora.Send("cmd", "item", "1089");
        nora.Send("equipItem", "1089");
        await nora.Next("equipHouse", m => (int)m["ItemID"]! == 1089);
        nora.Send("housesave", "1089", "Enter", "[]");
        Assert.False((bool)(await nora.Next("houseSave"))["success"]!);
        foreach (var (id, map, plan) in new[] { ("1089", "rooftop", false), ("1081", "cottage", true) })
        {
            nora.Send("equipItem", id);
            nora.Send("house");
            var home = await nora.Next("AreaJoin", m => (string?)m["strMapName"] == map);
            Assert.Equal(plan, ((string)home["houseData"]!["sHouseInfo"]!).Contains("1084"));
        }
        await RawPlayer.Trouble(host, "kick=StaffNora");
        finn.Send("house", "StaffNora");
        Assert.Contains("is not about", (string?)(await finn.Next("chatm", m => (string?)m["channel"] == "warning"))["msg"]);
    }

    [Fact]
    public async Task Gems_are_set_upgraded_and_dusted()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("cmd", "item", "1002");
        await nora.Next("addItems");
        nora.Send("cmd", "item", "1095");
        string gem = (await nora.Next("addItems"))["patternItems"]![0]!["CharPatternID"]!.ToString();
        nora.Send("equipPattern", "1002", gem, "-1");
        Assert.Equal("Bright Ember", (string?)(await nora.Next("UpdatePattern"))["pattern"]!["Name"]);
        nora.Send("upgradePattern", "1002", "-1");
        Assert.Equal("You need more dust, or more gold.", (string?)(await nora.Next("UpdatePattern"))["errorMessage"]);
        nora.Send("itemdefaultpattern", "1002");
        Assert.Equal("Dull Ember", (string?)(await nora.Next("UpdatePattern"))["pattern"]!["Name"]);
        nora.Send("dustPattern", gem, "-1");
        Assert.Equal(32, (int)(await nora.Next("dust"))["Total"]!);
    }

    [Fact]
    public async Task A_gem_in_a_worn_coat_changes_the_health_that_others_see()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("cmd", "item", "1096");
        string gem = (await nora.Next("addItems"))["patternItems"]![0]!["CharPatternID"]!.ToString();
        nora.Send("equipItem", "1021");
        await finn.Next("statUpdate");
        nora.Send("equipPattern", "1021", gem, "-1");
        int better = (int)(await finn.Next("statUpdate"))["MaxHP"]!;
        nora.Send("itemdefaultpattern", "1021");
        Assert.Equal(better - 60, (int)(await finn.Next("statUpdate"))["MaxHP"]!);
    }

    [Fact]
    public async Task Guilds_are_founded_joined_and_run()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("gc", "The Standing Order");
        Assert.Equal("The Standing Order", (string?)(await nora.Next("newGuild"))["guild"]!["Name"]);
        finn.Send("gia", "Nora");
        nora.Send("gi", "Finn");
        await finn.Next("guildinvite");
        finn.Send("gia", "Nora");
        Assert.Equal(2, (await finn.Next("newGuild"))["guild"]!["Users"]!.Count());
        finn.Send("gmotd", "Mine");
        finn.Send("gi", "Nora");
        await finn.Next("chatm", static line => (string?)line["msg"] == "You cannot invite anybody to a guild.");
        nora.Send("gp", finn.Uid.ToString());
        Assert.Equal(1, (int)(await finn.Next("guildPromote"))["rank"]!);
        nora.Send("message", "Stand up, everybody ", "guild");
        Assert.Equal("guild", (string?)(await finn.Next("chatm", m => (string?)m["Name"] == "Nora"))["channel"]);
        nora.Send("gk", nora.Uid.ToString());
        Assert.Equal(3, (int)(await finn.Next("guildPromote", m => (int)m["userID"]! == finn.Uid))["rank"]!);
    }

    [Fact]
    public async Task The_list_of_a_guild_tells_who_is_there_now()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("gc", "The Standing Order");
        nora.Send("gi", "Finn");
        await finn.Next("guildinvite");
        finn.Send("gia", "Nora");
        await nora.Next("gAddMem");
        Task Hears(string where) => nora.Next("newGuild", news => (string?)news["guild"]!["Users"]![$"{finn.Uid}"]?["Server"] == where);
        finn.Dispose();
        await Hears("Offline");
        using var again = await new RawPlayer(host, "Finn").Arrive();
        await Hears("Practice");
    }

    [Fact]
    public async Task Who_was_turned_down_can_still_join_others()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        nora.Send("pi", "Finn");
        finn.Send("pd", (string?)(await finn.Next("pi"))["ownerID"] ?? "");
        finn.Send("moveToCell", "Lane", "Spawn", "tallowby");
        finn.Send("pi", "Nora");
        nora.Send("pa", (string?)(await nora.Next("pi"))["ownerID"] ?? "");
        Assert.Equal("Finn", (string?)(await nora.Next("pa"))["owner"]);
        // Both had invited each other, so his answer comes when they are together already.
        finn.Send("pa", $"{nora.Uid}");
        Assert.DoesNotContain(await finn.Within(200), static line => (string?)line["msg"] == "That party is over.");
        // Members in other cells of the map see how he is, too.
        await nora.Next("hpmp", static line => (string?)line["unm"] == "Finn");
        nora.Send("requestFriend", "Finn");
        await finn.Next("requestFriend");
        finn.Send("declineFriend", "Nora");
        await nora.Next("chatm", static line => (string?)line["msg"] == "Finn would rather not.");
    }

    [Fact]
    public async Task A_duel_with_Tobin_kills_nobody_and_everybody_reads_who_has_won()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        async Task<string> Begin()
        {
            nora.Send("cmd", "duel", "Tobin");
            var spawned = await nora.Next("spawnMob", static m => (string?)m["monBranch"]!["strMonName"] == "Tobin");
            return "m:" + spawned["monBranch"]!["MonMapID"];
        }

        async Task Reads(string line)
        {
            foreach (var player in new[] { nora, finn }) await player.Next("chatm", it => (string?)it["msg"] == line);
        }

        // She has walked to a place near a way out, and only waits there.
        nora.Send("mv", "-9", "-11", "1", "0");
        nora.Send("mv", "-8", "-11", "0", "0");
        string rival = await Begin();
        await Reads("A duel begins: StaffNora against Tobin.");
        finn.Send("cmd", "duel", "Tobin");
        await finn.Next("chatm", static it => (string?)it["msg"] == "Tobin is busy with a duel.");
        finn.Send("message", "Tobin, a duel?", "zone");
        await finn.Next("chatm", static it => (string?)it["msg"] == "Tobin is busy with a duel.");
        Assert.Contains(await nora.Within(6000), it => (string?)it["Cmd"] == "Attack" && (string?)it["Caster"] == rival);
        nora.Send("tKill", rival);
        Assert.Equal(rival, (string?)(await nora.Next("entityDeath"))["targetString"]);
        await Reads("StaffNora has won the duel against Tobin.");
        await nora.Next("taskUpdate", static t => (int)t["TaskID"]! == 24);
        Assert.Equal("Enter", (string?)(await nora.Next("CellMove", static m => (string?)m["unm"] == "Tobin"))["Frame"]);

        await Begin();
        nora.Send("moveToCell", "Lane", "Spawn", "tallowby");
        await Reads("StaffNora has left the duel, so Tobin has won.");
    }

    [Fact]
    public async Task Staff_can_move_people_and_others_cannot()
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("GetMapSpawns");
        var pad = (JObject)(await nora.Next("MapPadData"))["padData"]!["1"]!;
        Assert.Equal("Marla", (string?)pad["NPCData"]![0]!["Name"]);
        pad["X"] = 12.5;
        nora.Send("SavePad", "1", pad.ToString());
        Assert.True((bool)(await nora.Next("EditResponse"))["success"]!);
        async Task<JToken?> Stands()
        {
            nora.Send("reloadmap", "tallowby");
            return (await nora.Next("reloadmap"))["data"]!["monBranch"]!.FirstOrDefault(static m => (int)m["MonMapID"]! == 1);
        }
        Assert.Equal(12.5f, (float)(await Stands())!["x"]!);

        // Another monster stands there once it may leave the staff's servers, and the first one has no chance any more.
        nora.Send("AddMon", "101", "1");
        nora.Send("cmd", "dbname", "101", "1", "0", "Old", "Moss");
        nora.Send("cmd", "dbsize", "101", "1", "0", "0.5", "2");
        nora.Send("cmd", "dbspawnchance", "201", "1", "0", "0");
        await nora.Next("EditResponse");
        Assert.DoesNotContain(await nora.Within(300), static m => (string?)m["Cmd"] == "EditResponse");
        Assert.Null(await Stands());
        pad["X"] = "far";
        nora.Send("SavePad", "1", pad.ToString());
        Assert.Equal("That pad stands nowhere.", (string?)(await nora.Next("EditResponse"))["msg"]);
        nora.Send("cmd", "dbstaff", "101", "1", "0", "0");
        Assert.True((bool)(await nora.Next("EditResponse"))["success"]!);
        var moss = (await Stands())!;
        Assert.Equal((101, "Old Moss", 0.5f), ((int)moss["ID"]!, (string?)moss["strMonName"], (float)moss["Scale"]!));

        using var finn = await new RawPlayer(host, "Finn").Arrive();
        finn.Send("GetMapSpawns");
        finn.Send("sfInit");
        finn.Send("tKill", "m:1");
        finn.Send("cmd", "gold", "1000");
        Assert.DoesNotContain(await finn.Within(300),
            m => (string?)m["Cmd"] is "MapPadData" or "sfInit" or "rewardPlayer" or "entityDeath");

        // Wherever players stand when a map loads again, they still stand there afterwards.
        finn.Send("mv", "3", "-7", "0", "0");
        await nora.Next("movement", static m => (float)m["position"]!["x"]! == 3);
        nora.Send("reloadmap", "tallowby");
        await finn.Next("reloadmap");
        finn.Send("moveToCell", "Enter", "Spawn", "tallowby");
        await nora.Next("CellMove", static m => (string?)m["unm"] == "Finn" && (float)m["x"]! == 3);
    }

    public void Dispose()
    {
        host.Dispose();
        lock (log) Assert.DoesNotContain(log, line => line.Contains("Something failed"));
    }

    [Fact]
    public async Task Each_party_has_the_Wickworks_to_itself_and_what_falls_there_stays_down()
    {
        using var nora = await new RawPlayer(host, "Staff Nora").Arrive();
        using var finn = await new RawPlayer(host, "Finn").Arrive();
        using var ida = await new RawPlayer(host, "Ida").Arrive();
        nora.Send("pi", "Finn");
        await finn.Next("pi");
        finn.Send("pa", $"{nora.Uid}");
        await finn.Next("pa");

        var ways = new Dictionary<RawPlayer, string>();
        async Task<(int Others, bool WardenStands)> Enter(RawPlayer player)
        {
            player.Send("tfer", "", "wickworks", "0", "R1-2", "Spawn");
            var area = await player.Next("AreaJoin", static it => (string?)it["strMapName"] == "wickworks");
            await player.ToCell("R1-2");
            ways[player] = (string)area["PrefabName"]!;
            return (area["uoBranch"]!.Count(), (int)area["monBranch"]!.First(static it => (int)it["MonMapID"]! == 6)["intState"]! > 0);
        }

        Assert.Equal((0, true), await Enter(nora));
        nora.Send("tKill", "m:6");
        await nora.Next("entityDeath");
        await nora.Within(200_000);
        Assert.Equal((1, false), await Enter(finn));
        Assert.Equal((0, true), await Enter(ida));

        // The copy stays with the party when its leader goes, and he begins anew.
        ida.Send("pi", "Finn");
        await ida.Next("chatm", static line => (string?)line["msg"] == "Finn is in a party already.");
        nora.Send("pi", "Ida");
        await ida.Next("pi");
        ida.Send("pa", $"{nora.Uid}");
        await ida.Next("pa");
        nora.Send("pl");
        await nora.Next("pr");
        nora.Send("tfer", "", "tallowby", "0", "Enter", "Spawn");
        await nora.Next("AreaJoin");
        string first = ways[nora];
        Assert.Equal((0, true), await Enter(nora));
        Assert.Equal((1, false), await Enter(ida));
        Assert.Equal((first, first), (ways[finn], ways[ida]));
        Assert.NotEqual(first, ways[nora]);

        // Whoever loses the connection comes back to the same way, or to the beginning of another one.
        finn.Dispose();
        using var again = new RawPlayer(host, "Finn");
        Assert.Equal((first, "R1-2"), await Return(again));
        again.Dispose();
        ida.Send("tfer", "", "tallowby", "0", "Enter", "Spawn");
        await ida.Next("AreaJoin");
        ida.Send("tfer", "", "wickworks", "0", "Enter", "Spawn");
        string next = (string)(await ida.Next("AreaJoin"))["PrefabName"]!;
        Assert.NotEqual(first, next);
        using var late = new RawPlayer(host, "Finn");
        Assert.Equal((next, "Enter"), await Return(late));

        static async Task<(string?, string?)> Return(RawPlayer player)
        {
            await player.SignIn();
            player.Send("firstJoin");
            var area = await player.Next("AreaJoin");
            return ((string?)area["PrefabName"], (string?)area["Frame"]);
        }
    }
}
