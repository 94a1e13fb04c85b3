using System.Text;
using System.Text.Json;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using Newtonsoft.Json;
using JsonException = System.Text.Json.JsonException;

namespace Everglow.Engine.Platform;

/// <summary>Small values that are stored between runs of the game. Setting one is cheap: the file is written in the background.</summary>
public static class Store
{
    const string FileName = "settings.json";
    const int Delay = 500, ShortDelay = 30;       // milliseconds until the file is written: after a change, and after a call of Save
    const int LongestKey = 5_000, LongestText = 100_000;     // in letters: the game reads all of it at each start
    static readonly Lock Gate = new(), FileGate = new();
    static SortedDictionary<string, string>? values;
    /// <summary>Values set or deleted that are not on the disk yet. Another running game may have changed the rest of the file.</summary>
    static readonly Dictionary<string, string?> changes = [];
    static readonly Timer Later = new(_ => Flush());
    static bool isWaiting, isHurrying, isChanged;
    static long lastWrite = -Delay;

    static FileFolder Files => new(Folders.Data);
    static string FilePath => Path.Combine(Folders.Data, FileName);

    internal static void Join(Host host)
    {
        // Hosts without a window are tests or tools: they start empty and save nothing.
        IsKept = host.Options.Mode == HostMode.Window;
        lock (Gate)
        {
            (values, isChanged, Obstacle) = (null, false, null);
            changes.Clear();
        }
        host.Quitting.Add(Flush);
    }

    /// <summary>Whether values are written to the disk.</summary>
    public static bool IsKept { get; set; }

    /// <summary>Why the file could not be read, in words for the player; null if it could. Then nothing is written either.</summary>
    public static string? Obstacle { get; private set; }

    static bool MayWrite => IsKept && Obstacle == null;

    /// <summary>How many times the file was written.</summary>
    internal static int WriteCount { get; private set; }

    static SortedDictionary<string, string> Values => values ??= IsKept ? Read() : new(StringComparer.Ordinal);

    static SortedDictionary<string, string> Read()
    {
        byte[]? text;
        try { text = Files.Load(FileName); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LeaveAlone(error is IOException ? "another program is using them" : "their file is protected", error.Message);
            return new(StringComparer.Ordinal);
        }
        if (text == null) return new(StringComparer.Ordinal);
        try { return Parse(text); }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException)
        {
            SetAside(fault.Message);
            var found = SalvageAll(text);
            if (found.Count > 0) Change();
            return found;
        }
    }

    /// <exception cref="JsonException">The text is damaged.</exception>
    /// <exception cref="InvalidOperationException">It is no list of values.</exception>
    static SortedDictionary<string, string> Parse(byte[] text)
    {
        // A power cut leaves zeros, which would be read as part of a value.
        if (text.Contains((byte)0)) throw new JsonException("it contains zeros");
        // JsonConvert would take several times as long, and the game starts with this.
        using var all = JsonDocument.Parse(text);
        var found = new SortedDictionary<string, string>(StringComparer.Ordinal);
        foreach (var entry in all.RootElement.EnumerateObject())
        {
            if (entry.Value.ValueKind is JsonValueKind.Object or JsonValueKind.Array)
                throw new JsonException($"'{entry.Name}' is no text");
            if (entry.Value.ValueKind != JsonValueKind.Null) found[entry.Name] = entry.Value.ToString();
        }
        return found;
    }

    /// <summary>Reads what is on the disk by now; null if there is nothing, or nothing whole.</summary>
    /// <returns>Whether that is known. It is not while another program holds the file.</returns>
    static bool ReadSaved(out SortedDictionary<string, string>? saved)
    {
        saved = null;
        try
        {
            if (Files.Load(FileName) is { } text) saved = Parse(text);
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException) { }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"the settings cannot be read at the moment: {error.Message}");
            return false;
        }
        return true;
    }

    static void SetAside(string fault)
    {
        string aside = $"{FilePath}.broken-{DateTime.Now:yyyyMMdd-HHmmss}";
        try
        {
            File.Move(FilePath, aside, true);
            Log.Error($"the settings cannot be read and are set aside as {Path.GetFileName(aside)}: {fault}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Another game may have set it aside in this moment.
            if (File.Exists(FilePath)) LeaveAlone("their file is damaged, and protected", $"{fault}; {error.Message}");
        }
    }

    static void LeaveAlone(string obstacle, string details)
    {
        Obstacle = obstacle;
        Log.Error($"the settings cannot be read, and those of this run are not kept: {details}");
    }

    static SortedDictionary<string, string> SalvageAll(byte[] file)
    {
        var found = new SortedDictionary<string, string>(StringComparer.Ordinal);
        using var reader = new StreamReader(new MemoryStream(file));
        string text = reader.ReadToEnd();
        foreach (var (key, value) in Salvage(text)) found.TryAdd(key, value);
        // Each value has its own line, so damage affects only the lines that it hits.
        foreach (string line in text.Split('\n'))
            foreach (var (key, value) in Salvage("{" + line.TrimStart(' ', '{') + "}")) found.TryAdd(key, value);
        return found;
    }

    /// <summary>The complete entries before the place where a damaged text breaks off.</summary>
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
            catch (JsonReaderException) { yield break; }
            if (reader.TokenType == JsonToken.PropertyName) key = (string)reader.Value!;
            else if (reader.TokenType == JsonToken.String && key != null && IsWhole(key) && IsWhole((string)reader.Value!))
                yield return new(key, (string)reader.Value!);
        }
    }

    static bool IsWhole(string text) => !text.Contains('\uFFFD') && !text.Contains('\0');

    public static bool Has(string key)
    {
        lock (Gate) return Values.ContainsKey(key);
    }

    /// <summary>How many keys begin and end so.</summary>
    public static int Count(string start, string end)
    {
        lock (Gate)
            return Values.Keys.Count(key => key.StartsWith(start, StringComparison.Ordinal) && key.EndsWith(end, StringComparison.Ordinal));
    }

    public static string? GetText(string key)
    {
        lock (Gate) return Values.GetValueOrDefault(key);
    }

    public static void SetText(string key, string value)
    {
        if (key.Length > LongestKey || value.Length > LongestText)
        {
            Log.Warning($"'{key[..Math.Min(key.Length, 50)]}...' is too long to be kept");
            return;
        }
        lock (Gate)
        {
            if (Values.TryGetValue(key, out string? old) && old == value) return;
            Values[key] = value;
            changes[key] = value;
            Change();
        }
    }

    public static int? GetInt(string key) => int.TryParse(GetText(key), out int value) ? value : null;
    public static void SetInt(string key, int value) => SetText(key, value.ToString());
    public static float? GetFloat(string key) => float.TryParse(GetText(key), out float value) ? value : null;
    public static void SetFloat(string key, float value) => SetText(key, value.ToString("R"));

    public static void Delete(string key)
    {
        lock (Gate)
        {
            if (!Values.Remove(key)) return;
            changes[key] = null;
            Change();
        }
    }

    static void Change()
    {
        isChanged = true;
        if (!MayWrite || isWaiting) return;
        isWaiting = true;
        Later.Change(Delay, Timeout.Infinite);
    }

    /// <summary>Writes changes soon, in the background. Several calls in a row cause one write.</summary>
    public static void Save()
    {
        lock (Gate)
        {
            // Shortly after a write the change waits for the usual delay, so that dragging a slider does not write all the time.
            if (!MayWrite || !isChanged || isHurrying || Environment.TickCount64 - lastWrite < Delay) return;
            isHurrying = true;
            Later.Change(ShortDelay, Timeout.Infinite);
        }
    }

    /// <summary>Writes all changes on the calling thread. The old file stays complete until the new one is.</summary>
    public static void Flush()
    {
        lock (FileGate)                                     // first, so that no other thread overwrites newer values with older ones
        {
            lock (Gate)
            {
                isWaiting = isHurrying = false;
                Later.Change(Timeout.Infinite, Timeout.Infinite);
                if (!isChanged || !MayWrite) return;
            }
            using var turn = TakeTurn();
            if (!ReadSaved(out var saved)) return;          // the next change or the end of the game tries again
            string text;
            KeyValuePair<string, string?>[] written;
            lock (Gate)
            {
                if (saved != null) Take(saved);
                isChanged = false;
                written = [.. changes];                     // until they are on the disk, Refresh does not find them there
                text = JsonConvert.SerializeObject(Values, Formatting.Indented);
            }
            if (Files.Write(FileName, Encoding.UTF8.GetBytes(text)))
            {
                lastWrite = Environment.TickCount64;
                lock (Gate)
                {
                    WriteCount++;
                    foreach (var (key, value) in written)
                        if (changes.TryGetValue(key, out string? now) && now == value) changes.Remove(key);
                }
                return;
            }
            lock (Gate) isChanged = true;                   // tried again too
        }
    }

    /// <summary>Merges what another game has saved with the changes made here.</summary>
    static void Take(SortedDictionary<string, string> saved)
    {
        foreach (var (key, value) in changes)
            if (value == null) saved.Remove(key);
            else saved[key] = value;
        values = saved;
    }

    /// <summary>Reads what other running games have saved. Call it before adding to a list that they may have added to.</summary>
    public static void Refresh()
    {
        while (MayWrite)
        {
            int before = WriteCount;
            if (!ReadSaved(out var saved)) return;
            lock (Gate)
            {
                if (before != WriteCount) continue;         // it may have been read before the last write
                if (saved != null) Take(saved);
                return;
            }
        }
    }

    /// <summary>
    /// Locks the file against other running games; after some time it goes on without the lock, in case one of them hangs.
    /// </summary>
    static FileStream? TakeTurn()
    {
        for (int tries = 0; tries < 50; tries++)
            try
            {
                Directory.CreateDirectory(Folders.Data);
                return new(FilePath + ".lock", FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
            }
            catch (IOException) when (File.Exists(FilePath + ".lock")) { Thread.Sleep(10); }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
        return null;
    }
}
