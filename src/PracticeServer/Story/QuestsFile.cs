namespace Everglow.PracticeServer;

enum ObjectiveKind { Item, Kill, Machine, Listen, Dialog, Cutscene }
enum RewardKind { Certain, Rolled, Chosen, OneAtRandom }

/// <summary>How often a quest can be repeated; without a period only once.</summary>
enum Period { None, Daily, Weekly, Monthly }

/// <summary>All of "quests.json".</summary>
sealed record QuestsFile(string about, Quest[] quests, Dictionary<string, Machine> machines) : Entry;

sealed record Quest(int QuestID, string Name, string Desc, string EndText, int Level, int Gold, int Exp, int Rep, int Class,
    string FactionName, int RequiredCP, string ClassName, bool Once, Period ResetType, int RequiredRep, int FactionID, int UpgradeOnly,
    int prevQuest, Objective[] turnin, Dictionary<RewardKind, Reward[]> Rewards, int RewardCount, int MapID, int NPCID, string MapName,
    string Frame, string Pad, int StorylineID, bool AutoTurnIn, int DialogID, int SagaStartDialogID, StorylineData? storylineData,
    string NPCName, string NPCSubtitle, string TeleportToPad, int TurnInMapID, string TurnInMapName, int TurnInNPCID, string TurnInNPCName,
    string TurnInNPCSubtitle, string TurnInFrame, string TurnInPad, int ApopID, int TurnInType, int QuestType, bool AutoRepeat,
    bool HideSpeechArrow, int IndexType, int NotificationType) : Entry;

/// <summary>One objective of a quest; 'RefIDs' refers to items, monsters, machines, NPCs, dialogs or cutscenes, depending on its kind.</summary>
sealed record Objective(int ItemID, int Quantity, string Name, int QOID, ObjectiveKind QOType, string RefIDs)
{
    public string[] Refs => RefIDs.Split(',');
}

sealed record Reward(int ID, int Quantity, float Rate, bool Hidden) : Entry;
sealed record StorylineData(int ID, string Name, bool MainStoryline, int[] QuestIDs, int FirstQuestID);

/// <summary>An object on a map that players can use; 'gives' is an item and its quantity.</summary>
sealed record Machine(string map, string Frame, int[]? gives, int? onQuest, int? againMs);
