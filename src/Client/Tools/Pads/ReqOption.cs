using Everglow.Staff;
using Newtonsoft.Json.Linq;

namespace Everglow.Tools;

/// <summary>A kind of requirement that a pad can have, with the members of its JSON that staff can set.</summary>
public sealed record ReqOption(string Label, string Type, string? IDKey = null, string? QuantityKey = null)
{
    public string? IndexKey { get; init; }
    public bool IDIsText { get; init; }
    public bool Compares { get; init; }
    public string? FlagKey { get; init; }
    public string? GenderKey { get; init; }

    public static ReqOption[] All { get; } =
    [
        new("Character Level", "Level", null, "Level") { Compares = true },
        new("Quest Completed", "Quest", "QuestID"),
        new("Quest NOT Completed", "QNC", "QuestID"),
        new("Quest in Progress", "QIP", "QuestID"),
        new("Quest NOT Accepted", "QNA", "QuestID"),
        new("Quest Objective Completed", "QOC", "QuestID") { IndexKey = "QOID" },
        new("Quest Objective NOT Completed", "QNO", "QuestID") { IndexKey = "QOID" },
        new("Has Item", "Item", "ID", "Qty"),
        new("Has Achievement", "Achievement", "Ach") { IndexKey = "Index", IDIsText = true },
        new("Does NOT have Achievement", "NotAch", "Ach") { IndexKey = "Index", IDIsText = true },
        new("War Progress", "WarProg", "WarID", "WarPct"),
        new("Acct Access Level", "AccessLevel", null, "Level"),
        new("Member", "Member") { FlagKey = "Flag" },
        new("Buyer", "Buyer") { FlagKey = "Flag" },
        new("Class Rank", "ClRank", "ClassID", "Rank"),
        new("Faction Rank", "Faction", "FactionID", "Rank"),
        new("Not Has Class", "NotClass", "ClassID"),
        new("Item Equipped", "Equipped", "ItemID"),
        new("Item NOT Equipped", "NotEquipped", "ItemID"),
        new("Hair", "RequirementHair", "HairID"),
        new("Character Gold", "Gold", null, "GoldVal") { Compares = true },
        new("Character GMs", "GMReq", null, "GMVal") { Compares = true },
        new("Hometown", "RequirementHome", "HomeTownID"),
        new("Gender", "RequirementGender") { GenderKey = "Gender" },
        new("Requires Confirmed Email", "ConfirmedEmail") { FlagKey = "Flag" },
        new("Linked to Game", "LinkedGame", "Game") { IDIsText = true },
        new("Spawn Pad", "SpawnPad", "PadID"),
        new("Monster", "Monster", "MonID"),
        new("Transformed Into (Spell Stone)", "MonTransform", "MonID"),
        new("Current Map", "CurrentMap", "MapID"),
        new("Current Cell", "CurrentCell", "Cell") { IDIsText = true },
        new("Current Server", "CurrentServer", "ServerName") { IDIsText = true },
    ];

    /// <summary>The requirements of a pad in a few words, such as "Character Level 3".</summary>
    public static string Describe(string? stored)
    {
        static string Words(JObject one) => string.Join(' ', one.Properties()
            .Where(static it => it.Name is not ("Type" or "Operator" or "FailMessage")).Select(static it => $"{it.Value}")
            .Prepend(Array.Find(All, kind => kind.Type == (string?)one["Type"])?.Label ?? $"{one["Type"]}"));
        var its = new PadRequirements(stored);
        return its.All.Count == 0 ? "none" : string.Join(", ", its.All.Select(Words));
    }

    /// <summary>A requirement of this kind whose values staff have yet to set.</summary>
    public JObject BlankRequirementData()
    {
        var made = new JObject { ["Type"] = Type, ["Operator"] = 0, ["FailMessage"] = "" };
        if (IDKey != null) made[IDKey] = IDIsText ? "" : 0;
        if (IndexKey != null) made[IndexKey] = 0;
        if (QuantityKey != null) made[QuantityKey] = 0;
        if (FlagKey != null) made[FlagKey] = false;
        if (GenderKey != null) made[GenderKey] = "Male";
        if (Type is "QOC" or "QNO") made["Quantity"] = -1;
        return made;
    }
}
