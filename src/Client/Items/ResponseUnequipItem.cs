using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Items;

public sealed class ResponseUnequipItem : Response
{
    public int uid;
    public int ItemID;
    public EquipSpots ES;

    public ResponseUnequipItem() => Cmd = "unequipItem";

    public override void Execute() => Entity.getPlayer(uid)?.unequipItem(ES);
}
