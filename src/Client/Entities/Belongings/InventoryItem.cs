using System.ComponentModel;
using System.Runtime.Serialization;
using Newtonsoft.Json;

namespace Everglow.Entities;

/// <summary>An item that the player owns.</summary>
public class InventoryItem : Item
{
    const int NeverRefunded = 8939;

    /// <summary>The entry of the loot bag that it is in; -1 for an item that the player owns.</summary>
    [DefaultValue(-1)] public int LootID = -1;
    /// <summary>The server's number of this character's copy.</summary>
    public int CharItemID;
    public bool Banked;
    public bool Equipped;
    public DateTime purchaseDate;
    /// <summary>The rank of a class, from the points that <see cref="Item.Quantity"/> holds.</summary>
    [JsonIgnore] public Rank? classRank;

    public override Pattern? GetPattern() => ItemPattern;
    public override bool isEquipped() => Equipped;

    public int STR => ItemPattern?.STR ?? -1;
    public int DEX => ItemPattern?.DEX ?? -1;
    public int END => ItemPattern?.END ?? -1;
    public int INT => ItemPattern?.INT ?? -1;
    public int WIS => ItemPattern?.WIS ?? -1;
    public int LUK => ItemPattern?.LUK ?? -1;

    [OnDeserialized]
    void Read(StreamingContext context) => RankClass();

    /// <summary>Gives a class item its rank.</summary>
    public void RankClass()
    {
        if (isClass) classRank ??= new(Quantity);
    }

    /// <summary>Adds to the quantity, or takes from it. The points of a class end at the highest rank.</summary>
    public void addQuantity(int qty)
    {
        Quantity += qty;
        if (!isClass) return;
        RankClass();
        Quantity = Math.Min(Quantity, classRank!.maxValue());
        classRank.setRank(Quantity);
    }

    public string getRankQuantity() => isClass && classRank != null ? ", Rank " + classRank.getRankString() : $" x{Quantity}";

    /// <summary>What the server pays for it; -1 where it buys nothing back.</summary>
    public int getSellValue()
    {
        if (Cost == 0) return 0;
        if (!Coins) return Cost / 4;
        if (Cost == -1 || purchaseDate == default) return -1;
        bool isFresh = ID != NeverRefunded && purchaseDate.Year >= 2000 && ServerTime.Since(purchaseDate) <= TimeSpan.FromHours(24);
        return isFresh ? (int)(Cost * 0.9m) : Cost / 4;
    }
}
