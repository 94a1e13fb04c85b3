/*
 * Hands the server's whole task list to DailyTaskState, where null counts as empty.
 */
namespace Everglow.Story;

public sealed class ResponseDailyTasks : Response
{
    public int RewardItemID;
    public List<DailyTaskInfo>? tasks;

    public ResponseDailyTasks() => Cmd = "dailyTasks";

    public override void Execute() => DailyTaskState.SetTasks(tasks);
}
