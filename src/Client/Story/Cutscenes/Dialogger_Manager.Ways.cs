namespace Everglow.Story;

// By which pages the film comes to a page. Where branches meet, things stand as the one that was taken has left them.
public sealed partial class Dialogger_Manager
{
    /// <summary>The place on the way of the page to which the player can go back; below 0 if there is none.</summary>
    int placeBefore = -1;

    /// <summary>Goes on with the way, or back on it. Who comes from elsewhere gets the shortest one.</summary>
    void Follow(int page)
    {
        // Staff change pages meanwhile.
        if (way.Count == 0 || way[^1] >= Pages.Count || way.Zip(way.Skip(1)).Any(step => !Behind(step.First).Contains(step.Second)))
            TakeWay(WayTo(page));
        else if (way[^1] == page) return;
        else if (Way(way[^1], page, true) is { } on) way.AddRange(on);
        else if (way.LastIndexOf(page) is >= 0 and var place) way.RemoveRange(place + 1, way.Count - place - 1);
        else TakeWay(WayTo(page));
    }

    void TakeWay(List<int> other)
    {
        way.Clear();
        way.AddRange(other);
    }

    int FindPlaceBefore()
    {
        int place = way.Count - 2;
        while (place >= 0 && (JumpOf(way[place]) != null || IsPassing(Pages[way[place]]))) place--;
        return place;
    }

    /// <summary>Whether a page turns by itself and has nothing to read, so that it would only lead to where the player was.</summary>
    static bool IsPassing(List<string> page) =>
        page.Exists(static line => line.StartsWith("Timer{", StringComparison.Ordinal)) && !page.Exists(static line =>
            line.StartsWith("Box{", StringComparison.Ordinal) && Dialogger_Command.Create(line) is var box
            && box.GetInt(BoxLine.Visible) == 1 && box.GetString(BoxLine.Text) != "");

    /// <summary>The shortest way from the first page, with both ends. To pages that nothing leads to it goes by the one before.</summary>
    List<int> WayTo(int page)
    {
        if (page <= 1) return [page];
        var before = Search(1, page, false);
        int last = page;
        while (last > 1 && !before.ContainsKey(last)) last--;
        return [1, .. last > 1 ? Back(before, 1, last) : [], .. Enumerable.Range(last + 1, page - last)];
    }

    /// <summary>The shortest way to a page, without its beginning, or null.</summary>
    /// <param name="atOnce">Whether only pages may lie between that lead on by themselves.</param>
    List<int>? Way(int start, int end, bool atOnce)
    {
        var before = Search(start, end, atOnce);
        return before.ContainsKey(end) ? Back(before, start, end) : null;
    }

    /// <summary>The pages that can be reached, each with the one before it; no more than are needed to find the end.</summary>
    Dictionary<int, int> Search(int start, int end, bool atOnce)
    {
        var before = new Dictionary<int, int>();
        var open = new Queue<int>([start]);
        while (!before.ContainsKey(end) && open.TryDequeue(out int page))
        {
            if (atOnce && page != start && JumpOf(page) == null) continue;
            foreach (int next in Behind(page))
                if (before.TryAdd(next, page)) open.Enqueue(next);
        }
        return before;
    }

    static List<int> Back(Dictionary<int, int> before, int start, int end)
    {
        List<int> found = [end];
        while (before[found[0]] != start) found.Insert(0, before[found[0]]);
        return found;
    }

    /// <summary>The pages to which a page may lead.</summary>
    IEnumerable<int> Behind(int page)
    {
        if (page >= Pages.Count) return [];
        if (JumpOf(page) is { } jump) return jump >= 0 ? [jump] : [];
        if (Pages[page].FindLast(static line => line.StartsWith("Buttons{", StringComparison.Ordinal)) is { } answers)
            return CutsceneChoices.LabelsOf(Dialogger_Command.Create(answers)).Select(PageOf).Where(static it => it >= 0);
        return page + 1 < Pages.Count ? [page + 1] : [];
    }

    /// <summary>Where a page leads at once, or null. It is -1 for a page that staff have yet to make.</summary>
    int? JumpOf(int page) =>
        Pages[page].Find(static line => line.StartsWith("Redirect{", StringComparison.Ordinal)) is { } jump
            ? PageOf(Dialogger_Command.Create(jump).GetString(0)) : null;

    /// <summary>The page with that label, or -1.</summary>
    public int PageOf(string label) => Pages.FindIndex(lines => LabelOf(lines) == label);
}
