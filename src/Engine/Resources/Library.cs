using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Content by its path, which ignores case.</summary>
public static class Library
{
    // Never changed, only replaced: other threads read content meanwhile.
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

    /// <summary>Adds a folder of content; where two hold the same name, the last one mounted wins.</summary>
    public static void Mount(string folder)
    {
        folder = Path.GetFullPath(folder);
        if (Folders.Contains(folder)) return;
        Folders.Add(folder);
        Refresh();
    }

    /// <summary>Takes a mounted folder away again.</summary>
    public static void Unmount(string folder)
    {
        if (Folders.Remove(Path.GetFullPath(folder))) Refresh();
    }

    /// <summary>Mounts the game's own content, which lies beside the program or in a folder above it.</summary>
    /// <returns>The content folder, or null when there is none.</returns>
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

    /// <summary>Reads changed files anew when they are next loaded.</summary>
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

    /// <summary>The content at a path, or null and one warning.</summary>
    public static T? Load<T>(string path) where T : class =>
        Catalog.Reading is { } scope ? (T?)scope.Load(typeof(T), path) : (T?)Catalog.Load(typeof(T), path);

    /// <summary>Reads a template and all that its copies ask for, on any thread, so that the first copy need not wait for files and pictures.</summary>
    public static void Prepare(string template) => Load<Template>(template)?.LoadContent(Log.Error);

    /// <summary>Whether there is content of that kind at a path.</summary>
    public static bool Has<T>(string path) where T : class => Catalog.TryLoad(typeof(T), path, "", out _);

    /// <summary>Adds everything of a kind in a folder and below, by name.</summary>
    public static void LoadAll<T>(string folder, List<T> into) where T : class
    {
        string start = folder == "" ? "" : folder.TrimEnd('/') + "/";
        var names = Catalog.NamesOf(typeof(T)).Where(name => name.StartsWith(start, StringComparison.OrdinalIgnoreCase));
        foreach (string name in names.Order(StringComparer.OrdinalIgnoreCase).ToList())
            if (Load<T>(name) is { } found) into.Add(found);
    }

    /// <summary>Says how files of an ending become content of a kind. The reader gets the file's own name.</summary>
    public static void Register<T>(string ending, Func<Stream, string, T> read) where T : class => Register(typeof(T), ending, (file, _) =>
    {
        using var stream = file.Open();
        return read(stream, file.Name);
    });

    /// <summary>Says how XML files that begin with the name of a kind become content of it.</summary>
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

    /// <summary>Opens a file by its path with ending, or null.</summary>
    public static Stream? Open(string path)
    {
        string ending = Path.GetExtension(path);
        return Catalog.Find(path[..^ending.Length], ending)?.Open();
    }

    /// <summary>The paths of all files with that name, in any folder.</summary>
    public static IEnumerable<string> FindFiles(string fileName) =>
        Catalog.Files.Select(file => file.Path).Where(path => path.Equals(fileName, StringComparison.OrdinalIgnoreCase) || path.EndsWith("/" + fileName, StringComparison.OrdinalIgnoreCase));

    /// <summary>The names of everything of a kind.</summary>
    public static IEnumerable<string> NamesOf<T>() where T : class => Catalog.NamesOf(typeof(T));

    /// <summary>Loads from other folders, whose files may use each other and what is mounted; null without a warning.</summary>
    public static T? LoadFrom<T>(string path, params ReadOnlySpan<string> folders) where T : class
    {
        var shelf = new Catalog(() => Catalog, true);
        foreach (string folder in folders)
            if (Directory.Exists(folder)) shelf.AddFolder(folder);
        return shelf.TryLoad(typeof(T), path, "", out object? found) ? (T?)found : null;
    }
}
