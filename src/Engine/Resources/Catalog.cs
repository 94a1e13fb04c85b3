using System.Xml.Linq;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;

namespace Everglow.Engine.Resources;

/// <summary>An index of files by their name without ending, and what has been loaded from them.</summary>
sealed class Catalog(Catalog? beyond = null)
{
    [ThreadStatic] static Scope? reading;

    readonly Dictionary<string, List<ContentFile>> files = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<string, SpriteEntry> sprites = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<(Type, string), object?> loaded = new(new KeyComparer());
    readonly HashSet<string> missing = [];
    readonly List<string> opening = [];

    /// <summary>Where the file that is being read now looks up its names.</summary>
    public static Scope? Reading => reading;

    /// <summary>Told of every fault, with the file's place and line; without it the log is.</summary>
    public Action<string>? Faults { get; set; }

    public IEnumerable<ContentFile> Files => files.Values.SelectMany(list => list);
    public bool LooksUpFileNames { get; init; }

    public void Add(ContentFile file)
    {
        Add(file.Key, file);
        if (LooksUpFileNames && file.Key.LastIndexOf('/') is >= 0 and var slash) Add(file.Key[(slash + 1)..], file);
    }

    void Add(string key, ContentFile file)
    {
        if (!files.TryGetValue(key, out var list)) files[key] = list = new(1);
        list.RemoveAll(old => old.Ending.Equals(file.Ending, StringComparison.OrdinalIgnoreCase));
        list.Add(file);
    }

    /// <summary>Reads the descriptions of sprites among the files.</summary>
    public void ReadSprites()
    {
        foreach (var file in Files.Where(file => file.Path.EndsWith("sprites.xml", StringComparison.OrdinalIgnoreCase)).Distinct().ToList())
            try { SpriteEntry.ReadAll(file, this, sprites); }
            catch (Exception error) { Fault(file, 0, error.Message); }
    }

    public ContentFile? Find(string key, string ending)
    {
        if (files.TryGetValue(key, out var list))
            foreach (var file in list)
                if (file.Ending.Equals(ending, StringComparison.OrdinalIgnoreCase)) return file;
        return null;
    }

    /// <summary>Forgets what has been loaded; live objects keep theirs.</summary>
    public void Forget(bool destroy)
    {
        if (destroy)
            foreach (object? it in loaded.Values) (it as Scene.Lifetime)?.DestroyNow();
        loaded.Clear();
    }

    public void Forget(string key)
    {
        foreach (var known in loaded.Keys.Where(known => known.Item1 != typeof(Texture)).ToList()) loaded.Remove(known);
        missing.Remove(key);
    }

    /// <summary>The content of that kind and name, here or in the catalogue beyond; null and one warning when there is none.</summary>
    public object? Load(Type kind, string name, string folder = "")
    {
        if (TryLoad(kind, name, folder, out object? found)) return found;
        if (missing.Add(kind.Name + name)) Log.Warning($"there is no {kind.Name} '{name}'");
        return null;
    }

    public bool TryLoad(Type kind, string name, string folder, out object? found)
    {
        lock (loaded)
        {
            if (folder != "" && TryOwn(kind, folder + "/" + name, out found)) return true;
            if (TryOwn(kind, name, out found)) return true;
        }
        if (beyond != null && beyond.TryLoad(kind, name, folder, out found)) return true;
        found = null;
        return false;
    }

    bool TryOwn(Type kind, string key, out object? found)
    {
        if (loaded.TryGetValue((kind, key), out found)) return found != null;
        found = Read(kind, key);
        if (found != null) loaded[(kind, key)] = found;
        return found != null;
    }

    object? Read(Type kind, string key)
    {
        if (kind == typeof(Sprite)) return ReadSprite(key);
        if (kind == typeof(Text.Font)) return Text.FontLinks.ListOf(this, key) is { } fonts ? Guard(fonts, () => Text.FontLinks.Load(this, fonts, key)) : null;
        if (kind == typeof(Texture)) return FindPicture(key) is { } picture ? Decode(picture, false) : null;
        foreach (var (ending, read) in Library.Readers(kind))
            if (Find(key, ending) is { } file && Fits(file, kind))
                return Guard(file, () =>
                {
                    using var stream = file.Open();
                    return read(stream, file.Key);
                });
        if (kind == typeof(Template)) return Find(key, ".xml") is { } template && Fits(template, kind) ? Guard(template, () => ReadTemplate(template)) : null;
        return Find(key, ".xml") is { } data && Fits(data, kind) ? Guard(data, () => ReadData(data, kind)) : null;
    }

    /// <summary>Whether an XML file holds that kind of thing, by its root element.</summary>
    public bool Fits(ContentFile file, Type kind)
    {
        if (!file.Ending.Equals(".xml", StringComparison.OrdinalIgnoreCase)) return true;
        string root = RootOf(file);
        return kind == typeof(Template) ? root is "Object" or "Use" : root == kind.Name || TypeIndex.Find(root, kind) != null;
    }

    public static string RootOf(ContentFile file)
    {
        try
        {
            using var stream = file.Open();
            using var reader = System.Xml.XmlReader.Create(stream);
            reader.MoveToContent();
            return reader.LocalName;
        }
        catch (System.Xml.XmlException) { return ""; }
    }

    object? Guard(ContentFile file, Func<object?> read)
    {
        var outer = reading;
        reading = new(this, file.Folder);
        try { return read(); }
        catch (System.Xml.XmlException error) { Fault(file, error.LineNumber, error.Message); }
        catch (Exception error) { Fault(file, 0, error.Message); }
        finally { reading = outer; }
        return null;
    }

    void Fault(ContentFile file, int line, string text)
    {
        string all = line > 0 ? $"{file.Path}({line}): {text}" : $"{file.Path}: {text}";
        if (Faults != null) Faults(all);
        else Log.Error(all);
    }

    Template? ReadTemplate(ContentFile file)
    {
        if (opening.Contains(file.Key))
        {
            Fault(file, 0, $"its templates use each other in a circle: {string.Join(", ", opening)}");
            return null;
        }
        opening.Add(file.Key);
        try
        {
            var reader = new TemplateReader(new(this, file.Folder), (line, text) => Fault(file, line, text));
            string name = file.Key[(file.Key.LastIndexOf('/') + 1)..];
            return new(name, reader.Read(Open(file), name));
        }
        finally { opening.Remove(file.Key); }
    }

    object? ReadData(ContentFile file, Type kind)
    {
        var root = Open(file);
        var type = TypeIndex.Find(root.Name.LocalName, kind) ?? kind;
        var reader = new TemplateReader(new(this, file.Folder), (line, text) => Fault(file, line, text));
        return reader.ReadRecord(root, type).Make(new(0, 0));
    }

    static XElement Open(ContentFile file)
    {
        using var stream = file.Open();
        return XDocument.Load(stream, LoadOptions.SetLineInfo).Root!;
    }

    Sprite? ReadSprite(string key)
    {
        if (!sprites.TryGetValue(key, out var entry))
        {
            if (FindPicture(key) is not { } picture) return null;
            entry = new() { Picture = picture };
        }
        return Picture(entry.Picture, entry.HasMipmaps) is { } texture ? entry.Make(key, texture) : null;
    }

    public ContentFile? FindPicture(string key) => Find(key, ".png") ?? Find(key, ".jpg") ?? Find(key, ".jpeg");

    Texture? Picture(ContentFile file, bool hasMipmaps)
    {
        var key = (typeof(Texture), file.Key);
        if (loaded.TryGetValue(key, out object? known) && known is Texture { IsDead: false } texture) return texture;
        var made = Decode(file, hasMipmaps);
        if (made != null) loaded[key] = made;
        return made;
    }

    Texture? Decode(ContentFile file, bool hasMipmaps) => (Texture?)Guard(file, () => Texture.Decode(file.Read(), mipmaps: hasMipmaps));

    /// <summary>Keeps a texture whose picture was decoded ahead of its first use.</summary>
    public void Put(ContentFile file, Texture texture)
    {
        lock (loaded) loaded[(typeof(Texture), file.Key)] = texture;
    }

    public bool HasTexture(ContentFile file)
    {
        lock (loaded) return loaded.ContainsKey((typeof(Texture), file.Key));
    }

    /// <summary>The file whose pixels a sprite needs, or null.</summary>
    public (ContentFile File, bool HasMipmaps)? PictureOf(string sprite) =>
        sprites.TryGetValue(sprite, out var entry) ? (entry.Picture, entry.HasMipmaps) : FindPicture(sprite) is { } file ? (file, false) : null;

    public IEnumerable<string> SpriteNames => sprites.Keys;

    sealed class KeyComparer : IEqualityComparer<(Type, string)>
    {
        public bool Equals((Type, string) a, (Type, string) b) => a.Item1 == b.Item1 && a.Item2.Equals(b.Item2, StringComparison.OrdinalIgnoreCase);
        public int GetHashCode((Type, string) key) => HashCode.Combine(key.Item1, StringComparer.OrdinalIgnoreCase.GetHashCode(key.Item2));
    }
}
