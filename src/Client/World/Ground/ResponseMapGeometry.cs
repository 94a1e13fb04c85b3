using Everglow.Fight;

namespace Everglow.World;

public sealed class ResponseMapGeometry : Response
{
    public bool hasGeometry;

    public ResponseMapGeometry() => Cmd = "mapGeometry";

    public override void Execute()
    {
        if (Combat.Instance is { } combat) combat.mapHasGeometry = hasGeometry;
    }
}
