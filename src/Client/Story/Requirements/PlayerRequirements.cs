/*
 * Tests the character and the account: level, access, membership, linked games, achievements,
 * chance, looks and faction. Some kinds ask the Player passed to hasRequirement, others the
 * account info in Own, which can still be null. Missing data counts as "no", which fails a plain
 * test but meets a negated one, such as a flag that must be false. Only the level follows the
 * operator. Most tests just read state, but the random one rolls anew and the linked game
 * remembers that it has logged an unknown code.
 */
using Everglow.Entities;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

// Requirements about the player's character and account.

public sealed class RequirementLevel : RequirementBase
{
    public RequirementLevel() { }
    /// <summary>
    /// The operator keeps its default, the first of the enum, so level 10 means "at least 10": a
    /// player of level 10 meets it, one of level 9 does not.
    /// </summary>
    public RequirementLevel(int level, string message = "") => (Level, LockMessage) = (level, message);

    public int Level { get; private set; }
    protected override string Type => "Level";
    /// <summary>
    /// Needs a player; without one it fails under any operator, even "less than".
    /// </summary>
    public override bool hasRequirement(Player? p) => p != null && Compare(p.Level, Level);
    protected override void Read(JObject json) => Level = json.Need<int>("Level");
    protected override void Read(RequirementData data) => Level = data.Level;
    protected override void Write(JObject json) => json["Level"] = Level;
    public override string Describe() => $"Level: {Level}";
}

public sealed class RequirementAccessLevel : RequirementBase
{
    int intAccessLevel;

    protected override string Type => "AccessLevel";
    /// <summary>
    /// Always "at least", whatever the operator. A null player makes the comparison false.
    /// </summary>
    public override bool hasRequirement(Player? p) => p?.AccessLevel >= intAccessLevel;
    protected override void Read(JObject json) => intAccessLevel = json.Need<int>("Level");
    protected override void Read(RequirementData data) => intAccessLevel = data.Level;
    protected override void Write(JObject json) => json["Level"] = intAccessLevel;
    public override string Describe() => $"Access level: {intAccessLevel}+";
}

/// <summary>Requires that something about the account is so, or is not.</summary>
public abstract class RequirementFlag : RequirementBase
{
    public bool Flag { get; protected set; }
    /// <summary>
    /// Tells the plain fact. Subclasses must not take Flag into account here, as hasRequirement
    /// does that for them.
    /// </summary>
    protected abstract bool Is(Player? p);
    /// <summary>
    /// Met when fact and flag agree: a non-member meets Flag false and fails Flag true. A null
    /// player is no member, so he meets false too.
    /// </summary>
    public sealed override bool hasRequirement(Player? p) => Is(p) == Flag;
    protected override void Read(JObject json) => Flag = json.Need<bool>("Flag");
    protected override void Read(RequirementData data) => Flag = data.Flag;
    protected override void Write(JObject json) => json["Flag"] = Flag;
}

public sealed class RequirementConfirmedEmail : RequirementFlag
{
    protected override string Type => "ConfirmedEmail";
    /// <summary>
    /// Any activation value but 0 counts as confirmed. Missing account info counts as not
    /// confirmed.
    /// </summary>
    protected override bool Is(Player? p) => Own.Info is { ActivationFlag: not 0 };
    public override string Describe() => Flag ? "Email confirmed" : "Email not confirmed";
}

public sealed class RequirementMember : RequirementFlag
{
    public RequirementMember() { }
    public RequirementMember(bool flag) => Flag = flag;

    protected override string Type => "Member";
    protected override bool Is(Player? p) => p?.isMember() == true;
}

public sealed class RequirementBuyer : RequirementFlag
{
    protected override string Type => "Buyer";
    /// <summary>
    /// Missing account info counts as not being a buyer, so a Flag of false is then met.
    /// </summary>
    protected override bool Is(Player? p) => Own.Info is { Buyer: true };
}

public sealed class RequirementLinkedGame() : RequirementOfWord("Game")
{
    /// <summary>
    /// Keeps an unknown code from filling the log, since a requirement can be tested many times.
    /// </summary>
    bool reported;

    protected override string Type => "LinkedGame";
    /// <summary>
    /// Also false as long as the account info is missing, because Link is null then too.
    /// </summary>
    public override bool CanTest => Link != null;

    /// <summary>0 for an account without that game; null for a game that nobody knows.</summary>
    int? Link => word.ToUpperInvariant() switch
    {
        "VYN" => Own.Info?.Vyn,
        "OH" => Own.Info?.OH,
        "PL" => Own.Info?.PL,
        _ => null,
    };

    public override bool hasRequirement(Player? p)
    {
        // Comes before Link, which would be null here for a known game as well and so be logged as
        // an unknown code.
        if (Own.Info == null) return false;
        // Any number but 0 means linked.
        if (Link is { } link) return link != 0;
        if (!reported) Log.Error($"RequirementLinkedGame: unknown game code '{word}'");
        reported = true;
        return false;
    }

    public override string Describe() => "Linked to " + word;
}

/// <summary>One step of an achievement.</summary>
public abstract class RequirementAchievement(string ach, int index) : RequirementBase
{
    protected string Ach = ach;
    protected int Index = index;

    protected override string Type => "Achievement";
    /// <summary>
    /// Missing account info counts as not done, so RequirementHasAch fails and RequirementNotAch is
    /// met.
    /// </summary>
    protected bool IsDone => Own.Info?.hasAchievement(Ach, Index) == true;
    protected override void Read(JObject json) => (Ach, Index) = (json.Need<string>("Ach"), json.Need<int>("Index"));
    protected override void Read(RequirementData data) => (Ach, Index) = (data.Val, data.Index);
    /// <summary>
    /// Both subclasses share these values; only the Type tells them apart in stored form, which is
    /// why RequirementNotAch overrides it.
    /// </summary>
    protected override void Write(JObject json) => (json["Ach"], json["Index"]) = (Ach, Index);
    public override string Describe() => $"Ach: {Ach} (index {Index})";
}

public sealed class RequirementHasAch(string ach = "", int index = 0) : RequirementAchievement(ach, index)
{
    public override bool hasRequirement(Player? p) => IsDone;
}

public sealed class RequirementNotAch(string ach = "", int index = 0) : RequirementAchievement(ach, index)
{
    protected override string Type => "NotAch";
    public override bool hasRequirement(Player? p) => !IsDone;
    public override string Describe() => $"Not ach: {Ach} (index {Index})";
}

/// <summary>A new roll from 0 to 99 at each test.</summary>
public sealed class RequirementRandom : RequirementBase
{
    /// <summary>
    /// The highest roll that passes: with 29, the rolls 0 to 29 do, which is 30 of 100.
    /// </summary>
    int randVal;

    protected override string Type => "Random";
    public override bool hasRequirement(Player? p) => Random.Shared.Next(100) <= randVal;
    protected override void Read(JObject json) => randVal = json.Need<int>("randVal");
    /// <summary>
    /// Plain records carry the number as text. An empty text becomes 0; any other that is no whole
    /// number throws.
    /// </summary>
    protected override void Read(RequirementData data) => randVal = data.Val == "" ? 0 : int.Parse(data.Val);
    protected override void Write(JObject json) => json["randVal"] = randVal;
}

public sealed class RequirementHair() : RequirementOfID("HairID")
{
    protected override string Type => "RequirementHair";
    /// <summary>
    /// No player or no customization gives null, which equals no number, so it is not met.
    /// </summary>
    public override bool hasRequirement(Player? p) => p?.customization?.HairID == id;
    public override string Describe() => $"Hair ID: {id}";
}

public sealed class RequirementGender() : RequirementOfWord("Gender")
{
    protected override string Type => "RequirementGender";
    /// <summary>
    /// Compares with the name of the gender value, and case matters.
    /// </summary>
    public override bool hasRequirement(Player? p) => p?.Gender.ToString() == word;
    public override string Describe() => "Gender: " + word;
}

public sealed class RequirementFaction : RequirementBase
{
    /// <summary>
    /// Rank holds the points that the faction test compares, despite its name.
    /// </summary>
    int FactionID, Rank;

    public RequirementFaction() { }
    /// <summary>
    /// ReqFaction only serves to word the lock message here; the test goes through the player's
    /// factions.
    /// </summary>
    public RequirementFaction(int id, string? name, int points) =>
        (FactionID, Rank, LockMessage) = (id, points, new ReqFaction(id, name ?? "", points).failMessage());

    protected override string Type => "Faction";
    /// <summary>
    /// A null player has no factions and does not meet it.
    /// </summary>
    public override bool hasRequirement(Player? p) => p?.Factions.hasFactionsValue(FactionID, Rank) == true;
    protected override void Read(JObject json) => (FactionID, Rank) = (json.Need<int>("FactionID"), json.Need<int>("Rank"));
    protected override void Read(RequirementData data) => (FactionID, Rank) = (data.ID, data.Rank);
    protected override void Write(JObject json) => (json["FactionID"], json["Rank"]) = (FactionID, Rank);
}
