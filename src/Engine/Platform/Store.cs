using System.Globalization;
using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using Newtonsoft.Json;

namespace Everglow.Engine.Platform;

/// <summary>Small values that outlive the process. Writing is cheap: the file follows in the background.</summary>
public static class Store
{
    const int Delay = 500, ShortDelay = 30;       // milliseconds from a change, or from a wish to save, to the file
    static readonly Lock Gate = new(), FileGate = new();
    static SortedDictionary<string, string>? values;
    static bool isWaiting, isHurrying, isChanged, isKept;

    static string FilePath => Path.Combine(Folders.Data, "settings.json");

    internal static void Join(Host host)
    {
        // A host without a window is a test or a tool: it begins with nothing and leaves nothing.
        IsKept = host.Options.Mode == HostMode.Window;
        host.Quitting.Add(Flush);
    }

    /// <summary>Whether values reach the disk. Setting it forgets all values, and reads those on the disk when they are needed.</summary>
    public static bool IsKept
    {
        get => isKept;
        set
        {
            lock (Gate) (isKept, values, isChanged) = (value, null, false);
        }
    }

    /// <summary>How often the file has been written.</summary>
    internal static int WriteCount { get; private set; }

    static SortedDictionary<string, string> Values => values ??= IsKept ? Read() : new(StringComparer.Ordinal);

    static SortedDictionary<string, string> Read()
    {
        var read = new SortedDictionary<string, string>(StringComparer.Ordinal);
        if (!File.Exists(FilePath)) return read;
        byte[] bytes = [];
        try
        {
            bytes = File.ReadAllBytes(FilePath);
            string text = new UTF8Encoding(false, true).GetString(bytes);
            var whole = JsonConvert.DeserializeObject<Dictionary<string, string?>>(text) ?? throw new JsonException("it is empty");
            foreach (var (key, value) in whole)
                if (value != null) read[key] = value;
            return read;
        }
        catch (Exception error) when (error is JsonException or DecoderFallbackException or IOException or UnauthorizedAccessException)
        {
            read.Clear();
            foreach (var (key, value) in Salvage(bytes)) read[key] = value;
            SetAside(error.Message, read.Count);
            if (read.Count > 0) Change();
            return read;
        }
    }

    /// <summary>What still stands in a damaged file. Each value has a line of its own, so damage takes only the lines it touches.</summary>
    static IEnumerable<KeyValuePair<string, string>> Salvage(byte[] bytes)
    {
        foreach (string line in Encoding.UTF8.GetString(bytes).Split('\n'))
        {
            string entry = line.Trim(' ', '\r', '\t', ',', '{', '}');
            if (entry.Length == 0 || entry.Contains('\uFFFD') || entry.Contains('\0')) continue;
            Dictionary<string, string?>? found = null;
            try { found = JsonConvert.DeserializeObject<Dictionary<string, string?>>("{" + entry + "}"); }
            catch (JsonException) { }
            if (found == null) continue;
            foreach (var (key, value) in found)
                if (value != null) yield return new(key, value);
        }
    }

    static void SetAside(string reason, int kept)
    {
        string aside = $"{FilePath}.broken-{DateTime.Now:yyyyMMdd-HHmmss}";
        try
        {
            File.Move(FilePath, aside, true);
            Log.Error($"the settings are damaged ({reason}): {kept} values could be kept, the old file is now {Path.GetFileName(aside)}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Writing would destroy what nobody could read.
            isKept = false;
            Log.Error($"the settings can be neither read nor set aside and count for this run only: {error.Message}");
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

    /// <summary>Has the file written at once, in the background. Wishes that come together are one.</summary>
    public static void Save()
    {
        lock (Gate)
        {
            if (!IsKept || !isChanged || isHurrying) return;
            isHurrying = true;
        }
        _ = Task.Delay(ShortDelay).ContinueWith(_ => Flush(), TaskScheduler.Default);
    }

    /// <summary>Writes what has changed, on the calling thread. The old file is whole until the new one is.</summary>
    public static void Flush()
    {
        lock (FileGate)
        {
            string text;
            lock (Gate)
            {
                isWaiting = isHurrying = false;
                if (!isChanged || !IsKept) return;
                isChanged = false;
                text = JsonConvert.SerializeObject(Values, Formatting.Indented);
            }
            try
            {
                Directory.CreateDirectory(Folders.Data);
                using (var file = File.Create(FilePath + ".new"))
                {
                    file.Write(Encoding.UTF8.GetBytes(text));
                    file.Flush(true);             // else a power cut leaves an empty file under the new name
                }
                File.Move(FilePath + ".new", FilePath, true);
                WriteCount++;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.Error($"the settings cannot be saved: {error.Message}");
                lock (Gate) isChanged = true;     // the next change or the end of the game tries again
            }
        }
    }
}
