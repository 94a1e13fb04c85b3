/*
 * Shows a small summary of the player's Glintmarks and membership, opened by a chat command.
 * RefreshStats fills it when the window is enabled and again when the player's money changes.
 */
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Offers;

/// <summary>The player's purse: his Glintmarks, and how long he is a member.</summary>
[Window("UI/IAPShop/Summary")]
public sealed class UI_IAPShop : UIWindow
{
    [Required] public TextLabel glintmarkCount = null!;
    [Required] public TextLabel memberShipDate = null!;
    /// <summary>Shown to members only.</summary>
    [Required] public SceneObject membership = null!;

    [ChatCommand("iap")] static void HandlePurse() => GameWindows.Open<UI_IAPShop>();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(PlayerInfo.MoneyUpdated, RefreshStats);
        RefreshStats();
    }

    void RefreshStats()
    {
        // Without player data the count is 0; N0 groups the thousands.
        glintmarkCount.Text = $"{Entity.myPlayerData.Info?.Coins ?? 0:N0}";
        membership.IsActive = Entity.mainPlayer?.isMember() == true;
        // The end is counted in days from now, so 30 remaining days give the date 30 days ahead.
        var end = DateTime.Now.AddDays(Entity.mainPlayer?.UpgradeDays ?? 0);
        memberShipDate.Text = $"Membership Active until <color=white>{end:MMMM d, yyyy}</color>";
    }
}
