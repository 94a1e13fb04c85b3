/*
 * Finds the content folder, either the one named by the caller or the nearest one found by
 * climbing from the program's and then the current folder. HasWorld decides in both cases, and
 * failure is an exception, never null.
 */
namespace Everglow.PracticeServer;

/// <summary>Finds the folder that holds the practice world and the archives.</summary>
static class ContentFolder
{
    public static string Find(string? wanted)
    {
        // A named folder is final: if it holds no world, no other is searched.
        if (wanted != null)
            return HasWorld(wanted) ? Path.GetFullPath(wanted)
                : throw new DirectoryNotFoundException($"There is no practice world in {wanted}: the folder 'Practice' is missing.");

        // From /game/bin the search tries /game/bin/content, /game/content and /content. The
        // root's Parent is null, which ends the climb.
        foreach (string start in new[] { AppContext.BaseDirectory, Directory.GetCurrentDirectory() })
            for (var folder = new DirectoryInfo(start); folder != null; folder = folder.Parent)
                if (HasWorld(Path.Combine(folder.FullName, "content")))
                    return Path.Combine(folder.FullName, "content");

        throw new DirectoryNotFoundException("No folder 'content' with a practice world lies beside or above the program; name one.");
    }

    static bool HasWorld(string folder) => File.Exists(Path.Combine(folder, "Practice", "places.json"));
}
