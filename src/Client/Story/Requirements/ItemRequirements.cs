/*
 * Tests what the account and the inventory hold: money, items, worn equipment and classes.
 * RequirementBase creates a kind by its Type, sets the operator and then calls Read, so the fields
 * are filled before a test runs. hasRequirement reads the current state through Own and Bag at
 * each call and ignores the Player it is given. Only the money kinds follow the operator; the
 * others have a fixed meaning, and opposites such as worn and not worn are separate classes.
 */
using Everglow.Entities;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

// Requirements about what the player owns.

/// <summary>An amount of money, compared by the operator.</summary>
public abstract class RequirementMoney : RequirementBase
{
    /// <summary>
    /// The right side of the comparison: with LessThan and 100, a player who has 40 meets it and
    /// one who has 100 does not.
    /// </summary>
    protected int amount;
    protected abstract string Key { get; }
    /// <summary>
    /// Each money kind stores its amount under its own name, which Key supplies; plain records use
    /// Qty for both.
    /// </summary>
    protected override void Read(JObject json) => amount = json.Read(Key, 0);
    protected override void Read(RequirementData data) => amount = data.Qty;
    protected override void Write(JObject json) => json[Key] = amount;
}

public sealed class RequirementGold : RequirementMoney
{
    protected override string Type => "Gold";
    protected override string Key => "GoldVal";
    /// <summary>
    /// Without account info it is not met, whatever the operator, even for "less than".
    /// </summary>
    public override bool hasRequirement(Player? p) => Own.Info is { } info && Compare(info.Gold, amount);
    public override string Describe() => $"Gold {Operator} {amount}";
}

/// <summary>The premium currency.</summary>
public sealed class RequirementGM : RequirementMoney
{
    protected override string Type => "GMReq";
    protected override string Key => "GMVal";
    public override bool hasRequirement(Player? p) => Own.Info is { } info && Compare(info.Coins, amount);
    public override string Describe() => $"GMs {Operator} {amount}";
}

/// <summary>A number of an item. It always means "at least", whatever the operator.</summary>
public sealed class RequirementItem : RequirementBase
{
    public RequirementItem() { }
    public RequirementItem(int itemID, int qty) => (ItemID, Qty) = (itemID, qty);

    public int ItemID { get; private set; }
    public int Qty { get; private set; }
    protected override string Type => "Item";
    public override bool hasRequirement(Player? p) => Bag.getItemQuantity(ItemID) >= Qty;
    /// <summary>
    /// Both values are needed in the JSON; a missing one throws instead of counting as zero.
    /// </summary>
    protected override void Read(JObject json) => (ItemID, Qty) = (json.Need<int>("ID"), json.Need<int>("Qty"));
    protected override void Read(RequirementData data) => (ItemID, Qty) = (data.ID, data.Qty);
    protected override void Write(JObject json) => (json["ID"], json["Qty"]) = (ItemID, Qty);
}

/// <summary>Requirements about one item.</summary>
public abstract class RequirementOwnItem : RequirementBase
{
    /// <summary>
    /// Filled by Read; the subclasses differ only in the question they ask the inventory about it.
    /// </summary>
    protected int ItemID;
    protected override void Read(JObject json) => ItemID = json.Need<int>("ItemID");
    protected override void Read(RequirementData data) => ItemID = data.ItemID;
    protected override void Write(JObject json) => json["ItemID"] = ItemID;
}

public sealed class RequirementHasItem : RequirementOwnItem
{
    protected override string Type => "HasItem";
    public override bool hasRequirement(Player? p) => Bag.isItemInInventory(ItemID);

    protected override void Write(JObject json)
    {
        base.Write(json);
        // Written for the stored form only. Read takes just ItemID, so this number has no part in
        // the test.
        json["Qty"] = 0;
    }
}

public sealed class RequirementItemEquipped : RequirementOwnItem
{
    protected override string Type => "Equipped";
    public override bool hasRequirement(Player? p) => Bag.IsItemEquipped(ItemID);
}

public sealed class RequirementItemNotEquipped : RequirementOwnItem
{
    protected override string Type => "NotEquipped";
    public override bool hasRequirement(Player? p) => !Bag.IsItemEquipped(ItemID);
}

/// <summary>A rank of a class, as class points.</summary>
public sealed class RequirementClassRank : RequirementBase
{
    /// <summary>
    /// RankPoints holds class points, not a rank number, although its stored name is "Rank".
    /// </summary>
    int ClassID, RankPoints;

    public RequirementClassRank() { }
    /// <summary>
    /// The lock message is built here from the points. One made from JSON takes its "FailMessage"
    /// instead, and one made from a plain record has none.
    /// </summary>
    public RequirementClassRank(int classID, int points, string? name) =>
        (ClassID, RankPoints, LockMessage) = (classID, points, GetRankString(points, name));

    /// <summary>
    /// Turns the points into a rank for the reader, while the test itself goes on comparing points.
    /// </summary>
    public static string GetRankString(int points, string? name) => $"Rank {Rank.GetRank(points)} {name} required.";

    protected override string Type => "ClRank";
    public override bool hasRequirement(Player? p) => Bag.hasClassPoints(ClassID, RankPoints);
    protected override void Read(JObject json) => (ClassID, RankPoints) = (json.Need<int>("ClassID"), json.Need<int>("Rank"));
    protected override void Read(RequirementData data) => (ClassID, RankPoints) = (data.ID, data.Rank);
    protected override void Write(JObject json) => (json["ClassID"], json["Rank"]) = (ClassID, RankPoints);
}

public sealed class RequirementNotClass : RequirementBase
{
    int ClassID;

    protected override string Type => "NotClass";
    /// <summary>
    /// Met by not having the class at all; points in it play no part.
    /// </summary>
    public override bool hasRequirement(Player? p) => !Bag.hasClass(ClassID);
    protected override void Read(JObject json) => ClassID = json.Need<int>("ClassID");
    protected override void Read(RequirementData data) => ClassID = data.ID;
    protected override void Write(JObject json) => json["ClassID"] = ClassID;
}
