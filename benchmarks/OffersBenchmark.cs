/*
 * Measures the premium shop over the town: the hardest frame of opening it and its tabs, then what
 * two of the tabs add to an ordinary frame. The town is measured alone before the shop opens, to
 * be subtracted later. The shop must be open before a tab is selected, because its Instance is
 * used without a check.
 */
using Everglow.Engine.Scene;
using Everglow.Offers;
using Everglow.Ui;

namespace Everglow.Benchmarks;

/// <summary>The premium shop over the town, with all that drifts, glitters and counts.</summary>
static class OffersBenchmark
{
    const int Frames = 600;

    public static void Run()
    {
        using var town = new Town();
        town.Measure(Frames, static _ => { });
        double alone = town.Measure(Frames, static _ => { }).Time;

        Table.Add("the hardest frame of opening the premium shop", Hardest(town, static () => IAPShopWindow.Open()), 33);
        double hardest = 0;
        // One number stands for all tabs, that of the worst.
        foreach (var tab in Enum.GetValues<IAPShopTab>())
            hardest = Math.Max(hardest, Hardest(town, () => IAPShopWindow.Instance!.SelectTab(tab, true)));
        Table.Add("the hardest frame of opening one of its tabs", hardest, 28);

        foreach (var tab in (IAPShopTab[])[IAPShopTab.FlashDeals, IAPShopTab.DailyRewards])
        {
            Hardest(town, () => IAPShopWindow.Instance!.SelectTab(tab, true));
            town.Measure(Frames, static _ => { });
            var (time, garbage) = town.Measure(Frames, static _ => { });
            // Only the time has the town subtracted; the garbage is that of the whole frame.
            Table.Add($"what it adds to a frame on the tab {tab}", time - alone, 0.6, 0, garbage);
        }
        town.Host.Post(static () => GameWindows.CloseAll());
    }

    static double Hardest(Town town, Action act)
    {
        double hardest = 0;
        town.Host.Post(act);
        // Forty frames cover 0.8 s of game time, so work that follows the opening counts too.
        for (int i = 0; i < 40; i++)
        {
            double before = Town.Worked;
            town.Host.RunFrame(0.02f);
            hardest = Math.Max(hardest, Town.Worked - before);
        }
        return hardest;
    }
}
