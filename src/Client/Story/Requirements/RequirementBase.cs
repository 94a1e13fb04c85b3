using Everglow.Entities;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

/// <summary>How what a player has is compared with what is required. The numbers are those of stored requirements.</summary>
public enum RequirementOperator { GreaterThanOrEqual, LessThanOrEqual, GreaterThan, LessThan, Equal, NotEqual, Empty }

/// <summary>A rule that a player meets or not, made from the server's records.</summary>
public abstract class RequirementBase : Requirement
{
    /// <summary>Every kind by the "Type" of its records.</summary>
    static readonly Dictionary<string, Func<RequirementBase>> kinds = new()
    {
        ["AccessLevel"] = static () => new RequirementAccessLevel(), ["ConfirmedEmail"] = static () => new RequirementConfirmedEmail(),
        ["LinkedGame"] = static () => new RequirementLinkedGame(), ["Achievement"] = static () => new RequirementHasAch(),
        ["NotAch"] = static () => new RequirementNotAch(), ["Random"] = static () => new RequirementRandom(),
        ["RequirementHair"] = static () => new RequirementHair(), ["Gold"] = static () => new RequirementGold(),
        ["GMReq"] = static () => new RequirementGM(), ["RequirementHome"] = static () => new RequirementHome(),
        ["RequirementGender"] = static () => new RequirementGender(), ["Faction"] = static () => new RequirementFaction(),
        ["HasItem"] = static () => new RequirementHasItem(), ["Item"] = static () => new RequirementItem(),
        ["Equipped"] = static () => new RequirementItemEquipped(), ["NotEquipped"] = static () => new RequirementItemNotEquipped(),
        ["ClRank"] = static () => new RequirementClassRank(), ["NotClass"] = static () => new RequirementNotClass(),
        ["Level"] = static () => new RequirementLevel(), ["Member"] = static () => new RequirementMember(),
        ["Buyer"] = static () => new RequirementBuyer(), ["QIP"] = static () => new RequirementQuestAccepted(),
        ["QNA"] = static () => new RequirementQuestNotAccepted(), ["Quest"] = static () => new RequirementQuestComplete(),
        ["QNC"] = static () => new RequirementQuestNotComplete(),
        ["QuestOrObjective"] = static () => new RequirementQuestOrObjectiveComplete(),
        ["QOC"] = static () => new RequirementQuestObjectiveComplete(), ["QNO"] = static () => new RequirementQuestObjectiveNotComplete(),
        ["curQuest"] = static () => new RequirementCurrentQuest(), ["WarProg"] = static () => new RequirementWar(),
        ["CurrentMap"] = static () => new RequirementCurrentMap(), ["CurrentCell"] = static () => new RequirementCurrentCell(),
        ["CurrentServer"] = static () => new RequirementCurrentServer(), ["SpawnPad"] = static () => new RequirementSpawnPad(),
        ["Monster"] = static () => new RequirementMonster(), ["MonTransform"] = static () => new RequirementMonTransform(),
    };

    public static IReadOnlyCollection<string> Kinds => kinds.Keys;

    public RequirementOperator Operator { get; set; }
    /// <summary>What a player reads who does not meet it; may be empty.</summary>
    public string LockMessage { get; protected set; } = "";

    /// <summary>The "Type" of its records.</summary>
    protected abstract string Type { get; }

    /// <summary>Whether this client can tell. If not, nobody meets it, and the test reports that.</summary>
    public virtual bool CanTest => true;

    public abstract bool hasRequirement(Player? p);
    public virtual string failMessage() => LockMessage;
    /// <summary>A short label for editors.</summary>
    public virtual string Describe() => Type;

    // What a kind reads and writes beside the operator and the message.
    protected virtual void Read(JObject json) { }
    protected virtual void Read(RequirementData data) { }
    protected virtual void Write(JObject json) { }

    /// <summary>Makes a requirement from its JSON; null for an unknown type. Throws if a value is missing.</summary>
    public static RequirementBase? CreateRequirement(JObject data)
    {
        if (Make((string?)data["Type"]) is not { } made) return null;
        made.Operator = (RequirementOperator)data.Need<int>("Operator");
        if (!data.TryGetValue("FailMessage", out var message)) throw new FormatException("\"FailMessage\" is missing");
        made.LockMessage = (string?)message ?? "";
        made.Read(data);
        return made;
    }

    /// <summary>Makes a requirement from a plain record; null for an unknown type.</summary>
    public static RequirementBase? CreateRequirement(RequirementData data)
    {
        if (Make(data.Type) is not { } made) return null;
        made.Operator = Enum.TryParse<RequirementOperator>(data.Operator, out var wanted) ? wanted : RequirementOperator.GreaterThanOrEqual;
        made.Read(data);
        return made;
    }

    static RequirementBase? Make(string? type) => type != null && kinds.TryGetValue(type, out var make) ? make() : null;

    public JObject Serialize()
    {
        var json = new JObject { ["Type"] = Type, ["Operator"] = (int)Operator, ["FailMessage"] = LockMessage };
        Write(json);
        return json;
    }

    protected bool Compare(int actual, int required) => Operator switch
    {
        RequirementOperator.GreaterThanOrEqual => actual >= required,
        RequirementOperator.LessThanOrEqual => actual <= required,
        RequirementOperator.GreaterThan => actual > required,
        RequirementOperator.LessThan => actual < required,
        RequirementOperator.Equal => actual == required,
        RequirementOperator.NotEqual => actual != required,
        _ => false,
    };

    protected static MyPlayerData Own => Entity.myPlayerData;
    protected static Inventory Bag => Own.playerInventory;
}

/// <summary>A requirement that names one thing by its number.</summary>
/// <param name="key">The number's name in stored requirements.</param>
public abstract class RequirementOfID(string key) : RequirementBase
{
    protected int id;
    protected override void Read(JObject json) => id = json.Read(key, 0);
    protected override void Read(RequirementData data) => id = data.ID;
    protected override void Write(JObject json) => json[key] = id;
}

/// <summary>A requirement that names one thing by a word.</summary>
/// <param name="key">The word's name in stored requirements.</param>
public abstract class RequirementOfWord(string key) : RequirementBase
{
    protected string word = "";
    protected override void Read(JObject json) => word = json.Read(key, "");
    protected override void Read(RequirementData data) => word = data.Val;
    protected override void Write(JObject json) => json[key] = word;
}
