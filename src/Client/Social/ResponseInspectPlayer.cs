using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseInspectPlayer : Response
{
    public List<InventoryItem>? items;

    public ResponseInspectPlayer() => Cmd = "inspectPlayer";

    /// <summary>It names nobody: only who asked knows whose things these are.</summary>
    public override void Execute() { }
}
