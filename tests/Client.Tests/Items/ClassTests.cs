using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.Client.Tests.Items;

/// <summary>The page of a class whose skills the server has not told yet.</summary>
public sealed class ClassTests : OnBareServer
{
    const string Bard = """{"ID":77,"Name":"Bard","ItemType":21,"EquipSpot":6,"Quantity":0,"CharItemID":9}""",
        Skills =
            """{"Cmd":"classSkills","ItemID":77,"skillList":{"3":{"nam":"Encore"},"1":{"nam":"Song"},"2":{"nam":"Joke","desc":"It is old."}},"passives":[{"id":1,"nam":"Voice"},{"id":2,"nam":"Fame","rank":4}]}""";

    public ClassTests()
    {
        game.Enter();
        Tell($$"""{"Cmd":"addItems","classItems":[{{Bard}}]}""");
        game.Do(static () => GameWindows.Open<UIClassMenu>());
        game.Do(static () => UIClassPreview.Open(Entity.myPlayerData.playerInventory[77]!));
    }

    static UIClassPreview Page => GameWindows.Find<UIClassPreview>()!;

    static List<ClassSkill> Rows
    {
        get
        {
            List<ClassSkill> rows = [];
            Page.skillsScroll.Object.GetAllBelow(rows, true);
            return rows;
        }
    }

    static string Names => string.Join(' ', Rows.Where(static row => row.Object.IsActive).Select(static row => row.title.Text));
    static IEnumerable<float> Passives => Rows.Skip(Page.skillEntries.Length).Select(static row => row.group.Alpha);

    [Fact]
    public void Skills_stand_in_the_order_of_their_keys_however_late_or_often_they_come()
    {
        TellAndWait(Skills.Replace("77", "78"));
        Assert.Equal("??? ??? ??? ??? ???", Names);
        game.Frames(260);                                // the answer is late
        game.Do(static () => UIClassPreview.Open(Entity.myPlayerData.playerInventory[77]!));
        game.Until(() => server.Times("getClassSkills") == 2, "the second request");
        TellAndWait(Skills, Skills);
        Assert.Equal("Song Joke Encore ??? ??? Voice Fame  <size=70%>(Rank 4)</size>", Names);

        game.Do(static () => UIClassPreview.Open(Entity.myPlayerData.playerInventory[77]!));
        Assert.Equal(2, server.Times("getClassSkills"));
        Assert.Equal([1, 0.4f], Passives);
        TellAndWait($$"""{"Cmd":"addItems","classItems":[{{Bard.Replace("\"Quantity\":0", "\"Quantity\":200")}}]}""");
        Assert.Equal([1, 1], Passives);
        Assert.Equal("Rank 4", Page.rankText.Text);
    }

    [Fact]
    public void A_class_without_skills_says_so()
    {
        TellAndWait("""{"Cmd":"classSkills","ItemID":77,"skillList":{}}""");
        Assert.Equal(("THIS CLASS IS NOT YET IMPLEMENTED.", false), (Page.overviewDesc.Text, Page.skillsTabButton.Interactable));
    }

    [Fact]
    public void Nobody_changes_class_in_a_fight()
    {
        game.Do(static () => Entity.mainPlayer!.currentState = Entity.State.Combat);
        game.Do(static () => UIGamepadNav.Press(Page.equipButton));
        Assert.Equal((0, "You can not change equipment in combat."), (server.Times("equipItem"), UIMessageBox.instance?.TextMessage.Text));
    }
}
