namespace Everglow.Forge;

/// <summary>An entry of a menu: it does something, or opens a further menu.</summary>
public sealed class ContextItemData(string name)
{
    public readonly string name = name;
    public readonly List<ContextItemData> children = [];
    public Action? callback;

    public bool IsTerminal => children.Count == 0;
}

/// <summary>Collects the entries of a menu.</summary>
public sealed class ContextMenuBuilder
{
    readonly ContextItemData root = new("");

    /// <summary>Adds an entry. "Add/Header" stands in the menu that "Add" opens.</summary>
    public ContextMenuBuilder Add(string path, Action callback)
    {
        BuildHierarchy(path).callback = callback;
        return this;
    }

    /// <summary>Finds an entry, or adds it with all that lead there.</summary>
    ContextItemData BuildHierarchy(string path)
    {
        var at = root;
        foreach (string name in path.Split(['/', '\\']))
        {
            var next = at.children.Find(it => it.name == name);
            if (next == null) at.children.Add(next = new(name));
            at = next;
        }
        return at;
    }

    public ContextItemData Build() => root;
}
