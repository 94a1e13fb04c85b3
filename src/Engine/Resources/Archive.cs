namespace Everglow.Engine.Resources;

/// <summary>Content from one downloaded archive.</summary>
public sealed class Archive
{
    public T? Load<T>(string name) where T : class => null;
    public Task<T?> LoadAsync<T>(string name) where T : class => Task.FromResult<T?>(null);
    public void LoadAll<T>(List<T> into) where T : class { }
    public void Unload(bool destroyLoaded) { }
}
