using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Loads content by its path, ignoring case.</summary>
public static class Library
{
    // Never modified, only replaced, because other threads read it.
    static volatile Dictionary<Type, (string Ending, Func<ContentFile, Catalog, object> Read)[]> kinds = [];
    static readonly List<string> Folders = [];
    static readonly Lock Gate = new();
    static Catalog? catalog;

    internal static void Join(Host host)
    {
        Host.OpenScene = static name => Load<Template>(name)?.Instantiate();
        Archives.Join(host);
    }

    internal static Catalog Catalog
    {
        get
        {
            if (catalog is { } ready) return ready;
            lock (Gate) return catalog ??= Index();
        }
    }

    internal static IReadOnlyList<(string Ending, Func<ContentFile, Catalog, object> Read)> Readers(Type kind) =>
        kinds.TryGetValue(kind, out var readers) ? readers : [];

    internal static IEnumerable<Type> RegisteredKinds => kinds.Keys;

    /// <summary>Adds a folder of content; if two contain the same name, the one mounted last wins.</summary>
    public static void Mount(string folder)
    {
        folder = Path.GetFullPath(folder);
        if (Folders.Contains(folder)) return;
        Folders.Add(folder);
        Refresh();
    }

    /// <summary>Removes a mounted folder.</summary>
    public static void Unmount(string folder)
    {
        if (Folders.Remove(Path.GetFullPath(folder))) Refresh();
    }

    /// <summary>Mounts the game's own content folder, which is beside the program or in a parent folder.</summary>
    /// <returns>The content folder, or null if it was not found.</returns>
    public static string? MountGame()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at != null; at = at.Parent)
        {
            string content = Path.Combine(at.FullName, "content");
            if (!Directory.Exists(Path.Combine(content, "Resources"))) continue;
            Mount(Path.Combine(content, "Resources"));
            string baked = Path.Combine(content, ".baked", "Resources");
            if (Directory.Exists(baked)) Mount(baked);
            return content;
        }
        Log.Error("the game's content folder is not there");
        return null;
    }

    /// <summary>Starts to index the mounted folders on another thread, so that the first request waits less.</summary>
    public static void IndexAhead() => Task.Run(static () => Catalog);

    /// <summary>Makes changed files load again when they are next requested.</summary>
    public static void Refresh()
    {
        lock (Gate) catalog = null;
    }

    static Catalog Index()
    {
        var index = new Catalog();
        foreach (string folder in Folders)
            if (Directory.Exists(folder)) index.AddFolder(folder);
        return index;
    }

    /// <summary>The content at a path; null and one warning if there is none.</summary>
    public static T? Load<T>(string path) where T : class =>
        Catalog.Reading is { } scope ? (T?)scope.Load(typeof(T), path) : (T?)Catalog.Load(typeof(T), path);

    /// <summary>
    /// Loads a template with everything that it refers to, on any thread, so that the first
    /// Instantiate need not wait for files and textures.
    /// </summary>
    public static void Prepare(string template) => Load<Template>(template)?.LoadContent(Log.Error);

    /// <summary>Whether there is content of that type at a path.</summary>
    public static bool Has<T>(string path) where T : class => Catalog.Find(typeof(T), path) != null;

    /// <summary>Adds all content of that type in a folder and its subfolders, sorted by name.</summary>
    public static void LoadAll<T>(string folder, List<T> into) where T : class
    {
        string start = folder == "" ? "" : folder.TrimEnd('/') + "/";
        var names = Catalog.NamesOf(typeof(T)).Where(name => name.StartsWith(start, StringComparison.OrdinalIgnoreCase));
        foreach (string name in names.Order(StringComparer.OrdinalIgnoreCase).ToList())
            if (Load<T>(name) is { } found) into.Add(found);
    }

    /// <summary>Registers a reader that turns files with an extension into content of a type. It receives the file's name.</summary>
    public static void Register<T>(string ending, Func<Stream, string, T> read) where T : class => Register(typeof(T), ending, (file, _) =>
    {
        using var stream = file.Open();
        return read(stream, file.Name);
    });

    /// <summary>The same for content that opens its file again later.</summary>
    internal static void Register<T>(string ending, Func<ContentFile, T> read) where T : class =>
        Register(typeof(T), ending, (file, _) => read(file));

    /// <summary>Registers a reader for XML files whose root element has the name of the type.</summary>
    internal static void Register<T>(Func<FileElement, T> read) where T : class => Register(typeof(T), ".xml", (file, catalog) =>
    {
        var root = catalog.Open(file);
        var made = read(root);
        root.TellUnknown();
        return made;
    });

    static void Register(Type kind, string ending, Func<ContentFile, Catalog, object> read)
    {
        lock (Gate)
        {
            var others = kinds.GetValueOrDefault(kind, []).Where(reader => reader.Ending != ending);
            kinds = new(kinds) { [kind] = [.. others, (ending, read)] };
        }
    }

    /// <summary>Opens a file by its path with extension; null if there is none.</summary>
    public static Stream? Open(string path)
    {
        string ending = Path.GetExtension(path);
        return Catalog.Find(path[..^ending.Length], ending)?.Open();
    }

    /// <summary>The names of all content of that type.</summary>
    public static IEnumerable<string> NamesOf<T>() where T : class => Catalog.NamesOf(typeof(T));

    /// <summary>
    /// Loads content from other folders, whose files may refer to each other and to what is
    /// mounted; null without a warning if there is none.
    /// </summary>
    public static T? LoadFrom<T>(string path, params ReadOnlySpan<string> folders) where T : class
    {
        var shelf = new Catalog(() => Catalog, true);
        foreach (string folder in folders)
            if (Directory.Exists(folder)) shelf.AddFolder(folder);
        return (T?)shelf.Find(typeof(T), path);
    }
}
