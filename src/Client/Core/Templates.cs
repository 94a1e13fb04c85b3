namespace Everglow.Core;

/// <summary>Makes what code names by its path.</summary>
public static class Templates
{
    /// <summary>Makes the thing, or says in the log what is missing.</summary>
    public static SceneObject? Make(string path, Transform? parent = null)
    {
        var made = Library.Load<Template>(path)?.Instantiate(parent);
        if (made == null) Log.Error($"\"{path}\" does not appear: there is no such template");
        return made;
    }
}
