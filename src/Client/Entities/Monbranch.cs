/*
 * Carries the data from which Monster's constructor builds a monster or NPC. Monster also keeps
 * the record and goes on reading some of it, such as x and y for its post.
 */
using System.ComponentModel;
using Everglow.Assets;

namespace Everglow.Entities;

/// <summary>One monster or NPC of a map.</summary>
public sealed class Monbranch
{
    /// <summary>
    /// Monster takes this as its ID unless it is 0, and ID otherwise.
    /// </summary>
    public int MonID;
    public int MonMapID;
    public int ID;
    public int Level;
    public string? strMonName;
    public string? Name;
    public string? strSubtitle;
    public string? Subtitle;
    public string? strLinkage;
    public int intHP;
    /// <summary>
    /// Also the health a monster starts with, unless intState is Dead.
    /// </summary>
    public int intHPMax;
    public int wDPS;
    public int intRPMax;
    public int intRP;
    public int intRPColor;
    public int intRSS;
    public int intState;
    public int bRed;
    public string? sRace;
    public string? strElement;
    public string? strBehave;
    public bool DisableHitFlash;
    public bool NoTurn;
    public bool NoMove;
    public int? pvpTeam;
    public AssetBundleData? Bundle;
    public string? strFrame;
    public float x;
    public float y;
    /// <summary>
    /// Where the feet belong on maps with geometry; ignored at (0, 0) or within 0.01 of x and y on
    /// both axes.
    /// </summary>
    public float fx;
    public float fy;
    /// <summary>
    /// 0 counts as 1.
    /// </summary>
    public double Scale;
    public Entity.ReactionType reactionType;
    public int apopID;
    [DefaultValue(-1)] public int SpawnCount = -1;
    public bool Staff;
    public string? HairName;
    public int HairID;
    public string? HairFilename;
    public AssetBundleData? HairBundle;
    public int SkinColor;
    public int HairColor;
    public int EyeColor;
    public int BaseColor;
    public int TrimColor;
    public int AccessoryColor;
    [DefaultValue("M")] public string? Gender = "M";
    public Entity.Direction direction;
    public Dictionary<EquipSpots, EquipItem>? equippedItems;
    public Dictionary<string, float>? auraOpacity;
    public List<AuraIconData>? auraIcons;
    public string? NPCRequirementData;
}
