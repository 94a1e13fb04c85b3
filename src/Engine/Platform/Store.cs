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
    static readonly Lock Gate = new(), FileGate = new();
    static SortedDictionary<string, string>? values;
    /// <summary>Values set or deleted that are not on the disk yet. Another running game may have changed the rest of the file.</summary>
    static readonly Dictionary<string, string?> changes = [];
    static readonly Timer Later = new(_ => Flush());
    static bool isWaiting, isHurrying, isChanged;
    static long lastWrite = -Delay;

    static string FilePath => Path.Combine(Folders.Data, FileName);

    internal static void Join(Host host)
    {
        // Hosts without a window are tests or tools: they start empty and save nothing.
        IsKept = host.Options.Mode == HostMode.Window;
        lock (Gate)
        {
            (values, isChanged) = (null, false);
            changes.Clear();
        }
        host.Quitting.Add(Flush);
    }

    /// <summary>Whether values are written to the disk.</summary>
    public static bool IsKept { get; set; }

    /// <summary>How many times the file was written.</summary>
    internal static int WriteCount { get; private set; }

    static SortedDictionary<string, string> Values => values ??= IsKept ? Read() : new(StringComparer.Ordinal);

    static SortedDictionary<string, string> Read()
    {
        var found = ReadFile(out string? fault) ?? new(StringComparer.Ordinal);
        if (fault != null) SetAside(fault, found);
        return found;
    }

    /// <summary>The contents of the file; null if there is none, or if it cannot be read.</summary>
    static SortedDictionary<string, string>? ReadFile(out string? fault)
    {
        fault = null;
        if (!File.Exists(FilePath)) return null;
        try
        {
            byte[] text = File.ReadAllBytes(FilePath);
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
        catch (Exception error) when (error is JsonException or InvalidOperationException or IOException or UnauthorizedAccessException)
        {
            fault = error.Message;
            return null;
        }
    }

    static void SetAside(string fault, SortedDictionary<string, string> found)
    {
        string aside = $"{FilePath}.broken-{DateTime.Now:yyyyMMdd-HHmmss}";
        Log.Error($"the settings cannot be read and are set aside as {Path.GetFileName(aside)}: {fault}");
        try
        {
            File.Move(FilePath, aside, true);
            string text = File.ReadAllText(aside);
            foreach (var (key, value) in Salvage(text)) found.TryAdd(key, value);
            // Each value has its own line, so damage affects only the lines that it hits.
            foreach (string line in text.Split('\n'))
                foreach (var (key, value) in Salvage("{" + line.TrimStart(' ', '{') + "}")) found.TryAdd(key, value);
            if (found.Count > 0) Change();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            if (File.Exists(FilePath)) IsKept = false;      // a file that cannot be read must not be overwritten
            Log.Error($"the settings of this run {(IsKept ? "begin anew" : "are not kept")}: {error.Message}");
        }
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
        if (!IsKept || isWaiting) return;
        isWaiting = true;
        Later.Change(Delay, Timeout.Infinite);
    }

    /// <summary>Writes changes soon, in the background. Several calls in a row cause one write.</summary>
    public static void Save()
    {
        lock (Gate)
        {
            // Shortly after a write the change waits for the usual delay, so that dragging a slider does not write all the time.
            if (!IsKept || !isChanged || isHurrying || Environment.TickCount64 - lastWrite < Delay) return;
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
                if (!isChanged || !IsKept) return;
            }
            using var turn = TakeTurn();
            var saved = ReadFile(out _);
            string text;
            KeyValuePair<string, string?>[] written;
            lock (Gate)
            {
                if (saved != null) Take(saved);
                isChanged = false;
                written = [.. changes];                     // until they are on the disk, Refresh does not find them there
                text = JsonConvert.SerializeObject(Values, Formatting.Indented);
            }
            if (new FileFolder(Folders.Data).Write(FileName, Encoding.UTF8.GetBytes(text)))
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
            lock (Gate) isChanged = true;                   // the next change or the end of the game tries again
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
        while (IsKept)
        {
            int before = WriteCount;
            var saved = ReadFile(out _);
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
