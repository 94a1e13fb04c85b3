using System.Numerics;

namespace Everglow.Forge;

/// <summary>Puts nodes into columns that follow their links to the right, each group of linked nodes into columns of its own.</summary>
static class NodeColumns
{
    const float ColumnGap = 100, RowGap = 40, GroupGap = 120;
    const int Sweeps = 4;

    /// <summary>A node, with the conditions and triggers that it asks below it.</summary>
    sealed class Spot
    {
        public readonly List<Node> Nodes = [];
        /// <summary>The nodes that it leads to, and those that lead to it.</summary>
        public readonly List<Spot> After = [], Ahead = [];
        /// <summary>The same without links that close a ring.</summary>
        public readonly List<Spot> Next = [], Back = [];
        public bool IsVisited, IsOnPath, IsGrouped;
        public int Tried, Column;
        /// <summary>Its place in its column, from 0 to 1.</summary>
        public float Share;
        /// <summary>The upper left corner; y grows downwards.</summary>
        public float X, Y;

        public Rect Before => Nodes[0].Area;
        public float Width => Nodes.Max(static node => node.Area.Width);
        public float Height => Nodes.Sum(static node => node.Area.Height + RowGap) - RowGap;
    }

    public static void Arrange(IReadOnlyList<Node> nodes, IReadOnlyList<Connection> links)
    {
        if (nodes.Count == 0) return;
        var corner = new Vector2(nodes.Min(static node => node.Area.X), nodes.Max(static node => node.Area.Max.Y));
        var spots = new Dictionary<Node, Spot>();
        foreach (var node in nodes.OrderBy(static node => node.Output?.connection?.input.IsNamed == true)) Hang(node, new(), spots);
        foreach (var link in links)
        {
            var (from, to) = (spots[link.output.Owner], spots[link.input.Owner]);
            if (from == to || from.After.Contains(to)) continue;
            from.After.Add(to);
            to.Ahead.Add(from);
        }
        var all = ByOldPos(spots.Values.Distinct()).ToList();
        SetColumns(all);

        float y = 0, x = 0;
        foreach (var spot in all)
            if (!spot.IsGrouped && spot.After.Count + spot.Ahead.Count > 0) y += LayoutGroup(GroupOf(spot), y) + GroupGap;
        foreach (var alone in all)
        {
            if (alone.IsGrouped) continue;
            (alone.X, alone.Y) = (x, y);
            x += alone.Width + ColumnGap;
        }
        foreach (var spot in all)
            foreach (var node in spot.Nodes)
            {
                node.Position = corner + new Vector2(spot.X, -spot.Y);
                spot.Y += node.Area.Height + RowGap;
            }
    }

    /// <summary>Puts a node into a spot, with all that it asks.</summary>
    static void Hang(Node node, Spot spot, Dictionary<Node, Spot> spots)
    {
        if (!spots.TryAdd(node, spot)) return;
        spot.Nodes.Add(node);
        foreach (var input in node.Inputs)
            if (input.IsNamed)
                foreach (var link in input.connections) Hang(link.output.Owner, spot, spots);
    }

    /// <summary>From top to bottom, then from left to right.</summary>
    static IOrderedEnumerable<Spot> ByOldPos(IEnumerable<Spot> spots) =>
        spots.OrderByDescending(static spot => spot.Before.Max.Y).ThenBy(static spot => spot.Before.X);

    static void SetColumns(List<Spot> all)
    {
        var finished = new List<Spot>(all.Count);
        foreach (var spot in all.OrderBy(static spot => spot.Nodes[0].isHeader ? 0 : spot.Ahead.Count == 0 ? 1 : 2))
            if (!spot.IsVisited) Visit(spot, finished);
        for (int i = finished.Count - 1; i >= 0; i--)
            foreach (var next in finished[i].Next) next.Column = Math.Max(next.Column, finished[i].Column + 1);
        foreach (var spot in finished)                    // as near as possible to what follows
            if (spot.Next.Count > 0) spot.Column = Math.Max(spot.Column, spot.Next.Min(static next => next.Column) - 1);
    }

    /// <summary>Follows all links from a node, depth first, without those that lead back to the path.</summary>
    static void Visit(Spot start, List<Spot> finished)
    {
        var path = new Stack<Spot>();
        Enter(start);
        while (path.TryPeek(out var at))
        {
            if (at.Tried == at.After.Count)
            {
                at.IsOnPath = false;
                finished.Add(path.Pop());
                continue;
            }
            var next = at.After[at.Tried++];
            if (next.IsOnPath) continue;
            at.Next.Add(next);
            next.Back.Add(at);
            if (!next.IsVisited) Enter(next);
        }

        void Enter(Spot spot)
        {
            spot.IsVisited = spot.IsOnPath = true;
            path.Push(spot);
        }
    }

    /// <summary>A node with all that are linked to it, directly or not.</summary>
    static List<Spot> GroupOf(Spot first)
    {
        List<Spot> group = [first];
        first.IsGrouped = true;
        for (int i = 0; i < group.Count; i++)
            foreach (var other in group[i].After.Concat(group[i].Ahead))
            {
                if (other.IsGrouped) continue;
                other.IsGrouped = true;
                group.Add(other);
            }
        return group;
    }

    /// <returns>The height of the group.</returns>
    static float LayoutGroup(List<Spot> group, float top)
    {
        var columns = ByOldPos(group).GroupBy(static spot => spot.Column).OrderBy(static column => column.Key)
            .Select(static column => column.ToList()).ToList();
        foreach (var column in columns) Renumber(column);
        for (int sweep = 0; sweep < Sweeps; sweep++) Sweep(columns, sweep % 2 == 0, SortBy);

        float x = 0;
        foreach (var column in columns)
        {
            float y = 0;
            foreach (var spot in column)
            {
                (spot.X, spot.Y) = (x, y);
                y += spot.Height + RowGap;
            }
            x += column.Max(static spot => spot.Width) + ColumnGap;
        }
        for (int sweep = 0; sweep <= Sweeps; sweep++) Sweep(columns, sweep % 2 == 0, Level);

        float highest = group.Min(static spot => spot.Y), lowest = group.Max(static spot => spot.Y + spot.Height);
        foreach (var spot in group) spot.Y += top - highest;
        return lowest - highest;
    }

    /// <summary>Fits each column to the one before it, or on the way back to the one after it.</summary>
    static void Sweep(List<List<Spot>> columns, bool toRight, Action<List<Spot>, Func<Spot, List<Spot>>> fit)
    {
        if (toRight)
            for (int i = 1; i < columns.Count; i++) fit(columns[i], static spot => spot.Back);
        else
            for (int i = columns.Count - 2; i >= 0; i--) fit(columns[i], static spot => spot.Next);
    }

    static void Renumber(List<Spot> column)
    {
        for (int i = 0; i < column.Count; i++) column[i].Share = column.Count < 2 ? 0.5f : i / (column.Count - 1f);
    }

    static void SortBy(List<Spot> column, Func<Spot, List<Spot>> links)
    {
        float Wish(Spot spot) => links(spot) is { Count: > 0 } linked ? linked.Average(static other => other.Share) : spot.Share;
        var sorted = column.OrderBy(Wish).ToList();
        column.Clear();
        column.AddRange(sorted);
        Renumber(column);
    }

    /// <summary>Moves nodes to the height of those that they are linked to, as far as there is room.</summary>
    static void Level(List<Spot> column, Func<Spot, List<Spot>> links)
    {
        float free = float.MinValue;
        foreach (var spot in column)
        {
            spot.Y = Math.Max(free, links(spot) is { Count: > 0 } linked ? linked.Average(static other => other.Y) : spot.Y);
            free = spot.Y + spot.Height + RowGap;
        }
    }
}
