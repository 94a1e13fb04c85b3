namespace Everglow.Items;

/// <summary>One ingredient of a merge shop's recipe.</summary>
public sealed class mergeItemTurnin
{
    public int ItemID;
    public int quantity;
    public string? Name;
}
