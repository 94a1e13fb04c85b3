/*
 * Answers requests for statues and for a seven-day cycle of presents. MakeStatue is held back by
 * hero.NextStatue, while PickStatues chooses which characters to show. ShowPresents and
 * ClaimPresent both work from hero.Presents and CanClaim, so the reward shown next is the one a
 * claim hands out.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Statues and the present of the day.</summary>
static class Gifts
{
    const int StatueCooldown = 60_000, DaysOfPresents = 7;

    public static void MakeStatue(GameWorld world, Hero hero, Request request)
    {
        // Taken once, before NextStatue moves on, so the later checks still see the old state. A
        // wait of 0 or less means ready; otherwise it is sent as the time remaining.
        var wait = hero.NextStatue - WorldClock.Now;
        if (wait <= 0) hero.NextStatue = WorldClock.Now + StatueCooldown;
        hero.Send(new JObject
        {
            ["Cmd"] = "generateStatue", ["Success"] = wait <= 0, ["ItemID"] = 1087, ["Message"] = wait <= 0
                ? "Hold still. ... Done. A fair likeness." : "The plaster is still wet.",
            ["CooldownRemainingMs"] = wait <= 0 ? StatueCooldown : wait
        });
        if (wait <= 0)
            hero.Area?.Tell(new JObject { ["Cmd"] = "statueVersion", ["cid"] = hero.Uid, ["version"] = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() });
    }

    /// <summary>Generation, number of wishes, the wishes, then whom to leave out.</summary>
    public static void PickStatues(GameWorld world, Hero hero, Request request)
    {
        var count = Math.Clamp(request.Int(1), 0, 32);
        // With 7 arguments and 3 wishes, positions 5 and 6 are the ones to leave out. The lower
        // bound of 0 keeps Range from throwing when the request is short.
        var taken = Enumerable.Range(2 + count, Math.Max(0, request.Count - 2 - count)).Select(i => request.Int(i)).ToHashSet();
        // False sorts before true, so heroes to leave out go last in the shuffled list rather than
        // being dropped, and serve only once the others run out.
        var known = world.Heroes.Values.OrderBy(h => taken.Contains(h.Uid)).ThenBy(_ => Random.Shared.Next()).ToList();
        var picked = Enumerable.Range(0, count).Select(i => request.Text(2 + i) switch
        {
            "me" => hero,
            "0" => known[i % known.Count],
            var id => world.Accounts.Character(int.TryParse(id, out var uid) ? uid : 0) ?? known[i % known.Count]
        }).ToList();
        hero.Send(new JObject { ["Cmd"] = "getRandomStatues", ["Gen"] = request.Int(0), ["Cids"] = new JArray(picked.Select(h => h.Uid)),
            ["Names"] = new JArray(picked.Select(h => h.Name)) });
    }

    public static void ShowPresents(GameWorld world, Hero hero, Request request) => hero.Send(new JObject
    {
        ["Cmd"] = "dailyRewards", ["RewardsClaimed"] = hero.Presents, ["CanClaim"] = CanClaim(hero), ["NextRewardID"] = hero.Presents % DaysOfPresents + 1,
        ["NextClaimAt"] = QuestBook.NextReset(1), ["MonthResetsAt"] = QuestBook.NextReset(3),
        ["rewards"] = new JArray(Enumerable.Range(1, DaysOfPresents)
            .Select(day => new JObject { ["ID"] = day, ["ItemID"] = 1051, ["Qty"] = day, ["Gold"] = 5 * day }))
    });

    /// <summary>
    /// Compares UTC calendar dates, not elapsed hours, so a claim just before midnight UTC allows
    /// another just after it.
    /// </summary>
    static bool CanClaim(Hero hero) => hero.LastPresent.Date < DateTime.UtcNow.Date;

    public static void ClaimPresent(GameWorld world, Hero hero, Request request)
    {
        // The day is fixed before Presents goes up, as the gold and quantity below depend on it.
        var (can, day) = (CanClaim(hero), hero.Presents % DaysOfPresents + 1);
        hero.Send(new JObject { ["Cmd"] = "dailyRewardClaim", ["Success"] = can, ["RewardID"] = day, ["msg"] = can ? "" : "Come back tomorrow." });
        if (!can) return;
        (hero.LastPresent, hero.Presents) = (DateTime.UtcNow, hero.Presents + 1);
        Growth.Earn(world, hero, 0, 5 * day, 0);
        Things.Give(world, hero, 1051, day);
    }
}
