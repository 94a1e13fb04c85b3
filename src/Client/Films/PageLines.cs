using Everglow.Story;

namespace Everglow.Films;

/// <summary>Finds, writes and removes the lines of a page.</summary>
/// <example><c>page.DeleteConflictingCommands("Object", 3)</c> leaves actor 30.</example>
static class PageLines
{
    /// <summary>The lines of a command, or only those that begin with these values.</summary>
    public static Predicate<string> Of(string command, params IEnumerable<object> values)
    {
        string start = values.Any() ? $"{command}{{{string.Join('|', values)}" : command;
        return line => line.StartsWith(start, StringComparison.Ordinal)
            && (line.Length == start.Length || line[start.Length] is '{' or '|' or '}');
    }

    public static bool CheckConflictingCommands(this List<string> page, string command, params IEnumerable<object> values) =>
        page.Exists(Of(command, values));

    /// <summary>The first such line, or nothing.</summary>
    public static string ScrapeCommand(this List<string> page, string command, params IEnumerable<object> values) =>
        page.Find(Of(command, values)) ?? "";

    public static void DeleteConflictingCommands(this List<string> page, string command, params IEnumerable<object> values) =>
        page.RemoveAll(Of(command, values));

    /// <summary>Adds a line. What leads to another page stays last, for the lines behind it would run there.</summary>
    public static void WriteWord(this List<string> page, string line)
    {
        var leads = Of("Redirect");
        int at = page.Count;
        while (!leads(line) && at > 0 && leads(page[at - 1])) at--;
        page.Insert(at, line);
    }

    public static void WriteCommand(this List<string> page, string command, params IEnumerable<string> values) =>
        page.WriteWord(Dialogger_Command.Of(command, values).ToString());
}
