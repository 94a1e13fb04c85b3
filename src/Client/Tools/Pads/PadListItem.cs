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
public enum PadChange
{
    None, X, Y, Frame = 4, Direction = 8, Requirements = 16,
    /// <summary>Values of its monsters, which staff save one by one.</summary>
    Monsters = 32,
    /// <summary>Who stands there: staff keep a monster that a colleague has removed.</summary>
    Company = 64,
}

/// <summary>A cell of the map; its pads follow.</summary>
public sealed class PadListCellItem(string frame, bool isFirst) : PadListEntry
{
    public bool IsFirst => isFirst;
    public override bool HasChanges => false;
    public override string Label => $" <b>Cell: {(frame == "" ? "(none)" : Util.NeutralizeTags(frame))}</b>";
}

/// <summary>A pad that is not saved, as text.</summary>
/// <param name="Was">What the server had before; null for a new pad.</param>
/// <param name="Newest">The newest pad when a new one was sent; null if that has not happened.</param>
public sealed record PadDraft(string? Was, string Now, int? Newest = null);

/// <summary>A pad as staff have changed it, and as it was.</summary>
public sealed class PadListItem : PadListEntry
{
    readonly PadData pad;
    string? original;
    /// <inheritdoc cref="PadDraft"/>
    int? newest;

    /// <param name="was">What the server has, if that is something else.</param>
    public PadListItem(PadData pad, string? was = null)
    {
        var before = was == null ? pad : Wire.Read<PadData>(was)!;
        (this.pad, original) = (pad, was);
        (OriginalX, OriginalY, OriginalFrame, OriginalDirection) = (before.X, before.Y, before.Frame ?? "", before.Direction);
        if (was != null) pad.requirements = new(before.RequirementData, pad.RequirementData);
        var former = (before.NPCData ?? []).ToList();
        Monsters = [.. (pad.NPCData ?? []).Select(monster =>
        {
            var its = former.Find(one => one.ID == monster.ID);
            if (its != null) former.Remove(its);
            return new PadListMonsterItem(monster, its, pad.ID);
        })];
    }

    public PadListItem(PadDraft left) : this(Wire.Read<PadData>(left.Now)!, left.Was)
    {
        newest = left.Newest;
        if (newest != null) Sent = left.Now;
        RefreshChanges();
    }

    public PadData Pad => pad;
    public float OriginalX { get; }
    public float OriginalY { get; }
    public string OriginalFrame { get; }
    public Entity.Direction OriginalDirection { get; }
    public PadRequirements Requirements => pad.requirements ?? pad.BuildRequirements();
    public List<PadListMonsterItem> Monsters { get; }

    /// <summary>As it was last sent. The server may have taken it although its answer never came.</summary>
    public string? Sent { get; private set; }

    /// <summary>Whether the server does not have it yet.</summary>
    public bool IsNew => pad.ID == 0;

    public override string Label => IsNew ? " <b>NEW PAD</b>" : $" <b>PAD {pad.ID}</b>";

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
        SetChanged(PadChange.Company, Monsters.Exists(static monster => monster.IsAdded));
    }

    /// <summary>Keeps it as it is before staff change it. That takes too long for all pads at once.</summary>
    public void Remember() => original ??= JsonConvert.SerializeObject(pad);

    /// <summary>What it was made from, and what it is now.</summary>
    public PadDraft Written()
    {
        Remember();
        pad.RequirementData = Requirements.SerializeRequirements();
        return new(IsNew ? null : original, JsonConvert.SerializeObject(pad), newest);
    }

    /// <summary>Whether a pad of the server is this new one as sent, and not one that a colleague has made in the same place.</summary>
    public bool IsStoredAs(PadData it) => it.ID > newest && new PadListItem(Read(Sent!, 0)).StandsLike(it);

    /// <summary>This new pad with the number that the server has given it. What has changed since it was sent is not saved.</summary>
    public PadListItem WithNumber(int id) => new(Read(Written().Now, id), JsonConvert.SerializeObject(Read(Sent!, id)));

    static PadData Read(string text, int id)
    {
        var pad = Wire.Read<PadData>(text)!;
        pad.ID = id;
        return pad;
    }

    public bool StandsLike(PadData it) =>
        Num.Near(it.X, pad.X) && Num.Near(it.Y, pad.Y) && it.Frame == pad.Frame && it.Direction == pad.Direction;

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
    /// <param name="newest">The newest pad of the map.</param>
    public IEnumerable<Request<ResponseMapEdit>> Save(int newest)
    {
        this.newest = newest;
        string json = Sent = Written().Now;
        if (IsNew) yield return new RequestAddNewPad(json);
        else if (IsChanged(~PadChange.Monsters)) yield return new RequestSavePad(pad.ID, json);
        foreach (var monster in Monsters)
            foreach (var request in monster.Save()) yield return request;
    }
}

/// <summary>A monster of a pad as staff have changed it, and as it was.</summary>
/// <param name="was">What the server has; null if it has removed the monster.</param>
public sealed class PadListMonsterItem(NPCEditData monster, NPCEditData? was, int padID) : PadListEntry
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

    readonly NPCEditData original = (was ?? monster).Copy();
    bool hasChanges;

    public NPCEditData Data => monster;
    public int PadID => padID;
    public bool IsAdded => was == null;
    public int OriginalBehavior => original.Behavior;
    public override bool HasChanges => hasChanges;

    public override string Label => $"- {Util.NeutralizeTags(monster.Name)}({monster.ID})";
    internal void RefreshChanges() => hasChanges = Array.Exists(commands, HasChanged);
    bool HasChanged((string, Func<NPCEditData, string[]> Values) one) => !one.Values(monster).SequenceEqual(one.Values(original));

    public IEnumerable<Request<ResponseMapEdit>> Save() => commands.Where(HasChanged)
        .Select(one => new RequestMonsterEdit(one.Command, monster.ID, padID, Entity.mainPlayer?.direction ?? 0, one.Values(monster)));
}
