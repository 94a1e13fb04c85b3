namespace Everglow.World;

/// <summary>Makes a map a dungeon: every visit has other cells and other ways, unless the map sets a seed.</summary>
/// <remarks>A cell in column 2 and row 3 is called "R2-3".</remarks>
public sealed partial class MapMatrixWiring : Component
{
    public Tide CurrentTide;
    /// <summary>How many cells are in play.</summary>
    public int LowTideCells = 9, MidTideCells = 10, HighTideCells = 11;
    /// <summary>How likely each way is open that nobody needs.</summary>
    public float ExtraConnectionChance = 0.5f;
    public bool KeepEveryCellReachable = true, KeepEndShortcut = true;
    public string EnterCell = "Enter", StartCell = "Start", EndCell = "End";
    public List<string> AlwaysInPlay = ["R1-2", "R2-2", "R3-2"];
    public bool ApplyOnAwake = true;
    /// <summary>The same seed gives the same dungeon; 0 another one each time.</summary>
    public int Seed;

    [CodeOnly] public List<CellEntry> Cells { get; private set; } = [];
    [CodeOnly] public List<Connection> Connections { get; private set; } = [];
    [CodeOnly] public IReadOnlyList<string> LastCellsInPlay { get; private set; } = [];
    /// <summary>The way from the entrance to the last room.</summary>
    [CodeOnly] public IReadOnlyList<string> LastRoute { get; private set; } = [];

    int CellsFor(Tide tide) => tide switch { Tide.Low => LowTideCells, Tide.Mid => MidTideCells, _ => HighTideCells };

    protected override void OnCreated()
    {
        if (Connections.Count == 0) RebuildCache();
        if (ApplyOnAwake) Apply();
    }

    protected override void OnDestroyed() => CellRandomizer.ForgetSuppressed(this);

    /// <summary>Lays the dungeon out and fills it. If that is impossible, the map stays as its template has it.</summary>
    public void Apply()
    {
        if (Connections.Count == 0) RebuildCache();
        var rng = new Random(Seed != 0 ? Seed : Random.Shared.Next());
        var graph = BuildGraph();
        if (!graph.Has(EnterCell) || !graph.Has(EndCell))
        {
            Log.Error($"MapMatrixWiring: the map has no \"{EnterCell}\" or \"{EndCell}\" cell - leaving it as is.");
            return;
        }
        if (PickCellsInPlay(graph, CellsFor(CurrentTide), rng) is not { } inPlay)
        {
            Log.Error($"MapMatrixWiring: could not find a way from {EnterCell} to {EndCell} - leaving the map as is.");
            return;
        }
        var sub = graph.Induced(inPlay);
        if (sub.SampleRoute(EnterCell, EndCell, [], 0, rng) is not { } route)
        {
            Log.Error($"MapMatrixWiring: the cells in play have no route from {EnterCell} to {EndCell} - leaving the map as is.");
            return;
        }
        var open = OpenLinks(sub, route, rng);
        int opened = Switch(inPlay, open);
        LastCellsInPlay = [.. inPlay.Order(StringComparer.Ordinal)];
        LastRoute = route;
        Log.Info($"MapMatrixWiring: {CurrentTide} tide - {inPlay.Count} cells in play ({string.Join(", ", LastCellsInPlay)})\n"
            + $"route: {string.Join(" -> ", route)}\n{opened} connections open, {Connections.Count - opened} closed.");
        if (RandomizeCells) FillCells(rng, inPlay);
        if (GateExits) GateCellExits();
    }

    CellGraph BuildGraph()
    {
        var graph = new CellGraph();
        foreach (var cell in Cells) graph.Add(cell.Name);
        foreach (var way in Connections)
            if (way.IsAvailable && graph.Has(way.FromCell) && graph.Has(way.ToCell) && (way.FromCell != EndCell || way.ToCell != EnterCell))
                graph.Link(way.FromCell, way.ToCell);
        return graph;
    }

    /// <summary>The cells on a shortest way that visits all fixed ones, and as many neighbours as the tide wants.</summary>
    List<string>? PickCellsInPlay(CellGraph graph, int wanted, Random rng)
    {
        List<string> required = [EnterCell, EndCell, .. AlwaysInPlay.Prepend(StartCell).Where(graph.Has)];
        if (ShortestRouteCovering(graph, required, rng) is not { } route) return null;
        List<string> inPlay = [.. required.Union(route)];
        if (wanted < inPlay.Count)
            Log.Warning($"MapMatrixWiring: {CurrentTide} tide asks for {wanted} cells, "
                + $"but {inPlay.Count} are needed to join the fixed ones up - using {inPlay.Count}.");
        while (inPlay.Count < wanted)
        {
            var near = graph.Cells.Where(cell =>
                !inPlay.Contains(cell) && graph.NeighboursOf(cell).Any(next => next != EndCell && inPlay.Contains(next)));
            if (rng.Shuffle(near) is not [var next, ..])
            {
                Log.Warning($"MapMatrixWiring: {CurrentTide} tide asks for {wanted} cells but only {inPlay.Count} can be joined up - "
                    + "using those.");
                break;
            }
            inPlay.Add(next);
        }
        return inPlay;
    }

    List<string>? ShortestRouteCovering(CellGraph graph, List<string> required, Random rng)
    {
        for (int length = 2; length <= graph.Cells.Count; length++)
            if (graph.SampleRoute(EnterCell, EndCell, required, length, rng) is { } route) return route;
        return null;
    }

    bool TouchesEnd((string A, string B) pair) => pair.A == EndCell || pair.B == EndCell;

    HashSet<(string, string)> OpenLinks(CellGraph sub, List<string> route, Random rng)
    {
        var open = new HashSet<(string, string)>();
        for (int i = 1; i < route.Count; i++) open.Add(CellGraph.PairKey(route[i - 1], route[i]));
        open.Add(CellGraph.PairKey(EnterCell, StartCell));
        foreach (var pair in sub.AllPairs())
            if (!open.Contains(pair) && !TouchesEnd(pair) && rng.NextDouble() < ExtraConnectionChance) open.Add(pair);
        if (KeepEveryCellReachable) ConnectStragglers(sub, open, rng);
        if (KeepEndShortcut) open.Add(CellGraph.PairKey(EndCell, EnterCell));
        return open;
    }

    /// <summary>Opens one link after the other until every cell can be reached.</summary>
    void ConnectStragglers(CellGraph sub, HashSet<(string, string)> open, Random rng)
    {
        for (int pass = 0; pass <= sub.Cells.Count; pass++)
        {
            var reached = sub.Reachable(EnterCell, open);
            if (reached.Count >= sub.Cells.Count) return;
            bool isJoined = false;
            foreach (string cell in rng.Shuffle(sub.Cells))
            {
                if (reached.Contains(cell)) continue;
                if (rng.Shuffle(sub.NeighboursOf(cell)
                    .Where(next => reached.Contains(next) && !TouchesEnd(CellGraph.PairKey(cell, next)))) is not [var neighbour, ..])
                    continue;
                isJoined = open.Add(CellGraph.PairKey(cell, neighbour));
                break;
            }
            if (!isJoined) return;
        }
    }

    /// <summary>Opens the exits of open links and closes all others.</summary>
    int Switch(List<string> inPlay, HashSet<(string, string)> open)
    {
        int opened = 0;
        foreach (var way in Connections)
        {
            if (!way.IsAvailable || !inPlay.Contains(way.FromCell) || !inPlay.Contains(way.ToCell)
                || !open.Contains(CellGraph.PairKey(way.FromCell, way.ToCell)))
            {
                Discard(way);
                continue;
            }
            SetActive(way.Pad?.Object, true);
            SetActive(way.Arrow, true);
            TakeDownWall(way);
            opened++;
        }
        return opened;
    }

    static void SetActive(SceneObject? it, bool on)
    {
        if (it.IsAlive()) it.IsActive = on;
    }

    static void TakeDownWall(Connection way)
    {
        SetActive(way.Wall, false);
        way.Wall?.Destroy();
        way.Wall = null;
    }

    static void Discard(Connection way)
    {
        SetActive(way.Pad?.Object, false);
        SetActive(way.Arrow, false);
        SetActive(way.Wall, true);
        way.Pad?.Object.Destroy();
        way.Arrow?.Destroy();
        (way.Pad, way.Arrow) = (null, null);
    }
}
