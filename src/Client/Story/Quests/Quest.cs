using Everglow.Entities;

namespace Everglow.Story;

/// <summary>A quest as the server defines it, and what the player must meet to take it and to turn it in.</summary>
public sealed class Quest
{
    /// <summary>After which period it can be done again.</summary>
    public enum QuestResetType { None, Daily, Weekly, Monthly }
    public enum TurnInTypes { AnyWhere, NPC, Auto }
    public enum questTypes { None, MainStory, Story, SideQuest, Daily }
    public enum QuestIndexTypes { Quest, Badge }
    /// <summary>How its completion is announced.</summary>
    public enum NotificationTypes { Quiet, QuestComplete, Achievement }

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
    public QuestResetType ResetType;
    public int RequiredRep;
    public int FactionID;
    public int UpgradeOnly;
    public int prevQuest;
    public List<QuestTurninItem>? turnin;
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
    public TurnInTypes TurnInType;
    public questTypes QuestType;
    public bool AutoRepeat;
    public bool HideSpeechArrow;
    public QuestIndexTypes IndexType;
    public NotificationTypes NotificationType;

    Requirements? accept, turnIn;

    /// <summary>The quest that the player went on with after the last one.</summary>
    [field: PerVisit] public static Quest? CurrentQuest { get; set; }

    public int ID => QuestID;
    public string? Description => Desc;
    /// <summary>The objectives, in their order.</summary>
    public IReadOnlyList<QuestTurninItem> Turnins => turnin ?? (IReadOnlyList<QuestTurninItem>)[];
    public bool OneTimeOnly => Once;
    public bool IsRepeatable => !Once;
    public bool IsMainStoryline => storylineData is { MainStoryline: true };
    /// <summary>Whether it may be the first of a saga, which has a sound of its own.</summary>
    public bool BeginsSaga => prevQuest <= 0 && (IsMainStoryline || StorylineID >= 2);

    public static Quest? Get(int id) => Quests.Get(id);

    /// <summary>What the server answers when it is turned in.</summary>
    internal ResponseQuestComplete Completion =>
        new()
        {
            ID = QuestID,
            Success = true,
            Title = Name,
            Message = EndText,
            IndexType = (int)IndexType,
            NotificationType = (int)NotificationType,
        };

    public Requirements AcceptRequirements => accept ??= MakeAcceptRequirements();
    public Requirements TurninRequirements => turnIn ??= MakeTurninRequirements();

    Requirements MakeAcceptRequirements()
    {
        var all = new Requirements();
        if (prevQuest > 0) all.Add(new RequirementPrevQuest(prevQuest));
        if (Once || ResetType != QuestResetType.None) all.Add(new RequirementQuestNotComplete(QuestID));
        if (UpgradeOnly == 1) all.Add(new RequirementMember(true));
        if (Level > 1) all.Add(new RequirementLevel(Level));
        if (FactionID > 1 && RequiredRep > 0) all.Add(new RequirementFaction(FactionID, FactionName, RequiredRep));
        if (Class > 0) all.Add(new RequirementClassRank(Class, RequiredCP, ClassName));
        return all;
    }

    Requirements MakeTurninRequirements()
    {
        var all = new Requirements();
        foreach (var objective in Turnins)
            all.Add(objective.WantedItem is { } item ? new RequirementItem(item, objective.Quantity)
                : new RequirementQuestObjectiveComplete(QuestID, objective.QOID));
        return all;
    }

    public bool IsAccepted => PlayerQuestData.Mine.isQuestAccepted(QuestID);
    public bool isQuestAvailable() => AcceptRequirements.hasRequirements();
    public bool IsReadyForTurnin() => TurninRequirements.hasRequirements();
    public bool HasTurnins() => Turnins.Count > 0;
    /// <summary>Whether it follows another quest.</summary>
    public bool IsNextQuest(Quest q) => prevQuest > 0 && prevQuest == q.QuestID;

    /// <summary>Why the player cannot take it; null when he can.</summary>
    public string? LockReason() => AcceptRequirements.FirstUnmet(Entity.mainPlayer) switch
    {
        null => null,
        RequirementPrevQuest => "Quest has not been unlocked!",
        RequirementQuestNotComplete => ResetType switch
        {
            QuestResetType.Daily => "Daily quests are only available once per day.",
            QuestResetType.Weekly => "Weekly quests are only available once per week.",
            QuestResetType.Monthly => "Monthly quests are only available once per month.",
            _ => "You have already completed this quest.",
        },
        RequirementMember => "Upgrade is required for this quest!",
        RequirementLevel => $"Unlocks at Level {Level}.",
        var other => other.failMessage() is { Length: > 0 } why ? why : "You don't meet the requirements for this quest yet.",
    };

    /// <summary>
    /// Whether lists show it although the player cannot take it yet: not before its turn, and not when it is over for good.
    /// </summary>
    public bool ShowsWhileLocked() => !AcceptRequirements.Any(one =>
        (one is RequirementPrevQuest || one is RequirementQuestNotComplete && ResetType == QuestResetType.None)
            && !one.hasRequirement(Entity.mainPlayer));
}
