namespace Everglow.PracticeServer;

/// <summary>The daily reward.</summary>
static class Presents
{
    const int Days = 7, Soup = 1051;

    [Request("getDailyRewards")]
    static void Show(GameWorld world, Hero hero, Request request) => hero.Send(new JObject
    {
        ["Cmd"] = "dailyRewards", ["RewardsClaimed"] = Claimed(hero), ["CanClaim"] = CanClaim(hero),
        ["NextRewardID"] = Claimed(hero) % Days + 1, ["NextClaimAt"] = QuestBook.NextReset(Period.Daily),
        ["MonthResetsAt"] = QuestBook.NextReset(Period.Monthly),
        ["rewards"] = new JArray(Enumerable.Range(1, Days)
            .Select(day => new JObject { ["ID"] = day, ["ItemID"] = Soup, ["Qty"] = day, ["Gold"] = 5 * day }))
    });

    /// <summary>How many he has got this month.</summary>
    static int Claimed(Hero hero) => hero.LastPresent < QuestBook.LastReset(Period.Monthly) ? 0 : hero.Presents;

    static bool CanClaim(Hero hero) => hero.LastPresent.Date < DateTime.UtcNow.Date;

    [Request("claimDailyReward")]
    static void Claim(GameWorld world, Hero hero, Request request)
    {
        var (can, day) = (CanClaim(hero), Claimed(hero) % Days + 1);
        hero.Send(new JObject { ["Cmd"] = "dailyRewardClaim", ["Success"] = can, ["RewardID"] = day,
            ["msg"] = can ? "" : "Come back tomorrow." });
        if (!can) return;
        (hero.LastPresent, hero.Presents) = (DateTime.UtcNow, Claimed(hero) + 1);
        Growth.Earn(world, hero, 0, 5 * day, 0);
        Things.Give(world, hero, Soup, day);
    }
}
