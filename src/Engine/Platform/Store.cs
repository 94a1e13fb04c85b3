using System.Globalization;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using Newtonsoft.Json;

namespace Everglow.Engine.Platform;

/// <summary>Small values that outlive the process. Writing is cheap: the file follows in the background.</summary>
public static class Store
{
    const int Delay = 500;                        // milliseconds from the first change to the file
    static readonly Lock Gate = new(), FileGate = new();
    static SortedDictionary<string, string>? values;
    static bool isWaiting, isChanged;

    static string FilePath => Path.Combine(Folders.Data, "settings.json");

    internal static void Join(Host host)
    {
        // A host without a window is a test or a tool: it begins with nothing and leaves nothing.
        IsKept = host.Options.Mode == HostMode.Window;
        lock (Gate) (values, isChanged) = (null, false);
        host.Quitting.Add(Flush);
    }

    /// <summary>Whether values reach the disk.</summary>
    public static bool IsKept { get; set; }

    static SortedDictionary<string, string> Values => values ??= IsKept ? Read() : new(StringComparer.Ordinal);

    static SortedDictionary<string, string> Read()
    {
        var empty = new SortedDictionary<string, string>(StringComparer.Ordinal);
        if (!File.Exists(FilePath)) return empty;
        try
        {
            foreach (var (key, value) in JsonConvert.DeserializeObject<Dictionary<string, string>>(File.ReadAllText(FilePath)) ?? []) empty[key] = value;
            return empty;
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            string aside = $"{FilePath}.broken-{DateTime.Now:yyyyMMdd-HHmmss}";
            Log.Error($"the settings cannot be read and were set aside as {Path.GetFileName(aside)}: {error.Message}");
            empty.Clear();
            try
            {
                foreach (var (key, value) in Salvage(File.ReadAllText(FilePath))) empty[key] = value;
                File.Move(FilePath, aside, true);
            }
            catch (Exception lost) when (lost is IOException or UnauthorizedAccessException) { Log.Error(lost.Message); }
            return empty;
        }
    }

    /// <summary>What stands whole before the place where a damaged file breaks.</summary>
    static IEnumerable<KeyValuePair<string, string>> Salvage(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text));
        string? key = null;
        while (true)
        {
            try
            {
                if (!reader.Read()) yield break;
            }
            catch (JsonException) { yield break; }
            if (reader.TokenType == JsonToken.PropertyName) key = (string)reader.Value!;
            else if (reader.TokenType == JsonToken.String && key != null) yield return new(key, (string)reader.Value!);
        }
    }

    public static bool Has(string key)
    {
        lock (Gate) return Values.ContainsKey(key);
    }

    public static string? GetText(string key)
    {
        lock (Gate) return Values.GetValueOrDefault(key);
    }

    public static void SetText(string key, string value)
    {
        lock (Gate)
        {
            if (Values.TryGetValue(key, out string? old) && old == value) return;
            Values[key] = value;
            Change();
        }
    }

    public static int? GetInt(string key) => int.TryParse(GetText(key), CultureInfo.InvariantCulture, out int value) ? value : null;
    public static void SetInt(string key, int value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));
    public static float? GetFloat(string key) => float.TryParse(GetText(key), CultureInfo.InvariantCulture, out float value) ? value : null;
    public static void SetFloat(string key, float value) => SetText(key, value.ToString("R", CultureInfo.InvariantCulture));

    public static void Delete(string key)
    {
        lock (Gate)
            if (Values.Remove(key)) Change();
    }

    static void Change()
    {
        isChanged = true;
        if (!IsKept || isWaiting) return;
        isWaiting = true;
        _ = Task.Delay(Delay).ContinueWith(_ => Flush(), TaskScheduler.Default);
    }

    /// <summary>Writes what has changed, on the calling thread. The old file is whole until the new one is.</summary>
    public static void Flush()
    {
        string text;
        lock (Gate)
        {
            isWaiting = false;
            if (!isChanged || !IsKept) return;
            isChanged = false;
            text = JsonConvert.SerializeObject(Values, Formatting.Indented);
        }
        lock (FileGate)
            try
            {
                Directory.CreateDirectory(Folders.Data);
                File.WriteAllText(FilePath + ".new", text);
                File.Move(FilePath + ".new", FilePath, true);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException) { Log.Error($"the settings cannot be saved: {error.Message}"); }
    }
}
