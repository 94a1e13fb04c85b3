namespace Everglow.Engine.Scene;

/// <summary>Finds objects in the scene and changes the scene.</summary>
public static class Scenes
{
    /// <summary>The first active object at a path; the path may start at any object.</summary>
    public static SceneObject? Find(string path) => Host.Current.Names.Find(path);

    public static SceneObject? FindTagged(string tag) => Host.Current.Tags.Find(tag);

    public static T? First<T>(bool inactive = false) where T : class
    {
        foreach (var root in Host.Current.Roots)
            if (root.Object.GetBelow<T>(inactive) is { } found) return found;
        return null;
    }

    public static void All<T>(List<T> into, bool inactive = false) where T : class
    {
        foreach (var root in Host.Current.Roots) root.Object.GetAllBelow(into, inactive);
    }

    /// <summary>Destroys the whole scene at the end of this frame and loads the named one.</summary>
    public static void Load(string template) => Host.Current.NextScene = template;

    /// <summary>Keeps a root object when the scene changes.</summary>
    public static void Keep(SceneObject root) => root.OutlivesScenes = true;
}
