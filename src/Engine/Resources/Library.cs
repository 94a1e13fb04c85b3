using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Content by its path, which ignores case.</summary>
public static class Library
{
    internal static void Join(Host host) { }
    /// <summary>Adds a folder of content; the last one mounted wins.</summary>
    public static void Mount(string folder) { }
    /// <summary>The content at a path, or null and one warning.</summary>
    public static T? Load<T>(string path) where T : class => null;
    public static void LoadAll<T>(string folder, List<T> into) where T : class { }
    /// <summary>Says how files of an ending become content of a kind.</summary>
    public static void Register<T>(string ending, Func<Stream, string, T> read) where T : class { }
}
