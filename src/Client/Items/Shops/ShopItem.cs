using System.ComponentModel;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>One item of a shop.</summary>
public sealed class ShopItem : Item
{
    public int ShopItemID;
    /// <summary>The stock that is left; -1 for no limit.</summary>
    [DefaultValue(-1)] public int QuantityRemain = -1;
    public string? fail;
    public string? FactionName;
    public List<mergeItemTurnin>? turnins;
    public int TokID;
    public int TokQty;
    public string? TokName;
    public bool Locked;
}
