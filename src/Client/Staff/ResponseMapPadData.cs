using System.ComponentModel;
using Everglow.Entities;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Staff;

public sealed class ResponseMapPadData : Response
{
    public Dictionary<int, PadData>? padData;

    public ResponseMapPadData() => Cmd = "MapPadData";

    /// <summary>Gets the next message instead of the editor.</summary>
    [PerVisit] public static Action<ResponseMapPadData>? PendingConsumer;

    /// <summary>Opens the editor for the pads.</summary>
    public static Action<ResponseMapPadData> Edit { get; set; } = static _ => { };

    public override void Execute()
    {
        var consumer = PendingConsumer ?? Edit;
        PendingConsumer = null;
        consumer(this);
    }
}

/// <summary>A pad where monsters appear.</summary>
[JsonObject(MissingMemberHandling = MissingMemberHandling.Ignore)]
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
    /// <summary>Null until they are asked for; those of most pads never are.</summary>
    [JsonIgnore] public PadRequirements? requirements;
    /// <summary>What only the server knows; it gets it back.</summary>
    [JsonExtensionData] public Dictionary<string, JToken>? More;

    public PadRequirements BuildRequirements() => requirements = new(RequirementData);

    public int CompareTo(PadData? other) => ID.CompareTo(other?.ID ?? int.MinValue);
}

/// <summary>A monster on such a pad.</summary>
[JsonObject(MissingMemberHandling = MissingMemberHandling.Ignore)]
public sealed class NPCEditData
{
    /// <summary>The <see cref="Behavior"/> of those who behave like all of their kind.</summary>
    public const int BehaviorInherit = -1;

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
    public bool Staff;
    public int ClassID;
    public int SkinColor;
    public int HairColor;
    public int EyeColor;
    public int BaseColor;
    public int TrimColor;
    public int AccessoryColor;
    public int HairID;
    [JsonExtensionData] public Dictionary<string, JToken>? More;

    public NPCEditData Copy() => (NPCEditData)MemberwiseClone();
}
