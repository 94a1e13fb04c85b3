/*
 * Carries the outcome of the "getLoot" command for one item.
 */
namespace Everglow.Items;

public sealed class ResponseGetLoot : Response
{
    public bool bSuccess;
    public string? message;
    public int ItemID;
    public int LootID;

    public ResponseGetLoot() => Cmd = "getLoot";
}
