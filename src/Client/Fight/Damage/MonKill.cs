using Everglow.Entities;
using Everglow.World;

namespace Everglow.Fight;

public sealed class MonKill : Response
{
    public string? targetString;

    public MonKill() => Cmd = "mKill";

    /// <summary>Raised for each monster that this client's player has killed.</summary>
    public static Signal<Entity> KilledByMP { get; } = new();

    public override void Execute()
    {
        if (Area.currentArea?.GetEntityByTargetString(targetString) is { } killed) KilledByMP.Raise(killed);
    }
}
