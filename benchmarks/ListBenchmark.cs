/*
 * Fills the player's bag and bank with 1000 invented items each, then measures how long their
 * windows take to open and what a frame costs while the bag scrolls. Opening reports the first and
 * the best of ten tries. The bag must be opened last, because the scrolling part looks for its
 * window and needs it open.
 */
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.Benchmarks;

/// <summary>Opening and scrolling a bag with a thousand items in the town, and a bank with as many more.</summary>
static class ListBenchmark
{
    const int Things = 1000, Times = 10, Frames = 200;
    static readonly iType[] kinds = [iType.Sword, iType.Helm, iType.Cape, iType.Resource, iType.Spellstone];

    public static void Run()
    {
        using var town = new Town();
        // The bank starts at 1001, so its IDs do not collide with those of the bag.
        static IEnumerable<InventoryItem> Make(int first) => Enumerable.Range(first, Things).Select(static i => new InventoryItem
        {
            ID = i, CharItemID = i, Name = $"Ember of Evening {i}", Level = i % 50, Rarity = 10 + i % 20, StackSize = 1 + i % 3,
            Quantity = 1 + i % 7, ItemType = kinds[i % kinds.Length],
        });
        Entity.myPlayerData.playerInventory = new(Make(1));
        Entity.myPlayerData.playerInventory.setupBank(Make(1 + Things));
        // Work is posted, not called, so that it runs within the measured frame. Without work this
        // is an ordinary frame.
        double Frame(Action? work = null)
        {
            if (work != null) town.Host.Post(work);
            double before = Town.Worked;
            town.Host.RunFrame(0.016f);
            return Town.Worked - before;
        }

        void Opening<T>(string what) where T : UIWindow
        {
            double first = 0, usual = double.MaxValue;
            for (int i = 0; i < Times; i++)
            {
                // Closing and the frame after it are not counted, so each try starts with no
                // window open.
                Frame(static () => GameWindows.CloseAll());
                Frame();
                double opening = Frame(static () => GameWindows.Open<T>());
                // It is drawn one frame later.
                opening = Math.Max(opening, Frame());
                if (i == 0) first = opening;
                usual = Math.Min(usual, opening);
            }
            Table.Add($"the slowest frame while {what} of {Things:N0} things opens", first, 19);
            Table.Add("the same when it opens again", usual, 6);
        }
        Opening<UIBank>("a bank");
        Opening<UIInventory>("a bag");

        var list = GameWindows.Find<UIInventory>()!.list.rows;
        var content = list.Object.Get<ScrollView>()!.Content!;
        // Starts at the top and moves the content 33 units a frame, 6600 in all. The frame that
        // jumps to the top is not part of the mean.
        double Scroll()
        {
            Frame(() => list.ScrollTo(0));
            double sum = 0;
            for (int i = 0; i < Frames; i++)
            {
                content.Place += new System.Numerics.Vector2(0, 33);
                sum += Frame();
            }
            return sum / Frames;
        }
        // Runs as many frames without scrolling, as a base for the garbage. The 0 only serves to
        // fit the delegate that Garbage takes.
        double Rest()
        {
            for (int i = 0; i < Frames; i++) Frame();
            return 0;
        }
        long Garbage(Func<double> work)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            work();
            return (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        }
        for (int i = 0; i < 5; i++) Scroll();      // until all buffers have reached their final size
        // The time includes the town, while the garbage is only what scrolling adds. Small
        // variations could push that difference below zero, so it is cut off there.
        Table.Add("a frame while it scrolls, with the town", Scroll(), 0.45, garbage: Math.Max(0, Garbage(Scroll) - Garbage(Rest)));
    }
}
