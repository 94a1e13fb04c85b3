namespace Everglow.PracticeServer;

enum ObjectiveKind { Item, Kill, Machine, Listen, Dialog, Cutscene }
enum RewardKind { Certain, Rolled, Chosen, OneAtRandom }

/// <summary>How often a quest can be repeated; without a period only once.</summary>
enum Period { None, Daily, Weekly, Monthly }

/// <summary>How the client sorts quests.</summary>
enum QuestKind { None, MainStory, Story, SideQuest, Daily }

/// <summary>How a quest ends: from its page anywhere, with a person, or by itself.</summary>
enum TurnIn { Anywhere, Person, Auto }

/// <summary>All of "quests.json".</summary>
sealed record QuestsFile(string about, Storyline[] storylines, Quest[] quests, Dictionary<string, Machine> machines) : Entry;

/// <summary>A chain of quests, which the client shows together.</summary>
sealed record Storyline(int ID, string Name, bool MainStoryline);

/// <summary>A quest; 'place' is where it is done, such as "mumblewood/Enter", if that is not where it is given.</summary>
sealed record Quest(int QuestID, string Name, string Desc, string EndText, int Level, int Gold, int Exp, int NPCID, Objective[] turnin,
    Dictionary<RewardKind, Reward[]>? Rewards = null, int? TurnInNPCID = null, int prevQuest = -1, int StorylineID = 0, bool Once = true,
    Period ResetType = Period.None, int Class = 0, int RequiredCP = 0, TurnIn TurnInType = TurnIn.Person, bool AutoTurnIn = false,
    bool AutoRepeat = false, bool HideSpeechArrow = false, int IndexType = 0, int NotificationType = 1, int SagaStartDialogID = 0,
    string? place = null)
{
    public Dictionary<RewardKind, Reward[]> Rewards { get; init; } = Rewards ?? [];
    public int Taker => TurnInNPCID ?? NPCID;
}

/// <summary>
/// One objective of a quest; 'RefIDs' refers to items, monsters, machines, NPCs, dialogs or cutscenes, depending on its kind.
/// </summary>
sealed record Objective(int QOID, string Name, int Quantity, ObjectiveKind QOType, string RefIDs)
{
    public string[] Refs => RefIDs.Split(',');
    public int ItemID => QOType == ObjectiveKind.Item ? int.Parse(RefIDs) : 0;
}

sealed record Reward(int ID, int Quantity, float Rate = 1);

/// <summary>An object on a map that players can use; 'gives' is an item and its quantity.</summary>
/// <param name="dropsAfterMs">Lets the item fall at the player's feet, after that time, instead of into his bag.</param>
/// <param name="shows">What it can do before everybody in the cell, as numbers that its map knows.</param>
/// <param name="showMs">How long that takes.</param>
/// <param name="stays">For each of 'shows', what whoever comes later sees of it.</param>
/// <param name="over">What everybody sees when that time has passed. Whoever comes later then sees nothing of it.</param>
/// <param name="used">The number by which its map knows that the player has used it, on whatever day, and cannot use it now.</param>
/// <param name="everyMs">How long a round takes of what goes by itself. 'shows' are then the parts of a round, equally long.</param>
sealed record Machine(string map, string Frame, int[]? gives, int? onQuest, int? againMs, int? dropsAfterMs, int[]? shows, int? showMs,
    int[]? stays, int? over, int? used, int? everyMs);
