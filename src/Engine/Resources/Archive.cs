namespace Everglow.Engine.Resources;

/// <summary>Content from one downloaded archive.</summary>
public sealed class Archive
{
    Catalog? catalog;

    internal Archive(Catalog catalog) => this.catalog = catalog;

    /// <summary>The content of that name, ignoring case; null and one warning if there is none.</summary>
    public T? Load<T>(string name) where T : class => (T?)catalog?.LoadHere(typeof(T), name);

    /// <summary>Whether it holds content of that kind and name.</summary>
    public bool Has<T>(string name) where T : class => catalog?.HasHere(typeof(T), name) == true;

    /// <summary>The names of all content of that type, in the order of the files.</summary>
    public IEnumerable<string> NamesOf<T>() where T : class => catalog?.NamesOf(typeof(T)) ?? [];

    /// <summary>Like <see cref="Load"/>, but templates are read on another thread.</summary>
    public Task<T?> LoadAsync<T>(string name) where T : class =>
        typeof(T) == typeof(Template) ? Task.Run(() => Load<T>(name)) : Task.FromResult(Load<T>(name));

    /// <summary>Adds all content of that type, in the order of the files.</summary>
    public void LoadAll<T>(List<T> into) where T : class
    {
        foreach (string name in catalog?.NamesOf(typeof(T)).ToList() ?? [])
            if (Load<T>(name) is { } found) into.Add(found);
    }

    /// <summary>
    /// Releases the content. Live objects and templates that are still referenced keep what they use,
    /// unless the textures are to be destroyed as well.
    /// </summary>
    public void Unload(bool destroyLoaded)
    {
        if (catalog == null) return;
        foreach (var picture in catalog.Pictures())
            if (destroyLoaded) picture.DestroyNow();
            else picture.RestSoon();
        // Referenced templates can still load what they need; the garbage collector takes the rest.
        catalog = null;
    }
}
