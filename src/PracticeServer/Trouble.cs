using System.Globalization;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>Faults that can be switched on for tests. All are off by default.</summary>
sealed class Trouble
{
    /// <summary>The web sign-in fails with this message.</summary>
    public string? Refuse { get; private set; }

    /// <summary>The game sign-in fails with this message.</summary>
    public string? RefuseGame { get; private set; }

    /// <summary>Changes to messages, by command; "signin", "classes", "signup" and "register" are the answers of web requests.</summary>
    public JObject? Changes { get; private set; }

    /// <summary>The web sign-in fails with this HTTP status and returns the data of the request.</summary>
    public int Status { get; private set; }

    /// <summary>The lowest client version that may sign in; "none" omits it.</summary>
    public string Version { get; private set; } = "1";

    /// <summary>Delays every answer by this many milliseconds.</summary>
    public int Delay { get; private set; }

    /// <summary>Messages with this command are not sent, although the server's state has changed.</summary>
    public string? Lose { get; private set; }

    /// <summary>Messages with this command are sent six seconds late.</summary>
    public string? Late { get; private set; }

    /// <summary>Messages with this command are sent twice.</summary>
    public string? Twice { get; private set; }

    /// <summary>Messages are sent in pieces that end at random bytes.</summary>
    public bool Split { get; private set; }

    /// <summary>Connections are accepted and never answered.</summary>
    public bool Silent { get; private set; }

    /// <summary>The number of players before each new one in the sign-in queue.</summary>
    public int Queue { get; private set; }

    /// <summary>"slow", "broken" or "missing".</summary>
    public string? Archives { get; private set; }

    /// <summary>Limits the fault to archives whose name contains this text.</summary>
    public string? ArchiveName { get; private set; }

    /// <summary>Multiplies the damage of monsters.</summary>
    public int Strong { get; private set; } = 1;

    /// <summary>Whether monsters drop everything that they can drop.</summary>
    public bool Lucky { get; private set; }

    /// <summary>Applies the switches of a query; returns the unknown ones, and those whose value is none.</summary>
    public Dictionary<string, string> Set(string query)
    {
        var rest = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (name, value) in Fields.Read(query))
        {
            switch (name.ToLowerInvariant())
            {
                case "off": Reset(); break;
                case "refuse": Refuse = Text(value); break;
                case "refusegame": RefuseGame = Text(value); break;
                case "change" when TryRead(value, out var changes): Changes = changes; break;
                case "status" when Number(value) is { } status: Status = status is >= 400 and < 600 ? status : 0; break;
                case "version": Version = Text(value) ?? "1"; break;
                case "delay" when Number(value) is { } time: Delay = Math.Clamp(time, 0, 60_000); break;
                case "lose": Lose = Text(value); break;
                case "late": Late = Text(value); break;
                case "twice": Twice = Text(value); break;
                case "split": Split = Flag(value); break;
                case "silent": Silent = Flag(value); break;
                case "queue" when Number(value) is { } players: Queue = Math.Clamp(players, 0, 1000); break;
                case "archives": Archives = value.ToLowerInvariant() is var kind and ("slow" or "broken" or "missing") ? kind : null; break;
                case "lucky": Lucky = Flag(value); break;
                case "strong" when Number(value) is { } times: Strong = Math.Clamp(times, 0, 1000); break;
                case "archivename": ArchiveName = Text(value); break;
                default: rest[name] = value; break;
            }
        }
        return rest;
    }

    public JObject Describe() => new()
    {
        ["refuse"] = Refuse, ["refuseGame"] = RefuseGame, ["change"] = Changes, ["status"] = Status, ["version"] = Version,
        ["delay"] = Delay, ["lose"] = Lose, ["late"] = Late, ["twice"] = Twice, ["split"] = Split, ["silent"] = Silent, ["queue"] = Queue,
        ["archives"] = Archives, ["archiveName"] = ArchiveName, ["strong"] = Strong, ["lucky"] = Lucky
    };

    /// <summary>Applies the changes to a message.</summary>
    public JObject Change(string what, JObject message) => Changes?[what] is { } change ? (JObject)Merge(message, change) : message;

    /// <summary>Merges objects by member and arrays by element; all other values are replaced.</summary>
    static JToken Merge(JToken? old, JToken change)
    {
        if (old is JObject members && change is JObject changed)
            foreach (var (name, value) in changed) members[name] = Merge(members[name], value!).DeepClone();
        else if (old is JArray records && change is JArray others)
            for (int i = 0; i < others.Count; i++)
                if (i < records.Count) records[i] = Merge(records[i], others[i]).DeepClone();
                else records.Add(others[i].DeepClone());
        else return change;
        return old;
    }

    void Reset()
    {
        (Changes, Status) = (null, 0);
        (Lose, Late, Twice) = (null, null, null);
        (Refuse, RefuseGame, Version, Delay, Split) = (null, null, "1", 0, false);
        (Silent, Queue, Archives, ArchiveName, Strong, Lucky) = (false, 0, null, null, 1, false);
    }

    static string? Text(string value) => value is "" or "0" ? null : value;
    static bool Flag(string value) => value is not ("0" or "false" or "");
    static int? Number(string value) => value == "" ? 0 : int.TryParse(value, NumberStyles.Integer, null, out int n) ? n : null;

    static bool TryRead(string value, out JObject? json)
    {
        json = null;
        try { json = Text(value) is { } text ? JObject.Parse(text) : null; }
        catch (JsonException) { return false; }
        return true;
    }
}
