namespace Everglow.Engine.Scene;

/// <summary>All objects by name or tag.</summary>
sealed class ObjectIndex
{
    readonly Dictionary<string, List<SceneObject>> known = new(StringComparer.Ordinal);

    public void Add(string key, SceneObject it)
    {
        if (!known.TryGetValue(key, out var list)) known[key] = list = [];
        list.Add(it);
    }

    public void Remove(string key, SceneObject it)
    {
        if (!known.TryGetValue(key, out var list)) return;
        int at = list.LastIndexOf(it);
        if (at < 0) return;
        list[at] = list[^1];
        list.RemoveAt(list.Count - 1);
        if (list.Count == 0) known.Remove(key);
    }

    /// <summary>The first active object in tree order with that name whose parents match the rest of the path.</summary>
    public SceneObject? Find(ReadOnlySpan<char> path)
    {
        int slash = path.LastIndexOf('/');
        if (!known.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(path[(slash + 1)..], out var list)) return null;
        SceneObject? first = null;
        foreach (var it in list)
            if (it.IsActiveInScene && (slash < 0 || Matches(it.Transform.Parent, path[..slash])))
                if (first == null || it.Transform.TreeOrder < first.Transform.TreeOrder) first = it;
        return first;
    }

    static bool Matches(Transform? at, ReadOnlySpan<char> path)
    {
        while (true)
        {
            if (at == null) return false;
            int slash = path.LastIndexOf('/');
            if (!path[(slash + 1)..].SequenceEqual(at.Object.Name)) return false;
            if (slash < 0) return true;
            at = at.Parent;
            path = path[..slash];
        }
    }
}
