using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseTurnIn : Response
{
    public List<TurnInItem>? items;
    public List<TurnInItem>? questObjectives;
    public bool clearAll;

    public ResponseTurnIn() => Cmd = "turnIn";

    /// <summary>Raised with what the player has given away.</summary>
    public static Signal<TurnInItem> RemovedItem { get; } = new();
    /// <summary>Raised once everything is carried out, for the quests that it was for.</summary>
    public static Signal<ResponseTurnIn> Done { get; } = new();

    public override void Execute()
    {
        if (!clearAll)
            foreach (var item in items ?? [])
            {
                Entity.myPlayerData.playerInventory.removeItem(item.ID, item.Qty);
                RemovedItem.Raise(item);
            }
        Done.Raise(this);
    }
}

public sealed class TurnInItem
{
    public int ID;
    public int Qty;
}
