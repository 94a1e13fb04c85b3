using System.ComponentModel;
using Everglow.Assets;
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.World;

public sealed class ResponseAreaJoin : Response
{
    public string? areaName;
    public string? strMapName;
    public string? DisplayName;
    public AssetBundleData? Bundle;
    public string? PrefabName;
    public AssetBundleData? SoundtrackBundle;
    public string? SoundtrackPrefabName;
    public int SoundtrackID;
    public int intType;
    public string? sExtra;
    public int areaId;
    public string? Frame;
    public string? Pad;
    public float x;
    public float y;
    public bool isGoTo;
    public bool mapHasGeometry;
    public bool serverSpawn;
    public int pvpTeam;
    public List<Monbranch>? monBranch;
    public List<ComUserData>? uoBranch;
    public List<int>? QuestIDs;
    public mapHouseData? houseData;

    public ResponseAreaJoin() => Cmd = "AreaJoin";

    public override void Execute()
    {
        UILoader.LoadingProgressMsg = "Joining " + DisplayName;
        if (Combat.Instance is { } combat) combat.mapHasGeometry = mapHasGeometry;
        if (Area.currentArea != null) AudioManager.Play("SFX_Map_Travel");
        Area.setupMap(this);
    }
}

/// <summary>The house that an area is.</summary>
public sealed class mapHouseData
{
    public string? sHouseInfo;
    public List<HouseItem>? items;
    public string? unm;
}

public sealed class Monmap
{
    public int MonMapID;
    public int MonID;
}

/// <summary>One monster or person of a map.</summary>
public sealed class Monbranch
{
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
    public float fx;
    public float fy;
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
