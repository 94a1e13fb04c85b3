using Newtonsoft.Json;

namespace Everglow.Story;

/// <summary>A cutscene as its author wrote it: pages of commands, each page one step of the story.</summary>
public sealed class Dialogger_Data
{
    public string? ID, cutsceneName, cutsceneDescription;
    /// <summary>The next free numbers, for the editor.</summary>
    public int idCount, boxCount, trackCount, sfxCount;
    public List<string>? completeActions;
    /// <summary>The first page names what the others need.</summary>
    public List<List<string>>? frames;

    /// <summary>Reads a cutscene as servers send it; null, and a line in the log, when it cannot be played.</summary>
    public static Dialogger_Data? Read(string? text)
    {
        try
        {
            var read = Wire.ReadAny((text ?? "").Replace("&lt;", "<").Replace("&gt;", ">"), typeof(Dialogger_Data)) as Dialogger_Data;
            if (read?.frames is { Count: > 1 }) return read;
            Log.Warning("a cutscene has no pages");
        }
        catch (Exception error) when (error is JsonException or InvalidDataException) { Log.Warning($"a cutscene makes no sense: {error.Message}"); }
        return null;
    }

    /// <summary>Writes it so that servers, files and the game read the same texts, whatever an author has typed.</summary>
    /// <remarks>Some readers turn "&amp;lt;" into "&lt;" before they read the rest, so no "&amp;" of a text stands there as such.</remarks>
    public string Write() => JsonConvert.SerializeObject(this).Replace("&", @"\u0026").Replace("<", "&lt;").Replace(">", "&gt;");
}
