/*
 * Checks how a dungeon is wired from a seed, on grids built by hand and in the real Wickworks.
 * Make builds the cells, exits and walls and applies the wiring; Show turns the result into text,
 * so two dungeons can be compared; Reached follows the open exits from Enter. A connection with a
 * Pad counts as open throughout, and one without as walled. The last tests play repeated visits in
 * a running game and check which contents a single cell keeps.
 */
using Everglow.Engine.Scene;
using Everglow.World;

namespace Everglow.Client.Tests.World;

public sealed class DungeonTests
{
    /// <summary>
    /// Each step is paired with the side on which the next cell is entered, the opposite of the
    /// direction: a step to the right arrives at "Left", a step to the row above at "Bottom".
    /// </summary>
    static readonly (int X, int Y, string Pad)[] ways = [(1, 0, "Left"), (-1, 0, "Right"), (0, -1, "Bottom"), (0, 1, "Top")];

    /// <summary>A map with a grid of cells, with a wall in each exit.</summary>
    static MapMatrixWiring Make(int columns, int rows, int seed, int cells)
    {
        // Stays inactive while it is built, so that nothing in it starts on a half-finished grid.
        var map = new SceneObject("map") { IsActive = false };
        // Rows count downwards while positions grow upwards, hence the minus: an exit with y = -1
        // lies at +9. The wall is named after the side of the exit itself, not after the pad it
        // leads to.
        void Exit(SceneObject cell, string to, string pad, float x, float y)
        {
            var exit = new SceneObject("to " + to, cell.Transform);
            (exit.Transform.Position, var way) = (new(x * 9, -y * 9, 0), exit.Add<MapGoToCell>());
            (way.TargetCell, way.TargetSpawnPad) = (to, pad);
            new SceneObject("PathWall" + (x > 0 ? "Right" : x < 0 ? "Left" : y < 0 ? "Top" : "Bottom"), cell.Transform);
        }

        SceneObject Cell(string name)
        {
            var cell = new SceneObject(name, map.Transform);
            cell.Add<MapCell>();
            return cell;
        }

        // Three cells lie outside the grid. Start leads to R1-2 and End is entered from the second
        // row of the last column, so a grid needs at least two rows.
        Exit(Cell("Enter"), "Start", "Left", 1, 0);
        Exit(Cell("Start"), "R1-2", "Left", 1, 0);
        Exit(Cell("End"), "Enter", "Right", -1, 0);
        for (int column = 1; column <= columns; column++)
            for (int row = 1; row <= rows; row++)
            {
                var cell = Cell($"R{column}-{row}");
                // Only neighbours inside the grid get an exit. In a 3 by 3 grid R1-1 has two, to
                // R2-1 and to R1-2.
                foreach (var (x, y, pad) in ways)
                    if (column + x >= 1 && column + x <= columns && row + y >= 1 && row + y <= rows)
                        Exit(cell, $"R{column + x}-{row + y}", pad, x, y);
                if ((column, row) == (columns, 2)) Exit(cell, "End", "Left", 1, 0);
            }
        var dungeon = map.Add<MapMatrixWiring>();
        (dungeon.Seed, dungeon.LowTideCells, dungeon.RandomizeCells, dungeon.GateExits) = (seed, cells, false, false);
        // Comes last, because the wiring needs all cells and exits in place and its settings made.
        dungeon.Apply();
        return dungeon;
    }

    static string Show(MapMatrixWiring dungeon) => string.Join(" ", dungeon.LastRoute) + "; "
        + string.Join(" ", dungeon.Connections.Where(static way => way.Pad != null).Select(static way => $"{way.FromCell}>{way.ToCell}"));

    /// <summary>All cells to which open exits lead.</summary>
    static List<string> Reached(MapMatrixWiring dungeon)
    {
        var reached = new HashSet<string> { "Enter" };
        // Goes over all connections until a whole pass adds nothing, so their order does not
        // matter and loops do no harm.
        for (int count = 0; count < reached.Count;)
        {
            count = reached.Count;
            foreach (var way in dungeon.Connections)
                if (way.Pad != null && reached.Contains(way.FromCell)) reached.Add(way.ToCell);
        }
        return [.. reached.Order(StringComparer.Ordinal)];
    }

    [Fact]
    public void A_seed_always_gives_the_same_dungeon()
    {
        Assert.Equal(Show(Make(3, 3, 7, 10)), Show(Make(3, 3, 7, 10)));
        Assert.StartsWith("Enter Start R1-2 R1-3 R2-3 R3-3 R3-2 End;", Show(Make(3, 3, 7, 10)));
        Assert.True(Enumerable.Range(1, 20).Select(static seed => Show(Make(3, 3, seed, 9))).Distinct().Count() > 5);
    }

    [Theory]
    [InlineData(3, 3, 9)]
    [InlineData(3, 3, 99)]
    [InlineData(6, 6, 20)]
    public void Every_cell_in_play_can_be_reached_and_every_other_exit_is_walled(int columns, int rows, int cells)
    {
        for (int seed = 1; seed < 8; seed++)
        {
            var dungeon = Make(columns, rows, seed, cells);
            var reached = Reached(dungeon);
            Assert.Equal(dungeon.LastCellsInPlay, reached);
            // The 3 stands for Enter, Start and End. Of a 3 by 3 grid at most 12 cells can be in
            // play, so asking for 99 gives 12, while asking for 9 gives 9.
            Assert.Equal(Math.Min(cells, columns * rows + 3), reached.Count);
            Assert.All(dungeon.Connections, static way => Assert.Equal(way.Pad == null, way.Wall is { IsActive: true }));
        }
    }

    [Fact]
    public void Each_visit_to_the_Wickworks_has_another_way_to_the_end_past_enough_wardens()
    {
        const int Runewarden = 104, Wanted = 3, Visits = 7;
        using var run = new GameRun();
        run.Enter();
        var seen = new HashSet<string>();
        for (int visit = 0; visit < Visits; visit++)
        {
            // Null before the first visit. Later it is the wiring of the previous one, and the
            // wait below needs a different object, since the map name is the same each time.
            var last = Scenes.First<MapMatrixWiring>();
            run.Frames(65);                         // a second journey at once is dropped
            run.Do(static () => Area.moveToArea("wickworks"));
            run.Until(() => Area.currentArea?.CurrentCell != null && Scenes.First<MapMatrixWiring>() is { } next && next != last,
                "the Wickworks");
            var dungeon = Scenes.First<MapMatrixWiring>()!;
            Assert.True(seen.Add(Show(dungeon)), $"visit {visit} is like another one");
            Assert.Equal(dungeon.LastCellsInPlay, Reached(dungeon));
            Assert.Contains("End", dungeon.LastCellsInPlay);
            // Counts only Runewardens in cells that are in play; the others stand where no open
            // exit leads.
            int wardens = Area.currentArea!.Monsters.Values.Count(it => it.ID == Runewarden && dungeon.LastCellsInPlay.Contains(it.Frame!));
            Assert.True(wardens >= Wanted, $"visit {visit} has {wardens} Runewardens");
        }
    }

    [Fact]
    public void What_a_visit_keeps_follows_chances_and_guarantees()
    {
        // The lists are untidy on purpose: "12 , 13 ,," must become the group 12+13, and " , "
        // must give no group at all.
        var cell = new SceneObject("R1-1").Add<CellRandomizer>();
        (cell.LowEnemies, cell.MidEnemies, cell.ChestPads, cell.ShrinePad) = (["12 , 13 ,,", " , "], ["12,14"], ["40"], "50");
        var none = new CellRules { KeepEnemyChance = 0, KeepChestChance = 0, KeepShrineChance = 1 };
        Assert.Equal(["enemy 12+13", "enemy 12+14", "chest 40", "shrine 50"],
            cell.Roll(Tide.Low, none, 3).Select(static pick => pick.Label));
        // Roll also lists what is not kept. A chance of 0 keeps no enemies and no chest, and a
        // chance of 1 keeps the shrine.
        Assert.Equal((0, 0, 1), (cell.KeptCount(PadKind.Enemy), cell.KeptCount(PadKind.Chest), cell.KeptCount(PadKind.Shrine)));
        Assert.Equal("enemy 12+13", Assert.Single(cell.Discarded(PadKind.Enemy)).Label);
    }
}
