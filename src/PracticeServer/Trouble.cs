using System.Globalization;
using Microsoft.AspNetCore.WebUtilities;

namespace Everglow.PracticeServer;

/// <summary>What goes wrong on purpose. Everything is off until somebody asks for it.</summary>
sealed class Trouble
{
    /// <summary>The web sign-in is refused with this text.</summary>
    public string? Refuse { get; private set; }

    /// <summary>The game server refuses the sign-in with this text.</summary>
    public string? RefuseGame { get; private set; }

    /// <summary>What messages say instead, by command; "signin", "classes", "signup" and "register" stand for answers of the web.</summary>
    public JObject? Changes { get; private set; }

    /// <summary>The web sign-in fails with this status and repeats what it was sent.</summary>
    public int Status { get; private set; }

    /// <summary>The lowest client version that may sign in; "none" leaves it out.</summary>
    public string Version { get; private set; } = "1";

    /// <summary>Every answer waits this many milliseconds.</summary>
    public int Delay { get; private set; }

    /// <summary>Messages with this command are never sent, though what they tell has happened.</summary>
    public string? Lose { get; private set; }

    /// <summary>Messages with this command come six seconds later than the others.</summary>
    public string? Late { get; private set; }

    /// <summary>Messages with this command come twice.</summary>
    public string? Twice { get; private set; }

    /// <summary>Messages leave in pieces that end at random bytes.</summary>
    public bool Split { get; private set; }

    /// <summary>Connections are accepted and never answered.</summary>
    public bool Silent { get; private set; }

    /// <summary>This many players stand before everybody who signs in.</summary>
    public int Queue { get; private set; }

    /// <summary>"slow", "broken" or "missing".</summary>
    public string? Archives { get; private set; }

    /// <summary>Only archives whose name contains this text are troubled.</summary>
    public string? ArchiveName { get; private set; }

    /// <summary>Monsters strike this many times as hard.</summary>
    public int Strong { get; private set; } = 1;

    /// <summary>Takes the switches of a query text; returns the words that name no switch.</summary>
    public Dictionary<string, string> Set(string query)
    {
        var rest = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (name, values) in QueryHelpers.ParseQuery(query))
        {
            var value = values.ToString();
            switch (name.ToLowerInvariant())
            {
                case "off": Reset(); break;
                case "refuse": Refuse = Text(value); break;
                case "refusegame": RefuseGame = Text(value); break;
                case "change": Changes = Text(value) is { } json ? JObject.Parse(json) : null; break;
                case "status": Status = Number(value) is >= 400 and < 600 and var status ? status : 0; break;
                case "version": Version = Text(value) ?? "1"; break;
                case "delay": Delay = Math.Clamp(Number(value), 0, 60_000); break;
                case "lose": Lose = Text(value); break;
                case "late": Late = Text(value); break;
                case "twice": Twice = Text(value); break;
                case "split": Split = Flag(value); break;
                case "silent": Silent = Flag(value); break;
                case "queue": Queue = Math.Clamp(Number(value), 0, 1000); break;
                case "archives": Archives = value.ToLowerInvariant() is var kind and ("slow" or "broken" or "missing") ? kind : null; break;
                case "strong": Strong = Math.Clamp(Number(value), 0, 1000); break;
                case "archivename": ArchiveName = Text(value); break;
                default: rest[name] = value; break;
            }
        }
        return rest;
    }

    public JObject Describe() => new()
    {
        ["refuse"] = Refuse, ["refuseGame"] = RefuseGame, ["change"] = Changes, ["status"] = Status, ["version"] = Version,
        ["delay"] = Delay, ["lose"] = Lose, ["late"] = Late, ["twice"] = Twice, ["split"] = Split, ["silent"] = Silent, ["queue"] = Queue, ["archives"] = Archives,
        ["archiveName"] = ArchiveName, ["strong"] = Strong
    };

    /// <summary>The message as it is to be sent.</summary>
    public JObject Change(string what, JObject message) => Changes?[what] is { } change ? (JObject)Merge(message, change) : message;

    /// <summary>Takes members and records one by one, everything else whole.</summary>
    static JToken Merge(JToken? old, JToken change)
    {
        if (old is JObject members && change is JObject changed)
            foreach (var (name, value) in changed) members[name] = Merge(members[name], value!).DeepClone();
        else if (old is JArray records && change is JArray others)
            for (var i = 0; i < others.Count; i++)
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
        (Silent, Queue, Archives, ArchiveName, Strong) = (false, 0, null, null, 1);
    }

    static string? Text(string value) => value is "" or "0" ? null : value;
    static bool Flag(string value) => value is not ("0" or "false" or "");
    static int Number(string value) => int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out var n) ? n : 0;
}
