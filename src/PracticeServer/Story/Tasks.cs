/*
 * Counts what a hero does towards the daily and weekly tasks and pays for those that are claimed.
 * Progress raises the counts as things happen, Send lists them and Claim gives the reward. Each of
 * the three calls Renew first, so that counts and claims from before a reset are gone when they
 * are read.
 */
namespace Everglow.PracticeServer;

/// <summary>Daily and weekly tasks.</summary>
static class Tasks
{
    [Request("getTasks")]
    static void Send(GameWorld world, Hero hero, Request request)
    {
        Renew(hero, world.Data);
        hero.Send(new JObject
        {
            ["Cmd"] = "dailyTasks", ["RewardItemID"] = world.Data.Tasks.RewardItemID,
            ["tasks"] = new JArray(world.Data.Tasks.tasks.Select(task =>
            {
                // The numbers in the task itself are the same for everybody, so the hero's own
                // replace them in the copy.
                var record = task.Copy();
                record["CurrentQty"] = hero.TaskCounts.GetValueOrDefault(task.TaskID);
                record["Completed"] = hero.TasksClaimed.Contains(task.TaskID);
                record["ResetsAt"] = QuestBook.NextReset(task.TimeType);
                return record;
            }))
        });
    }

    /// <summary>Begins those tasks anew that were reset since the hero last did anything for them.</summary>
    static void Renew(Hero hero, WorldData data)
    {
        var today = DateTime.UtcNow.Date;
        if (hero.TasksAt == today) return;
        // If TasksAt is day 3 and today is day 5, a task last reset on day 4 begins anew, while
        // one last reset on day 1 keeps its count. The filter reads TasksAt for each task, so it
        // may only be set after the loop.
        foreach (var task in data.Tasks.tasks.Where(task => hero.TasksAt < QuestBook.LastReset(task.TimeType)))
        {
            hero.TaskCounts.Remove(task.TaskID);
            hero.TasksClaimed.Remove(task.TaskID);
        }
        hero.TasksAt = today;
    }

    public static void Progress(GameWorld world, Hero hero, TaskKind kind, int what)
    {
        if (hero.IsCompanion) return;
        Renew(hero, world.Data);
        foreach (var task in world.Data.Tasks.tasks.Where(t => t.TaskType == kind && t.Counts(what)))
            if (hero.TaskCounts.GetValueOrDefault(task.TaskID) is var count && count < task.TargetQty) Count(hero, task, count + 1);
    }

    /// <summary>
    /// Stores the count as given. Callers have renewed the tasks and stop at TargetQty.
    /// </summary>
    public static void Count(Hero hero, DailyTask task, int count)
    {
        hero.TaskCounts[task.TaskID] = count;
        hero.Send(new JObject { ["Cmd"] = "taskUpdate", ["TaskID"] = task.TaskID, ["CurrentQty"] = count, ["TargetQty"] = task.TargetQty });
    }

    [Request("claimTask")]
    static void Claim(GameWorld world, Hero hero, Request request)
    {
        var (id, tasks) = (request.Int(0), world.Data.Tasks);
        Renew(hero, world.Data);
        var task = tasks.tasks.FirstOrDefault(t => t.TaskID == id);
        // Add comes last, so only a finished task is marked as claimed, and it returns false the
        // second time, which prevents a second reward.
        bool done = task != null && hero.TaskCounts.GetValueOrDefault(id) >= task.TargetQty && hero.TasksClaimed.Add(id);
        hero.Send(new JObject { ["Cmd"] = "taskClaim", ["TaskID"] = id, ["Success"] = done,
            ["msg"] = done ? "" : "That is not finished yet." });
        if (!done) return;
        Growth.Earn(world, hero, task!.RewardExp, task.RewardGold, 0);
        Things.Give(world, hero, tasks.RewardItemID, task.RewardAmount);
        // Claiming, not finishing, advances the tasks that count other tasks, and only those of
        // the same period.
        foreach (var whole in tasks.tasks.Where(t => t.TaskType == TaskKind.CompletedTasks && t.TimeType == task.TimeType && t != task))
            if (hero.TaskCounts.GetValueOrDefault(whole.TaskID) is var count && count < whole.TargetQty) Count(hero, whole, count + 1);
    }
}
