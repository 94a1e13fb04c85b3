/*
 * Builds the requests behind the staff's tools: pads and monsters of a map, clearing and resetting
 * quests, reloading and killing maps, and the skill forge. The classes pair a command word with
 * arguments by position. Some also check their input and throw ArgumentException from the
 * constructor, so a caller must expect that before there is anything to send.
 */
namespace Everglow.Core.Comm.Messages;

// Tools of the staff and answers to the server's own checks.

public sealed class RequestGetMapSapwns() : Request("GetMapSpawns");
public sealed class RequestAddNewPad(string pad) : Request("AddNewPad", pad);
public sealed class RequestSavePad(int padID, string pad) : Request("SavePad", padID, pad);
public sealed class RequestAddMonToPad(string monsterID, int padID) : Request("AddMon", monsterID, padID);

public sealed class RequestMonDelete : Request
{
    /// <summary>
    /// The number of arguments picks the command: two send "monDelete" for a monster on a pad, one
    /// sends "padDelete" for the pad alone.
    /// </summary>
    public RequestMonDelete(string monsterID, string padID) : base("monDelete", monsterID, padID) { }
    public RequestMonDelete(string padID) : base("padDelete", padID) { }
}

public sealed class RequestGetMonDrops(int monsterID) : Request("getMonDrops", monsterID);

public sealed class RequestSpawnMob : Request
{
    public RequestSpawnMob(int monsterID, float x, float y) : base("spawnMob", monsterID, x, y) { }
    /// <summary>
    /// Takes the ID as text, under the same command and in the same order as the number.
    /// </summary>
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
public abstract class RequestClear : Request
{
    /// <summary>Raised when progress is cleared, for the machines of a map.</summary>
    public static event Action? OnClearRequest;

    /// <summary>
    /// Spreads the words into a new list, so later changes to the caller's collection do not reach
    /// Params.
    /// </summary>
    protected RequestClear(string cmd, IEnumerable<string> words) => (Cmd, Params) = (cmd, [.. words]);

    /// <summary>
    /// Only the declaring class can raise an event, so derived requests have to go through here.
    /// </summary>
    protected static void RaiseClear() => OnClearRequest?.Invoke();
}

public sealed class requestClearQuest : RequestClear
{
    public requestClearQuest(params IReadOnlyCollection<string> ids) : base("clearquest", ids)
    {
        // One ID that fails IsInt stops the whole request: "12", "x" throws. An empty list passes,
        // since All holds when there is nothing to check.
        if (!ids.All(RequestObjective.IsInt)) throw new ArgumentException("Incorrect parameters");
    }
}

public sealed class requestClearItem(params IReadOnlyCollection<string> words) : RequestClear("clearitem", words);
public sealed class requestClearApop(params IReadOnlyCollection<string> words) : RequestClear("clearapop", words);

public sealed class requestQuestReset : Request
{
    public requestQuestReset(params IReadOnlyCollection<string> ids) : base("cqstatus", [.. ids])
    {
        // The same rule as in requestClearQuest, with no IDs at all allowed too.
        if (!ids.All(RequestObjective.IsInt)) throw new ArgumentException("Invalid paramaters");
    }
}

public sealed class requestReloadMap(string mapName) : Request("reloadmap", mapName);

public sealed class requestKillMap : Request
{
    public requestKillMap(string mapName) : base("killmap", mapName)
    {
        // The throw leaves the caller without an object, so an empty name is never sent.
        if (mapName == "") throw new ArgumentException("Map name required for killmap.");
    }
}

public sealed class RequestSkillForgeInit() : Request("sfInit");

/// <summary>
/// The values go out by position, so a change of order here changes what each of them means to the
/// server.
/// </summary>
public sealed class RequestSkillForgeNew(int classID, Skill.ActionType action, string name, string description, string icon, int slot, string data, string forge)
    : Request("sfNew", classID, action, name, description, icon, slot, data, forge);

/// <summary>
/// Unlike RequestSkillForgeNew, this names no class and no slot.
/// </summary>
public sealed class RequestSkillForgeNewLib(Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfNewLib", action, name, description, icon, data, forge);

/// <summary>
/// The four numbers at the front are all ints, so swapped arguments still compile; keep to classID,
/// oldSlot, slot, skillID.
/// </summary>
public sealed class RequestSkillForgeSave(int classID, int oldSlot, int slot, int skillID, Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfSave", classID, oldSlot, slot, skillID, action, name, description, icon, data, forge);

public sealed class RequestSkillForgeEdit(int skillID, Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfEdit", skillID, action, name, description, icon, data, forge);

public sealed class RequestSkillForgeClone(int classID, int skillID) : Request("sfClone", classID, skillID);
public sealed class RequestSkillForgeLink(int classID, int skillID) : Request("sfLink", classID, skillID);
/// <summary>
/// Goes by class and slot, whereas clone and link go by class and skill ID. Both are pairs of ints,
/// so the compiler does not notice a mix-up.
/// </summary>
public sealed class RequestSkillForgeDelete(int classID, int slot) : Request("sfDel", classID, slot);
