namespace Everglow.Engine.Resources;

/// <summary>One file of content, wherever it is kept.</summary>
/// <param name="path">Its name with folders and ending, as it is written there.</param>
sealed class ContentFile(string path, Func<Stream> open)
{
    string? root;

    public string Path { get; } = path;
    public string Ending { get; } = System.IO.Path.GetExtension(path).ToLowerInvariant();
    public string Folder => Path.LastIndexOf('/') is >= 0 and var slash ? Path[..slash] : "";
    /// <summary>Its path without ending, by which it is asked for.</summary>
    public string Key => Path[..^Ending.Length];
    public string Name => Key[(Key.LastIndexOf('/') + 1)..];
    public bool IsXml => Ending == ".xml";
    public bool IsPicture => Ending is ".png" or ".jpg" or ".jpeg";
    /// <summary>What the description of its folder says of a picture: whether it has smaller sizes, and whether it goes on beyond its edges.</summary>
    public bool HasMipmaps { get; set; }
    public bool Repeats { get; set; }
    /// <summary>What an XML file holds, by its first element.</summary>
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
