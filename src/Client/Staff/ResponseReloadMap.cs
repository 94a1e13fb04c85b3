/*
 * Hands the received join data to Area.reloadMap, and does nothing if there is none.
 */
using Everglow.World;

namespace Everglow.Staff;

public sealed class ResponseReloadMap : Response
{
    public string? mapname;
    public ResponseAreaJoin? data;

    public ResponseReloadMap() => Cmd = "reloadmap";

    public override void Execute()
    {
        if (data != null) Area.reloadMap(data);
    }
}
