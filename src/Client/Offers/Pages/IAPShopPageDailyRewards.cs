/*
 * Draws the daily reward track and its milestones from the catalog's daily data. Bind copies the
 * texts, then BindDays gives each slot a state from the streak, and BindMilestones shows how far
 * off the larger rewards are. A claim comes back through OnClaim, which changes the streak and
 * binds the page again, so the slots are not updated one by one.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>A small thing for every day, and larger ones for many days.</summary>
public sealed class IAPShopPageDailyRewards : IAPShopPage
{
    public TextLabel? titleLabel, subtitleLabel, descriptionLabel, streakLabel;
    public Image? banner;
    public string streakFormat = "Current Streak: {0} Days";
    [Required] public UiRect daysRoot = null!;
    [Required] public ScrollView daysScroll = null!;
    public string dayFormat = "Day {0}";
    [Required] public UiRect milestonesRoot = null!;
    public string milestoneTitleFormat = "Day {0} Reward", milestoneDaysLeftFormat = "{0} days left";
    public string milestoneOneDayLeft = "1 day left", milestoneReady = "Ready!";
    /// <summary>The seconds between the shines of two special days.</summary>
    public float milestoneShineOffset = 1;

    IAPDailyRewards daily = new();
    IAPShopCatalog? boundCatalog;
    IAPShopSettings? boundSettings;

    public override void Bind(IAPShopCatalog catalog, IAPShopSettings settings)
    {
        (boundCatalog, boundSettings, daily) = (catalog, settings, catalog.daily);
        IAPShopUI.SetText(titleLabel, daily.title);
        IAPShopUI.SetText(subtitleLabel, daily.subtitle);
        IAPShopUI.SetText(descriptionLabel, daily.description);
        IAPShopUI.SetImage(banner, daily.banner, Color.Clear);
        IAPShopUI.SetText(streakLabel, string.Format(streakFormat, daily.streak), false);
        BindDays();
        BindMilestones(settings);
    }

    void BindDays()
    {
        // The repeatable reward, if there is one, takes one extra slot after the last day, at
        // index days.
        int days = daily.days.Count, shines = 0;
        var slots = IAPShopUI.Pool<IAPRewardSlot>(daysRoot, days + (daily.HasRepeatable ? 1 : 0));
        for (int i = 0; i < slots.Count; i++)
        {
            // The streak counts days already taken, so it is also the index of the next slot. Once
            // it reaches the number of days, the next slot is the repeatable one.
            bool isDay = i < days, isNext = i == Math.Min(daily.streak, days);
            if (isDay) slots[i].Bind(daily.days[i], string.Format(dayFormat, i + 1), OnClaim);
            else slots[i].Bind(daily.repeatable, daily.repeatableLabel, OnClaim);
            // With a streak of 3, slots 0 to 2 are claimed and slot 3 is claimable, or locked if
            // today's claim is used. The repeatable slot shows as claimed instead of locked once
            // it is next but taken for today.
            var state = isNext && daily.canClaimToday ? IAPRewardState.Claimable
                : i < daily.streak || isNext && !isDay ? IAPRewardState.Claimed : IAPRewardState.Locked;
            // Milestone days count from 1 and slots from 0, hence i + 1. Days already taken lose
            // their emphasis.
            bool isSpecial = isDay && i >= daily.streak && daily.milestones.Exists(one => one.day == i + 1);
            slots[i].SetState(state, state == IAPRewardState.Claimable, isSpecial);
            // The first special day starts at 0 seconds, the second at 1 with the default offset.
            // A slot without the effect does not use up a turn, because the arguments are then not
            // evaluated.
            if (isSpecial) slots[i].emphasisEffect?.Get<IAPPulseShimmer>()?.RestartShimmer(milestoneShineOffset * shines++);
        }
    }

    void BindMilestones(IAPShopSettings settings)
    {
        var cards = IAPShopUI.Pool<IAPOfferCard>(milestonesRoot, daily.milestones.Count);
        for (int i = 0; i < cards.Count; i++)
        {
            var milestone = daily.milestones[i];
            int left = milestone.day - daily.streak;
            string ribbon = left < 1 ? milestoneReady : left == 1 ? milestoneOneDayLeft : string.Format(milestoneDaysLeftFormat, left);
            string title = string.Format(milestoneTitleFormat, milestone.day);
            cards[i].Bind(new() { title = title, subtitle = milestone.title, image = milestone.image, ribbon = ribbon }, settings, null);
        }
    }

    public override void OnShown() => daysScroll.Position = new(0, 1);

    void OnClaim(IAPRewardSlot slot)
    {
        if (boundCatalog == null) return;
        Log.Warning("[IAPShop] daily reward claim is simulated -- nothing is sent to the server.");
        // The repeatable reward leaves the streak alone, and the last day caps it, so the next
        // slot never lies past the repeatable one.
        if (!ReferenceEquals(slot.Item, daily.repeatable)) daily.streak = Math.Min(daily.streak + 1, daily.days.Count);
        daily.canClaimToday = false;
        Bind(boundCatalog, boundSettings!);
        IAPShopService.NotifyAttention();
    }
}
