/*
 * Answers the mapGen command by starting the map extractor, but only when the current area has a
 * prefab.
 */
namespace Everglow.World;

public sealed class ResponseMapGen : Response
{
    public ResponseMapGen() => Cmd = "mapGen";

    public override void Execute()
    {
        if (Area.currentArea is { prefab: not null } area) RuntimeMapExtractor.Begin(area);
    }
}
