using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Xml;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;

namespace Everglow.Engine.Resources;

/// <summary>An index of files by name without extension, and a cache of the content loaded from them.</summary>
/// <param name="beyond">The catalogue to search for names that are missing here.</param>
/// <param name="anyFolder">Whether a file is also found by its name without folders.</param>
sealed class Catalog(Func<Catalog>? beyond = null, bool anyFolder = false)
{
    static readonly ConditionalWeakTable<object, object?> Shared = [];
    /// <summary>How many files may wait for the next one that they need. What archives use of the game has room behind them.</summary>
    const int MostWaiting = 60, MostWaitingInArchives = 30;
    [ThreadStatic] static Scope? reading;
    [ThreadStatic] static int waiting;

    readonly List<ContentFile> all = [];
    readonly Dictionary<string, List<ContentFile>> files = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<string, SpriteEntry> sprites = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<string, string> byNameAlone = new(StringComparer.OrdinalIgnoreCase);
    // Read without the lock, so that cached content is available at once while another thread loads a file.
    readonly ConcurrentDictionary<(Type, string), object> loaded = new(new KeyComparer());
    readonly Lock gate = new();
    readonly HashSet<string> missing = [], broken = [], opening = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The scope of the file that is being read on this thread, which resolves the names in it.</summary>
    public static Scope? Reading => reading;

    /// <summary>Whether the data comes from its own file, so that all references to it share one object.</summary>
    public static bool IsShared(object data) => Shared.TryGetValue(data, out _);

    /// <summary>Whether it is a downloaded archive, which may use only what <see cref="ForArchivesAttribute"/> marks.</summary>
    public bool IsArchive { get; init; }

    /// <summary>Whether its files may name that component or data class.</summary>
    public bool MayUse(Type type) => !IsArchive || ForArchivesAttribute.IsOn(type);

    /// <summary>Receives every error in a file, with its path and line.</summary>
    public Action<string> Fault { get; set; } = Log.Error;

    /// <summary>In the order in which they were added.</summary>
    public IReadOnlyList<ContentFile> Files => all;

    /// <summary>Adds the files of a folder and its subfolders; they replace those with the same names.</summary>
    public void AddFolder(string folder)
    {
        var added = new List<ContentFile>();
        foreach (string place in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
        {
            string path = Path.GetRelativePath(folder, place).Replace('\\', '/');
            if (!path.StartsWith('.')) added.Add(new(path, () => File.OpenRead(place)));
        }
        Add(added);
    }

    public void Add(List<ContentFile> added)
    {
        foreach (var file in added) Add(file);
        foreach (var file in added)
            if (file.IsXml && file.Name.Equals("sprites", StringComparison.OrdinalIgnoreCase))
                Guard(file, () =>
                {
                    SpriteEntry.ReadAll(file, this, sprites);
                    return file;
                });
        if (!anyFolder) return;
        foreach (string name in sprites.Keys.Concat(added.Select(file => file.Key)))
            if (name.LastIndexOf('/') is >= 0 and var slash) byNameAlone.TryAdd(name[(slash + 1)..], name);
    }

    void Add(ContentFile file)
    {
        if (!files.TryGetValue(file.Key, out var list)) files[file.Key] = list = new(1);
        if (list.Find(old => old.Ending == file.Ending) is { } former)
        {
            list.Remove(former);
            all.Remove(former);
        }
        list.Add(file);
        all.Add(file);
    }

    public ContentFile? Find(string key, string ending)
    {
        if (files.TryGetValue(key, out var list))
            foreach (var file in list)
                if (file.Ending.Equals(ending, StringComparison.OrdinalIgnoreCase)) return file;
        return null;
    }

    public ContentFile? FindPicture(string key) => files.GetValueOrDefault(key)?.Find(file => file.IsPicture);

    public bool IsBeingRead(string key) => opening.Contains(key + ".xml");

    /// <summary>The content of that type and name, here or in the parent catalogue; null and one warning if there is none.</summary>
    public object? Load(Type kind, string name, string folder = "") =>
        Find(kind, name, folder) ?? Miss(kind, name);

    /// <summary>Like <see cref="Load"/>, but never from the parent catalogue.</summary>
    public object? LoadHere(Type kind, string name) => FindHere(kind, name, "") ?? Miss(kind, name);

    public bool HasHere(Type kind, string name) => FindHere(kind, name, "") != null;

    /// <summary>Like <see cref="Load"/>, but without a warning.</summary>
    public object? Find(Type kind, string name, string folder = "") => FindHere(kind, name, folder) ?? FindBeyond(kind, name, folder);

    object? Miss(Type kind, string name)
    {
        lock (missing)
        {
            if (missing.Count > 1000) missing.Clear();             // names may come from a server, so the list must not grow without end
            if (!missing.Add($"{kind.Name} {name}")) return null;
        }
        Log.Warning($"there is no {kind.Name} '{name}'");
        return null;
    }

    object? FindHere(Type kind, string name, string folder)
    {
        if (loaded.TryGetValue((kind, folder == "" ? name : $"{folder}/{name}"), out object? known) && IsWhole(known)) return known;
        lock (gate)
            return (folder == "" ? null : LoadOwn(kind, $"{folder}/{name}")) ?? LoadOwn(kind, name)
                ?? (byNameAlone.TryGetValue(name, out string? whole) ? LoadOwn(kind, whole) : null);
    }

    /// <summary>The content of that name in the parent catalogue, ignoring this one's own.</summary>
    public object? FindBeyond(Type kind, string name, string folder = "")
    {
        object? found = beyond?.Invoke().Find(kind, name, folder);
        return IsArchive && found is Template template ? template.ForArchives : found;
    }

    object? LoadOwn(Type kind, string key)
    {
        if (loaded.TryGetValue((kind, key), out object? known) && IsWhole(known)) return known;
        object? made = Read(kind, key);
        if (made != null) loaded[(kind, key)] = made;
        return made;
    }

    /// <summary>Whether its texture has not been destroyed in the meantime.</summary>
    static bool IsWhole(object it) => it is not (Texture { IsDead: true } or Sprite { Texture.IsDead: true });

    object? Read(Type kind, string key)
    {
        if (kind == typeof(Sprite)) return ReadSprite(key);
        if (kind == typeof(Texture)) return FindPicture(key) is { } picture ? Decode(picture) : null;
        if (kind == typeof(Font))
            return FontLinks.ListOf(this, key) is { } fonts ? Guard(fonts, () => FontLinks.Load(this, fonts, key)) : null;
        foreach (var (ending, read) in Library.Readers(kind))
            if (Find(key, ending) is { } file && Fits(file, kind))
                return Guard(file, () => read(file, this));
        if (Find(key, ".xml") is not { } tree || !Fits(tree, kind)) return null;
        if (kind == typeof(Template)) return Guard(tree, () => ReadTemplate(tree));
        // Whoever asks for a base class gets the same data as the others.
        return TypeIndex.Find(tree.Root, kind) is { } own && own != kind ? LoadOwn(own, key) : Guard(tree, () => ReadData(tree, kind));
    }

    /// <summary>Whether a file can contain that type.</summary>
    bool Fits(ContentFile file, Type kind) => !file.IsXml
        || (kind == typeof(Template) ? file.Root is "Object" or "Use" or ""
            : file.Root == kind.Name || TypeIndex.Find(file.Root, kind) != null);

    /// <summary>The names of all content of that type, in the order of the files.</summary>
    public IEnumerable<string> NamesOf(Type kind)
    {
        if (kind == typeof(Sprite))
        {
            var used = sprites.Values.Select(sprite => sprite.Picture).ToHashSet();
            return sprites.Keys.Concat(all.Where(file => file.IsPicture && !used.Contains(file)).Select(file => file.Key));
        }
        var readers = Library.Readers(kind);
        return all.Where(file => kind == typeof(Texture) ? file.IsPicture
            : (readers.Count == 0 ? file.IsXml : readers.Any(reader => reader.Ending == file.Ending)) && Fits(file, kind))
            .Select(file => file.Key);
    }

    /// <summary>Runs a reader with the file's own scope; exceptions are reported as errors in the file.</summary>
    object? Guard(ContentFile file, Func<object?> read)
    {
        if (broken.Contains(file.Path)) return null;               // already reported
        if (!opening.Add(file.Path))
        {
            Fault($"{file.Path}: it needs itself, by way of {string.Join(", ", opening)}");
            return null;
        }
        if (waiting >= (IsArchive ? MostWaitingInArchives : MostWaiting))
        {
            Fault($"{file.Path}: it is not read: {waiting} files that need one another already wait for it");
            opening.Remove(file.Path);
            return null;
        }
        var outer = reading;
        reading = new(this, file.Folder);
        waiting++;
        try { return read(); }
        catch (XmlException error) { Fault($"{new Spot(file.Path, error.LineNumber)}: {error.Message}"); }
        catch (Exception error) { Fault($"{file.Path}: {(error is FormatException or InvalidDataException ? error.Message : error)}"); }
        finally
        {
            reading = outer;
            waiting--;
            opening.Remove(file.Path);
        }
        broken.Add(file.Path);
        return null;
    }

    public FileElement Open(ContentFile file) => new(XmlFile.Load(file), file, new(this, file.Folder), text => Fault(text));

    TemplateReader Reader(ContentFile file) => new(new(this, file.Folder), file.Path, (at, text) => Fault($"{at}: {text}"));

    Template ReadTemplate(ContentFile file) =>
        new(file.Name, Reader(file).Read(XmlFile.Load(file), file.Name)) { IsForArchives = IsArchive };

    object? ReadData(ContentFile file, Type kind)
    {
        if (Reader(file).ReadData(XmlFile.Load(file), kind) is not { } record) return null;
        // Other files are read from here, not from the depth of the record that needs them.
        foreach (var content in record.Content) content.Load(Log.Error);
        object data = record.Make(new(0, 0));
        Shared.Add(data, null);
        return data;
    }

    Sprite? ReadSprite(string key)
    {
        if (!sprites.TryGetValue(key, out var entry))
        {
            if (FindPicture(key) is not { } picture) return null;
            entry = new() { Name = picture.Key, Picture = picture };
        }
        return Picture(entry.Picture) is { } texture ? entry.Make(texture) : null;
    }

    Texture? Picture(ContentFile file)
    {
        if (loaded.TryGetValue((typeof(Texture), file.Key), out object? known) && IsWhole(known)) return (Texture)known;
        var made = Decode(file);
        if (made != null) loaded[(typeof(Texture), file.Key)] = made;
        return made;
    }

    Texture? Decode(ContentFile file) => (Texture?)Guard(file, () => Decode(file, file.Open));

    static Texture Decode(ContentFile file, Func<Stream> picture, bool ahead = true) =>
        Texture.Decode(picture, mipmaps: file.HasMipmaps, repeat: file.Repeats, ahead: ahead);

    /// <summary>Starts decoding an image ahead of its first use, on any thread, if there is room for it.</summary>
    public Texture DecodeAhead(ContentFile file, Func<Stream> picture)
    {
        var texture = Decode(file, picture, Texture.HasRoom);
        loaded[(typeof(Texture), file.Key)] = texture;
        return texture;
    }

    /// <summary>The textures that have been loaded from here.</summary>
    public List<Texture> Pictures() => [.. loaded.Values.OfType<Texture>()];

    sealed class KeyComparer : IEqualityComparer<(Type, string)>
    {
        public bool Equals((Type, string) a, (Type, string) b) =>
            a.Item1 == b.Item1 && a.Item2.Equals(b.Item2, StringComparison.OrdinalIgnoreCase);
        public int GetHashCode((Type, string) key) => HashCode.Combine(key.Item1, StringComparer.OrdinalIgnoreCase.GetHashCode(key.Item2));
    }
}
