/*
 * Holds the daily rewards and the player's progress through them, as the server last sent them.
 * Execute stores the answer in Latest, then tells the listeners of Received.
 */
namespace Everglow.Items;

public sealed class ResponseDailyRewards : Response
{
    public List<DailyRewardInfo>? rewards;
    public int RewardsClaimed;
    public bool CanClaim;
    public int NextRewardID;
    public DateTime NextClaimAt;
    public DateTime MonthResetsAt;

    public ResponseDailyRewards() => Cmd = "dailyRewards";

    public static Signal<ResponseDailyRewards> Received { get; } = new();
    [field: PerVisit] public static ResponseDailyRewards? Latest { get; private set; }

    /// <summary>The index of the next reward, or -1.</summary>
    public int NextRewardIndex => rewards?.FindIndex(reward => reward.ID == NextRewardID) ?? -1;
    /// <summary>
    /// An empty or missing list is never on its final reward; with 28 rewards it takes 28 claims.
    /// </summary>
    public bool OnFinalReward => rewards is { Count: > 0 } && RewardsClaimed >= rewards.Count;
    /// <summary>
    /// ToUniversalTime takes a time of unspecified kind as local.
    /// </summary>
    public DateTime NextClaimAtUtc => NextClaimAt.ToUniversalTime();
    public DateTime MonthResetsAtUtc => MonthResetsAt.ToUniversalTime();

    public override void Execute()
    {
        rewards ??= [];
        // Set before the signal, so that listeners can already read Latest.
        Latest = this;
        Received.Raise(this);
    }
}

public sealed class DailyRewardInfo
{
    public int ID;
    public int ItemID;
    public int Qty;
    public int Gold;
}
