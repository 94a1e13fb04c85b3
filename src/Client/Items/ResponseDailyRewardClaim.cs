/*
 * Passes the server's answer to a daily reward claim on to the listeners of Received, whether it
 * succeeded or not.
 */
namespace Everglow.Items;

public sealed class ResponseDailyRewardClaim : Response
{
    public bool Success;
    public int RewardID;
    public string? msg;

    public ResponseDailyRewardClaim() => Cmd = "dailyRewardClaim";

    public static Signal<ResponseDailyRewardClaim> Received { get; } = new();

    public override void Execute() => Received.Raise(this);
}
