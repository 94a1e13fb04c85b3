namespace Everglow.Engine.Resources;

/// <summary>Where the names in a file are looked up: beside the file, then in its whole catalogue.</summary>
sealed record Scope(Catalog Catalog, string Folder)
{
    public object? Load(Type kind, string path) => Catalog.Load(kind, path, Folder);
    public bool Has(Type kind, string path) => Catalog.TryLoad(kind, path, Folder, out _);
}
