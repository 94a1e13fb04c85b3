/*
 * Draws the tasks of one period into reusable TaskSlot rows, plus a fixed slot for the task that
 * asks to finish all others. Connect has to come before Show: it takes in the row that the scene
 * already has, and through Made it gives rows created later the same click handlers.
 */
namespace Everglow.Story;

/// <summary>The tasks of a day or of a week.</summary>
public sealed class TaskPage : Component
{
    [Required] public TaskSlot allTasksSlot = null!;
    [Required] public SceneObject slotList = null!;
    /// <summary>On the tab, while a reward waits.</summary>
    [CodeOnly] public SceneObject? notification;
    public bool isWeekly;

    readonly List<TaskSlot> rows = [];

    public void Connect(Action<int> claim, Action<int> go)
    {
        allTasksSlot.ClaimClicked.Add(claim);
        if (slotList.GetBelow<TaskSlot>(true) is { } first) rows.Add(first);
        foreach (var row in rows) Join(row);

        void Join(TaskSlot row)
        {
            row.ClaimClicked.Add(claim);
            row.GoClicked.Add(go);
        }

        Made.Add(Join);
    }

    Signal<TaskSlot> Made { get; } = new();

    /// <summary>Shows the tasks; none while they are being loaded.</summary>
    public void Show(IReadOnlyList<DailyTaskInfo> tasks, Func<DailyTaskInfo, bool> canGo, IReadOnlySet<int> pendingClaims)
    {
        DailyTaskInfo? all = null;
        int used = 0;
        bool isWaiting = false;
        foreach (var task in tasks)
        {
            if (task.TimeType is not (1 or 2) || task.IsWeekly != isWeekly) continue;
            // A claim that is already under way no longer lights the mark.
            isWaiting |= task.ReadyToClaim && !pendingClaims.Contains(task.TaskID);
            if (task.IsCompleteAll) all = task;
            else Row(used++).Show(task, canGo(task), pendingClaims.Contains(task.TaskID));
        }
        // Surplus rows are hidden, not destroyed: with five rows and three tasks, the last two are
        // emptied and kept for later.
        for (; used < rows.Count; used++) rows[used].Show(null, false, false);
        allTasksSlot.Show(all, false, all != null && pendingClaims.Contains(all.TaskID));
        if (notification != null) notification.IsActive = isWaiting;
    }

    TaskSlot Row(int at)
    {
        // Show asks for rows in order, so the index is at most one past the end and one new row is
        // enough.
        if (at < rows.Count) return rows[at];
        var made = Templates.Make("UI/Story/TaskRow", slotList.Transform)!.Get<TaskSlot>()!;
        rows.Add(made);
        Made.Raise(made);
        return made;
    }
}
