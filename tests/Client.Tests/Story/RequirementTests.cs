/*
 * Tests the conditions that quests and dialogs put on a player: reading them from JSON, judging
 * them, and writing them again. The constructor builds a player and fills the shared Entity and
 * quest state, and the rows of the table are chosen to fit exactly these values, so a change to
 * one calls for a look at the other. A reflection test keeps the table complete, and the last
 * tests cover unreadable input and sets of several requirements.
 */
using Everglow.Core;
using Everglow.Entities;
using Everglow.Story;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Story;

public sealed class RequirementTests
{
    /// <summary>
    /// Passed to each requirement, while items, gold and quests are looked up in the static state
    /// that the constructor sets.
    /// </summary>
    readonly Player player;

    /// <summary>A member of level 10 with the keys of staff, who wears a sword and knows a few quests.</summary>
    public RequirementTests()
    {
        player = new(new ComUserData { uid = 7, Name = "Rowan", strGender = "M", intLevel = 10, intAccessLevel = 30, iUpgDays = 5,
            strFrame = "Lane", customization = new() { HairID = 12 } });
        Entity.myPlayerData = new()
        {
            Info = Wire.Read<PlayerInfo>("""{"Gold":99,"Coins":20,"ActivationFlag":5,"Buyer":true,"OH":1,"achievements":{"ip1":5}}"""),
            playerInventory = new([new() { ID = 1, Quantity = 7 },
                new() { ID = 2, Quantity = 1, Equipped = true, EquipSpot = EquipSpots.Weapon }]),
        };
        // The class item carries its class in Meta and its rank in Quantity, which is why ClassID
        // 11 with rank 250 is met.
        Entity.myPlayerData.playerInventory.InitClassItems([new() { ID = 3, Quantity = 250, EquipSpot = EquipSpots.Class, Meta = "11" }]);
        new ResponseQuestData
        {
            quests = [new() { QuestID = 8,
                turnin = [new() { QOID = 80, Quantity = 2, QOType = QuestObjectiveType.Killcount }, new() { QOID = 81, Quantity = 9 }] }],
            questsCopmlete = [0b10, 0], questsAccepted = [8],
            questObjectives = [new() { ID = 80, QuestID = 8, Quantity = 2 }, new() { ID = 81, QuestID = 8, Quantity = 3 }],
        }.Execute();
    }

    /// <summary>
    /// With Operator 3 the level 10 is not met by 10 but by 11, as with "less than". Item is met
    /// under the same operator with 7 held and 5 wanted, so the operator does not mean the same for
    /// all kinds. An unknown operator such as 99 is not met. Gender and cell depend on capital
    /// letters, while the linked game 'oh' finds the key OH.
    /// </summary>
    [Theory]
    [InlineData("Level", "'Level':10", true)]
    [InlineData("Level", "'Level':10,'Operator':3", false)]
    [InlineData("Level", "'Level':11,'Operator':3", true)]
    [InlineData("Level", "'Level':10,'Operator':6", false)]
    [InlineData("Level", "'Level':10,'Operator':99", false)]
    [InlineData("AccessLevel", "'Level':31,'Operator':3", false)]
    [InlineData("ConfirmedEmail", "'Flag':true", true)]
    [InlineData("Member", "'Flag':false", false)]
    [InlineData("Buyer", "'Flag':true", true)]
    [InlineData("LinkedGame", "'Game':'oh'", true)]
    [InlineData("LinkedGame", "'Game':'vyn'", false)]
    [InlineData("Achievement", "'Ach':'ip1','Index':2", true)]
    [InlineData("NotAch", "'Ach':'ip1','Index':1", true)]
    [InlineData("Random", "'randVal':99", true)]
    [InlineData("Random", "'randVal':-1", false)]
    [InlineData("RequirementHair", "'HairID':12", true)]
    [InlineData("RequirementGender", "'Gender':'Male'", true)]
    [InlineData("RequirementGender", "'Gender':'male'", false)]
    [InlineData("Gold", "'GoldVal':100,'Operator':3", true)]
    [InlineData("GMReq", "'GMVal':21", false)]
    [InlineData("Faction", "'FactionID':3,'Rank':900", false)]
    [InlineData("HasItem", "'ItemID':3", true)]
    [InlineData("Item", "'ID':1,'Qty':5,'Operator':3", true)]
    [InlineData("Item", "'ID':1,'Qty':8", false)]
    [InlineData("Equipped", "'ItemID':2", true)]
    [InlineData("NotEquipped", "'ItemID':1", true)]
    [InlineData("ClRank", "'ClassID':11,'Rank':250", true)]
    [InlineData("NotClass", "'ClassID':11", false)]
    [InlineData("QIP", "'QuestID':8", true)]
    [InlineData("QNA", "'QuestID':9", true)]
    [InlineData("Quest", "'QuestID':9", true)]
    [InlineData("QNC", "'QuestID':8", true)]
    [InlineData("QuestOrObjective", "'QuestID':9", true)]
    [InlineData("QOC", "'QuestID':8,'QOID':80", true)]
    [InlineData("QNO", "'QuestID':8,'QOID':81", true)]
    [InlineData("curQuest", "'QuestID':8", false)]
    [InlineData("CurrentMap", "'MapID':1", false)]
    [InlineData("CurrentCell", "'Cell':'Lane'", true)]
    [InlineData("CurrentCell", "'Cell':'lane'", false)]
    [InlineData("CurrentServer", "'ServerName':'No such'", false)]
    [InlineData("MonTransform", "'MonID':1", false)]
    [InlineData("RequirementHome", "'HomeTownID':1", false)]
    [InlineData("WarProg", "'WarID':1,'WarPct':5", false)]
    [InlineData("SpawnPad", "'PadID':1", false)]
    [InlineData("Monster", "'MonID':1", false)]
    public void Each_kind_tests_its_rule_and_survives_being_written(string type, string values, bool isMet)
    {
        // The common fields come first and the row's values are merged over them, so a row names
        // an Operator only when it differs from 0. Json.NET accepts the single quotes.
        var json = JObject.Parse($"{{'Type':'{type}','Operator':0,'FailMessage':null}}");
        json.Merge(JObject.Parse($"{{{values}}}"));
        var requirement = RequirementBase.CreateRequirement(json)!;
        // A FailMessage of null reads as an empty text.
        Assert.Equal((isMet, ""), (requirement.hasRequirement(player), requirement.failMessage()));
        // Compares what was written with what is written after reading it back, not with the row's
        // JSON, which may lack fields that Serialize adds.
        Assert.True(JToken.DeepEquals(requirement.Serialize(), RequirementBase.CreateRequirement(requirement.Serialize())!.Serialize()));
    }

    [Fact]
    public void Every_kind_stands_in_the_table()
    {
        // Takes the first argument of each InlineData above. They form one params array, so that
        // argument is the first element of the collection, not a constructor argument of its own.
        var tested = typeof(RequirementTests).GetMethod(nameof(Each_kind_tests_its_rule_and_survives_being_written))!
            .GetCustomAttributesData()
            .Where(static data => data.AttributeType == typeof(InlineDataAttribute))
            .Select(static data =>
                (string)((IReadOnlyCollection<System.Reflection.CustomAttributeTypedArgument>)data.ConstructorArguments[0].Value!).First().Value!);
        // A kind without a row fails here, so a new requirement needs a row in the table. A row
        // with an unknown kind would not be noticed by this check.
        Assert.Empty(RequirementBase.Kinds.Except(tested));
    }

    [Fact]
    public void What_cannot_be_read_is_not_met_and_what_nobody_knows_is_left_out()
    {
        Requirements All(string json) => Requirements.CreateRequirements(JArray.Parse(json));
        // 'level' in small letters is no known kind. It is left out, and the empty set that
        // remains is met.
        Assert.True(All("[{'Type':'level'}]").hasRequirements());
        Assert.Empty(All("[{'Type':'level'}]"));
        // A known kind with a missing or unreadable value stays in the set and is not met; leaving
        // it out would open what it should lock.
        Assert.False(All("[{'Type':'Level','Operator':0,'FailMessage':''}]").hasRequirements(player));
        Assert.False(All("[{'Type':'Level','Operator':0,'FailMessage':'','Level':'high'}]").hasRequirements(player));
        // A message given as a number becomes text.
        Assert.Equal("5", RequirementBase.CreateRequirement(JObject.Parse("{'Type':'Level','Operator':0,'FailMessage':5,'Level':99}"))!
            .failMessage());
        // Operators may also come as a sign or a name: 10 >= 10 holds, 10 less than 10 does not.
        var symbol = RequirementBase.CreateRequirement(new RequirementData { Type = "Level", Level = 10, Operator = ">=" });
        var name = RequirementBase.CreateRequirement(new RequirementData { Type = "Level", Level = 10, Operator = "LessThan" });
        Assert.Equal((true, false), (symbol!.hasRequirement(player), name!.hasRequirement(player)));
    }

    [Fact]
    public void A_set_wants_all_or_one()
    {
        // Level 10 meets RequirementLevel(1), so without an operator a level is a minimum and not
        // an exact value.
        Requirement met = new RequirementLevel(1), unmet = new RequirementLevel(99, "Too young");
        // An empty set that wants all is met, and an empty one that wants any is not.
        Assert.Equal((true, false), (new Requirements().hasRequirements(player), new Requirements(false).hasRequirements(player)));
        // The same object is added twice but held once. That gives Count 2 and one of two met, 50
        // percent.
        var (all, one) = (new Requirements { met, unmet, unmet }, new Requirements(false) { unmet, met });
        Assert.Equal((false, true, 2, 50, "Too young"),
            (all.hasRequirements(player), one.hasRequirements(player), all.Count, all.getRequirementPercentage(player),
                all.FirstUnmet(player)!.failMessage()));
    }
}
