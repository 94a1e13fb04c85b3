/*
 * Displays one reward and its claim status. Bind sets the content and the claim callback, while
 * SetState separately switches the marks, so a user who needs both calls both. A click on the
 * claim button hands the slot itself to the callback, which can then read Item and State.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

public enum IAPRewardState { Plain, Claimed, Claimable, Locked }

/// <summary>Shows a reward, and whether the player has it, may take it or has to wait.</summary>
public sealed class IAPRewardSlot : Component
{
    public TextLabel? dayLabel, nameLabel, subtitleLabel, amountLabel;
    public Image? icon;
    public SceneObject? claimedMark, claimedTag, claimedBackground, lockedMark, highlight, claimableEffect;
    /// <summary>Shown for special days that are still to come.</summary>
    public SceneObject? emphasisEffect;
    public Button? claimButton;

    Action<IAPRewardSlot>? onClaim;

    [CodeOnly] public IAPRewardItem Item { get; private set; } = new();
    [CodeOnly] public IAPRewardState State { get; private set; }

    /// <summary>
    /// Reads onClaim at click time, so one handler serves every later Bind.
    /// </summary>
    protected override void OnCreated() => claimButton?.Clicked.Add(() => onClaim?.Invoke(this));

    /// <summary>
    /// Leaves State and the marks untouched; omitting claim drops the callback of an earlier
    /// binding.
    /// </summary>
    public void Bind(IAPRewardItem item, string day = "", Action<IAPRewardSlot>? claim = null)
    {
        (Item, onClaim) = (item, claim);
        IAPShopUI.SetText(dayLabel, day, false);
        IAPShopUI.SetIcon(icon, item.icon);
        IAPShopUI.SetText(nameLabel, item.name);
        IAPShopUI.SetText(subtitleLabel, item.subtitle);
        IAPShopUI.SetText(amountLabel, item.amount);
    }

    public void SetState(IAPRewardState state, bool highlighted = false, bool emphasised = false)
    {
        State = state;
        bool isClaimed = state == IAPRewardState.Claimed, isClaimable = state == IAPRewardState.Claimable;
        IAPShopUI.SetActive(claimedMark, isClaimed);
        IAPShopUI.SetActive(claimedTag, isClaimed);
        IAPShopUI.SetActive(claimedBackground, isClaimed);
        // The button's object is shown only while claimable, so Plain, Claimed and Locked offer
        // nothing to press.
        IAPShopUI.SetActive(claimButton?.Object, isClaimable);
        IAPShopUI.SetActive(claimableEffect, isClaimable);
        IAPShopUI.SetActive(lockedMark, state == IAPRewardState.Locked);
        IAPShopUI.SetActive(highlight, highlighted);
        // A claimed day loses its emphasis even if the caller still asks for it.
        IAPShopUI.SetActive(emphasisEffect, emphasised && !isClaimed);
    }
}
