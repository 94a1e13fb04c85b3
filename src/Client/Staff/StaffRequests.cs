using Everglow.Entities;

namespace Everglow.Staff;

// Tools for staff, and answers to checks of the server.

public sealed class RequestGetMapSapwns() : Request<ResponseMapPadData>("GetMapSpawns");
public sealed class RequestAddNewPad(string pad) : Request<ResponseMapEdit>("AddNewPad", pad);
public sealed class RequestSavePad(int padID, string pad) : Request<ResponseMapEdit>("SavePad", padID, pad);
public sealed class RequestAddMonToPad(string monsterID, int padID) : Request<ResponseMapEdit>("AddMon", monsterID, padID);

/// <summary>Changes one value of a monster, with a typed command.</summary>
public sealed class RequestMonsterEdit(string command, int monsterID, int padID, Entity.Direction facing,
    params ReadOnlySpan<string> values)
    : Request<ResponseMapEdit>("cmd", [command, monsterID, padID, facing, .. values]);

public sealed class RequestMonDelete : Request<ResponseMapEdit>
{
    public RequestMonDelete(string monsterID, string padID) : base("monDelete", monsterID, padID) { }
    public RequestMonDelete(string padID) : base("padDelete", padID) { }
}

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
