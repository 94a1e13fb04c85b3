namespace Everglow.Items;

public sealed class ResponseTurnIn : Response
{
    public List<TurnInItem>? items;
    public List<TurnInItem>? questObjectives;
    public bool clearAll;

    public ResponseTurnIn() => Cmd = "turnIn";
}

public sealed class TurnInItem
{
    public int ID;
    public int Qty;
}
