using Everglow.Entities;

namespace Everglow.Fight;

public sealed class MonKill : Response
{
    public string? targetString;

    public MonKill() => Cmd = "mKill";

    /// <summary>Raised for each monster that this client's player has killed.</summary>
    public static Signal<Entity> KilledByMP { get; } = new();

    public override void Execute()
    {
        if (Entity.Nearby(targetString) is { } killed) KilledByMP.Raise(killed);
    }
}
