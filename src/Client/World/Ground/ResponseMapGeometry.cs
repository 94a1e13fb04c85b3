namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMapGeometry : Response
{
    public bool hasGeometry;

    public ResponseMapGeometry() => Cmd = "mapGeometry";

    public override void Execute()
    {
        if (Combat.Combat.Instance is { } combat) combat.mapHasGeometry = hasGeometry;
    }
}
