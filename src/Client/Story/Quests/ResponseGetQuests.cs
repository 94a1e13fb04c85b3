namespace Everglow.Story;

public sealed class ResponseGetQuests : Response
{
    public Dictionary<int, QuestData>? quests;

    public ResponseGetQuests() => Cmd = "getQuests";

    public override void Execute() => Quests.Add(quests?.Values ?? Enumerable.Empty<QuestData>());
}

/// <summary>A quest as the server defines it.</summary>
public sealed class QuestData
{
    public int QuestID;
    public string? Name;
    public string? Desc;
    public string? EndText;
    public int Level;
    public int Gold;
    public int Exp;
    public int Rep;
    public int Class;
    public string? FactionName;
    public int RequiredCP;
    public string? ClassName;
    public bool Once;
    public int ResetType;
    public int RequiredRep;
    public int FactionID;
    public int UpgradeOnly;
    public int prevQuest;
    public List<ItemData>? turnin;
    public Dictionary<QuestRewardType, List<QuestRewardItem>>? Rewards;
    public int RewardCount;
    public int MapID;
    public int NPCID;
    public string? MapName;
    public string? Frame;
    public string? Pad;
    public int StorylineID;
    public bool AutoTurnIn;
    public int DialogID;
    public int SagaStartDialogID;
    public Storyline? storylineData;
    public string? NPCName;
    public string? NPCSubtitle;
    public string? TeleportToPad;
    public int TurnInMapID;
    public string? TurnInMapName;
    public int TurnInNPCID;
    public string? TurnInNPCName;
    public string? TurnInNPCSubtitle;
    public string? TurnInFrame;
    public string? TurnInPad;
    public int ApopID;
    public int TurnInType;
    public int QuestType;
    public bool AutoRepeat;
    public bool HideSpeechArrow;
    public int IndexType;
    public int NotificationType;
}

/// <summary>One objective of a quest.</summary>
public sealed class ItemData
{
    public int ItemID;
    public int Quantity;
    public string? Name;
    public int QOID;
    public QuestObjectiveType QOType;
    public string? RefIDs;
}
