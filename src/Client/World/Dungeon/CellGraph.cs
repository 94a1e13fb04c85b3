namespace Everglow.World;

/// <summary>Which cells of a map lie side by side.</summary>
/// <remarks>
/// Cells and neighbours keep the order in which they were added: a seed gives the same layout everywhere only because of it.
/// </remarks>
sealed class CellGraph
{
    /// <summary>Bounds the search for a route, whose time grows fast with the number of cells.</summary>
    const int MostSteps = 200_000;

    readonly List<string> cells = [];
    readonly Dictionary<string, int> numbers = [];
    readonly List<List<int>> neighbours = [];

    public IReadOnlyList<string> Cells => cells;
    public bool Has(string cell) => numbers.ContainsKey(cell);
    public IEnumerable<string> NeighboursOf(string cell) => neighbours[numbers[cell]].Select(next => cells[next]);

    /// <summary>One key for both directions of a link.</summary>
    public static (string, string) PairKey(string a, string b) => string.CompareOrdinal(a, b) <= 0 ? (a, b) : (b, a);

    public void Add(string cell)
    {
        if (numbers.TryAdd(cell, cells.Count))
        {
            cells.Add(cell);
            neighbours.Add([]);
        }
        else neighbours[numbers[cell]].Clear();
    }

    public void Link(string a, string b)
    {
        var (from, to) = (numbers[a], numbers[b]);
        if (!neighbours[from].Contains(to)) neighbours[from].Add(to);
        if (!neighbours[to].Contains(from)) neighbours[to].Add(from);
    }

    /// <summary>Only these cells, and the links between them.</summary>
    public CellGraph Induced(IReadOnlyCollection<string> keep)
    {
        var part = new CellGraph();
        foreach (string cell in keep) part.Add(cell);
        foreach (string cell in keep)
            foreach (string next in NeighboursOf(cell))
                if (part.Has(next)) part.neighbours[part.numbers[cell]].Add(part.numbers[next]);
        return part;
    }

    /// <summary>Every link once.</summary>
    public IEnumerable<(string, string)> AllPairs() =>
        cells.SelectMany(cell => NeighboursOf(cell).Select(next => PairKey(cell, next))).Distinct();

    /// <summary>The cells that can be reached over open links.</summary>
    public HashSet<string> Reachable(string from, HashSet<(string, string)> open)
    {
        var (reached, next) = (new HashSet<string> { from }, new Queue<string>([from]));
        while (next.TryDequeue(out string? cell))
            foreach (string other in NeighboursOf(cell))
                if (open.Contains(PairKey(cell, other)) && reached.Add(other)) next.Enqueue(other);
        return reached;
    }

    /// <summary>A random way that enters no cell twice; each possible one is equally likely.</summary>
    /// <param name="required">Cells that have to be on it.</param>
    /// <param name="exactLength">How many cells it has; 0 for any number.</param>
    public List<string>? SampleRoute(string from, string to, IEnumerable<string> required, int exactLength, Random rng)
    {
        if (!Has(from) || !Has(to)) return null;
        bool[] needed = new bool[cells.Count];
        foreach (string cell in required)
        {
            if (!Has(cell)) return null;
            needed[numbers[cell]] = true;
        }
        var search = new RouteSearch(neighbours, needed, numbers[to], exactLength, rng);
        return search.From(numbers[from])?.ConvertAll(cell => cells[cell]);
    }

    sealed class RouteSearch(List<List<int>> neighbours, bool[] needed, int end, int exactLength, Random rng)
    {
        readonly List<int> path = [];
        readonly bool[] visited = new bool[needed.Length];
        int steps = MostSteps, missing = needed.Count(static it => it), found;
        List<int>? chosen;

        public List<int>? From(int start)
        {
            Enter(start);
            return chosen;
        }

        void Enter(int cell)
        {
            path.Add(cell);
            visited[cell] = true;
            if (needed[cell]) missing--;
            Walk(cell);
            if (needed[cell]) missing++;
            visited[cell] = false;
            path.RemoveAt(path.Count - 1);
        }

        void Walk(int cell)
        {
            if (steps-- <= 0) return;
            if (cell == end)
            {
                if (missing == 0 && (exactLength == 0 || path.Count == exactLength) && rng.Next(++found) == 0) chosen = [.. path];
                return;
            }
            if (exactLength > 0 && path.Count >= exactLength) return;
            foreach (int next in neighbours[cell])
                if (!visited[next] && (exactLength == 0 || next != end || path.Count + 1 == exactLength)) Enter(next);
        }
    }
}
