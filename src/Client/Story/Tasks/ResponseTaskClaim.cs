/*
 * Passes the server's answer to a claim on to DailyTaskState, which announces it.
 */
namespace Everglow.Story;

public sealed class ResponseTaskClaim : Response
{
    public int TaskID;
    public bool Success;
    public string? msg;

    public ResponseTaskClaim() => Cmd = "taskClaim";

    public override void Execute() => DailyTaskState.ClaimResult(this);
}
