/*
 * Carries new progress for one task; a TargetQty of 0 or less keeps the old target.
 */
namespace Everglow.Story;

public sealed class ResponseTaskUpdate : Response
{
    public int TaskID;
    public int CurrentQty;
    public int TargetQty;

    public ResponseTaskUpdate() => Cmd = "taskUpdate";

    public override void Execute() => DailyTaskState.SetProgress(TaskID, CurrentQty, TargetQty);
}
