namespace Everglow.Forge;

/// <summary>An entry of a menu: it does something, or opens a further menu.</summary>
public sealed class ContextItemData(string name)
{
    public readonly string name = name;
    public readonly List<ContextItemData> children = [];
    public Action? callback;
}

/// <summary>Collects the entries of a menu.</summary>
public sealed class ContextMenuBuilder
{
    readonly ContextItemData root = new("");

    /// <summary>Adds an entry. "Add/Header" stands in the menu that "Add" opens.</summary>
    public ContextMenuBuilder Add(string path, Action callback)
    {
        var at = root;
        foreach (string name in path.Split(['/', '\\']))
        {
            var next = at.children.Find(it => it.name == name);
            if (next == null) at.children.Add(next = new(name));
            at = next;
        }
        at.callback = callback;
        return this;
    }

    public ContextItemData Build() => root;
}
