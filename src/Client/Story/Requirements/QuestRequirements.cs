/*
 * Tests the player's progress in quests: accepted, complete, current, or with a certain objective
 * done. RequirementQuest holds the quest number and gives access to PlayerQuestData.Mine, and the
 * subclasses each put one question to it. The operator plays no part, so opposites are separate
 * classes with their own Type. Requirements are either built in code with a number and a message,
 * or created empty by RequirementBase and then filled by Read. The Player argument is ignored, as
 * progress is known only for the player of this client.
 */
using Everglow.Entities;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

/// <summary>Requirements about one quest.</summary>
public abstract class RequirementQuest : RequirementBase
{
    public int QuestID { get; protected set; }
    /// <summary>
    /// Looked up at each use and not stored, so a requirement made early still tests the progress
    /// that is current.
    /// </summary>
    protected PlayerQuestData Progress => PlayerQuestData.Mine;
    protected override void Read(JObject json) => QuestID = json.Need<int>("QuestID");
    protected override void Read(RequirementData data) => QuestID = data.ID;
    protected override void Write(JObject json) => json["QuestID"] = QuestID;

    /// <summary>
    /// The defaults let the table of kinds create an empty one; Read then sets the number. The
    /// message of a stored one comes from its "FailMessage".
    /// </summary>
    protected RequirementQuest(int questID = 0, string message = "") => (QuestID, LockMessage) = (questID, message);
}

public sealed class RequirementQuestAccepted(int questID = 0, string message = "") : RequirementQuest(questID, message)
{
    protected override string Type => "QIP";
    /// <summary>
    /// Goes by the accepted quests alone, so it no longer holds once the quest has been removed
    /// from them.
    /// </summary>
    public override bool hasRequirement(Player? p) => Progress.isQuestAccepted(QuestID);
    public override string Describe() => $"Quest accepted, ID: {QuestID}";
}

public sealed class RequirementQuestNotAccepted(int questID = 0, string message = "") : RequirementQuest(questID, message)
{
    protected override string Type => "QNA";
    /// <summary>
    /// Also met by a quest that was never taken or is already turned in, as neither is among the
    /// accepted ones.
    /// </summary>
    public override bool hasRequirement(Player? p) => !Progress.isQuestAccepted(QuestID);
    public override string Describe() => $"Quest not accepted, ID: {QuestID}";
}

public sealed class RequirementQuestComplete(int questID = 0, string message = "") : RequirementQuest(questID, message)
{
    protected override string Type => "Quest";
    public override bool hasRequirement(Player? p) => Progress.isQuestComplete(QuestID);
    public override string Describe() => $"Quest complete, ID: {QuestID}";
}

public sealed class RequirementQuestNotComplete(int questID = 0, string message = "") : RequirementQuest(questID, message)
{
    protected override string Type => "QNC";
    /// <summary>
    /// Says nothing about acceptance: a quest in progress and one never taken both meet it.
    /// </summary>
    public override bool hasRequirement(Player? p) => !Progress.isQuestComplete(QuestID);
    public override string Describe() => $"Quest not complete, ID: {QuestID}";
}

/// <summary>The quest before another one in its chain. Only quests make it; records do not have it.</summary>
public sealed class RequirementPrevQuest(int questID) : RequirementQuest(questID)
{
    protected override string Type => "prevQuest";
    /// <summary>
    /// The same test as RequirementQuestComplete; the separate Type and label show that it comes
    /// from the chain.
    /// </summary>
    public override bool hasRequirement(Player? p) => Progress.isQuestComplete(QuestID);
    public override string Describe() => $"Previous quest, ID: {QuestID}";
}

/// <summary>The quest that the player last went on with.</summary>
public sealed class RequirementCurrentQuest : RequirementQuest
{
    protected override string Type => "curQuest";
    /// <summary>
    /// With no current quest the left side is null, which equals no number, so it is not met.
    /// </summary>
    public override bool hasRequirement(Player? p) => Quest.CurrentQuest?.ID == QuestID;
    public override string Describe() => $"Current quest, ID: {QuestID}";
}

public sealed class RequirementQuestOrObjectiveComplete : RequirementQuest
{
    /// <summary>
    /// Belongs to this class and not to RequirementObjective, because here the quest number takes
    /// part in the test too.
    /// </summary>
    int ObjectiveID;

    public RequirementQuestOrObjectiveComplete() { }
    public RequirementQuestOrObjectiveComplete(int questID, int objectiveID, string message) : base(questID, message) =>
        ObjectiveID = objectiveID;

    protected override string Type => "QuestOrObjective";
    /// <summary>
    /// Either is enough. With quest 12 and objective 34, a player who has done 34 meets it before
    /// turning 12 in, and still meets it afterwards through the completed quest.
    /// </summary>
    public override bool hasRequirement(Player? p) => Progress.isQuestComplete(QuestID) || Progress.IsObjectiveComplete(ObjectiveID);

    protected override void Read(RequirementData data)
    {
        // Sets the quest number, which the first half of the test needs.
        base.Read(data);
        ObjectiveID = data.QOID;
    }

    public override string Describe() => $"Quest or objective complete, ID: {QuestID}";
}

/// <summary>One objective of an accepted quest.</summary>
public abstract class RequirementObjective : RequirementQuest
{
    /// <summary>The objective's own number counts.</summary>
    const int ItsOwnQuantity = -1;

    /// <summary>
    /// Takes no defaults itself; the subclasses supply 0, 0 and "" so that they can be created
    /// empty.
    /// </summary>
    protected RequirementObjective(int questID, int objectiveID, string message) : base(questID, message) => QOID = objectiveID;

    /// <summary>
    /// The tests of the subclasses look at this number alone; QuestID is carried along with it.
    /// </summary>
    public int QOID { get; private set; }

    protected override void Read(JObject json)
    {
        // Reads the quest number first. Both numbers are needed, and a missing one throws.
        base.Read(json);
        QOID = json.Need<int>("QOID");
    }

    protected override void Read(RequirementData data) => QOID = data.QOID;

    protected override void Write(JObject json)
    {
        // Writes QuestID; the line below adds the objective. "Quantity" is the same constant for
        // all of them and is not read back by Read.
        base.Write(json);
        (json["QOID"], json["Quantity"]) = (QOID, ItsOwnQuantity);
    }
}

public sealed class RequirementQuestObjectiveComplete(int questID = 0, int objectiveID = 0, string message = "")
    : RequirementObjective(questID, objectiveID, message)
{
    protected override string Type => "QOC";
    /// <summary>
    /// Whether the objective is done is left to the progress data; no quantity is compared here.
    /// </summary>
    public override bool hasRequirement(Player? p) => Progress.IsObjectiveComplete(QOID);
    public override string Describe() => $"Quest objective complete, ID: {QOID}";
}

public sealed class RequirementQuestObjectiveNotComplete(int questID = 0, int objectiveID = 0, string message = "")
    : RequirementObjective(questID, objectiveID, message)
{
    protected override string Type => "QNO";
    /// <summary>
    /// The exact opposite of RequirementQuestObjectiveComplete, so it is also met by an objective
    /// that was never begun.
    /// </summary>
    public override bool hasRequirement(Player? p) => !Progress.IsObjectiveComplete(QOID);
    public override string Describe() => $"Quest objective not complete, ID: {QOID}";
}
