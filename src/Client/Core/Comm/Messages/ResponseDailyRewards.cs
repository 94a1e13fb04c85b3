/*
 * Carries the list of daily rewards with the claim state and two points in time as dailyRewards.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseDailyRewards : Response
{
    public List<DailyRewardInfo>? rewards;
    public int RewardsClaimed;
    public bool CanClaim;
    public int NextRewardID;
    public DateTime NextClaimAt;
    public DateTime MonthResetsAt;

    public ResponseDailyRewards() => Cmd = "dailyRewards";
}

/// <summary>
/// One entry of the list; a number that is not sent reads as 0.
/// </summary>
public sealed class DailyRewardInfo
{
    public int ID;
    public int ItemID;
    public int Qty;
    public int Gold;
}
