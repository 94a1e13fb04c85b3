using Everglow.Assets;
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

public sealed class ResponseAreaJoin : Response, ILeadsIn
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
        if (Landing.Avoids(this)) return;
        UILoader.LoadingProgressMsg = "Joining " + DisplayName;
        Entity.mapHasGeometry = mapHasGeometry;
        if (Area.currentArea != null) AudioManager.Play("SFX_Map_Travel");
        Area.setupMap(this);
    }
}

/// <summary>The house, if the area is one.</summary>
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
