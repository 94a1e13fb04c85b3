using Everglow.Entities;

namespace Everglow.World;

// Movement, areas and cells, houses, machines and statues.

public sealed class RequestStopWalk() : Request("stopWalk");
public sealed class RequestMoveToArea(string userName, string map, string instance, string cell, string pad)
    : Request("tfer", userName, map, instance, cell, pad);
public sealed class RequestMoveToCell(string? cell, string? pad) : Request("moveToCell", cell, pad, Area.currentArea?.mapName);
public sealed class RequestMoveOK() : Request("MoveOK");
/// <summary>The new positions of targets that a skill has moved.</summary>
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
public sealed class RequestMapCapture(string geometry, string footprint) : Request("mapCapture", geometry, footprint);
public sealed class RequestGenerateStatue() : Request<ResponseGenerateStatue>("generateStatue", []);

public sealed class RequestRandomStatues : Request<ResponseRandomStatues>
{
    readonly int generation;

    public RequestRandomStatues(int generation, IReadOnlyCollection<string> specs, IEnumerable<int> excluded)
        : base("getRandomStatues", generation, specs.Count)
    {
        this.generation = generation;
        Params!.AddRange(specs);
        foreach (int id in excluded) Params.Add(Text(id));
    }

    public override bool IsAnswer(ResponseRandomStatues response) => response.Gen == generation;
}

public sealed class RequestJoin(params List<string> p) : Request("cmd", p);
