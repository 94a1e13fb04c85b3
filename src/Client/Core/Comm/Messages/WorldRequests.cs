/*
 * Builds the requests for walking, changing areas and cells, summoning, houses, machines and
 * statues. The classes hand a command word and arguments by position to Request. RequestMovement
 * and RequestRandomStatues then append a part of varying length to Params, behind the fixed
 * values, so that those keep their places.
 */
namespace Everglow.Core.Comm.Messages;

// Walking, areas and cells, houses, machines and statues.

/// <summary>Where the player is and is going. The footprint goes along on maps whose geometry the server holds, the facing once the player is drawn.</summary>
public sealed class RequestMovement : Request
{
    /// <summary>
    /// Params ends up with 4 to 7 entries, and the count tells the forms apart: 4 without extras, 5
    /// with the facing, 6 with the footprint, 7 with both. The footprint has to stay before the
    /// facing.
    /// </summary>
    public RequestMovement(ComVector2 position, ComVector2 direction, ComVector2? footprint = null, bool? facesLeft = null)
        : base("mv", position.x, position.y, direction.x, direction.y)
    {
        if (footprint != null) Params!.AddRange([Text(footprint.x), Text(footprint.y)]);
        if (facesLeft is { } left) Params!.Add(left ? "-1" : "1");
    }
}

public sealed class RequestStopWalk() : Request("stopWalk");
public sealed class RequestMoveToArea(string userName, string map, string instance, string cell, string pad) : Request("tfer", userName, map, instance, cell, pad);
public sealed class RequestMoveToCell(string cell, string pad, string mapName) : Request("moveToCell", cell, pad, mapName);
public sealed class RequestMoveOK() : Request("MoveOK");
/// <summary>For each moved entity its target string and the footprint's x and y.</summary>
public sealed class RequestMoveTargets(List<string> p) : Request("mvtgt", p);
public sealed class RequestGoToPlayer(string name) : Request("GoToPlayer", name);

public abstract class RequestSummon : Request
{
    protected RequestSummon(string cmd, string name) : base(cmd, name) { }
    protected RequestSummon(string cmd, int id) : base(cmd, id) { }
}

/// <summary>
/// The invitation goes by name, the two answers by the ID that ResponseSummonInvite brought.
/// </summary>
public sealed class RequestSummonInvite(string name) : RequestSummon("si", name);
public sealed class RequestSummonAccept(int summonerID) : RequestSummon("sa", summonerID);
public sealed class RequestSummonDecline(int summonerID) : RequestSummon("sd", summonerID);
public sealed class RequestHouse(params List<string> p) : Request("house", p);
public sealed class RequestHouseSave(int houseID, string cell, string data) : Request("housesave", houseID, cell, data);
public sealed class RequestMachineInteraction(int questID, string machineName) : Request("machineInteract", questID, machineName);
public sealed class RequestMapCapture(string geometry, string footprint) : Request("mapCapture", geometry, footprint);
public sealed class RequestGenerateStatue() : Request("generateStatue", new List<string>());

public sealed class RequestRandomStatues : Request
{
    /// <summary>
    /// The number of specs goes ahead of them, so that a reader can tell where they end and the
    /// excluded IDs begin: generation 3, specs a and b, excluded 7 gives 3, 2, a, b, 7.
    /// </summary>
    public RequestRandomStatues(int generation, IReadOnlyCollection<string> specs, IEnumerable<int> excluded) : base("getRandomStatues", generation, specs.Count)
    {
        Params!.AddRange(specs);
        foreach (int id in excluded) Params.Add(Text(id));
    }
}

/// <summary>
/// Shares the command "cmd" with RequestCmd, which puts the name of the typed command first in
/// Params.
/// </summary>
public sealed class RequestJoin(params List<string> p) : Request("cmd", p);
