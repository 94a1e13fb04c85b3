namespace Everglow.Offers;

/// <summary>A tier of the battle pass: its number, what everybody gets, and what those with the pass get.</summary>
public sealed class IAPPassTierColumn : Component
{
    [Required] public IAPRewardSlot node = null!, free = null!, premium = null!;

    public void Bind(IAPPassTier tier, int number, IAPBattlePass pass)
    {
        node.Bind(new(), number.ToString());
        free.Bind(tier.free);
        premium.Bind(tier.premium);
        bool isReached = number <= pass.currentTier, isCurrent = number == pass.currentTier;
        Show(node, isReached, isCurrent);
        Show(free, isReached, isCurrent);
        Show(premium, isReached && pass.ownsPremium, isCurrent);
    }

    static void Show(IAPRewardSlot slot, bool isClaimed, bool isCurrent) =>
        slot.SetState(isClaimed ? IAPRewardState.Claimed : IAPRewardState.Locked, isCurrent);
}
