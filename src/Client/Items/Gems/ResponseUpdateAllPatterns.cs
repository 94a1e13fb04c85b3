using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseUpdateAllPatterns : Response
{
    public List<ResponseUpdatePattern>? patterns;

    public ResponseUpdateAllPatterns() => Cmd = "UpdateAllPatterns";

    public override void Execute()
    {
        foreach (var one in patterns ?? [])
        {
            one.silent = true;                     // a page for each would only replace the one before
            one.Execute();
        }
        Entity.myPlayerData.playerInventory.NotifyItemsUpdated();
    }
}
