/*
 * Holds the shapes in which tasks and achievements are read from their JSON files, together with
 * the test of whether an event counts for a task.
 */
namespace Everglow.PracticeServer;

/// <summary>Kinds of daily and weekly tasks.</summary>
enum TaskKind { Login, KillMonsters, KillBoss, Chat, GotoMap, GetLoot, CompleteQuest, AddFriend, Duel, UpgradeItem, CraftItem, OpenApop,
    UseSpellstone, CompletedTasks }

/// <summary>All of "tasks.json".</summary>
sealed record TasksFile(int RewardItemID, DailyTask[] tasks) : Entry;

/// <summary>
/// CurrentQty and Completed are replaced by the hero's own values before the client sees them.
/// RewardAmount is a quantity of the file's RewardItemID.
/// </summary>
sealed record DailyTask(int TaskID, string Name, string Description, TaskKind TaskType, Period TimeType, string TargetIDs,
    string[] TargetNames, int TargetQty, int CurrentQty, bool Completed, int RewardAmount, int RewardGold, int RewardExp,
    bool Seasonal) : Entry
{
    /// <summary>
    /// Compares whole parts as text: "7,12" accepts 12 but not 1, and a space after the comma would
    /// prevent a match.
    /// </summary>
    public bool Counts(int what) => TargetIDs == "*" || TargetIDs.Split(',').Contains(what.ToString());
}

/// <summary>All of "achievements.json".</summary>
sealed record AchievementsFile(string about, Achievement[] achievements) : Entry;

/// <summary>
/// No two achievements may share both mask and index.
/// </summary>
sealed record Achievement(string id, string name, string description, int type, int mode, string icon, bool steam, bool googlePlay,
    bool appleStore, string steamAchievementId, string googlePlayAchievementId, string appleStoreAchievementId, string mask, int index,
    Feat when, int target);

/// <summary>The condition of an achievement: a number, or "*" for any.</summary>
sealed record Feat(int? quest, string? monster, int? placed, string? trial, int? seconds, int? party, EquipSpot[]? spots);
