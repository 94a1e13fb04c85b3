using Newtonsoft.Json;

namespace Everglow.Story;

/// <summary>A cutscene as its author wrote it: pages of commands, each page one step of the story.</summary>
public sealed class Dialogger_Data
{
    /// <summary>Far more than any film has. To find its way, each page is compared with all others.</summary>
    const int MostPages = 2000;

    public string? ID, cutsceneName, cutsceneDescription;
    /// <summary>The next free numbers, for the editor.</summary>
    public int idCount, boxCount, trackCount, sfxCount;
    public List<string>? completeActions;
    /// <summary>The first page names what the others need.</summary>
    public List<List<string>>? frames;

    /// <summary>Reads a cutscene as servers send it; null, and a line in the log, when it cannot be played.</summary>
    public static Dialogger_Data? Read(string? text)
    {
        var read = Parse(text);
        if (read is not { frames.Count: 1 }) return read;
        Log.Warning("a cutscene has no pages");
        return null;
    }

    /// <summary>Reads one that may have no more than its first page, or null.</summary>
    public static Dialogger_Data? Parse(string? text)
    {
        try
        {
            var read = Wire.Read<Dialogger_Data>((text ?? "").Replace("&lt;", "<").Replace("&gt;", ">"));
            if (read?.frames is { Count: > 0 and <= MostPages } pages
                && pages.TrueForAll(static page => page?.Contains(null!) == false)) return read;
            Log.Warning($"a cutscene has {(read?.frames?.Count > MostPages ? "too many" : "no")} pages");
        }
        catch (Exception error) when (error is JsonException or InvalidDataException)
        {
            Log.Warning($"a cutscene makes no sense: {error.Message}");
        }
        return null;
    }

    /// <summary>Writes it for servers, files and <see cref="Parse"/>.</summary>
    /// <remarks>Readers turn "&amp;lt;" into "&lt;" first, so an "&amp;" that an author has typed does not stand there.</remarks>
    public string Write() => JsonConvert.SerializeObject(this).Replace("&", @"\u0026");
}
