/*
 * Checks the quest rules without a server or a window. Each test puts answers such as
 * ResponseQuestData straight into effect with Execute and then reads the results from the shared
 * PlayerQuestData.Mine, Quests and Entity. That state is static, so a test first sets what it
 * relies on, and the constructor provides the main player whose level and name the rules and texts
 * look up.
 */
using Everglow.Entities;
using Everglow.Items;
using Everglow.Story;
using Reset = Everglow.Story.Quest.QuestResetType;

namespace Everglow.Client.Tests.Story;

public sealed class QuestTests
{
    /// <summary>
    /// Next follows Lamps through prevQuest and asks for level 30, so the level 10 player meets two
    /// different locks on it, one after the other.
    /// </summary>
    static readonly Quest Lamps = new() { QuestID = 5, Once = true, Level = 1 }, Daily = new() { QuestID = 2, ResetType = Reset.Daily },
        Next = new() { QuestID = 6, prevQuest = 5, Once = true, Level = 30 };

    public QuestTests()
    {
        Player.createMainPlayer(new ComUserData { uid = 7, Name = "Rowan", strGender = "M", intLevel = 10 });
    }

    /// <summary>
    /// Without arguments no quest is complete, because a single zero byte has no bit set. Negative
    /// hours put the daily reset into the past.
    /// </summary>
    static void Know(byte[]? complete = null, byte[]? daily = null, int hours = 5, params int[] accepted) => new ResponseQuestData
    {
        quests = [Lamps, Daily, Next], questsCopmlete = [.. complete ?? [0]], questsCompleteDaily = [.. daily ?? [0]],
        nextDailyReset = DateTime.UtcNow.AddHours(hours), questsAccepted = [.. accepted],
    }.Execute();

    [Fact]
    public void A_quest_says_why_it_is_locked()
    {
        Know();
        Assert.Equal((null, null, "Quest has not been unlocked!"), (Lamps.LockReason(), Daily.LockReason(), Next.LockReason()));
        // Quest ids are bit positions: 1 << 5 completes Lamps, and 1 << 2 marks Daily as done
        // today. With Lamps complete, the reason for Next changes from the missing predecessor to
        // the level.
        Know([1 << 5], [1 << 2]);
        Assert.Equal("You have already completed this quest.; Daily quests are only available once per day.; Unlocks at Level 30.",
            $"{Lamps.LockReason()}; {Daily.LockReason()}; {Next.LockReason()}");
        Assert.Equal((false, true, true), (Lamps.ShowsWhileLocked(), Daily.ShowsWhileLocked(), Next.ShowsWhileLocked()));
        Assert.Equal((Next, null), (Quests.GetNextQuest(Lamps), Quests.GetNextQuest(Next)));
    }

    /// <summary>
    /// The last byte holds ids 0 to 7 and the one before it 8 to 15, so { 1, 0 } completes quest 8.
    /// 5 is binary 101 and completes 0 and 2. Ids outside the bytes, also negative ones, are simply
    /// not complete.
    /// </summary>
    [Theory]
    [InlineData(new byte[] { 1, 0 }, 8, true)]
    [InlineData(new byte[] { 5 }, 2, true)]
    [InlineData(new byte[] { 5 }, 8, false)]
    [InlineData(new byte[] { 5 }, -1, false)]
    public void Completed_quests_are_bits_counted_from_the_end(byte[] bits, int id, bool isComplete)
    {
        // Otherwise quest 2, described as a daily one by another test, could be looked up in the
        // daily bits instead.
        Quests.Clear();
        new ResponseQuestData { questsCopmlete = [.. bits] }.Execute();
        Assert.Equal(isComplete, PlayerQuestData.Mine.isQuestComplete(id));
    }

    [Fact]
    public void A_new_day_opens_daily_quests_however_long_the_player_was_away()
    {
        // The reset passed 100 hours ago, so the daily bit no longer counts. Completing the quest
        // again must hold, which needs a next reset in the future even after several missed days.
        Know(daily: [1 << 2], hours: -100);
        var mine = PlayerQuestData.Mine;
        Assert.False(mine.isQuestComplete(2));
        mine.setQuestComplete(2);
        Assert.True(mine.isQuestComplete(2));
    }

    [Fact]
    public void Objectives_follow_kills_items_and_what_is_given_away()
    {
        var quest = new Quest
        {
            QuestID = 9,
            turnin = [new() { QOID = 90, Quantity = 2, Name = "Mirelets", QOType = QuestObjectiveType.Killcount },
                new() { QOID = 91, Quantity = 5, Name = "Lamp Oil", RefIDs = " 33 " }],
        };
        // Quest 77 is accepted without a description and must not disturb the others.
        new ResponseQuestData { quests = [quest], questsAccepted = [9, 77] }.Execute();
        var (mine, bag) = (PlayerQuestData.Mine, Entity.myPlayerData.playerInventory);
        QuestObj Killed(int count) => new() { ID = 90, QuestID = 9, Quantity = count };

        mine.updateObjective(Killed(1));
        // The bag holds 9, but the message stops at the wanted 5. The spaces around the id in
        // RefIDs do not matter.
        bag.addItem(new() { ID = 33, Quantity = 9 });
        Assert.Equal("1/2 Mirelets, 5/5 Lamp Oil", string.Join(", ", quest.Turnins.Select(static one => one.DisplayMessage)));
        Assert.False(quest.IsReadyForTurnin());

        // NewSound compares the progress remembered here with the present one, so this must come
        // before the kill that completes the quest.
        var before = mine.Remember();
        mine.updateObjective(Killed(1));
        Assert.Equal(("SFX_Quest_ReadyToTurnIn", true), (before.NewSound, mine.HasQuestReadyForTurnin()));

        mine.updateObjective(Killed(1));           // the same reward once more, for a quest that is ready
        Assert.Equal(2, mine.getObjectiveQuantity(90));
        // What was handed in is taken off the count: 2 - 2 leaves 0, and the quest is open again.
        QuestItems.AfterTurnIn(new ResponseTurnIn { questObjectives = [new() { ID = 90, Qty = 2 }] });
        Assert.Equal((0, false), (mine.getObjectiveQuantity(90), quest.IsReadyForTurnin()));
        mine.removeAcceptedQuest(9);
        Assert.Null(mine.updateObjective(Killed(5)));
    }

    [Theory]
    [InlineData("@himself and @hero, @He and @Map", "himself and hero, He and @Map")]
    [InlineData("@int(kills) @bool(x) @int()", "0 False (key not found: @int())")]
    [InlineData("level @level", "level 10")]
    [InlineData("", "")]
    public void Texts_address_the_player(string text, string shown) => Assert.Equal(shown, StringReplace.Replace(text));
}
