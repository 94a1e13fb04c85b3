/*
 * Measures the hardest frame of entering a room with the largest allowed number of crates, and
 * then the cost of standing in it. Run does not ask the server for the house, but builds the join
 * response itself and posts it to the host. Only after the room is complete does it measure the
 * resting frames.
 */
using Everglow.Engine.Scene;
using Everglow.Houses;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Benchmarks;

/// <summary>A visit to a house with as much furniture as a room can hold.</summary>
static class HouseBenchmark
{
    const int Crates = 1084, Frames = 600;

    public static void Run()
    {
        using var town = new Town();
        // Ten pieces to a row, 4 apart from -18 to 18, each row one lower: piece 23 gets x -6, y
        // -2 and the third layer.
        var plan = Enumerable.Range(0, HouseItemManager.MaxItemsPerFrame)
            .Select(static i =>
                $$"""{"ItemID":{{Crates}},"x":{{i % 10 * 4 - 18}},"y":{{-i / 10}},"layerName":"{{HouseLayers.All[i % 3]}}"}""");
        // The server believes him in the town, and lets him into the cell of the same name.
        var house = new ResponseAreaJoin
        {
            areaId = 4, areaName = "cottage-1", strMapName = "tallowby", DisplayName = "Wick Cottage", Frame = "Enter", Pad = "Spawn",
            Bundle = new("maps/cottage.ostrel3d") { ID = 4 }, PrefabName = "cottage",
            houseData = new()
            {
                unm = "Marla", sHouseInfo = $$"""{"Enter":[{{string.Join(',', plan)}}]}""",
                items = [new() { ID = Crates, Name = "Crates", PrefabName = "crates",
                    Bundle = new("items/furniture.ostrel3d") { ID = 26 } }],
            },
        };
        town.Host.Post(house.Execute);
        // Pieces are numbered from 0, so the last one carries the maximum less one.
        string last = $"HouseItem_{Crates}_{HouseItemManager.MaxItemsPerFrame - 1}";
        double hardest = town.Until(() => Scenes.Find(last) != null && !UIManager.IsShown("Loader"), "the furniture");
        // Work may still follow once the last piece exists, so 20 more frames count as entering.
        for (int i = 0; i < 20; i++) hardest = Math.Max(hardest, Frame(town));
        Table.Add($"the hardest frame of entering a room with {HouseItemManager.MaxItemsPerFrame} pieces", hardest, 16);
        // The result is dropped; this pass lets things settle.
        town.Measure(Frames, static _ => { });
        var (time, garbage) = town.Measure(Frames, static _ => { }, 0.9);
        Table.Add("standing in it", time, 0.35, 0, garbage);
    }

    static double Frame(Town town)
    {
        double before = Town.Worked;
        town.Host.RunFrame(0.02f);
        return Town.Worked - before;
    }
}
