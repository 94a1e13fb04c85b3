using System.Text;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Forge;
using Everglow.Houses;
using Everglow.Items;
using Everglow.Looks;
using Everglow.Skills;
using Everglow.Social;
using Everglow.Staff;
using Everglow.Start;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Core;

public sealed class WireTests
{
    static readonly InventoryItem Sword = new() { ID = 7, LootID = 3 };

    /// <summary>Every request with its command and parameters, as the server expects them.</summary>
    public static TheoryData<Request, string> Requests => new()
    {
        { new Request("x", []), "x []" },
        { new RequestFirstJoin(), "firstJoin []" },
        { new RequestLoadUser(), "LoadUser []" },
        { new RequestChangeColor(1, 2, 3, 4, 5, 6, 7), "changeColor [1,2,3,4,5,6,7]" },
        { new RequestGenderSwap(), "genderSwap" },
        { new RequestGetClassSkills(9), "getClassSkills [9]" },
        { new RequestGetPlayerTitles(), "getPlayerTitles" },
        { new RequestSavePlayerTitle("Hero"), "savePlayerTitle [Hero]" },
        { new RequestSavePortrait(4), "savePortrait [4]" },
        { new RequestSavePrefs("Duel", true), "savePrefs [Duel,True]" },
        { new RequestSavePrefs("Duel", false), "savePrefs [Duel,False]" },
        { new RequestSaveCustomization(["a"]), "SaveCustom [a]" },
        { new RequestGetDailyRewards(), "getDailyRewards []" },
        { new RequestClaimDailyReward(), "claimDailyReward []" },
        { new RequestMovement(new(1.5f, -2), new(0, 1)), "mv [1.5,-2,0,1]" },
        { new RequestStopWalk(), "stopWalk" },
        { new RequestMoveToArea("me", "town", "1", "Square", "Spawn"), "tfer [me,town,1,Square,Spawn]" },
        { new RequestMoveOK(), "MoveOK" },
        { new RequestMoveTargets([]), "mvtgt []" },
        { new RequestGoToPlayer("you"), "GoToPlayer [you]" },
        { new RequestSummonInvite("you"), "si [you]" },
        { new RequestSummonAccept(5), "sa [5]" },
        { new RequestSummonDecline(5), "sd [5]" },
        { new RequestHouse(), "house []" },
        { new RequestHouse("you"), "house [you]" },
        { new RequestHouseSave(5, "Room", "x"), "housesave [5,Room,x]" },
        { new RequestMachineInteraction(5, "Lever"), "machineInteract [5,Lever]" },
        { new RequestMapCapture("g", "f"), "mapCapture [g,f]" },
        { new RequestGenerateStatue(), "generateStatue []" },
        { new RequestRandomStatues(1, ["a", "b"], [8, 9]), "getRandomStatues [1,2,a,b,8,9]" },
        { new RequestJoin("join", "town"), "cmd [join,town]" },
        { new RequestGar(2, null), "gar [2,]" },
        { new RequestAttackInput(["2", "ctx", "__inputcancel__"]), "gai [2,ctx,__inputcancel__]" },
        { new RequestAttackStream(["1"]), "gas [1]" },
        { new RequestStartCharge(1, "m:4"), "startCharge [1,m:4]" },
        { new RequestCancelCharge(1), "cancelCharge [1]" },
        { new RequestImpact(3), "gimp [3]" },
        { new RequestImpact(3, "m:4"), "gimp [3,m:4]" },
        { new RequestMonHit("m:4", "TileSafe", true), "gmah [m:4,TileSafe,1]" },
        { new RequestMonHit("m:4", "TileSafe", false), "gmah [m:4,TileSafe]" },
        { new RequestMonHit("m:4", "HitStream", 0), "gmah [m:4,HitStream,1]" },
        { new RequestMonHit("m:4", "HitStream", 1), "gmah [m:4,HitStream]" },
        { new RequestMonHit("m:4", "HitStream", 3), "gmah [m:4,HitStream,0,3]" },
        { new RequestPlayerHit("key", ["m:1", "m:2"]), "pmah [key,m:1,m:2]" },
        { new RequestKillTarget("m:4"), "tKill [m:4]" },
        { new RequestUseSpellstone(5, "p:1"), "useSpellstone [5,p:1]" },
        { new RequestSetSpellstoneQuickslot(5), "setSpellstoneQuickslot [5]" },
        { new RequestApplyTrait(1, 2, new(3, 4)), "applyTrait [1,2,3,4]" },
        { new RequestRemoveTrait(1, new(2, 3)), "removeTrait [1,2,3]" },
        { new RequestHitboxes(), "hitboxes []" },
        { new RequestHate(false), "hate [0]" },
        { new RequestResPlayerTimed(1), "resPlayerTimed [1]" },
        { new RequestGetDrop(Sword), "getDrop [7,3] ItemID=7 LootID=3" },
        { new RequestGetDrop([Sword, Sword]), "getDrops [7,3,7,3]" },
        { new RequestDiscardDrop(Sword), "discardDrop [7,3] ItemID=7 LootID=3" },
        { new RequestPickupCollect(6), "pickupCollect [6]" },
        { new RequestLoadShop(1), "loadShop [1]" },
        { new RequestLoadShop(1, 2), "loadShop [1,2]" },
        { new RequestLoadHairShop("x"), "loadHairShop [x]" },
        { new RequestBuyItem(1, 2, 3), "buyItem [1,2,3]" },
        { new RequestSellItem(1, 2), "sellItem [1,2]" },
        { new RequestLoadBank(), "loadBank" },
        { new RequestBankToInv(1), "bankToInv [1]" },
        { new RequestInvToBank(1), "bankFromInv [1]" },
        { new RequestBankSwap(1, 2), "bankSwapInv [1,2]" },
        { new RequestEquipItem(1), "equipItem [1]" },
        { new RequestUnequipItem(1), "unequipItem [1]" },
        { new RequestEquipBest(), "equipBest []" },
        { new RequestGetEquip(), "getEquip []" },
        { new RequestRemoveItem(1, 2), "removeItem [1,2]" },
        { new RequestItemQuery(1), "itemQuery [1]" },
        { new RequestItemSponsors(1), "getItemSponsors [1]" },
        { new RequestBulkOperation(true), "bulkOperation [1] IsLootAll=true" },
        { new RequestBulkOperation(false), "bulkOperation [0]" },
        { new RequestBulkOperation(), "bulkOperation" },
        { new RequestBuyGem(1, 2, 3), "buyGem [1,2,3]" },
        { new RequestEquipPattern(1, 2, 3), "equipPattern [1,2,3]" },
        { new RequestItemDefaultPattern(1), "itemdefaultpattern [1]" },
        { new RequestUpgradePattern(new(1, 2)), "upgradePattern [1,2]" },
        { new RequestTransferPatternUpgrade(new(1, 2), new(3, 4)), "transferPatternUpgrade [1,2,3,4]" },
        { new RequestRerollPattern(new(1, 2)), "rerollPattern [1,2]" },
        { new RequestRerollPatternChoice(new(1, 2), true), "rerollPatternChoice [1,2,1]" },
        { new RequestDustPattern(1, 2), "dustPattern [1,2]" },
        { new RequestEquipEnh(RequestEquipEnh.enhType.Mage, 1, 2), "equipEnh [3,1,2]" },
        { new RequestRemoveEnh(1), "removeEnh [1]" },
        { new RequestLootEnh(1), "getenhloot [1]" },
        { new RequestDustEnh(1), "dustenhloot [1]" },
        { new RequestGetQuests([1, 2]), "getQuests [1,2]" },
        { new RequestQuestAccept(1), "acceptQuest [1]" },
        { new RequestTryQuestComplete(1), "tryQuestComplete [1]" },
        { new RequestTryQuestComplete(1, 0), "tryQuestComplete [1,0]" },
        { new RequestAbandonQuest("1"), "qabandon [1]" },
        { new RequestTrackQuest(0), "trackQuest [0]" },
        { new RequestObjective("12"), "qobjective [12]" },
        { new RequestResetSaga("1"), "resetsaga [1]" },
        { new RequestGetApop(4), "getApop [4]" },
        { new RequestGetApop([4, 5]), "getApop [4,5]" },
        { new RequestOpenApopQO(4, 0), "openApopQO [4,0] ApopID=4" },
        { new RequestOpenApopQO(4, 5, 6), "openApopQO [4,5,6] ApopID=4 MonMapID=5" },
        { new RequestGetDialog(1), "getDialog [1]" },
        { new RequestGetCutscene(1), "getCutscene [1]" },
        { new RequestWatchCutscene(1), "watchCutscene [1]" },
        { new RequestGetTasks(), "getTasks []" },
        { new RequestClaimTask(1), "claimTask [1]" },
        { new RequestChat("hi", "zone"), "message [hi,zone]" },
        { RequestChat.CreateWhisper(["hi", "there"], new() { Name = "you" })!, "message [hi there,whisper,you]" },
        { RequestChat.CreateWhisper(["To", "Old", "Oak:", "hi"], new() { Name = "old oak" })!, "message [hi,whisper,old oak]" },
        { RequestChat.CreatePartyChat(["/p", "hi", "there"]), "message [hi there ,party]" },
        { new RequestCmd("boost", ["/boost", "2", "x"]), "cmd [boost,2,x]" },
        { new RequestCmd("boost", ["/boost"]), "cmd [boost]" },
        { new RequestEmote("wave"), "emotea [wave]" },
        { new RequestPartyInvite("you"), "pi [you]" },
        { new RequestPartyAccept(1), "pa [1]" },
        { new RequestPartyDecline(1), "pd [1]" },
        { new RequestPartyLeave(), "pl" },
        { new RequestParty("pk", "you"), "pk [you]" },
        { new RequestGuildCreate(["/gc", "The", "Standing"]), "gc [The Standing]" },
        { new RequestGuildCreate(["/gc"]), "" },
        { new RequestGuildInvite("you", "gia"), "gia [you]" },
        { new RequestGuildPromote(1), "gp [1]" },
        { new RequestGuildDemote(1), "gd [1]" },
        { new RequestGuildKick(1), "gk [1]" },
        { new RequestGuildMOTD("hi"), "gmotd [hi]" },
        { new RequestFriendInvite("you"), "requestFriend [you]" },
        { new RequestFriendAccept("you"), "addFriend [you]" },
        { new RequestFriendDecline("you"), "declineFriend [you]" },
        { new RequestFriendDelete(new() { ID = 1 }), "deleteFriend [1]" },
        { new RequestInspectPlayer(1), "inspectPlayer [1]" },
        { new RequestGetMapSapwns(), "GetMapSpawns" },
        { new RequestAddNewPad("{}"), "AddNewPad [{}]" },
        { new RequestSavePad(1, "{}"), "SavePad [1,{}]" },
        { new RequestAddMonToPad("1", 2), "AddMon [1,2]" },
        { new RequestMonsterEdit("dbname", 1, 2, Entity.Direction.Right, "Old Oak"), "cmd [dbname,1,2,1,Old Oak]" },
        { new RequestMonDelete("1", "2"), "monDelete [1,2]" },
        { new RequestMonDelete("2"), "padDelete [2]" },
        { new RequestGetMonDrops(1), "getMonDrops [1]" },
        { new RequestSpawnMob(1, 2.5f, 3), "spawnMob [1,2.5,3]" },
        { new RequestSpawnMapMob("1", 2, 3), "spawnMapMob [1,2,3]" },
        { new RequestMonBranch(1), "getMonBranch [1]" },
        { new RequestMonSpawn(1), "" },
        { new RequestMonReq(["a", "b"]), "gmai [a,b]" },
        { new requestClearQuest(), "clearquest []" },
        { new requestClearQuest("12"), "clearquest [12]" },
        { new requestClearItem("x"), "clearitem [x]" },
        { new requestClearApop("x"), "clearapop [x]" },
        { new requestQuestReset("123456789"), "cqstatus [123456789]" },
        { new requestReloadMap("town"), "reloadmap [town]" },
        { new RequestSkillForgeInit(), "sfInit" },
        { new RequestSkillForgeNew(1, new(Skill.ActionType.Hold, "n", "d", "i", "[]", "{}"), 2), "sfNew [1,3,n,d,i,2,[],{}]" },
        { new RequestSkillForgeNewLib(new(Skill.ActionType.Auto, "n", "d", "i", "[]", "{}")), "sfNewLib [1,n,d,i,[],{}]" },
        { new RequestSkillForgeSave(1, 2, 3, 4, new(Skill.ActionType.Flex, "n", "d", "i", "[]", "{}")), "sfSave [1,2,3,4,2,n,d,i,[],{}]" },
        { new RequestSkillForgeEdit(4, new(Skill.ActionType.Repeat, "n", "d", "i", "[]", "{}")), "sfEdit [4,6,n,d,i,[],{}]" },
        { new RequestSkillForgeClone(1, 2), "sfClone [1,2]" },
        { new RequestSkillForgeLink(1, 2), "sfLink [1,2]" },
        { new RequestSkillForgeDelete(1, 2), "sfDel [1,2]" },
    };

    [Theory]
    [MemberData(nameof(Requests))]
    public void A_request_carries_its_command_and_parameters_in_order(Request request, string wanted)
    {
        var json = Newtonsoft.Json.Linq.JObject.Parse(Wire.Write(request));
        var text = new StringBuilder((string?)json["Cmd"]);
        if (json["Params"] is { } parameters) text.Append($" [{string.Join(",", parameters)}]");
        foreach (var member in json.Properties().Where(member => member.Name is not ("Cmd" or "Params")).OrderBy(member => member.Name))
            text.Append($" {member.Name}={member.Value.ToString(Newtonsoft.Json.Formatting.None)}");
        Assert.Equal(wanted, text.ToString());
    }

    [Fact]
    public void A_name_is_no_longer_than_names_are()
    {
        string endless = new('x', 900_000);
        var line = (ResponseChat)Wire.Read($$"""{"Cmd":"chatm","Name":"{{endless}}","tName":"{{endless}}","msg":"{{endless}}"}""",
            typeof(ResponseChat))!;
        Assert.Equal((500, 500, 900_000), (line.Name!.Length, line.tName!.Length, line.msg!.Length));
    }

    [Fact]
    public void Every_request_class_is_in_this_table()
    {
        var held = Requests.Select(row => row[0].GetType()).ToHashSet();
        var all = typeof(Request).Assembly.GetTypes().Where(type => !type.IsAbstract && type.IsSubclassOf(typeof(Request)));
        // These have tests of their own.
        Assert.Equal([typeof(RequestClear), typeof(requestKillMap), typeof(RequestLogin), typeof(RequestMoveToCell)],
            all.Except(held).OrderBy(type => type.Name.ToLowerInvariant()));
    }

    [Fact]
    public void Requests_for_staff_are_refused_to_other_players()
    {
        Player.createMainPlayer(new() { uid = 7, Name = "Hero", intAccessLevel = 30 });
        Assert.Equal(["x"], new RequestClear(["/clear", "item", "x"]).Params!);
        Assert.Throws<ArgumentException>(() => new RequestClear(["/clear"]));
        Assert.Throws<InvalidOperationException>(() => new requestKillMap("town"));
        Player.createMainPlayer(new() { uid = 7, Name = "Hero", intAccessLevel = 100 });
        Assert.Equal(["town"], new requestKillMap("town").Params!);
        Assert.Throws<ArgumentException>(() => new requestKillMap(""));
        Entity.clearEntities();
        Assert.Throws<InvalidOperationException>(() => new RequestClear(["/clear", "item", "x"]));
    }

    [Fact]
    public void A_movement_request_contains_footprint_and_facing_if_they_are_known()
    {
        string Tell() => string.Join(",", new RequestMovement(new(1.5f, 2), new(0, 1)).Params!);
        var combat = new SceneObject("Combat").Add<Combat>();
        combat.mapHasGeometry = true;
        Assert.Equal("1.5,2,0,1", Tell());
        Player.createMainPlayer(new() { uid = 7, Name = "Hero", intState = (int)Entity.State.Alive });
        Assert.Equal("1.5,2,0,1,0,0", Tell());
        Assert.Equal((1.5f, 2f), (Entity.mainPlayer!.X, Entity.mainPlayer.Y));
        Entity.mainPlayer.init();
        Entity.mainPlayer.getGameObject()!.Transform.Position = new(3, 4, 0);
        Entity.mainPlayer.getGameObject()!.Transform.Scale = new(-1, 1, 1);
        Assert.Equal("1.5,2,0,1,3,4,-1", Tell());
        Assert.Equal(["p:7", "3", "4"], new RequestMoveTargets([Entity.mainPlayer]).Params!);
        combat.mapHasGeometry = false;
        Assert.Equal("1.5,2,0,1,-1", Tell());
        Assert.Equal(["Square", "Spawn", Area.currentArea?.mapName ?? ""], new RequestMoveToCell("Square", "Spawn").Params!);
        Assert.Equal(["2", "p:7"], new RequestGar(2, Entity.mainPlayer).Params!);
        Entity.mainPlayer.currentState = Entity.State.Dead;
        Assert.Equal(["2", ""], new RequestGar(2, Entity.mainPlayer).Params!);
        Entity.clearEntities();
    }

    [Fact]
    public void A_whisper_needs_a_player_and_a_text()
    {
        var target = RequestChat.getWhisperTarget(["/w", "\"Dark", "Knight\"", "hi"])!;
        Assert.Equal(("Dark Knight", 3), (target.Name, target.startIndex));
        Assert.Null(RequestChat.getWhisperTarget(["/w", "\"Dark", "Knight", "hi"]));
        Assert.Null(RequestChat.getWhisperTarget(["/w"]));
        Assert.Null(RequestChat.CreateWhisper(["hi"], null));
        Assert.Null(RequestChat.CreateWhisper(["To", "Dark", "Knight:"], target));
        Assert.Null(RequestChat.CreateWhisper([" "], target));
    }

    [Fact]
    public void A_guild_message_needs_a_guild()
    {
        var told = new List<string>();
        void Hear(ResponseChat line) => told.Add($"{line.channel}: {line.msg}");
        ResponseChat.ChatUpdate.Add(Hear);
        Entity.myPlayerData = new() { Info = new() };
        Assert.Null(RequestChat.CreateGuildChat(["/g", "hi"]));
        Entity.myPlayerData.Info!.guild = new();
        Assert.Equal(["hi ", "guild"], RequestChat.CreateGuildChat(["/g", "hi"])!.Params!);
        ResponseChat.ChatUpdate.Remove(Hear);
        Entity.myPlayerData = new();
        Assert.Equal(["warning: You are not in a guild."], told);
    }

    [Fact]
    public void Clear_requests_are_made_by_name()
    {
        var factory = new clearFactory { constructors = { ["item"] = words => new requestClearItem(words) } };
        Assert.Equal(["4"], factory.CreateMessage("item", ["4"])!.Params!);
        Assert.Null(factory.CreateMessage("apop", ["4"]));
    }

    [Fact]
    public void The_skill_editors_tables_follow_the_servers_responses()
    {
        var told = new List<int>();
        CharacterClass.OnSuccess.Add(told.Add);
        void Play(string json)
        {
            byte[] message = Encoding.UTF8.GetBytes(json);
            Wire.Read(message, ResponseTypes.Get(Wire.CommandOf(message))!)!.Execute();
        }
        ResponseTypes.Generate();
        Play("""{"Cmd":"sfInit","classes":{"Mage":{"ID":4,"Skills":{"2":40}}}}""");
        Assert.Empty(CharacterClass.AllSkills!);
        Play("""{"Cmd":"sfUpdate","Name":"Mage","OldSlot":2,"Slot":5,"Skill":40,"Data":{"ID":40,"Name":"Spark","Action":3,"Data":[{"Name":"Damage"}],"CooldownFlat":true}}""");
        Play("""{"Cmd":"sfClone","Name":"Mage","Slot":1,"Skill":41,"Copy":40}""");
        Play("""{"Cmd":"sfLink","Name":"Mage","Slot":3,"Skill":-1}""");
        Play("""{"Cmd":"sfNew","Name":"Nobody","Slot":3,"Skill":42}""");
        Assert.Equal("""{"5":40,"1":41}""", SfClassSlots.Slots("Mage")!.ToString(Newtonsoft.Json.Formatting.None));
        var copy = CharacterClass.AllSkills![41];
        Assert.Equal((41, "Spark", Skill.ActionType.Hold, true, 1), (copy.ID, copy.Name, copy.Action, copy.CooldownFlat, copy.Data!.Count()));
        Play("""{"Cmd":"sfRemove","Name":"Mage","Slot":5}""");
        Assert.Single(SfClassSlots.Slots("Mage")!);
        Assert.Equal([40, 41, -1, 42, -1], told);
        CharacterClass.ClearStaticEvents();
    }

    [Fact]
    public void Requests_with_invalid_ids_are_not_sent()
    {
        Assert.Throws<ArgumentException>(() => new RequestObjective("1234567890"));
        Assert.Throws<ArgumentException>(() => new requestClearQuest("12", "x"));
        Assert.Throws<ArgumentException>(() => new requestQuestReset("1234567890"));
    }

    [Fact]
    public void Commands_find_their_classes()
    {
        ResponseTypes.Generate();
        foreach (var (command, type) in new[] { ("chatm", typeof(ResponseChat)), ("mKill", typeof(MonKill)),
            ("getCutscene", typeof(ResponseGetCinematic)) })
            Assert.Equal(type, ResponseTypes.Get(command));
        Assert.Null(ResponseTypes.Get("QuestObjective"));
        Assert.Null(ResponseTypes.Get("areajoin"));
    }

    [Theory]
    [InlineData("""{"Cmd":"movement","x":1}""", "movement")]
    [InlineData("""{"msg":"hi,Cmd:kicked,there","in":{"Cmd":"kicked"},"Cmd":"chatm"}""", "chatm")]
    [InlineData("""{"msg":"x"}""", "")]
    [InlineData("[]", "")]
    public void The_command_is_read_from_the_top_level_only(string json, string wanted) =>
        Assert.Equal(wanted, Wire.CommandOf(Encoding.UTF8.GetBytes(json)));

    [Fact]
    public void A_missing_member_gets_its_default_and_null_keeps_the_constructors_value()
    {
        T Read<T>(string json) where T : Response => (T)Wire.Read(json, typeof(T))!;
        Assert.Equal(1, Read<ResponseMovement>("{}").speed);
        Assert.Equal(0, Read<ResponseAddGoldXP>("{}").classID);
        Assert.True(Read<ResponseRewardPlayer>("{}").showGold);
        Assert.Equal(-1, Read<ResponseRewardPlayer>("{}").classID);
        Assert.True(Read<ResponseHateTable>("{}").on);
        Assert.False(Read<ResponseHateTable>("""{"on":false}""").on);
        Assert.Empty(Read<ResponseNewGuild>("""{"guild":{}}""").guild!.Users);
        var monster = Read<ResponseMonBranch>("""{"template":{}}""").template!;
        Assert.Equal((-1, "M"), (monster.SpawnCount, monster.Gender));
        var pad = Read<ResponseMapPadData>("""{"padData":{"4":{"NPCData":[{}]}}}""").padData![4].NPCData![0];
        Assert.Equal((-1, 100, -1), (pad.SpawnCount, pad.SpawnChance, pad.Behavior));
        var prefs = Read<ResponseInitPlayer>("""{"userPrefs":{"ShowCloak":null}}""").userPrefs!;
        Assert.Equal((false, true), (prefs.ShowHelm, prefs.ShowCloak));
        Assert.Equal([1, 2], Read<ResponseQuestData>("""{"questsCopmlete":[1,2]}""").questsCopmlete!);
        string deep = new string('[', 3000) + new string(']', 3000);
        var nodes = Read<ResponseAttack>($$"""{"Nodes":{{deep}}}""").Nodes;
        Assert.NotNull(nodes);
        var copying = new Thread(() => nodes.DeepClone().ToString(), 1 << 20);
        copying.Start();
        copying.Join();
    }

    [Theory]
    [InlineData("""{"monBranch":[{"ID":1},BAD,{"ID":3}]}""", """{"ID":2,"Level":"word"}""")]
    [InlineData("""{"monBranch":[{"ID":1},BAD,{"ID":3}]}""", """{"ID":2,"Level":"2.5","Name":"x","Bundle":{"ID":5}}""")]
    [InlineData("""{"monBranch":[{"ID":1},BAD,{"ID":3}]}""", """{"Bundle":{"ID":[[4]]},"ID":2}""")]
    [InlineData("""{"monBranch":[{"ID":1},BAD,{"ID":3}]}""", """{"ID":123456789012345678901234567890}""")]
    [InlineData("""{"monBranch":[{"ID":1},BAD,{"ID":3}]}""", """{"Name":{"first":["x"]},"ID":2}""")]
    [InlineData("""{"monBranch":[{"ID":1},BAD,{"ID":3}]}""", "null")]
    [InlineData("""{"monBranch":[{"ID":1},BAD,{"ID":3}]}""", "7")]
    [InlineData("""{"monBranch":[{"ID":1},BAD,{"ID":3}]}""", """[["x"],{}]""")]
    [InlineData("""{"monBranch":[{"ID":1},{"ID":3,"equippedItems":{"Weapon":BAD}}]}""", """{"ItemType":"Teapot"}""")]
    [InlineData("""{"monBranch":[{"ID":1},{"ID":3,"equippedItems":{"Weapon":BAD}}]}""", "null")]
    [InlineData("""{"monBranch":[{"ID":1},{"ID":3,"equippedItems":{"Nose":{"ID":4}}}]}""", "")]
    [InlineData("""{"monBranch":[{"ID":1},{"ID":3}],"QuestIDs":[BAD]}""", "\"x\"")]
    public void One_broken_record_of_a_list_is_left_out_and_the_rest_is_kept(string message, string bad)
    {
        var told = new List<string>();
        void Hear(LogLine line) => told.Add(line.Text);
        Complaints.Begin();
        Log.Written.Add(Hear);
        var area = (ResponseAreaJoin)Wire.Read(message.Replace("BAD", bad)[..^1] + ""","areaName":"town"}""", typeof(ResponseAreaJoin))!;
        Log.Written.Remove(Hear);
        Assert.Equal([1, 3], area.monBranch!.Select(monster => monster.ID));
        Assert.Empty(area.monBranch![1].equippedItems ?? []);
        Assert.Empty(area.QuestIDs ?? []);
        Assert.Equal("town", area.areaName);
        Assert.Single(told);
    }

    [Theory]
    [InlineData("\"word\"")]
    [InlineData("{\"a\":[1,{}]}")]
    [InlineData("123456789012345678901234567890")]
    public void A_single_record_only_loses_its_broken_members(string bad)
    {
        var player =
            (ResponseInitPlayer)Wire.Read($$$"""{"user":{"uid":7,"intLevel":{{{bad}}},"Name":"Rowan"},"playerInfo":{"BagSlots":{{{bad}}},"Gold":4},"items":[]}""", typeof(ResponseInitPlayer))!;
        Assert.Equal((7, 0, "Rowan", 0, 4),
            (player.user!.uid, player.user.intLevel, player.user.Name, player.playerInfo!.BagSlots, player.playerInfo.Gold));
        Assert.NotNull(player.items);
    }

    [Theory]
    [InlineData("\"Actions\":{\"skillList\":7,\"particleList\":[\"x\"]}")]
    [InlineData("\"gemDustDiscount\":\"word\",\"items\":7,\"Actions\":{\"particleList\":[\"x\"]}")]
    public void Messages_that_lead_into_the_world_are_used_as_far_as_they_are_valid(string members)
    {
        var player = (ResponseInitPlayer)Wire.Read("{" + members + ",\"user\":{\"uid\":7}}", typeof(ResponseInitPlayer))!;
        Assert.Equal((7, "x"), (player.user!.uid, player.Actions!.particleList![0]));
    }

    [Theory]
    [InlineData("""{"monBranch":[{"ID":1},{"ID":""")]
    [InlineData("""{"monBranch":[{"ID":1},{"ID" 3}],"areaName":"x"}""")]
    [InlineData("""{"monBranch":[{"ID":1}}""")]
    [InlineData("""{"monBranch":[MANY{}]}""")]
    [InlineData("""{"monBranch":[BAD{}]}""")]
    public void Broken_and_endless_messages_are_refused_as_a_whole(string message)
    {
        string whole = message.Replace("MANY", string.Concat(Enumerable.Repeat("{},", 200_000))).Replace("BAD",
            string.Concat(Enumerable.Repeat("7,", 20_000)));
        Assert.ThrowsAny<Exception>(() => Wire.Read(whole, typeof(ResponseAreaJoin)));
    }

    [Fact]
    public void Endless_texts_are_cut() =>
        Assert.InRange(((ResponseNotify)Wire.Read($$"""{"msg":"{{new string('x', 3_000_000)}}"}""", typeof(ResponseNotify))!).msg!.Length,
            100_000, 1_000_000);

    [Theory]
    [InlineData("""{"Cmd":"movement","PlayerID":7,"position":{"x":1.5,"y":-2},"direction":{"x":1,"y":0},"speed":3}""")]
    [InlineData("""{ "direction": {"y": 1}, "PlayerID": 7, "Cmd": "movement" }""")]
    [InlineData("""{"Cmd":"movement","PlayerID":"7","position":null,"speed":null,"more":{"x":[1]}}""")]
    [InlineData("""{"Cmd":"movement","position":{"x":1,"z":2}}""")]
    public void The_quick_reader_for_movements_gives_the_same_result_as_the_usual_one(string json)
    {
        var quick = Wire.Read(Encoding.UTF8.GetBytes(json), typeof(ResponseMovement));
        var slow = Wire.Read(json, typeof(ResponseMovement));
        Assert.Equal(Newtonsoft.Json.JsonConvert.SerializeObject(slow), Newtonsoft.Json.JsonConvert.SerializeObject(quick));
    }

    [Fact]
    public void Messages_are_split_at_zero_bytes_however_they_arrive()
    {
        var found = new List<string>();
        var cutter = new MessageCutter(message => found.Add(Encoding.UTF8.GetString(message)), 8);
        foreach (string part in new[] { "\0ab\0c", "d", "\0", "123456789", "0\0ok\0", "x" }) cutter.Add(Encoding.UTF8.GetBytes(part));
        Assert.Equal(["", "ab", "cd", "ok"], found);
    }

    [Fact]
    public void The_log_contains_neither_the_login_key_nor_the_token()
    {
        Request.SKEY = "PROOF";
        var login = new RequestLogin("hero", "TOKEN");
        Request.SKEY = "";
        string json = Wire.Write(login), seen = Wire.Masked(login, json);
        Assert.Equal("""{"Cmd":"Login","Params":["PROOF","hero","TOKEN"]}""", json);
        Assert.Equal("""{"Cmd":"Login","Params":["***","hero","***"]}""", seen);
    }
}
