/*
 * Fills the battle pass page from the catalog: headings, banner, timer, missions, tiers and the
 * upgrade strip. Bind may run again at any time, since rows and columns come from pools that reuse
 * what is there and hide what is too much. Tiers are handled in BindTiers, because the columns and
 * the track below them depend on the same count and present tier.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>The season: its tasks, and its tiers with rewards.</summary>
public sealed class IAPShopPageBattlePass : IAPShopPage
{
    public TextLabel? kickerLabel, titleLabel, subtitleLabel, descriptionLabel;
    public Image? banner;
    public IAPTimerLabel? timer;
    [Required] public UiRect missionsRoot = null!;
    public Button? viewAllMissionsButton;
    [Required] public UiRect tiersRoot = null!;
    [Required] public ScrollView tiersScroll = null!;
    public UiRect? trackFill;
    public SceneObject? upgradeStrip;
    public TextLabel? upgradeTitleLabel, upgradeSubtitleLabel, upgradeButtonLabel;
    public Button? upgradeButton;

    protected override void OnCreated()
    {
        viewAllMissionsButton?.Clicked.Add(static () => IAPShopService.NotHookedUp("view all missions"));
        upgradeButton?.Clicked.Add(static () => IAPShopService.NotHookedUp("upgrade battle pass"));
    }

    public override void Bind(IAPShopCatalog catalog, IAPShopSettings settings)
    {
        var pass = catalog.battlePass;
        IAPShopUI.SetText(kickerLabel, pass.kicker);
        IAPShopUI.SetText(titleLabel, pass.title);
        IAPShopUI.SetText(subtitleLabel, pass.subtitle);
        IAPShopUI.SetText(descriptionLabel, pass.description);
        IAPShopUI.SetImage(banner, pass.banner, Color.Clear);
        timer?.SetEnd(pass.endUtc);
        var rows = IAPShopUI.Pool<IAPMissionRow>(missionsRoot, pass.missions.Count);
        for (int i = 0; i < rows.Count; i++) rows[i].Bind(pass.missions[i]);
        BindTiers(pass);
        // The strip shows only to players who do not own the premium pass.
        IAPShopUI.SetActive(upgradeStrip, !pass.ownsPremium);
        IAPShopUI.SetText(upgradeTitleLabel, pass.upgradeTitle);
        IAPShopUI.SetText(upgradeSubtitleLabel, pass.upgradeSubtitle);
        IAPShopUI.SetText(upgradeButtonLabel, pass.upgradeButtonText, false);
    }

    void BindTiers(IAPBattlePass pass)
    {
        int count = pass.tiers.Count;
        var columns = IAPShopUI.Pool<IAPPassTierColumn>(tiersRoot, count);
        // Tiers are numbered from 1, as the present tier is, while the list starts at 0.
        for (int i = 0; i < columns.Count; i++) columns[i].Bind(pass.tiers[i], i + 1, pass);
        // It ends in the middle of the present tier.
        float reached = pass.currentTier < 1 || count == 0 ? 0 : Num.Clamp01((pass.currentTier - 0.5f) / count);
        // With 10 tiers and the present one 4, the bar reaches 3.5 / 10 = 0.35. Below tier 1 or
        // without tiers it is empty, and a tier past the last fills it.
        if (trackFill != null) trackFill.AnchorMax = trackFill.AnchorMax with { X = reached };
    }

    /// <summary>
    /// Bind leaves the scroll position alone, so new data does not move the list under the player;
    /// only coming to the page resets it.
    /// </summary>
    public override void OnShown() => tiersScroll.Position = default;
}
