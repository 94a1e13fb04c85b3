/*
 * Holds the data of one task without any logic of its own. Texts and TargetNames start empty
 * instead of null, while ResetsAt stays null until it is set.
 */
namespace Everglow.Story;

/// <summary>One daily or weekly task.</summary>
public sealed class DailyTaskInfo
{
    public int TaskID;
    public string Name = "";
    public string Description = "";
    public int TaskType;
    /// <summary>1 is daily, 2 weekly.</summary>
    public int TimeType;
    public string TargetIDs = "";
    public List<string> TargetNames = [];
    public int TargetQty;
    public int CurrentQty;
    public bool Completed;
    public int RewardAmount;
    public int RewardGold;
    public int RewardExp;
    public bool Seasonal;
    public DateTime? ResetsAt;
}
