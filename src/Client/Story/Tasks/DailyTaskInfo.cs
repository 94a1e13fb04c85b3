/*
 * Holds one task from the server's task list and derives from its fields what the task window
 * needs: the wording of the objective, whether the reward can be claimed and which quest the task
 * leads to. DailyTaskState changes CurrentQty, TargetQty and Completed in place, so the derived
 * members are worked out anew at each read and nothing is cached.
 */
namespace Everglow.Story;

public enum DailyTaskType
{
    Login, KillMonsters, KillBoss, Chat, GotoMap, GetLoot, CompleteQuest, AddFriend, Duel, UpgradeItem, CraftItem, OpenApop, UseSpellstone,
    CompletedTasks
}

/// <summary>One daily or weekly task.</summary>
public sealed class DailyTaskInfo
{
    const string Any = "*", Separator = " or ";

    public int TaskID;
    public string Name = "";
    public string Description = "";
    public DailyTaskType TaskType;
    /// <summary>1 is daily, 2 weekly.</summary>
    public int TimeType;
    public string TargetIDs = "";
    public List<string> TargetNames = [];
    public int TargetQty;
    public int CurrentQty;
    /// <summary>Whether its reward was claimed.</summary>
    public bool Completed;
    public int RewardAmount;
    public int RewardGold;
    public int RewardExp;
    public bool Seasonal;
    public DateTime? ResetsAt;

    public bool IsWeekly => TimeType == 2;
    /// <summary>Whether it asks to finish all others of its day or week.</summary>
    public bool IsCompleteAll => TaskType == DailyTaskType.CompletedTasks;
    /// <summary>
    /// A target of 0 or less is never ready. With TargetQty 3, a CurrentQty of 3 or 4 is ready
    /// until Completed is set.
    /// </summary>
    public bool ReadyToClaim => !Completed && TargetQty > 0 && CurrentQty >= TargetQty;

    string[] Targets => [.. TargetIDs.Split(',').Select(static id => id.Trim())];
    /// <summary>
    /// Blank text splits into one empty id, not into none, so it needs its own test. A single *
    /// among several ids is enough.
    /// </summary>
    bool IsAboutAny => string.IsNullOrWhiteSpace(TargetIDs) || Targets.Contains(Any);

    /// <summary>
    /// Names belong to ids by position, and an id without a name is shown as a number: ids "4, 9"
    /// with the one name "Wolf" give "Wolf or #9".
    /// </summary>
    string TargetText =>
        string.Join(Separator, Targets.Select((id, at) => TargetNames.ElementAtOrDefault(at) is { Length: > 0 } name ? name : "#" + id));

    /// <summary>What the player has to do.</summary>
    public string Objective => (TaskType, IsAboutAny) switch
    {
        (DailyTaskType.Login, _) => "Log in to the game",
        (DailyTaskType.KillMonsters, true) => $"Kill any monster x{TargetQty}",
        (DailyTaskType.KillMonsters, _) => $"Kill {TargetText} x{TargetQty}",
        (DailyTaskType.KillBoss, true) => $"Defeat any boss x{TargetQty}",
        (DailyTaskType.KillBoss, _) => $"Defeat {TargetText} x{TargetQty}",
        (DailyTaskType.Chat, _) => "Say something in the game chat to start a conversation!",
        (DailyTaskType.GotoMap, true) => "Travel to any map",
        (DailyTaskType.GotoMap, _) => $"Travel to {TargetText}",
        (DailyTaskType.GetLoot, _) => "Pick up loot dropped by monsters",
        (DailyTaskType.CompleteQuest, true) => "Complete any daily or weekly quest",
        (DailyTaskType.CompleteQuest, _) => $"Complete the quest \"{TargetText}\"",
        (DailyTaskType.AddFriend, _) => "Make a new friend",
        (DailyTaskType.Duel, _) => "Fight a duel",
        (DailyTaskType.UpgradeItem, _) => "Upgrade an item with a gem or a trait",
        (DailyTaskType.CraftItem, _) => "Craft an item at a merge shop",
        (DailyTaskType.OpenApop, _) => "Talk to an NPC",
        (DailyTaskType.UseSpellstone, _) => "Use a spellstone",
        _ => Name,
    };

    /// <summary>The one quest that it asks for, or 0.</summary>
    public int QuestTarget =>
        TaskType == DailyTaskType.CompleteQuest && int.TryParse(TargetIDs, NumberStyles.Integer, null, out int id) ? Math.Max(id, 0) : 0;
}
