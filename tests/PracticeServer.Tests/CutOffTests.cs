using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>What is left of a world that ends at any moment.</summary>
public sealed class CutOffTests : IDisposable
{
    const int Moments = 100, MostLooks = 10_000, LongestPauseMs = 15, Crate = 1084, House = 1081;

    readonly string folder = Directory.CreateTempSubdirectory("everglow-world-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    /// <summary>What a hero has: kinds of things in his bag, finds that he has not taken yet, and crates that stand in his house.</summary>
    record struct Wealth(int Gold, int Kinds, int Crates, int Found, int Placed)
    {
        public static Wealth Of(JToken stored) => new((int)stored["Gold"]!, stored["Things"]!.Count(),
            (int?)stored["Things"]![$"{Crate}"]?["Quantity"] ?? 0, stored["Loot"]!.Count(),
            stored["Furniture"]!["cottage"]!["Enter"]!.Count());
    }

    /// <summary>Buys, sells, loots and furnishes, and knows from the answers what he has.</summary>
    sealed class Trader(RawPlayer player)
    {
        readonly HashSet<int> kinds = [];
        readonly List<int> taken = [];
        readonly Queue<(int Item, int Loot)> found = [];
        Wealth now;

        public string Name => player.Name;
        public HashSet<Wealth> Lived { get; } = [];

        public async Task<Trader> MoveIn()
        {
            await player.Arrive();
            player.Send("cmd", "gold", "100000");
            player.Send("cmd", "item", $"{House}");
            player.Send("cmd", "item", $"{Crate}");
            player.Send("house");
            await player.ToCell((string)(await player.Next("AreaJoin"))["Frame"]!);
            player.Send("LoadUser");
            var all = await player.Next("initPlayer");
            foreach (string list in new[] { "items", "classItems", "houseItems" })
                kinds.UnionWith(all[list]!.Select(thing => (int)thing["ID"]!));
            now = new Wealth((int)all["playerInfo"]!["Gold"]!, kinds.Count, 1, 0, 0);
            await Furnish();
            return this;
        }

        public async Task Act(int what)
        {
            await (what switch { 0 => Buy(), 1 => Sell(), 2 => Loot(), 3 => Take(), _ => Furnish() });
            Lived.Add(now);
        }

        async Task Buy()
        {
            player.Send("buyItem", $"{Crate}", "2744", "142");
            // Nobody can have more than 99 of them.
            if (await player.Next("buyItem") is var answer && !(bool)answer["Success"]!) return;
            now.Gold -= (int)answer["Cost"]!;
            if (now.Crates++ == 0) now.Kinds++;
        }

        async Task Sell()
        {
            int item = taken.Count > 0 ? taken[0] : Crate;
            player.Send("sellItem", $"{item}", "1");
            if (await player.Next("sellItem") is var answer && !(bool)answer["Success"]!) return;
            now.Gold += (int)answer["Amount"]!;
            if (taken.Remove(item)) kinds.Remove(item);
            // What is sold stands in no house any more.
            else if (--now.Crates < now.Placed) now.Placed = now.Crates;
            if (item != Crate || now.Crates == 0) now.Kinds--;
        }

        async Task Loot()
        {
            player.Send("cmd", "loot", "0", "1");
            var thing = (await player.Next("rewardPlayer", it => it["items"] != null))["items"]![0]!;
            found.Enqueue(((int)thing["ID"]!, (int)thing["LootID"]!));
            now.Found++;
        }

        async Task Take()
        {
            if (!found.TryDequeue(out var thing)) return;
            bool isNew = kinds.Add(thing.Item);
            player.Send(isNew ? "getDrop" : "discardDrop", $"{thing.Item}", $"{thing.Loot}");
            await player.Next(isNew ? "getLoot" : "discardDrop");
            now.Found--;
            if (!isNew) return;
            taken.Add(thing.Item);
            now.Kinds++;
        }

        async Task Furnish()
        {
            now.Placed = Random.Shared.Next(now.Crates + 1);
            var plan = new JArray(Enumerable.Range(0, now.Placed).Select(x => new JObject { ["ItemID"] = Crate, ["x"] = x, ["y"] = -8 }));
            player.Send("housesave", $"{House}", "Enter", plan.ToString());
            Assert.True((bool)(await player.Next("houseSave"))["success"]!);
        }
    }

    [Fact]
    public async Task Whenever_a_world_ends_its_state_is_a_moment_that_all_have_lived()
    {
        using var host = PracticeHost.Start(new PracticeOptions { WorldFolder = folder, SavePause = TimeSpan.FromMilliseconds(1) });
        using var nora = new RawPlayer(host, "Staff Nora");
        using var finn = new RawPlayer(host, "Staff Finn");
        Trader[] traders = [await new Trader(nora).MoveIn(), await new Trader(finn).MoveIn()];
        foreach (var trader in traders) await trader.Act(4);

        var (states, last) = (new List<StoredWorld>(), DateTime.UtcNow);
        var looks = Task.Run(() =>
        {
            for (int look = 0; look < MostLooks && states.Count < Moments; look++)
            {
                Thread.Sleep(Random.Shared.Next(LongestPauseMs));
                var state = StoredWorld.Read(new WorldFolder(folder).States.First());
                if (state.At <= last) continue;         // the disk has no newer one yet
                states.Add(state);
                last = state.At;
            }
        });
        while (!looks.IsCompleted) await traders[Random.Shared.Next(2)].Act(Random.Shared.Next(5));
        await looks;

        Assert.Equal(Moments, states.Count);
        foreach (var state in states)
        {
            var heroes = state.Accounts.ToDictionary(account => account.Name, account => JObject.Parse(account.Hero.ToString()));
            foreach (var trader in traders) Assert.Contains(Wealth.Of(heroes[trader.Name]), trader.Lived);
            var numbers = heroes.Values.SelectMany(hero => hero["Things"]!).Select(thing => (int)thing.First!["CharItemID"]!).ToList();
            Assert.Equal(numbers.Distinct(), numbers);
            Assert.True(numbers.Max() <= state.LastNumber);
        }
    }
}
