using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.World;

/// <summary>Something a player owns.</summary>
sealed class Thing(int id, int charItemID)
{
    public int ID => id;
    public int CharItemID => charItemID;
    public int Quantity { get; set; } = 1;
    public bool Equipped { get; set; }
    public bool Banked { get; set; }

    /// <summary>The gem that sits in it; null for the one it came with.</summary>
    public Gem? Gem { get; set; }

    /// <summary>The client's record of this very copy.</summary>
    public JObject Record(WorldData data, int loot = -1)
    {
        var record = data.ItemRecord(id);
        record["LootID"] = loot;
        record["CharItemID"] = charItemID;
        record["Quantity"] = Quantity;
        record["Equipped"] = Equipped;
        record["Banked"] = Banked;
        if (Gem is { } gem) record["ItemPattern"] = gem.Record.DeepClone();
        return record;
    }
}

/// <summary>A gem a player owns, loose or in a thing.</summary>
sealed class Gem(int id, JObject record)
{
    public int ID => id;
    public JObject Record { get; set; } = record;

    /// <summary>Stats after a reroll that the player has not decided about yet.</summary>
    public JObject? Rolled { get; set; }

    public int this[string stat] => (int?)Record[stat] ?? 0;

    public JObject Loose(int loot = -1) => new() { ["CharPatternID"] = id, ["pattern"] = Record.DeepClone(), ["LootID"] = loot };
}
