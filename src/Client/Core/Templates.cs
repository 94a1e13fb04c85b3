namespace Everglow.Core;

/// <summary>Instantiates templates by their path.</summary>
public static class Templates
{
    /// <summary>Instantiates a template, or logs that it is missing.</summary>
    public static SceneObject? Make(string path, Transform? parent = null)
    {
        var made = Library.Load<Template>(path)?.Instantiate(parent);
        if (made == null) Log.Error($"\"{path}\" does not appear: there is no such template");
        return made;
    }
}
