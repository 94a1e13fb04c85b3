using Everglow.Entities;
using Everglow.Skills;
using Everglow.World;

namespace Everglow.Staff;

// Tools of the staff and answers to the server's own checks.

public sealed class RequestGetMapSapwns() : Request("GetMapSpawns");
public sealed class RequestAddNewPad(string pad) : Request("AddNewPad", pad);
public sealed class RequestSavePad(int padID, string pad) : Request("SavePad", padID, pad);
public sealed class RequestAddMonToPad(string monsterID, int padID) : Request("AddMon", monsterID, padID);

public sealed class RequestMonDelete : Request
{
    public RequestMonDelete(string monsterID, string padID) : base("monDelete", monsterID, padID) { }
    public RequestMonDelete(string padID) : base("padDelete", padID) { }
}

public sealed class RequestGetMonDrops(int monsterID) : Request("getMonDrops", monsterID);

public sealed class RequestSpawnMob : Request
{
    public RequestSpawnMob(int monsterID, float x, float y) : base("spawnMob", monsterID, x, y) { }
    public RequestSpawnMob(string monsterID, float x, float y) : base("spawnMob", monsterID, x, y) { }
}

public sealed class RequestSpawnMapMob : Request
{
    public RequestSpawnMapMob(int monsterID, float x, float y) : base("spawnMapMob", monsterID, x, y) { }
    public RequestSpawnMapMob(string monsterID, float x, float y) : base("spawnMapMob", monsterID, x, y) { }
}

public sealed class RequestMonBranch(int id) : Request("getMonBranch", id);

public sealed class RequestMonSpawn : Request
{
    public RequestMonSpawn(int id) => _ = id;
}

public sealed class RequestMonReq(List<string> p) : Request("gmai", p);

/// <summary>Clears something the server or the player keeps.</summary>
public class RequestClear : Request
{
    const int StaffLevel = 30;

    /// <summary>Raised when progress is cleared, for the machines of a map.</summary>
    public static Signal OnClearRequest { get; } = new();

    protected RequestClear() { }

    /// <summary>Made from a typed line: its second word names what is cleared.</summary>
    public RequestClear(IReadOnlyList<string> words)
    {
        CheckAccess(StaffLevel);
        if (words.Count < 2) throw new ArgumentException("Parameters needed for clear!");
        (Cmd, Params) = ("c" + words[1], [.. words.Skip(2)]);
    }

    public RequestClear(string cmd, IReadOnlyList<string> words)
    {
        CheckAccess(StaffLevel);
        (Cmd, Params) = (cmd, [.. words.Skip(1)]);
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

/// <summary>Knows which request clears what.</summary>
public sealed class clearFactory
{
    public readonly Dictionary<string, Func<IReadOnlyList<string>, RequestClear>> constructors = [];

    /// <summary>The request that the name stands for, or none.</summary>
    public RequestClear? CreateMessage(string name, IReadOnlyList<string> words) => constructors.GetValueOrDefault(name)?.Invoke(words);
}

public sealed class requestQuestReset : Request
{
    public requestQuestReset(params IReadOnlyList<string> ids)
    {
        if (!ids.All(Game.isInt)) throw new ArgumentException("Invalid paramaters");
        (Cmd, Params) = ("cqstatus", [.. ids]);
    }
}

/// <summary>Loads a map anew; the one that the player is in when none is named.</summary>
public sealed class requestReloadMap(string? mapName = null) : Request("reloadmap", mapName ?? Area.currentArea?.mapName);

public sealed class requestKillMap : Request
{
    public requestKillMap(string mapName) : base("killmap", mapName)
    {
        RequestClear.CheckAccess(100);
        if (string.IsNullOrEmpty(mapName)) throw new ArgumentException("Map name required for killmap.");
    }
}

public sealed class RequestSkillForgeInit() : Request("sfInit");

public sealed class RequestSkillForgeNew(int classID, Skill.ActionType action, string name, string description, string icon, int slot, string data, string forge)
    : Request("sfNew", classID, action, name, description, icon, slot, data, forge);

public sealed class RequestSkillForgeNewLib(Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfNewLib", action, name, description, icon, data, forge);

public sealed class RequestSkillForgeSave(int classID, int oldSlot, int slot, int skillID, Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfSave", classID, oldSlot, slot, skillID, action, name, description, icon, data, forge);

public sealed class RequestSkillForgeEdit(int skillID, Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfEdit", skillID, action, name, description, icon, data, forge);

public sealed class RequestSkillForgeClone(int classID, int skillID) : Request("sfClone", classID, skillID);
public sealed class RequestSkillForgeLink(int classID, int skillID) : Request("sfLink", classID, skillID);
public sealed class RequestSkillForgeDelete(int classID, int slot) : Request("sfDel", classID, slot);
