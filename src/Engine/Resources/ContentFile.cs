namespace Everglow.Engine.Resources;

/// <summary>One file of content, in a folder or in an archive.</summary>
/// <param name="path">Its path with extension, in the original case.</param>
sealed class ContentFile(string path, Func<Stream> open)
{
    string? root;

    public string Path { get; } = path;
    public string Ending { get; } = System.IO.Path.GetExtension(path).ToLowerInvariant();
    public string Folder => Path.LastIndexOf('/') is >= 0 and var slash ? Path[..slash] : "";
    /// <summary>Its path without extension, by which content is requested.</summary>
    public string Key => Path[..^Ending.Length];
    public string Name => Key[(Key.LastIndexOf('/') + 1)..];
    public bool IsXml => Ending == ".xml";
    public bool IsPicture => Ending is ".png" or ".jpg" or ".jpeg";
    /// <summary>
    /// Settings of a texture from the sprites.xml of its folder: whether it has mipmaps, and whether it repeats beyond its edges.
    /// </summary>
    public bool HasMipmaps { get; set; }
    public bool Repeats { get; set; }
    /// <summary>The name of the root element of an XML file, which says what it contains.</summary>
    public string Root => root ??= XmlFile.RootOf(this);

    public Stream Open() => open();

    public byte[] Read()
    {
        using var stream = Open();
        byte[] all = new byte[stream.Length];
        stream.ReadExactly(all);
        return all;
    }
}
