using System.Text;
using Everglow.Engine.Platform;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Editing;

/// <summary>What a server had of some work when it was last seen there.</summary>
/// <param name="Text">All of it, to compare it; empty for what the server does not have yet.</param>
/// <param name="Name">What staff call it.</param>
public sealed record StoredVersion(string Text, string Name, DateTime Seen);

/// <summary>Work as it was left.</summary>
/// <param name="MadeFrom">Null if that is unknown: earlier games did not write it down.</param>
public sealed record Draft(string Work, StoredVersion? MadeFrom = null, DateTime? Changed = null);

/// <summary>Unsaved work of staff, each piece in a file of its own. It outlives the window, the visit and the game.</summary>
/// <param name="kind">What the work is, such as "skill".</param>
/// <param name="goWithWorld">Whether they are forgotten with their world, because they mean nothing in another one.</param>
/// <param name="hero">Whose they are, if each hero has his own: two games on one computer may work on the same.</param>
public sealed class Drafts(string kind, bool goWithWorld = false, string hero = "")
{
    /// <summary>How many games can have work without a number at the same time.</summary>
    const int MostTogether = 20;
    /// <summary>Milliseconds until a change is written to the disk.</summary>
    const int Delay = 500;
    static readonly Lock gate = new(), fileGate = new();
    /// <summary>By file; null for one that is to be deleted.</summary>
    static readonly Dictionary<string, string?> unwritten = [];
    /// <summary>Files that are not replaced or deleted: they could not be read, or belong to a world that stays.</summary>
    static readonly HashSet<string> untouched = [];
    static readonly System.Threading.Timer later = new(static _ => Flush());

    /// <summary>The run of the game that the changes belong to.</summary>
    static Host? run;

    static FileFolder Folder => Desktop.Files.Folder("drafts");

    /// <remarks>Any server can take the name of another one, so its address counts too.</remarks>
    string FileOf(int number) => FileOf(hero, number, ServerStore.FileMark);

    string FileOf(string hero, int number, string mark) =>
        $"{kind}{(hero == "" ? "" : $"-{Letters(hero)}")}-{Letters(Game.serverName)}{mark}-{number}.txt";

    static string Letters(string name) =>
        string.Concat(name.Take(50).Select(static letter => char.IsLetterOrDigit(letter) ? letter : '_'));

    /// <summary>Finds a number for work that has none of its own. Other open games have other ones.</summary>
    /// <remarks>What was left last, and belongs to no open game, comes first; so everything is found again in the end.</remarks>
    /// <param name="held">Keeps others away until it is disposed.</param>
    public int TakeNumber(out IDisposable? held)
    {
        held = null;
        if (!Store.IsKept) return 0;
        foreach (int number in Enumerable.Range(0, MostTogether).OrderByDescending(number => Find(number)?.Changed))
        {
            held = Folder.Hold(FileOf(number) + ".lock");
            if (held != null) return number;
        }
        return 0;
    }

    /// <summary>The work as it was left, or null.</summary>
    public Draft? Find(int number)
    {
        Join();
        if (ReadFile(FileOf(number)) is { } text) return text == "" ? null : Read(text);
        // Earlier games did not mark whose a draft is, and at first not even of which server.
        return TakeFormer(number, FileOf("", number, ServerStore.FileMark), false) ?? TakeFormer(number, FileOf("", number, ""), true);
    }

    /// <summary>A draft without a mark belongs to the first one who asks for it.</summary>
    /// <param name="isOldest">Whether only those count that hold the work alone; others are of the world inside the game.</param>
    Draft? TakeFormer(int number, string former, bool isOldest)
    {
        if (former == FileOf(number) || ReadFile(former) is not { Length: > 0 } text) return null;
        var left = Read(text);
        if (isOldest && left.Work != text) return null;
        Keep(number, left);
        Change(former, null);
        return left;
    }

    /// <summary>What stands in a file, or soon will; nothing if it is to be deleted, and null if there is none.</summary>
    string? ReadFile(string file)
    {
        lock (gate)
            if (unwritten.TryGetValue(file, out string? text)) return text ?? "";
        if (!Store.IsKept || goWithWorld && ServerStore.Passes) return null;
        try { return Folder.Load(file) is { } bytes ? Encoding.UTF8.GetString(bytes) : null; }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"the draft '{file}' cannot be read, and stays as it is until the game starts again: {error.Message}");
            lock (gate) untouched.Add(file);
            return null;
        }
    }

    static Draft Read(string text)
    {
        try
        {
            if (JsonConvert.DeserializeObject<Draft>(text) is { Work: not null } draft) return draft;
        }
        catch (JsonException) { }                   // of an earlier game, which wrote the work alone
        return new(text);
    }

    /// <summary>Keeps the work as it is now. The file is written in the background.</summary>
    public void Keep(int number, Draft draft) => Change(FileOf(number), JsonConvert.SerializeObject(draft));

    /// <summary>Forgets the work, once the server has confirmed it or staff have discarded it.</summary>
    public void Drop(int number) => Change(FileOf(number), null);

    void Change(string file, string? text)
    {
        Join();
        lock (gate)
        {
            unwritten[file] = text;
            if (goWithWorld && ServerStore.Passes) untouched.Add(file);
        }
        if (Host.Current.IsQuitting) Flush();
        else if (Store.IsKept) later.Change(Delay, Timeout.Infinite);
    }

    static void Join()
    {
        if (run == Host.Current) return;
        run = Host.Current;
        run.Quitting.Add(Flush);
        lock (gate)
        {
            unwritten.Clear();
            untouched.Clear();
        }
    }

    static void Flush()
    {
        lock (fileGate)                             // so that no older text follows a newer one
        {
            KeyValuePair<string, string?>[] all;
            lock (gate) all = [.. unwritten.Where(static it => !untouched.Contains(it.Key))];
            foreach (var (file, text) in all)
            {
                if (Store.IsKept && !Write(file, text)) continue;
                lock (gate)
                    if (unwritten.TryGetValue(file, out string? now) && now == text) unwritten.Remove(file);
            }
        }
    }

    static bool Write(string file, string? text)
    {
        if (text != null) return Folder.Write(file, Encoding.UTF8.GetBytes(text));
        if (Folder.Has(file)) Folder.Delete(file);
        return true;
    }
}
