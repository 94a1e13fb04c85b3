using Everglow.Entities;
using Everglow.Fight;

namespace Everglow.World;

// Walking, areas and cells, houses, machines and statues.

/// <summary>Where the player is and is going. The footprint goes along on maps whose geometry the server holds, the facing once the player is drawn.</summary>
public sealed class RequestMovement : Request
{
    public RequestMovement(ComVector2 position, ComVector2 direction) : base("mv", position.x, position.y, direction.x, direction.y)
    {
        if (Entity.mainPlayer is not { } player) return;
        if (Combat.Instance is { mapHasGeometry: true })
        {
            var footprint = player.GetFootprintLocalPosition();
            Params!.AddRange([Text(footprint.X), Text(footprint.Y)]);
        }
        if (player.getGameObject() is { } figure) Params!.Add(figure.Transform.Scale.X < 0 ? "-1" : "1");
        player.storePosition(position.x, position.y);
    }
}

public sealed class RequestStopWalk() : Request("stopWalk");
public sealed class RequestMoveToArea(string userName, string map, string instance, string cell, string pad) : Request("tfer", userName, map, instance, cell, pad);
public sealed class RequestMoveToCell(string? cell, string? pad) : Request("moveToCell", cell, pad, Area.currentArea?.mapName);
public sealed class RequestMoveOK() : Request("MoveOK");
/// <summary>Where those stand that a skill has moved.</summary>
public sealed class RequestMoveTargets : Request
{
    public RequestMoveTargets(IEnumerable<Entity> moved) : base("mvtgt", new List<string>())
    {
        foreach (var entity in moved)
        {
            if (entity.getGameObject() == null) continue;
            var footprint = entity.GetFootprintLocalPosition();
            Params!.AddRange([entity.TargetString, Text(footprint.X), Text(footprint.Y)]);
        }
    }
}

public sealed class RequestGoToPlayer(string name) : Request("GoToPlayer", name);

public abstract class RequestSummon : Request
{
    protected RequestSummon(string cmd, string name) : base(cmd, name) { }
    protected RequestSummon(string cmd, int id) : base(cmd, id) { }
}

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
    public RequestRandomStatues(int generation, IReadOnlyCollection<string> specs, IEnumerable<int> excluded) : base("getRandomStatues", generation, specs.Count)
    {
        Params!.AddRange(specs);
        foreach (int id in excluded) Params.Add(Text(id));
    }
}

public sealed class RequestJoin(params List<string> p) : Request("cmd", p);
