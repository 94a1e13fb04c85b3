namespace Everglow.Engine.Scene;

/// <summary>All objects by name or tag.</summary>
sealed class ObjectIndex(bool isOfTags)
{
    readonly Dictionary<string, List<SceneObject>> known = new(StringComparer.Ordinal);

    public void Add(string key, SceneObject it)
    {
        if (!known.TryGetValue(key, out var list)) known[key] = list = [];
        PlaceOf(it) = list.Count;
        list.Add(it);
    }

    /// <summary>Where it stands among its like, of which there may be thousands.</summary>
    ref int PlaceOf(SceneObject it) => ref isOfTags ? ref it.PlaceByTag : ref it.PlaceByName;

    public void Remove(string key, SceneObject it)
    {
        if (!known.TryGetValue(key, out var list)) return;
        int at = PlaceOf(it);
        if (at >= list.Count || list[at] != it) return;
        PlaceOf(list[^1]) = at;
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
