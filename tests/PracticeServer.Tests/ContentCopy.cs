using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>The content with other texts in some of the files of the practice world, for as long as a test needs it.</summary>
sealed class ContentCopy : IDisposable
{
    public ContentCopy(params ReadOnlySpan<(string File, string Good, string Bad)> changes)
    {
        string content = ContentFolder.Find(null);
        Directory.CreateDirectory(Path.Combine(Folder, "Practice"));
        foreach (string folder in new[] { "Archives", "Art", "Resources", "Practice/images" })
            Directory.CreateSymbolicLink(Path.Combine(Folder, folder), Path.Combine(content, folder));
        foreach (string source in Directory.GetFiles(Path.Combine(content, "Practice"), "*.json"))
            File.Copy(source, Path.Combine(Folder, "Practice", Path.GetFileName(source)));
        foreach (var (file, good, bad) in changes)
        {
            string changed = Path.Combine(Folder, "Practice", file), text = File.ReadAllText(changed);
            Assert.Contains(good, text);
            text = text.Replace(good, bad);
            JObject.Parse(text);
            File.WriteAllText(changed, text);
        }
    }

    public string Folder { get; } = Directory.CreateTempSubdirectory("everglow-content").FullName;

    public void Dispose() => Directory.Delete(Folder, true);
}
