using Everglow.Audio;

namespace Everglow.Story;

/// <summary>The player's daily and weekly tasks, as the server tells them.</summary>
public static class DailyTaskState
{
    /// <summary>The server refuses requests that come faster, in seconds.</summary>
    const float RefreshSpacing = 1.25f, ClaimSpacing = 0.75f;

    [PerVisit] static List<DailyTaskInfo> tasks = [];
    /// <summary>Claims without an answer. The next list shows whether their rewards were paid.</summary>
    [PerVisit] static readonly HashSet<int> unansweredClaims = [];
    [PerVisit] static float lastRefreshSent = -100, lastClaimSent = -100;

    static float Now => Host.Current.Clock.Unscaled;

    public static IReadOnlyList<DailyTaskInfo> Tasks => tasks;

    /// <summary>Raised when the whole list is new.</summary>
    public static Signal OnTasksChanged { get; } = new();
    public static Signal<DailyTaskInfo> OnTaskUpdated { get; } = new();
    public static Signal<ResponseTaskClaim> OnClaimResult { get; } = new();

    public static float RefreshWait => MathF.Max(0, lastRefreshSent + RefreshSpacing - Now);
    /// <summary>Whether the answer to the last request should have come by now.</summary>
    public static bool IsOverdue => Now > lastRefreshSent + PendingRequests.Patience;
    public static bool HasUnansweredClaims => unansweredClaims.Count > 0;
    public static float ClaimWait => MathF.Max(0, lastClaimSent + ClaimSpacing - Now);

    public static DailyTaskInfo? Get(int taskID) => tasks.Find(task => task.TaskID == taskID);

    public static void SetTasks(List<DailyTaskInfo>? all)
    {
        tasks = all ?? [];
        OnTasksChanged.Raise();
        foreach (int id in unansweredClaims.ToArray())
        {
            unansweredClaims.Remove(id);
            ClaimResult(new() { TaskID = id, Success = Get(id) is { Completed: true } });
        }
    }

    public static void SetProgress(int taskID, int currentQty, int targetQty)
    {
        if (Get(taskID) is not { } task) return;
        task.CurrentQty = currentQty;
        if (targetQty > 0) task.TargetQty = targetQty;
        OnTaskUpdated.Raise(task);
    }

    public static void ClaimResult(ResponseTaskClaim answer)
    {
        if (answer.Success)
        {
            AudioManager.Play("SFX_Task_Claim");
            if (Get(answer.TaskID) is { } task)
            {
                task.Completed = true;
                OnTaskUpdated.Raise(task);
            }
        }
        OnClaimResult.Raise(answer);
    }

    public static void Refresh()
    {
        lastRefreshSent = Now;
        Tellum.Instance?.sendRequest(new RequestGetTasks());
    }

    /// <summary>Asks for the reward of a finished task.</summary>
    /// <returns>Whether there was something to ask for.</returns>
    public static bool Claim(int taskID)
    {
        if (Get(taskID) is not { ReadyToClaim: true }) return false;
        lastClaimSent = Now;
        return PendingRequests.Send(new RequestClaimTask(taskID), answer =>
        {
            if (answer == null) unansweredClaims.Add(taskID);
        });
    }
}
