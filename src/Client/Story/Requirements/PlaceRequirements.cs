/*
 * Tests where the player is and what he is transformed into, and stands in for kinds that cannot
 * be tested here. The testable kinds compare one stored number or word, read by RequirementOfID or
 * RequirementOfWord, with the current area, cell, server or shape. The rest derive from
 * RequirementUntested, which seals the test as never met and leaves them to supply the texts of a
 * single report. The monster test can also ask for missing monster data, so its answer may change
 * later.
 */
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

// Requirements about where the player is and what he looks like, and those that no server of ours answers yet.

public sealed class RequirementCurrentMap() : RequirementOfID("MapID")
{
    protected override string Type => "CurrentMap";
    /// <summary>
    /// With no current area the left side is null, which equals no number, so it is not met.
    /// </summary>
    public override bool hasRequirement(Player? p) => Area.currentArea?.ID == id;
    public override string Describe() => $"On map ID: {id}";
}

public sealed class RequirementCurrentCell() : RequirementOfWord("Cell")
{
    protected override string Type => "CurrentCell";
    /// <summary>
    /// A player without a frame counts as being in the cell "". The comparison is case-sensitive,
    /// unlike the one for servers.
    /// </summary>
    public override bool hasRequirement(Player? p) => p != null && (p.Frame ?? "") == word;
    public override string Describe() => "In cell: " + word;
}

public sealed class RequirementCurrentServer() : RequirementOfWord("ServerName")
{
    protected override string Type => "CurrentServer";
    public override bool hasRequirement(Player? p) => Game.serverName.Equals(word, StringComparison.OrdinalIgnoreCase);
    public override string Describe() => "On server: " + word;
}

public sealed class RequirementMonTransform() : RequirementOfID("MonID")
{
    protected override string Type => "MonTransform";

    public override bool hasRequirement(Player? p)
    {
        // A player who is missing or has no shape present is not transformed into anything.
        if (p?.Figure.Shape.Present is not { } shape) return false;
        // The number may be that of a bundle itself, which needs no monster data.
        if (shape.Bundle.ID == id) return true;
        if (NPCLoader.Known(id) is not { } monster)
        {
            // The data is asked for and this test fails; a later one can succeed once the monster
            // is known.
            NPCLoader.EnsureMonsterData(id);
            return false;
        }
        // A monster without a linkage of its own goes by the name of its bundle.
        string? linkage = string.IsNullOrEmpty(monster.strLinkage) ? monster.Bundle?.Name : monster.strLinkage;
        // Bundle and linkage must both match, as one bundle can serve several linkages. For
        // example, monster 50 with bundle 7, no linkage and bundle name "Wolf" matches a shape of
        // bundle 7 with linkage "wolf".
        return monster.Bundle?.ID == shape.Bundle.ID && string.Equals(linkage, shape.Linkage, StringComparison.OrdinalIgnoreCase);
    }

    public override string Describe() => $"Transformed into monster/bundle ID: {id}";
}

/// <summary>A kind that servers know and this client cannot test. It is never met, and says so once.</summary>
public abstract class RequirementUntested(string key) : RequirementOfID(key)
{
    /// <summary>
    /// Kept per requirement, so two requirements of the same kind each report once.
    /// </summary>
    bool reported;

    /// <summary>
    /// Built when asked for, after Read, so that the texts contain the numbers that were read.
    /// </summary>
    protected abstract (string Log, string Toast) Report { get; }
    public sealed override bool CanTest => false;

    public sealed override bool hasRequirement(Player? p)
    {
        if (reported) return false;
        // Set before reporting; later tests return false above without logging or showing a toast
        // again.
        reported = true;
        Log.Error(Report.Log);
        Toaster.Toast(Report.Toast);
        return false;
    }
}

public sealed class RequirementHome() : RequirementUntested("HomeTownID")
{
    protected override string Type => "RequirementHome";
    protected override (string, string) Report =>
        ($"RequirementHome.hasRequirement is not implemented (hometown {id})", "Hometown requirements aren't supported yet.");
    public override string Describe() => $"Hometown ID: {id}";
}

public sealed class RequirementWar() : RequirementUntested("WarID")
{
    /// <summary>
    /// Used in the log text and the stored form only; no test compares it.
    /// </summary>
    int WarPct;

    protected override string Type => "WarProg";
    protected override (string, string) Report =>
        ($"RequirementWar.hasRequirement is not implemented (war {id}, {WarPct}%)",
            $"War progress requirements aren't supported yet (war {id}).");

    /// <summary>
    /// Replaces the inherited Read instead of calling it, so it has to set id as well.
    /// </summary>
    protected override void Read(JObject json) => (id, WarPct) = (json.Need<int>("WarID"), json.Need<int>("WarPct"));
    protected override void Read(RequirementData data) => (id, WarPct) = (data.ID, data.Percentage);
    protected override void Write(JObject json) => (json["WarID"], json["WarPct"]) = (id, WarPct);
}

public sealed class RequirementSpawnPad() : RequirementUntested("PadID")
{
    protected override string Type => "SpawnPad";
    protected override (string, string) Report =>
        ($"RequirementSpawnPad.hasRequirement is not implemented (pad {id})", $"Spawn pad requirements aren't supported yet (pad {id}).");
    public override string Describe() => $"Spawn pad ID: {id}";
}

public sealed class RequirementMonster() : RequirementUntested("MonID")
{
    protected override string Type => "Monster";
    protected override (string, string) Report =>
        ($"RequirementMonster.hasRequirement is not implemented (monster {id})",
            $"Monster requirements aren't supported yet (monster {id}).");
    public override string Describe() => $"Monster ID: {id}";
}
