using System.ComponentModel;
using Everglow.Entities;

namespace Everglow.Staff;

public sealed class ResponseMapPadData : Response
{
    public Dictionary<int, PadData>? padData;

    public ResponseMapPadData() => Cmd = "MapPadData";

    /// <summary>Gets the next message instead of the editor.</summary>
    [PerVisit] public static Action<ResponseMapPadData>? PendingConsumer;

    public override void Execute()
    {
        if (PendingConsumer is not { } consumer)
        {
            base.Execute();
            return;
        }
        PendingConsumer = null;
        consumer(this);
    }
}

/// <summary>A pad where monsters appear.</summary>
public sealed class PadData : IComparable<PadData>
{
    public int ID;
    public float X;
    public float Y;
    public int MapID;
    public string? Frame;
    public Entity.Direction Direction;
    public string? RequirementData;
    public List<NPCEditData>? NPCData;

    public int CompareTo(PadData? other) => ID.CompareTo(other?.ID ?? int.MinValue);
}

/// <summary>A monster on such a pad.</summary>
public sealed class NPCEditData
{
    public int ID;
    public int Level;
    public string? Name;
    public int apopID;
    public double scaleMin;
    public double scaleMax;
    public string? Subtitle;
    public int MaxHP;
    public int Gold;
    public int Exp;
    public int Rep;
    public bool NoTurn;
    public bool NoMove;
    public bool Unkillable;
    public int DeathAtPercent;
    public bool Boss;
    public Entity.Element Element;
    public Entity.Race Race;
    public int Agro;
    [DefaultValue(-1)] public int SpawnCount = -1;
    [DefaultValue(100)] public int SpawnChance = 100;
    [DefaultValue(-1)] public int Behavior = -1;
    public int BehaviorInherit;
    public bool Staff;
    public int ClassID;
    public int SkinColor;
    public int HairColor;
    public int EyeColor;
    public int BaseColor;
    public int TrimColor;
    public int AccessoryColor;
    public int HairID;
}
