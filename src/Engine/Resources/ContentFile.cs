namespace Everglow.Engine.Resources;

/// <summary>One file of content, wherever it is kept.</summary>
/// <param name="Path">Its name with folders and ending, as it is written there.</param>
sealed record ContentFile(string Path, string Ending, Func<Stream> Open, string Place)
{
    public string Folder => Path.LastIndexOf('/') is >= 0 and var slash ? Path[..slash] : "";
    public string Key => Path[..^Ending.Length];

    public byte[] Read()
    {
        using var stream = Open();
        using var copy = new MemoryStream();
        stream.CopyTo(copy);
        return copy.ToArray();
    }
}
