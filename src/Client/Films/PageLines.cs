using Everglow.Story;

namespace Everglow.Films;

/// <summary>Finds and writes the lines of a page.</summary>
static class PageLines
{
    /// <summary>The lines of a command, or only those that begin with these values.</summary>
    /// <example><c>page.RemoveAll(PageLines.Of("Object", 3))</c> leaves actor 30.</example>
    public static Predicate<string> Of(string command, params IEnumerable<object> values)
    {
        string start = values.Any() ? $"{command}{{{string.Join('|', values)}" : command;
        return line => line.StartsWith(start, StringComparison.Ordinal)
            && (line.Length == start.Length || line[start.Length] is '{' or '|' or '}');
    }

    /// <summary>Adds a line. What leads to another page stays last, for the lines behind it would run there.</summary>
    public static void Write(this List<string> page, string line)
    {
        var leads = Of("Redirect");
        int at = page.Count;
        while (!leads(line) && at > 0 && leads(page[at - 1])) at--;
        page.Insert(at, line);
    }

    public static void Write(this List<string> page, string command, params IEnumerable<string> values) =>
        page.Write(Dialogger_Command.Of(command, values).ToString());
}
