namespace Everglow.Engine.Resources;

/// <summary>Resolves the names in a file: first in the file's folder, then in its whole catalogue.</summary>
sealed record Scope(Catalog Catalog, string Folder)
{
    public object? Load(Type kind, string path) => Catalog.Load(kind, path, Folder);

    /// <summary>The content, or null without a warning.</summary>
    public object? Find(Type kind, string path) => Catalog.Find(kind, path, Folder);

    /// <summary>Whether that file is currently being read; using it now would make it contain itself.</summary>
    public bool IsBeingRead(string path) => Catalog.IsBeingRead(path) || Folder != "" && Catalog.IsBeingRead($"{Folder}/{path}");

    public string Missing(Type kind, string path)
    {
        var names = Catalog.NamesOf(kind).ToList();
        bool isBroken = names.Contains(path, StringComparer.OrdinalIgnoreCase);
        return $"there is no {kind.Name} '{path}'.{(isBroken ? " Its file cannot be read." : Suggest.From(path, names))}";
    }
}
