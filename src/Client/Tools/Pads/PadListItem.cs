using Everglow.Editing;
using Everglow.Entities;
using Everglow.Staff;
using Newtonsoft.Json;

namespace Everglow.Tools;

/// <summary>A line in the list of pads.</summary>
public abstract class PadListEntry
{
    public abstract string Label { get; }
    /// <summary>Whether something is not saved, as of the last <see cref="PadListItem.RefreshChanges"/>.</summary>
    public abstract bool HasChanges { get; }
}

/// <summary>What of a pad is not saved.</summary>
[Flags]
public enum PadChange { None, X, Y, Frame = 4, Direction = 8, Requirements = 16, Monsters = 32 }

/// <summary>A cell of the map; its pads follow.</summary>
public sealed class PadListCellItem(string frame, bool isFirst) : PadListEntry
{
    public bool IsFirst => isFirst;
    public override bool HasChanges => false;
    public override string Label => $" <b>Cell: {(frame == "" ? "(none)" : Util.NeutralizeTags(frame))}</b>";
}

/// <summary>A pad as staff have changed it, and as it was.</summary>
public sealed class PadListItem(PadData pad) : PadListEntry
{
    string? original;

    public PadData Pad => pad;
    public float OriginalX { get; } = pad.X;
    public float OriginalY { get; } = pad.Y;
    public string OriginalFrame { get; } = pad.Frame ?? "";
    public Entity.Direction OriginalDirection { get; } = pad.Direction;
    public PadRequirements Requirements => pad.requirements ?? pad.BuildRequirements();
    public List<PadListMonsterItem> Monsters { get; } = [.. (pad.NPCData ?? []).Select(monster => new PadListMonsterItem(monster, pad.ID))];

    /// <summary>Whether the server does not have it yet.</summary>
    public bool IsNew => pad.ID == 0;

    public override string Label => $" <b>PAD {pad.ID}</b>";

    public PadChange Changes { get; private set; }
    public override bool HasChanges => IsNew || Changes != PadChange.None;

    /// <summary>Whether one of these has changed.</summary>
    public bool IsChanged(PadChange flags) => (Changes & flags) != 0;

    /// <summary>Looks for changes in the pad and its monsters.</summary>
    public void RefreshChanges()
    {
        foreach (var monster in Monsters) monster.RefreshChanges();
        SetChanged(PadChange.X, !Num.Near(pad.X, OriginalX));
        SetChanged(PadChange.Y, !Num.Near(pad.Y, OriginalY));
        SetChanged(PadChange.Frame, (pad.Frame ?? "") != OriginalFrame);
        SetChanged(PadChange.Direction, pad.Direction != OriginalDirection);
        SetChanged(PadChange.Requirements, pad.requirements?.HaveChanged == true);
        SetChanged(PadChange.Monsters, Monsters.Exists(static monster => monster.HasChanges));
    }

    /// <summary>Keeps it as it is before staff change it. That takes too long for all pads at once.</summary>
    public void Remember() => original ??= JsonConvert.SerializeObject(pad);

    /// <summary>Whether it has changed here, and differently on the server.</summary>
    /// <param name="now">What the server has; null if it was removed there.</param>
    public bool IsContested(PadData? now)
    {
        if (IsNew || !HasChanges) return false;
        Remember();
        string there = JsonConvert.SerializeObject(now);
        return there != original && there != JsonConvert.SerializeObject(pad);
    }

    void SetChanged(PadChange flag, bool on) => Changes = on ? Changes | flag : Changes & ~flag;

    public void PutBack()
    {
        (pad.X, pad.Y) = (OriginalX, OriginalY);
        PutFrameBack();
        pad.Direction = OriginalDirection;
    }

    /// <summary>A pad may have no cell.</summary>
    public void PutFrameBack() => pad.Frame = OriginalFrame == "" ? null : OriginalFrame;

    /// <summary>The requests that bring all changes to the server.</summary>
    public IEnumerable<Request<ResponseMapEdit>> Save()
    {
        Remember();
        if (IsNew || IsChanged(~PadChange.Monsters))
        {
            pad.RequirementData = Requirements.SerializeRequirements();
            string json = JsonConvert.SerializeObject(pad);
            yield return IsNew ? new RequestAddNewPad(json) : new RequestSavePad(pad.ID, json);
        }
        foreach (var monster in Monsters)
            foreach (var request in monster.Save()) yield return request;
    }
}

/// <summary>A monster of a pad as staff have changed it, and as it was.</summary>
public sealed class PadListMonsterItem(NPCEditData monster, int padID) : PadListEntry
{
    /// <summary>The commands that change one value each, in the order in which they are sent.</summary>
    static readonly (string Command, Func<NPCEditData, string[]> Values)[] commands =
    [
        ("dbname", static it => [it.Name ?? ""]),
        ("dblevel", static it => [$"{it.Level}"]),
        ("dbapop", static it => [$"{it.apopID}"]),
        ("dbsize", static it => [FieldValue.Write(it.scaleMin), FieldValue.Write(it.scaleMax)]),
        ("dbagro", static it => [$"{it.Agro}"]),
        ("dbspawncount", static it => [$"{it.SpawnCount}"]),
        ("dbspawnchance", static it => [$"{it.SpawnChance}"]),
        ("dbreaction", static it => [$"{it.Behavior}"]),
        ("dbstaff", static it => [it.Staff ? "1" : "0"]),
    ];

    readonly NPCEditData original = monster.Copy();
    bool hasChanges;

    public NPCEditData Data => monster;
    public int PadID => padID;
    public int OriginalBehavior => original.Behavior;
    public override bool HasChanges => hasChanges;

    public override string Label => $"- {Util.NeutralizeTags(monster.Name)}({monster.ID})";
    internal void RefreshChanges() => hasChanges = Array.Exists(commands, HasChanged);
    bool HasChanged((string, Func<NPCEditData, string[]> Values) one) => !one.Values(monster).SequenceEqual(one.Values(original));

    public IEnumerable<Request<ResponseMapEdit>> Save() => commands.Where(HasChanged)
        .Select(one => new RequestMonsterEdit(one.Command, monster.ID, padID, Entity.mainPlayer?.direction ?? 0, one.Values(monster)));
}
