using Everglow.Entities;
using Everglow.World;

namespace Everglow.Social;

// Chat commands for staff that clear or reload something.

/// <summary>Clears data of the server or of the player.</summary>
public class RequestClear : Request
{
    /// <summary>Raised when progress is cleared, for the interactive objects of a map.</summary>
    public static Signal OnClearRequest { get; } = new();
    /// <summary>Raised with the number of each quest that is to begin again.</summary>
    public static Signal<int> QuestCleared { get; } = new();

    protected RequestClear() { }

    /// <summary>Made from a typed line: its second word names what to clear.</summary>
    public RequestClear(IReadOnlyList<string> words)
    {
        CheckAccess(Access.Staff);
        if (words.Count < 2) throw new ArgumentException("Parameters needed for clear!");
        (Cmd, Params) = ("c" + words[1], [.. words.Skip(2)]);
    }

    public RequestClear(string cmd, IReadOnlyList<string> words)
    {
        CheckAccess(Access.Staff);
        (Cmd, Params) = (cmd, [.. words.Skip(1)]);
        foreach (string word in words.Skip(1))
            if (int.TryParse(word, out int quest)) QuestCleared.Raise(quest);
        OnClearRequest.Raise();
    }

    internal static void CheckAccess(int level)
    {
        if (Entity.mainPlayer is not { } player || !player.hasAccess(level)) throw new InvalidOperationException("Access level too low.");
    }
}

public sealed class requestClearQuest : RequestClear
{
    public requestClearQuest(params IReadOnlyList<string> ids)
    {
        if (!ids.All(Game.isInt)) throw new ArgumentException("Incorrect parameters");
        (Cmd, Params) = ("clearquest", [.. ids]);
    }
}

public sealed class requestClearItem : RequestClear
{
    public requestClearItem(params IReadOnlyList<string> words) => (Cmd, Params) = ("clearitem", [.. words]);
}

public sealed class requestClearApop : RequestClear
{
    public requestClearApop(params IReadOnlyList<string> words) => (Cmd, Params) = ("clearapop", [.. words]);
}

/// <summary>Creates the request for each kind of data.</summary>
public sealed class clearFactory
{
    public readonly Dictionary<string, Func<IReadOnlyList<string>, RequestClear>> constructors = [];

    /// <summary>The request of that name, or null.</summary>
    public RequestClear? CreateMessage(string name, IReadOnlyList<string> words) => constructors.GetValueOrDefault(name)?.Invoke(words);

    static readonly clearFactory Usual = new()
    {
        constructors =
        {
            ["quest"] = ids => new requestClearQuest(ids), ["quests"] = ids => new requestClearQuest(ids),
            ["item"] = words => new requestClearItem(words), ["apop"] = words => new requestClearApop(words),
        },
    };

    [ChatCommand("clear", Access = Access.Tester, Refusal = "")]
    static void HandleClear(string[] words) =>
        Tellum.Instance?.sendRequest(words is [_, not "", ..] ? Usual.CreateMessage(words[1], words[2..]) : new RequestCmd("clear", words));
}

public sealed class requestQuestReset : Request
{
    public requestQuestReset(params IReadOnlyList<string> ids)
    {
        if (!ids.All(Game.isInt)) throw new ArgumentException("Invalid paramaters");
        (Cmd, Params) = ("cqstatus", [.. ids]);
    }
}

/// <summary>Reloads a map; by default the present one.</summary>
public sealed class requestReloadMap(string? mapName = null) : Request("reloadmap", mapName ?? Area.currentArea?.mapName);

public sealed class requestKillMap : Request
{
    public requestKillMap(string mapName) : base("killmap", mapName)
    {
        RequestClear.CheckAccess(Access.Developer);
        if (string.IsNullOrEmpty(mapName)) throw new ArgumentException("Map name required for killmap.");
    }
}
