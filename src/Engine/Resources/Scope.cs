namespace Everglow.Engine.Resources;

/// <summary>Where the names in a file are looked up: beside the file, then in its whole catalogue.</summary>
sealed record Scope(Catalog Catalog, string Folder)
{
    public object? Load(Type kind, string path) => Catalog.Load(kind, path, Folder);

    /// <summary>The content, or null without a word.</summary>
    public object? Find(Type kind, string path) => Catalog.TryLoad(kind, path, Folder, out object? found) ? found : null;

    /// <summary>Whether the file of that name is being read right now, so that it cannot be part of itself.</summary>
    public bool IsBeingRead(string path) => Catalog.IsBeingRead(path) || Folder != "" && Catalog.IsBeingRead($"{Folder}/{path}");

    public string Missing(Type kind, string path)
    {
        var names = Catalog.NamesOf(kind).ToList();
        return $"there is no {kind.Name} '{path}'.{(names.Contains(path, StringComparer.OrdinalIgnoreCase) ? " Its file cannot be read." : Suggest.From(path, names))}";
    }
}
