/*
 * Carries a character's identity, progress, health, position, outfit and auras as plain data,
 * without logic of its own. Nullable members can tell a missing value from a real one, whereas a
 * plain number that was not sent reads as 0 and a flag as false.
 */
using Everglow.Assets;

namespace Everglow.Entities;

/// <summary>A character as the servers describe it.</summary>
public sealed class ComUserData
{
    public int charid;
    public int uid { get; set; }
    public string? Name;
    public AvatarCustomization? customization;
    public string? strGender { get; set; }
    public int intLevel { get; set; }
    public int mobileLevel { get; set; }
    public int mobileExp { get; set; }
    public int mobileGold { get; set; }
    public int intAccessLevel { get; set; }
    public int pvpTeam { get; set; }
    public int iUpgDays { get; set; }
    public bool isFounder { get; set; }
    public int intState { get; set; }
    public int intRP { get; set; }
    public int intRPMax { get; set; }
    public int intRPColor { get; set; }
    public int intThreshold { get; set; }
    public int intThresholdColor { get; set; }
    public int intHP { get; set; }
    public int intHPMax { get; set; }
    public int PendingHP { get; set; }
    public bool showHelm { get; set; }
    public bool showCloak { get; set; }
    public int portraitPref { get; set; }
    /// <summary>
    /// Keyed by spot, so a spot holds at most one item.
    /// </summary>
    public Dictionary<EquipSpots, EquipItem>? eqp;
    public string? sClass;
    public string? strFrame { get; set; }
    public string? strPad { get; set; }
    public float x;
    public float y;
    public List<string>? particleList { get; set; }
    /// <summary>
    /// This and the next four members describe a monster shape. MonsterShape requires a bundle and
    /// a linkage, so both nulls must be ruled out before one is built.
    /// </summary>
    public AssetBundleData? monTransformBundle { get; set; }
    public string? monTransformLinkage { get; set; }
    public float? monTransformScale { get; set; }
    public string? monTransformButtonIcon { get; set; }
    public int? monTransformButtonApopID { get; set; }
    /// <summary>
    /// Opacity by aura name, in the form that Entity.ApplyReplicatedAuraOpacity accepts, including
    /// null.
    /// </summary>
    public Dictionary<string, float>? auraOpacity { get; set; }
    public List<AuraIconData>? auraIcons { get; set; }
    public TotalStats? stats;
    public string? Title;
}
