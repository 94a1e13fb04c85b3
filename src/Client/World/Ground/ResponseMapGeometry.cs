/*
 * Copies the flag that came with mapGeometry into the static Entity.mapHasGeometry, overwriting
 * what an earlier response left there.
 */
using Everglow.Entities;

namespace Everglow.World;

public sealed class ResponseMapGeometry : Response
{
    public bool hasGeometry;

    public ResponseMapGeometry() => Cmd = "mapGeometry";

    public override void Execute()
    {
        Entity.mapHasGeometry = hasGeometry;
    }
}
