using Everglow.Assets;

namespace Everglow.Entities;

/// <summary>An item as an entity wears it.</summary>
public class EquipItem
{
    public int ID;
    public AssetBundleData? Bundle;
    /// <summary>The archive of a class's particle effects.</summary>
    public AssetBundleData? ClassParticleBundle;
    public string? PrefabName;
    public EquipSpots EquipSpot;
    public iType ItemType;
    public double? Scale;
    public double? OffsetX;
    public double? OffsetY;
}
