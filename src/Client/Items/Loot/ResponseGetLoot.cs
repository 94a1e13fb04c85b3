namespace Everglow.Items;

public sealed class ResponseGetLoot : Response
{
    public bool bSuccess;
    public string? message;
    public int ItemID;
    public int LootID;

    public ResponseGetLoot() => Cmd = "getLoot";

    public override void Execute()
    {
        if (bSuccess) Loot.Bag.removeLoot(ItemID, LootID);
        else Loot.Bag.Refuse(ItemID, LootID, message);
    }
}
