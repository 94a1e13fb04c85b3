using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

// Requirements about where the player is and what he looks like, and those that no server of ours answers yet.

public sealed class RequirementCurrentMap : RequirementBase
{
    int MapID;

    protected override string Type => "CurrentMap";
    public override bool hasRequirement(Player? p) => Area.currentArea?.ID == MapID;
    protected override void Read(JObject json) => MapID = json.Read("MapID", 0);
    protected override void Read(RequirementData data) => MapID = data.ID;
    protected override void Write(JObject json) => json["MapID"] = MapID;
    public override string Describe() => $"On map ID: {MapID}";
}

public sealed class RequirementCurrentCell : RequirementBase
{
    string Cell = "";

    protected override string Type => "CurrentCell";
    public override bool hasRequirement(Player? p) => p != null && (p.Frame ?? "") == Cell;
    protected override void Read(JObject json) => Cell = json.Read("Cell", "");
    protected override void Read(RequirementData data) => Cell = data.Val;
    protected override void Write(JObject json) => json["Cell"] = Cell;
    public override string Describe() => "In cell: " + Cell;
}

public sealed class RequirementCurrentServer : RequirementBase
{
    string ServerName = "";

    protected override string Type => "CurrentServer";
    public override bool hasRequirement(Player? p) => Game.serverName.Equals(ServerName, StringComparison.OrdinalIgnoreCase);
    protected override void Read(JObject json) => ServerName = json.Read("ServerName", "");
    protected override void Read(RequirementData data) => ServerName = data.Val;
    protected override void Write(JObject json) => json["ServerName"] = ServerName;
    public override string Describe() => "On server: " + ServerName;
}

public sealed class RequirementMonTransform : RequirementBase
{
    int MonID;

    protected override string Type => "MonTransform";

    public override bool hasRequirement(Player? p)
    {
        if (p?.Figure.Shape.Present is not { } shape) return false;
        if (shape.Bundle.ID == MonID) return true;
        if (NPCLoader.Known(MonID) is not { } monster)
        {
            NPCLoader.EnsureMonsterData(MonID);
            return false;
        }
        string? linkage = string.IsNullOrEmpty(monster.strLinkage) ? monster.Bundle?.Name : monster.strLinkage;
        return monster.Bundle?.ID == shape.Bundle.ID && string.Equals(linkage, shape.Linkage, StringComparison.OrdinalIgnoreCase);
    }

    protected override void Read(JObject json) => MonID = json.Read("MonID", 0);
    protected override void Read(RequirementData data) => MonID = data.ID;
    protected override void Write(JObject json) => json["MonID"] = MonID;
    public override string Describe() => $"Transformed into monster/bundle ID: {MonID}";
}

/// <summary>A kind that servers know and this client cannot test. It is never met, and says so once.</summary>
public abstract class RequirementUntested : RequirementBase
{
    protected int id;
    bool reported;

    protected abstract string Key { get; }
    protected abstract (string Log, string Toast) Report { get; }

    public sealed override bool hasRequirement(Player? p)
    {
        if (reported) return false;
        reported = true;
        Log.Error(Report.Log);
        Toaster.Toast(Report.Toast);
        return false;
    }

    protected override void Read(JObject json) => id = json.Read(Key, 0);
    protected override void Read(RequirementData data) => id = data.ID;
    protected override void Write(JObject json) => json[Key] = id;
}

public sealed class RequirementHome : RequirementUntested
{
    protected override string Type => "RequirementHome";
    protected override string Key => "HomeTownID";
    protected override (string, string) Report => ($"RequirementHome.hasRequirement is not implemented (hometown {id})", "Hometown requirements aren't supported yet.");
    public override string Describe() => $"Hometown ID: {id}";
}

public sealed class RequirementWar : RequirementUntested
{
    int WarPct;

    protected override string Type => "WarProg";
    protected override string Key => "WarID";
    protected override (string, string) Report =>
        ($"RequirementWar.hasRequirement is not implemented (war {id}, {WarPct}%)", $"War progress requirements aren't supported yet (war {id}).");

    protected override void Read(JObject json) => (id, WarPct) = (json.Need<int>("WarID"), json.Need<int>("WarPct"));
    protected override void Read(RequirementData data) => (id, WarPct) = (data.ID, data.Percentage);
    protected override void Write(JObject json) => (json["WarID"], json["WarPct"]) = (id, WarPct);
}

public sealed class RequirementSpawnPad : RequirementUntested
{
    protected override string Type => "SpawnPad";
    protected override string Key => "PadID";
    protected override (string, string) Report => ($"RequirementSpawnPad.hasRequirement is not implemented (pad {id})", $"Spawn pad requirements aren't supported yet (pad {id}).");
    public override string Describe() => $"Spawn pad ID: {id}";
}

public sealed class RequirementMonster : RequirementUntested
{
    protected override string Type => "Monster";
    protected override string Key => "MonID";
    protected override (string, string) Report => ($"RequirementMonster.hasRequirement is not implemented (monster {id})", $"Monster requirements aren't supported yet (monster {id}).");
    public override string Describe() => $"Monster ID: {id}";
}
